#pragma once
#include <string>

#include "stage/base/Single.h"
#include "stage/base/Value.h"

namespace core {

using namespace stage;

// The player's settings, kept by the game server for each role: what is changed here is sent there at once.
// Values that came from the server are texts.
class Personality : public Object, public Single<Personality> {
public:
    // Takes the place of all settings. Keys of the keyboard that have no function get their usual one.
    void updateAll(const Value& settings);
    void updateSome(const Value& settings);
    const Ref<Record>& data() const { return iData; }

    void set(const std::string& key, const Value& value);
    std::string get(const std::string& key, const std::string& absent = {}) const;
    int getInt(const std::string& key, int absent = 0) const;
    bool getBool(const std::string& key, bool absent = false) const;

    bool soundOn() const { return !getBool("sound_off"); }
    void setSoundOn(bool on) { set("sound_off", on ? "0" : "1"); }
    // The ambient sound of the scenes.
    bool soundOn2() const { return !getBool("sound2_off"); }
    void setSoundOn2(bool on);
    bool shakeOn() const { return !getBool("shake_off"); }
    void setShakeOn(bool on) { set("shake_off", on ? "0" : "1"); }

private:
    friend class Single<Personality>;
    Personality() = default;

    Ref<Record> iData = make<Record>();
};

}  // namespace core
