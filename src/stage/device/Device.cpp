/*
 * Answers questions about the host from SDL and POSIX calls and passes requests on to SDL, the
 * loop or another program, behind one replaceable instance. Width and height come from a shared
 * helper that prefers the stage to the display. An address for the browser is checked, escaped and
 * handed to a spawned process, whose record is freed by callbacks on the loop's libuv handle, so
 * that loop has to keep running.
 */
#include "stage/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <uv.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <map>
#include <string_view>

#include "stage/base/Error.h"
#include "stage/base/Utf.h"
#include "stage/display/Stage.h"
#include "stage/loop/Loop.h"

namespace stage {

namespace {

// The reference lives on the heap and is not deleted, so destructors that run at exit can still
// reach the device. The first call makes the default one, even when it comes from use().
Ref<Device>& current() {
    static auto& device = *new Ref<Device>(make<Device>());
    return device;
}

void report(const std::string& text) {
    Loop::inst().guard([&] { throw Error(text); });
}

struct Size {
    int width, height;
};

Size screenSize() {
    const Stage& stage = Stage::inst();
    if (stage.stageWidth() > 0) return {stage.stageWidth(), stage.stageHeight()};
    SDL_DisplayMode mode;
    if (SDL_GetDesktopDisplayMode(0, &mode) == 0) return {mode.w, mode.h};
    return {1280, 720};
}

bool isWebAddress(std::string_view address) {
    for (std::string_view scheme : {"http://", "https://"}) {
        if (address.size() > scheme.size() && utf::lower(address.substr(0, scheme.size())) == scheme)
            return std::none_of(address.begin(), address.end(), [](char c) { return static_cast<uint8_t>(c) < 0x20; });
    }
    return false;
}

// What addresses should hold only in encoded form; the programs that are handed them differ in care.
std::string encoded(std::string_view address) {
    std::string text;
    for (char c : address) {
        auto byte = static_cast<uint8_t>(c);
        // A percent sign passes, so escapes already in the address are not escaped twice.
        if (byte > ' ' && byte < 0x7f && std::string_view("\"'`$\\<>{}|^").find(c) == std::string_view::npos) {
            text += c;
            continue;
        }
        constexpr char digits[] = "0123456789ABCDEF";
        // A space, 0x20, becomes "%20"; the UTF-8 bytes C3 A9 become "%C3%A9".
        text += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return text;
}

// Starts the program without a shell and leaves it to itself.
int startProgram(std::vector<std::string> arguments) {
    // These point into the strings of the by-value parameter, which outlive the uv_spawn call; the
    // list must end in null.
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);

    uv_process_options_t options{};
    options.file = pointers[0];
    options.args = pointers.data();
    options.flags = UV_PROCESS_DETACHED;
    // libuv uses the handle until its close callback runs, so the delete waits for that.
    options.exit_cb = [](uv_process_t* process, int64_t, int) {
        uv_close(reinterpret_cast<uv_handle_t*>(process),
                 [](uv_handle_t* handle) { delete reinterpret_cast<uv_process_t*>(handle); });
    };
    auto* process = new uv_process_t{};
    int failure = uv_spawn(Loop::inst().uv(), process, &options);
    // Even a failed spawn leaves an initialised handle that must be closed, so it takes the same
    // way out.
    if (failure) options.exit_cb(process, 0, 0);
    return failure;
}

}  // namespace

Device& Device::inst() { return *current(); }
void Device::use(Ref<Device> device) { current() = std::move(device); }

std::string Device::systemName() {
    utsname system;
    if (uname(&system) != 0) return SDL_GetPlatform();
    return std::string(system.sysname) + " " + system.release;
}

std::string Device::runtimeType() { return "Desktop"; }

// "Linux" alone is not enough, since Android's kernel reports that name too; there runtimeType()
// decides.
bool Device::desktop() {
    const std::string system = utf::lower(systemName().substr(0, 3));
    return system == "win" || system == "mac" || (system == "lin" && runtimeType() == "Desktop");
}

std::string Device::runtimeVersion() {
    SDL_version version;
    SDL_GetVersion(&version);
    return "SDL " + std::to_string(version.major) + "." + std::to_string(version.minor) + "." +
           std::to_string(version.patch);
}

std::string Device::language() {
    SDL_Locale* wanted = SDL_GetPreferredLocales();
    std::string name = "en";
    // The most preferred language comes first. "zh" with "CN" gives "zh-CN", while a one-letter
    // name such as "C" leaves "en".
    if (wanted && wanted->language && std::string_view(wanted->language).size() >= 2) {
        name = wanted->language;
        if (wanted->country) name += std::string("-") + wanted->country;
    }
    SDL_free(wanted);
    return name;
}

bool Device::debugger() {
    std::ifstream status("/proc/self/status");
    // The kernel writes 0 when nothing traces this process, so a digit from 1 to 9 means a tracer.
    // Without the file the answer is false.
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("TracerPid:")) return line.find_first_of("123456789") != std::string::npos;
    return false;
}

// The build sets both, since each store wants an id of its own.
std::string Device::appId() { return APP_ID; }
std::string Device::appVersion() { return APP_VERSION; }

int Device::screenWidth() { return screenSize().width; }
int Device::screenHeight() { return screenSize().height; }

int Device::screenDensity() {
    float density = 0;
    return SDL_GetDisplayDPI(0, &density, nullptr, nullptr) == 0 && density >= 1
               ? static_cast<int>(std::lround(density))
               : 96;
}

std::vector<NetworkInterface> Device::networkInterfaces() {
    // Listed once for each of its addresses.
    std::map<std::string, bool> active;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return {};
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        if (each->ifa_flags & IFF_LOOPBACK) continue;
        // A new name starts as false, and one address that is up and running makes the interface
        // active.
        bool& up = active[each->ifa_name];
        up = up || (each->ifa_addr && (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING));
    }
    freeifaddrs(first);

    std::vector<NetworkInterface> found;
    for (const auto& [name, up] : active) {
        bool mobile = name.starts_with("ww") || name.starts_with("rmnet");
        found.push_back({mobile ? "mobile" : "wifi", up});
    }
    return found;
}

void Device::keepAwake(bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

void Device::turnToLandscape() { SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight"); }

void Device::exit(int code) { Loop::inst().quit(code); }

void Device::openAddress(const std::string& address) {
    // Queries may hold what belongs into no log.
    std::string shown = address.substr(0, std::min<size_t>(address.find('?'), 200));
    if (!isWebAddress(address)) return report("not opened, since it is no web address: " + shown);
    if (int failure = startProgram({"xdg-open", encoded(address)}))
        report("no browser could be started for " + shown + ": " + uv_strerror(failure));
}

void Device::openIntent(const std::string& address) { report("this device knows no intents: " + address); }

}  // namespace stage
