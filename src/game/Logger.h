#pragma once
#include <memory>
#include <string>

#include "game/LogFileWriter.h"

namespace game {

// The one log of a program: a dated file while logging is switched on, and the debug output while a
// debugger is attached. Types and severities tell the reader of the code what a line is about; they
// are not written.
class Logger {
public:
    enum Type { TYPE_GENERAL, TYPE_SOCKET, TYPE_RESOURCE };
    enum Severity { SEVERITY_DEBUG, SEVERITY_INFO, SEVERITY_ERROR };

    // Today's date goes into the file's name. Nothing is opened or switched on yet.
    static void init(int mode, const std::string& path);
    static bool opened() { return opened_; }
    static void setOpened(bool opened);
    // Whether a line goes anywhere, for callers to whom making it is work.
    static bool active() { return opened_ || traceEnabled_; }
    static void print(const std::string& message, Type type = TYPE_GENERAL, Severity severity = SEVERITY_INFO);

private:
    static void trace(const std::string& line);

    static inline std::unique_ptr<LogFileWriter> fileWriter_;
    static inline bool opened_ = false;
    static inline bool traceEnabled_ = true;
};

}  // namespace game
