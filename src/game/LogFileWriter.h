#pragma once
#include <fstream>
#include <string>

namespace game {

// Appends lines to one file, which stays open between them.
class LogFileWriter {
public:
    explicit LogFileWriter(std::string path) : path_(std::move(path)) {}

    // Makes the file when it is missing; an Error when it cannot be written.
    void open();
    void close() { stream_.close(); }
    bool opened() const { return stream_.is_open(); }
    void print(const std::string& line);

private:
    std::string path_;
    std::ofstream stream_;
};

}  // namespace game
