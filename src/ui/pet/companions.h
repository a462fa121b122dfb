#pragma once
#include "core/CsKeys.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

// The two kinds of companions that share a window: pets and mounts.
namespace ui {

struct CompanionKind {
    int number;         // in requests
    const char* table;  // of their definitions, and the type of the items that feed them
    int list, listed;   // the request for all of them, and its answer
    int view, viewed;   // for one
    int evolve;
};
using core::CsKeys;
inline constexpr CompanionKind pets{1,
                                    "pet",
                                    CsKeys::QCMD_MY_PETS,
                                    CsKeys::ACMD_MY_PETS,
                                    CsKeys::QCMD_VIEW_PET,
                                    CsKeys::ACMD_VIEW_PET,
                                    CsKeys::QCMD_MAKE_PET};
inline constexpr CompanionKind mounts{2,
                                      "mount",
                                      CsKeys::QCMD_MY_MOUNTS,
                                      CsKeys::ACMD_MY_MOUNTS,
                                      CsKeys::QCMD_VIEW_MOUNT,
                                      CsKeys::ACMD_VIEW_MOUNT,
                                      CsKeys::QCMD_MAKE_MOUNT};

// The aptitudes. A record has them under these keys with "_zz" behind; requests count them from 1.
inline constexpr const char* aptitudes[] = {"at", "re", "hp", "mp", "mz", "sb"};

// Gives a record that has no name that of its definition.
void completeName(const CompanionKind& kind, const stage::Value& companion);
// Writes the name of a pet in the colour of its quality into the panel's "txtName".
void showPetName(const stage::Container& panel, const stage::Value& pet);
// The frame of a progress bar of pets and mounts, 1 to 25: the last one for all, the first one for less than a part.
int progressState(const stage::Value& value, const stage::Value& most);

}  // namespace ui
