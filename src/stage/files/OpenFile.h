#pragma once
#include <cstdint>
#include <string>

#include "stage/base/Bytes.h"

namespace stage::files {

// One file held open, for reading here and there in it or for writing it piece by piece. Failures are
// Errors that name the path and the reason.
class OpenFile {
public:
    enum class For { reading, writing, writingSecrets, appending };

    // Writing starts with an empty file, of which others can read nothing if it is for secrets. The
    // folder must exist.
    OpenFile(std::string path, For use);
    ~OpenFile();
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    const std::string& path() const { return path_; }
    int64_t size() const;
    // Exactly so many bytes; fewer is an error.
    Bytes read(int64_t offset, int64_t size) const;
    void write(ByteView bytes);
    void cut(int64_t size);
    // Returns once the disk has it all.
    void sync();
    // The same for all files beside it on its file system.
    void syncAll();
    // Some file systems tell only now that a write has failed.
    void close();

private:
    [[noreturn]] void fail(int code) const;

    std::string path_;
    For use_;
    int handle_;
};

}  // namespace stage::files
