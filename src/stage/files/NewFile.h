#pragma once
#include "stage/files/OpenFile.h"

namespace stage::files {

// A file that is written piece by piece under another name and takes its place only when it is whole.
// Until then what stood there stays; letting go of this leaves nothing behind.
class NewFile {
public:
    // The folder must exist.
    explicit NewFile(std::string path, OpenFile::For use = OpenFile::For::writing);
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    // Where it is until it is finished.
    const std::string& draft() const { return draft_.path(); }
    void write(ByteView bytes) { draft_.write(bytes); }
    void sync() { draft_.sync(); }
    void finish();

private:
    std::string path_;
    OpenFile draft_;
    bool finished_ = false;
};

// Deletes what programs have left of files that they could not finish: those in the folder, or in all below it, too.
void clearDrafts(const std::string& folder, bool deep = false);

}  // namespace stage::files
