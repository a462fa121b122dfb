/*
 * Holds the player's settings in one record and sends single changes to the game server. Values
 * from the server come in through updateAll and updateSome, which send nothing back; set stores
 * the value first and then sends it.
 */
#include "core/Personality.h"

#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/WorldPort.h"

namespace core {

void Personality::updateAll(const Value& settings) {
    iData = settings.record() ? settings.record() : make<Record>();
    const List* keys = Texts::g["shortcut_keys"].list();
    if (!keys) return;
    for (const Value& key : *keys) {
        const std::string setting = "shortcut." + key.str();
        const Value& usual = Texts::g["shortcut_defaults"][key.view()];
        // A key stored with an empty text counts as having no function too. The default is set
        // only here and isn't sent.
        if (get(setting).empty() && !usual.str().empty()) iData->set(setting, usual);
    }
}

void Personality::updateSome(const Value& settings) {
    if (const Record* changes = settings.record())
        for (const Record::Entry& entry : *changes) iData->set(entry.key, entry.value);
}

void Personality::set(const std::string& key, const Value& value) {
    iData->set(key, value);
    GameLine::inst().client().sendRequest(CsKeys::QCMD_PERSONALITY, key, value);
}

std::string Personality::get(const std::string& key, const std::string& absent) const {
    return iData->str(key, absent);
}

int Personality::getInt(const std::string& key, int absent) const {
    const Value& value = iData->get(key);
    return value.isNothing() ? absent : value.integer();
}

// Only 1 is true, so a missing sound_off reads as 0 and the sound is on.
bool Personality::getBool(const std::string& key, bool absent) const { return getInt(key, absent) == 1; }

void Personality::setSoundOn2(bool on) {
    if (on == soundOn2()) return;
    set("sound2_off", on ? "0" : "1");
    WorldPort::inst().playEnvSound(on);
}

}  // namespace core
