/*
 * Tests the log file: its dated name, the form of its lines and when it is written at all. The
 * clock is virtual, so the date and the milliseconds in front of each line are known beforehand.
 */
#include "game/Logger.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "stage/loop/Clock.h"

using namespace game;
namespace fs = std::filesystem;

namespace {
struct TheLog : testing::Test {
    TheLog() {
        // The file name holds a date, which must not depend on the time zone of the machine.
        setenv("TZ", "UTC", 1);
        stage::Clock::makeVirtual(1735689600000.0 + 4 * 86400000.0);  // 5 January 2025
        fs::create_directories(folder);
    }
    ~TheLog() override { fs::remove_all(folder); }
    // Binary mode keeps the \r\n that the tests compare.
    std::string content(const char* name) {
        std::ifstream file(folder / name, std::ios::binary);
        return (std::ostringstream() << file.rdbuf()).str();
    }
    fs::path folder = fs::temp_directory_path() / ("log-test-" + std::to_string(getpid()));
};
}  // namespace

TEST_F(TheLog, WritesADatedFileWhileItIsSwitchedOn) {
    Logger::init(1, (folder / "log.txt").string());
    Logger::print("off");
    EXPECT_TRUE(fs::is_empty(folder));
    stage::Clock::advance(1234);
    Logger::setOpened(true);
    // Switching on creates nothing; the first line printed does.
    EXPECT_TRUE(fs::is_empty(folder));
    Logger::print("x", Logger::TYPE_SOCKET, Logger::SEVERITY_ERROR);
    Logger::setOpened(false);
    Logger::print("off");
    Logger::setOpened(true);
    stage::Clock::advance(1);
    Logger::print("你好");
    // The number is the milliseconds since init(). Switching off and on again appends to the same
    // file, and type and severity leave no trace in the line.
    EXPECT_EQ(content("log-2025-1-5.txt"), "1234:x\r\n1235:你好\r\n");
}

TEST_F(TheLog, SwitchesItselfOffWhenItCannotWrite) {
    Logger::init(1, (folder / "missing" / "logfile").string());
    Logger::setOpened(true);
    Logger::print("lost");
    // The failed line is lost for good. The log stays off until it is switched on again, even once
    // the folder is there.
    EXPECT_FALSE(Logger::opened());
    fs::create_directories(folder / "missing");
    Logger::setOpened(true);
    Logger::print("kept");
    EXPECT_EQ(content("missing/logfile-2025-1-5"), "0:kept\r\n");
}
