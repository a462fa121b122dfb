#pragma once
#include <string>
#include <vector>

#include "stage/base/Object.h"

namespace stage {

struct NetworkInterface {
    std::string name;  // the kind of link: "mobile" where data may cost money, otherwise "wifi", also by cable
    bool active;
};

// What the client knows about the device it runs on, and what it may ask of it. Tests and the
// practice world put one of their own in its place.
class Device : public Object {
public:
    static Device& inst();
    static void use(Ref<Device> device);

    virtual std::string systemName();   // "Linux ...", "Windows ...", "Android ...", "iPhone OS ..."
    virtual std::string runtimeType();  // "Desktop" or "Mobile"
    // A window on a desk, and not a whole screen in a hand.
    bool desktop();
    virtual std::string runtimeVersion();
    virtual std::string language();  // "zh-CN"
    virtual bool debugger();

    virtual std::string appId();
    virtual std::string appVersion();  // "a.b.c"

    // What the client has to draw on: the window, once it is open, otherwise the whole screen.
    virtual int screenWidth();
    virtual int screenHeight();
    virtual int screenDensity();  // dots an inch

    virtual std::vector<NetworkInterface> networkInterfaces();

    virtual void keepAwake(bool on);
    // Asks for the wide way of holding it again, after pages of others have turned the screen.
    virtual void turnToLandscape();
    // Ends the program after the events in hand.
    virtual void exit(int code);
    // Opens an http or https address outside of the game; anything else is refused and logged.
    virtual void openAddress(const std::string& address);
    // Hands an "intent:" address to another app of an Android device. Elsewhere it is logged.
    virtual void openIntent(const std::string& address);
};

}  // namespace stage
