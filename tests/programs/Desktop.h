#pragma once
#include <sys/types.h>

#include <optional>
#include <string>

#include "stage/draw/Image.h"
#include "support/TemporaryFolder.h"

namespace test {

// A command of the shell that runs beside the test, and at most as long as this lives.
class Process {
public:
    explicit Process(const std::string& command);
    ~Process();
    Process(const Process&) = delete;

    // As the system does when it shuts down; to a window that is the same as being closed.
    void askToEnd();
    // Its exit code once it has ended, 128 and more when a signal did that.
    std::optional<int> result();

private:
    pid_t id_;
    std::optional<int> result_;
};

// A display of 1280 × 720 with mouse and keyboard, and the home of a user who has nothing yet.
class Desktop {
public:
    Desktop();

    // The command that runs a program there, knowing nothing of whoever runs the test.
    std::string command(const std::string& program) const;
    void click(stage::Point place) const;
    void type(const std::string& text) const;
    stage::Ref<stage::Image> picture() const;

    const TemporaryFolder home;

private:
    void act(const std::string& action) const;

    const TemporaryFolder files_;
    Process server_;
    std::string display_;
};

}  // namespace test
