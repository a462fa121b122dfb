#include "game/LogFileWriter.h"

#include <cerrno>
#include <cstring>

#include "stage/base/Error.h"

namespace game {

void LogFileWriter::open() {
    close();
    stream_.clear();
    stream_.open(path_, std::ios::app | std::ios::binary);
    if (!opened()) throw stage::Error(path_ + ": " + std::strerror(errno), errno);
}

// Each line reaches the file at once: the one before a crash is the one that is looked for.
void LogFileWriter::print(const std::string& line) {
    if (opened()) stream_ << line << "\r\n" << std::flush;
}

}  // namespace game
