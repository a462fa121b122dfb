/*
 * Expands the two command lists into tables that lead from number to name and back, during static
 * initialization.
 */
#include "core/CsKeys.h"

namespace core {

CsKeys::Names CsKeys::QCMD_NAMES, CsKeys::ACMD_NAMES;
CsKeys::Numbers CsKeys::QCMD_MAPPING, CsKeys::ACMD_MAPIING;

void CsKeys::build() {
    auto enter = [](Names& names, Numbers& numbers, stage::Name name, int number) {
        names.names_[number] = name;
        numbers[name] = number;
        names.size_ = numbers.size();
    };
#define X(name, number) enter(QCMD_NAMES, QCMD_MAPPING, "QCMD_" #name, number);
    CLIENT_COMMANDS(X)
#undef X
#define X(name, number) enter(ACMD_NAMES, ACMD_MAPIING, "ACMD_" #name, number);
    SERVER_COMMANDS(X)
#undef X
}

namespace {
// Stands below the tables because statics of one file are initialized in order, so build() finds
// them constructed.
[[maybe_unused]] const bool built = (CsKeys::build(), true);
}

}  // namespace core
