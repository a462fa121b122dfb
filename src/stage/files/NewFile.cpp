/*
 * Builds a file as a draft in the target's folder and renames it over the target in finish(); the
 * destructor deletes a draft that never got so far. The process number in a draft's name lets
 * clearDrafts spare those whose writer still runs.
 */
#include "stage/files/NewFile.h"

#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <system_error>

#include "stage/base/Numbers.h"
#include "stage/files/Files.h"
#include "stage/files/systemPath.h"

namespace stage::files {

namespace {
// A name beside the target that no other writer uses at the same time.
constexpr std::string_view draftMark = ".new-";

// The draft has to be in the same folder, since rename works only within one file system. The
// third draft of process 812 is ".new-812-3"; the count is atomic because worker threads write
// too.
std::string draftFor(const std::string& path) {
    static std::atomic<int> count{0};
    std::string name = std::string(draftMark) + std::to_string(::getpid()) + "-" + std::to_string(++count);
    return (std::filesystem::path(path).parent_path() / name).string();
}
}  // namespace

// draft_ is made from path_, so path_ must stay declared before it.
NewFile::NewFile(std::string path, OpenFile::For use) : path_(std::move(path)), draft_(draftFor(path_), use) {}

NewFile::~NewFile() {
    if (!finished_) ::unlink(draft().c_str());
}

void NewFile::finish() {
    // Closing may report a failed write, and that has to throw before the old file is replaced.
    draft_.close();
    if (::rename(draft().c_str(), systemPath(path_).c_str()) != 0)
        throw Error("cannot write " + path_ + ": " + std::generic_category().message(errno), errno);
    finished_ = true;
}

template <class Walk>
static void clearDraftsIn(const std::string& folder) {
    std::error_code error;
    for (Walk entry(systemPath(folder), error), end; !error && entry != end; entry.increment(error)) {
        const std::string name = entry->path().filename().string();
        if (!name.starts_with(draftMark)) continue;
        if (isRunning(static_cast<int>(leadingWhole(name.substr(draftMark.size()))))) continue;
        ::unlink(entry->path().c_str());
    }
}

void clearDrafts(const std::string& folder, bool deep) {
    if (deep)
        clearDraftsIn<std::filesystem::recursive_directory_iterator>(folder);
    else
        clearDraftsIn<std::filesystem::directory_iterator>(folder);
}

}  // namespace stage::files
