/*
 * Wraps a file descriptor and turns failed system calls into Errors with their errno. Reads and
 * writes loop over partial results and interruptions by signals, so they do the whole piece or
 * throw. close() reports a failure, while the destructor closes silently what is still open.
 */
#include "stage/files/OpenFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>
#include <utility>

#include "stage/files/systemPath.h"

namespace stage::files {

OpenFile::OpenFile(std::string path, For use) : path_(std::move(path)), use_(use) {
    int flags = use == For::reading     ? O_RDONLY
                : use == For::appending ? O_WRONLY | O_CREAT | O_APPEND
                                        : O_WRONLY | O_CREAT | O_TRUNC;
    // O_CLOEXEC keeps the handle from programs started later. The permissions count only when the
    // file is created; an existing one keeps its own.
    handle_ = ::open(systemPath(path_).c_str(), flags | O_CLOEXEC, use == For::writingSecrets ? 0600 : 0666);
    if (handle_ < 0) fail(errno);
}

OpenFile::~OpenFile() {
    if (handle_ >= 0) ::close(handle_);
}

void OpenFile::fail(int code) const {
    throw Error((use_ == For::reading ? "cannot read " : "cannot write ") + path_ + ": " +
                    std::generic_category().message(code),
                code);
}

int64_t OpenFile::size() const {
    struct stat about;
    if (::fstat(handle_, &about) != 0) fail(errno);
    // A folder can be opened for reading, which syncing it needs, but its size means nothing to a
    // reader.
    if (S_ISDIR(about.st_mode)) fail(EISDIR);
    return about.st_size;
}

Bytes OpenFile::read(int64_t offset, int64_t size) const {
    // What lies beyond the end is refused before memory is taken for it. Short reads need no look.
    if (offset < 0 || size < 0 || (size > 4096 && size > this->size() - offset))
        throw Error("cannot read " + path_ + ": it has no " + std::to_string(size) + " bytes from " +
                    std::to_string(offset));
    Bytes bytes(static_cast<size_t>(size));
    for (size_t done = 0; done < bytes.size();) {
        ssize_t part = ::pread(handle_, bytes.data() + done, bytes.size() - done, offset + static_cast<int64_t>(done));
        if (part < 0 && errno == EINTR) continue;
        if (part < 0) fail(errno);
        if (part == 0) throw Error("cannot read " + path_ + ": it ends too early");
        done += static_cast<size_t>(part);
    }
    return bytes;
}

void OpenFile::write(ByteView bytes) {
    while (!bytes.empty()) {
        ssize_t part = ::write(handle_, bytes.data(), bytes.size());
        if (part < 0 && errno == EINTR) continue;
        if (part < 0) fail(errno);
        bytes = bytes.subspan(static_cast<size_t>(part));
    }
}

void OpenFile::cut(int64_t size) {
    if (::ftruncate(handle_, size) != 0) fail(errno);
}

void OpenFile::sync() {
    if (::fsync(handle_) != 0) fail(errno);
}

void OpenFile::syncAll() {
    if (::syncfs(handle_) != 0) fail(errno);
}

void OpenFile::close() {
    // The handle is forgotten even if closing fails. Otherwise the destructor would close the
    // number again, which may belong to another file by then.
    if (::close(std::exchange(handle_, -1)) != 0) fail(errno);
}

}  // namespace stage::files
