/*
 * Holds an exclusive flock on an open handle of the folder; closing the handle gives it up.
 */
#include "stage/files/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "stage/files/systemPath.h"

namespace stage::files {

std::unique_ptr<FolderLock> FolderLock::take(const std::string& folder) {
    std::unique_ptr<FolderLock> lock(
        new FolderLock(::open(systemPath(folder).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)));
    // LOCK_NB makes this return at once instead of waiting for the other holder.
    if (::flock(lock->handle_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return nullptr;
    return lock;
}

FolderLock::~FolderLock() {
    if (handle_ >= 0) ::close(handle_);
}

}  // namespace stage::files
