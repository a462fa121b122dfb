/*
 * Runs programs on a display of their own and lets a test click, type and look at the picture. A
 * Process forks a shell command and ends it when destroyed. Desktop keeps Xvfb as such a process,
 * and its constructor returns only once the display's number is known, since command() needs that
 * for the environment. Mouse and keys go through xdotool, started by the same command(), while
 * picture() reads the file in which the server keeps its screen.
 */
#include "programs/Desktop.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>

#include "stage/files/Files.h"
#include "support/Wait.h"

namespace test {

using namespace stage;

Process::Process(const std::string& command) {
    // With exec the program takes the shell's place, so id_ is its own process and signals reach
    // it directly.
    const std::string line = "exec " + command;
    id_ = fork();
    if (id_ < 0) throw Error("no process for " + command);
    if (id_ > 0) return;
    prctl(PR_SET_PDEATHSIG, SIGTERM);  // also when the test crashes
    execl("/bin/sh", "sh", "-c", line.c_str(), nullptr);
    _exit(127);
}

Process::~Process() {
    askToEnd();
    if (waitFor([this] { return result().has_value(); })) return;
    kill(id_, SIGKILL);
    waitpid(id_, nullptr, 0);
}

void Process::askToEnd() {
    if (!result()) kill(id_, SIGTERM);
}

std::optional<int> Process::result() {
    int status = 0;
    // A process can be waited for only once, so the result is kept. Ended by SIGTERM, which is 15,
    // it gives 128 + 15 = 143.
    if (!result_ && waitpid(id_, &status, WNOHANG) == id_)
        result_ = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    return result_;
}

namespace {
constexpr int width = 1280, height = 720;
}

// The server takes a number that is free, and tells it when it is ready.
Desktop::Desktop()
    : server_("Xvfb -screen 0 1280x720x24 -nocursor -noreset -nolisten tcp -fbdir '" + files_.path +
              "' -displayfd 3 3>'" + files_ / "number" + "'") {
    const auto ready = [this] {
        // The number may be read half written; only the newline shows that it is complete.
        if (files::exists(files_ / "number")) display_ = textOf(files::read(files_ / "number"));
        return display_.ends_with('\n');
    };
    // A slow start is waited for as long as the server lives.
    while (!waitFor(ready))
        if (server_.result()) throw Error("Xvfb does not start");
    display_.pop_back();
}

std::string Desktop::command(const std::string& program) const {
    return "env -i PATH=\"$PATH\" HOME='" + home.path + "' DISPLAY=:" + display_ +
           " SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy ASAN_OPTIONS=detect_leaks=0 " + program;
}

void Desktop::act(const std::string& action) const {
    if (std::system(command("xdotool " + action).c_str()) != 0) throw Error("xdotool can't " + action);
}

void Desktop::click(Point place) const {
    act("mousemove " + std::to_string(int(place.x)) + " " + std::to_string(int(place.y)) + " click 1");
}

void Desktop::type(const std::string& text) const { act("type '" + text + "'"); }

// The server's file ends in the pixels.
Ref<Image> Desktop::picture() const {
    const Bytes file = files::read(files_ / "Xvfb_screen0");
    std::vector<uint32_t> pixels(width * height);
    // These are the last 1280 * 720 * 4 = 3686400 bytes, whatever the length of the header before
    // them.
    const ByteView last = ByteView(file).last(pixels.size() * sizeof(uint32_t));
    std::memcpy(pixels.data(), last.data(), last.size());
    auto picture = make<Image>(width, height);
    // The top byte is set to make each pixel opaque: 0x00336699 becomes 0xFF336699.
    for (int i = 0; i < width * height; ++i) picture->setPixel(i % width, i / width, pixels[i] | 0xFF000000);
    return picture;
}

}  // namespace test
