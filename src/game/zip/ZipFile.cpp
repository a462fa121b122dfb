/*
 * Each open() gives a source with a file of its own, open as long as the source lives; a path that
 * cannot be opened fails here.
 */
#include "game/zip/ZipFile.h"

#include "stage/files/OpenFile.h"

namespace game {

std::unique_ptr<ZipReader::Source> ZipFile::open() const {
    struct FileSource : Source {
        explicit FileSource(const std::string& path) : file(path, stage::files::OpenFile::For::reading) {}
        int64_t size() override { return file.size(); }
        stage::Bytes read(int64_t offset, int64_t size) override { return file.read(offset, size); }
        stage::files::OpenFile file;
    };
    return std::make_unique<FileSource>(file_);
}

}  // namespace game
