/*
 * Works on files by path, with std::filesystem for folders and names and with OpenFile and NewFile
 * for contents. Failures of the system become Errors through fail and check, except in the plain
 * questions, where they count as "no" or 0. Whole writes go into a draft that is renamed over the
 * target, while an append changes the file itself and is cut back if it fails. The two base
 * folders are one shared pair, asked of SDL at first use unless setFolders came before.
 */
#include "stage/files/Files.h"

#include <SDL.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <filesystem>
#include <system_error>

#include "stage/files/NewFile.h"
#include "stage/files/Percent.h"
#include "stage/files/systemPath.h"

namespace stage::files {

namespace fs = std::filesystem;

namespace {

struct Folders {
    std::string app, documents;
};

// SDL hands over a string that the caller has to free, or null, which becomes ".". Slashes at the
// end go, as callers add their own: "/opt/app/" becomes "/opt/app". A lone "/" stays.
std::string folderOf(char* given) {
    std::string folder = given ? given : ".";
    SDL_free(given);
    while (folder.size() > 1 && folder.back() == '/') folder.pop_back();
    return folder;
}

// Empty until the first question or setFolders. Setting again frees the old pair, so a reference
// from folders() must not be kept across that; the public getters return copies.
std::unique_ptr<Folders> chosen;

const Folders& folders() {
    if (!chosen) setFolders(folderOf(SDL_GetBasePath()), folderOf(SDL_GetPrefPath("", "velmor")));
    return *chosen;
}

// The default argument reads errno where fail is called, so that nothing which may change errno
// should come between the failed call and this.
[[noreturn]] void fail(const char* what, const std::string& path, int code = errno) {
    throw Error("cannot " + std::string(what) + " " + path + ": " + std::generic_category().message(code), code);
}

void check(const std::error_code& error, const char* what, const std::string& path) {
    if (error) fail(what, path, error.value());
}

// A bare name has no parent, and then there is nothing to make. Neither has the empty path that
// systemPath gives for a NUL; opening the file fails later instead.
void makeFolderFor(const std::string& path) {
    fs::path folder = fs::path(systemPath(path)).parent_path();
    if (!folder.empty()) makeFolder(folder.string());
}

}  // namespace

std::string appFolder() { return folders().app; }
std::string documentsFolder() { return folders().documents; }
void setFolders(std::string app, std::string documents) {
    chosen = std::make_unique<Folders>(Folders{std::move(app), std::move(documents)});
}

std::string localPath(std::string_view address) {
    bool ofApp = address.starts_with("app:/");
    if (!ofApp && !address.starts_with("file:/")) return "";
    std::string_view rest = address.substr(address.find('/'));
    // Cut before decoding, so that a "?" written as "%3F" stays part of the name.
    rest = rest.substr(0, rest.find_first_of("?#"));
    // "file://host/x" names a file of another device.
    if (!ofApp && rest.starts_with("//")) {
        rest.remove_prefix(2);
        if (rest.starts_with("localhost/")) rest.remove_prefix(9);
        if (!rest.starts_with("/")) return "";
    }
    // The checks below look at the decoded path, since "%00" and "%2e%2e" show only now what they
    // stand for. A ".." part could lead out of the app's folder.
    std::string path = percentDecode(rest);
    if (path.find('\0') != path.npos) return "";
    if (!ofApp) return path;
    for (const fs::path& part : fs::path(path))
        if (part == "..") return "";
    return appFolder() + path;
}

std::string addressOf(std::string_view path) { return "file://" + percentEncode(path, "/!$&'()*+,;=:@"); }

bool exists(const std::string& path) {
    std::error_code ignored;
    return fs::exists(systemPath(path), ignored);
}

bool isFolder(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(systemPath(path), ignored);
}

int64_t size(const std::string& path) {
    std::error_code error;
    auto bytes = fs::file_size(systemPath(path), error);
    return error ? 0 : static_cast<int64_t>(bytes);
}

// Size and contents come from the same open file, even if another one takes its name in between.
Bytes read(const std::string& path) {
    OpenFile file(path, OpenFile::For::reading);
    return file.read(0, file.size());
}

Bytes read(const std::string& path, int64_t offset, int64_t size) {
    return OpenFile(path, OpenFile::For::reading).read(offset, size);
}

void write(const std::string& path, ByteView bytes) {
    makeFolderFor(path);
    NewFile file(path);
    file.write(bytes);
    file.finish();
}

// The contents are synced before the rename, so that the name never stands for bytes which the
// disk does not have yet.
void writeStore(const std::string& path, ByteView bytes) {
    makeFolderFor(path);
    NewFile file(path, OpenFile::For::writingSecrets);
    file.write(bytes);
    file.sync();
    file.finish();
    // The new name, too, has to reach the disk.
    OpenFile(fs::path(path).parent_path().string(), OpenFile::For::reading).sync();
}

void append(const std::string& path, ByteView bytes) {
    makeFolderFor(path);
    OpenFile file(path, OpenFile::For::appending);
    // The length to go back to: if 40 bytes reach a file of 100 before the disk is full, it is cut
    // to 100 again.
    int64_t before = file.size();
    try {
        file.write(bytes);
    } catch (...) {
        // All or nothing, so that one may append the same again.
        file.cut(before);
        throw;
    }
    file.close();
}

void makeFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(systemPath(path), error);
    check(error, "make the folder", path);
}

void move(const std::string& from, const std::string& to) {
    if (::rename(systemPath(from).c_str(), systemPath(to).c_str()) == 0) return;
    // EXDEV means that the target lies on another file system, where rename cannot reach. Only
    // files are then copied; a folder fails.
    if (errno != EXDEV || isFolder(from)) fail("move", from + " to " + to);
    // The copy grows in a draft beside the target, so the target is replaced in one step here too.
    // The source goes last and is still there if anything before fails.
    NewFile copy(to);
    std::error_code error;
    // NewFile has already created the draft, so copying without overwrite_existing would fail.
    fs::copy_file(from, copy.draft(), fs::copy_options::overwrite_existing, error);
    check(error, "move", from + " to " + to);
    copy.finish();
    remove(from);
}

void remove(const std::string& path) {
    std::error_code error;
    fs::remove_all(systemPath(path), error);
    check(error, "delete", path);
}

void sync(const std::string& folder) { OpenFile(folder, OpenFile::For::reading).syncAll(); }

bool isStorageFault(int code) {
    constexpr int faults[] = {ENOSPC, EDQUOT, EFBIG, EROFS, EACCES, EPERM, EIO};
    return std::find(std::begin(faults), std::end(faults), code) != std::end(faults);
}

// Signal 0 sends nothing and only asks whether the process exists. EPERM means that it does but
// belongs to another user. Zero and negative numbers would address process groups.
bool isRunning(int process) { return process > 0 && (::kill(process, 0) == 0 || errno == EPERM); }

std::vector<std::string> list(const std::string& folder) {
    std::error_code error;
    std::vector<std::string> names;
    // The increment that takes an error code does not throw, so a failure halfway ends the loop
    // and check reports it with the folder's name.
    for (fs::directory_iterator entry(systemPath(folder), error), end; !error && entry != end; entry.increment(error))
        names.push_back(entry->path().filename().string());
    check(error, "list", folder);
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace stage::files
