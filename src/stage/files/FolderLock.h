#pragma once
#include <memory>
#include <string>

namespace stage::files {

// A folder that one program changes at a time. The lock ends with this object or with the process, however that ends.
class FolderLock {
public:
    // Null while another one has it. Where the device knows no locks everybody gets one.
    static std::unique_ptr<FolderLock> take(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    explicit FolderLock(int handle) : handle_(handle) {}
    const int handle_;
};

}  // namespace stage::files
