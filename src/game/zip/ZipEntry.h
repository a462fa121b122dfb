#pragma once
#include <cstdint>
#include <string>

namespace game {

// One file of a zip archive.
struct ZipEntry {
    int pkg = 0;              // the number of the pack it belongs to
    std::string name;         // its path, with "/"
    int64_t offset = 0;       // where it begins in the archive: a header, then its stored bytes
    uint32_t size = 0;        // how many stored bytes it has
    uint32_t sourceSize = 0;  // how many they become
    int compress = 0;         // 0: stored as they are
    uint32_t crc = 0;         // of the unpacked bytes
};

}  // namespace game
