#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/event/EventDispatcher.h"

// The files of the device. Paths are absolute, and one with a NUL names no file; failures are Errors that name the path
// and the reason.
namespace stage::files {

// The folder that was installed with the program (read only), and the one in which it may write.
std::string appFolder();
std::string documentsFolder();
void setFolders(std::string app, std::string documents);

// Addresses: "app:/x" is a file of the app's folder, "file:///x" any file; their characters outside
// of ASCII and blanks are percent-encoded. localPath gives "" for an address that names no file.
std::string localPath(std::string_view address);
std::string addressOf(std::string_view path);

bool exists(const std::string& path);
bool isFolder(const std::string& path);
// 0 for what does not exist.
int64_t size(const std::string& path);
Bytes read(const std::string& path);
// Exactly `size` bytes from `offset`; fewer is an error.
Bytes read(const std::string& path, int64_t offset, int64_t size);
// Missing folders on the way are made by both. A write replaces the file in one step, so that a
// crash leaves the old or the new one.
void write(const std::string& path, ByteView bytes);
void append(const std::string& path, ByteView bytes);
// For the stores: a write that has reached the disk when it returns, of a file that only its owner
// can read.
void writeStore(const std::string& path, ByteView bytes);
void makeFolder(const std::string& path);
// Replaces a file that stands there.
void move(const std::string& from, const std::string& to);
// Also whole folders; what does not exist is no failure.
void remove(const std::string& path);
// The names in a folder, in order.
std::vector<std::string> list(const std::string& folder);

// Returns once the disk has all that was written so far to the file system on which the folder lies.
void sync(const std::string& folder);
// Whether an Error's code says that the storage can't be written to: it is full, broken, or closed to us.
bool isStorageFault(int code);

// Whether a process of that number is at work, as the names of temporary files tell whose they are.
bool isRunning(int process);

// The same work on a worker thread. Ends in exactly one COMPLETE or ERROR, and in none after close().
// One piece of work at a time: what is asked for while busy is an Error.
class Job : public EventDispatcher {
public:
    void read(std::string path);
    void read(std::string path, int64_t offset, int64_t size);
    void write(std::string path, Bytes bytes);
    void append(std::string path, Bytes bytes);
    // A write that has begun is still done.
    void close();
    bool busy() const { return ticket_ != nullptr; }
    // What was read.
    Bytes& bytes() { return bytes_; }

private:
    void begin(std::function<Bytes()> work);
    Bytes bytes_;
    std::shared_ptr<bool> ticket_;
};

}  // namespace stage::files
