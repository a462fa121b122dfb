/*
 * Sends each line, prefixed with the running clock, to stderr while tracing is on and to a dated
 * file while logging is opened. init() only prepares the writer; the file is opened by the first
 * print() that needs it.
 */
#include "game/Logger.h"

#include <cstdio>
#include <ctime>

#include "stage/base/Error.h"
#include "stage/device/Device.h"
#include "stage/loop/Clock.h"

namespace game {

namespace {
std::string dated(const std::string& path) {
    auto now = static_cast<std::time_t>(stage::Clock::wall() / 1000);
    std::tm day = *std::localtime(&now);
    std::string date = "-" + std::to_string(day.tm_year + 1900) + "-" + std::to_string(day.tm_mon + 1) + "-" +
                       std::to_string(day.tm_mday);
    // "game.log" becomes "game-Y-M-D.log", with month and day unpadded. Without a dot rfind()
    // gives npos, and min() puts the date at the end.
    return std::string(path).insert(std::min(path.rfind('.'), path.size()), date);
}
}  // namespace

void Logger::init(int, const std::string& path) {
    traceEnabled_ = stage::Device::inst().debugger();
    fileWriter_ = std::make_unique<LogFileWriter>(dated(path));
}

void Logger::setOpened(bool opened) {
    if (opened == opened_) return;
    opened_ = opened;
    // The writer itself is kept, so switching on again appends to the same file.
    if (!opened && fileWriter_) fileWriter_->close();
}

void Logger::print(const std::string& message, Type, Severity) {
    if (!active()) return;
    std::string line = std::to_string(static_cast<long long>(stage::Clock::running())) + ":" + message;
    if (traceEnabled_) trace(line);
    if (!opened_ || !fileWriter_) return;
    try {
        if (!fileWriter_->opened()) fileWriter_->open();
        fileWriter_->print(line);
    } catch (const stage::Error& error) {
        trace(error.what());
        // One failure stops file logging until setOpened(true), so that later lines don't each
        // retry.
        opened_ = false;
    }
}

void Logger::trace(const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); }

}  // namespace game
