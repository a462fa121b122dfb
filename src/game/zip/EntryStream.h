#pragma once
#include <functional>

#include "game/zip/ZipEntry.h"
#include "stage/files/OpenFile.h"

namespace game {

// Unpacks an entry piece by piece, so that it takes little memory however large the file is. An Error when it is
// damaged, by its checksum as well, which only the end can tell. Workers may use it.
void streamEntry(const stage::files::OpenFile& archive, const ZipEntry& entry,
                 const std::function<void(stage::ByteView)>& take);

}  // namespace game
