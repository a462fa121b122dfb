#include "stage/files/NewFile.h"

#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <system_error>

namespace stage::files {

namespace {
// A name beside the target that no other writer uses at the same time.
std::string draftFor(const std::string& path) {
    static std::atomic<int> count{0};
    std::string name = ".new-" + std::to_string(::getpid()) + "-" + std::to_string(++count);
    return (std::filesystem::path(path).parent_path() / name).string();
}
}  // namespace

NewFile::NewFile(std::string path, OpenFile::For use) : path_(std::move(path)), draft_(draftFor(path_), use) {}

NewFile::~NewFile() {
    if (!finished_) ::unlink(draft().c_str());
}

void NewFile::finish() {
    draft_.close();
    if (::rename(draft().c_str(), path_.c_str()) != 0)
        throw Error("cannot write " + path_ + ": " + std::generic_category().message(errno), errno);
    finished_ = true;
}

}  // namespace stage::files
