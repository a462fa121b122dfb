#pragma once
#include <cstdint>
#include <string>

#include "stage/base/Bytes.h"

namespace stage::files {

// One file held open, for reading here and there in it or for writing it piece by piece. Failures are
// Errors that name the path and the reason.
class OpenFile {
public:
    enum class For { reading, writing };

    // Writing starts with an empty file; its folder must exist.
    OpenFile(std::string path, For use);
    ~OpenFile();
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    const std::string& path() const { return path_; }
    int64_t size() const;
    // Exactly so many bytes; fewer is an error.
    Bytes read(int64_t offset, int64_t size) const;
    void write(ByteView bytes);
    // Some file systems tell only now that a write has failed.
    void close();

private:
    [[noreturn]] void fail(int code) const;

    std::string path_;
    For use_;
    int handle_;
};

}  // namespace stage::files
