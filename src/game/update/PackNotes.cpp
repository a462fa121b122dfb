/*
 * Keeps a JSON file that says for each pack name which pack the file of that name is. expect()
 * writes the note before a download begins, and has() later trusts a file only if its note matches
 * the pack asked for. Each call reads the notes afresh, so nothing is held in memory between
 * calls.
 */
#include "game/update/PackNotes.h"

#include "game/json/JSONrev.h"
#include "game/update/PackInstaller.h"
#include "game/update/UpdatePlan.h"
#include "stage/files/Files.h"

namespace game {

namespace {

// The space at the end keeps a kind from matching a longer one that begins with the same letters.
std::string kindOf(const Record& pack) {
    const std::string kind = versionKindOf(pack);
    return (kind.empty() ? APP_VER : kind) + " ";
}

// The notes are a file, and may say anything.
bool isPackName(std::string_view name) { return !name.empty() && packNameOf(std::string(name)) == name; }

// Its kind, version and place on the server. The same pack may come from other hosts, and with keys that change.
std::string noteOf(const Record& pack) {
    std::string place = pack.str("url");
    place = place.substr(0, place.find_first_of("?#"));
    // Cuts scheme and host, so that a path such as /a/b.zip is left; an address without a path
    // leaves nothing.
    if (const size_t host = place.find("://"); host != place.npos)
        place.erase(0, std::min(place.find('/', host + 3), place.size()));
    return kindOf(pack) + pack.str("ver") + " " + place;
}

}  // namespace

bool PackNotes::has(const Record& pack) const {
    const std::string name = packNameOf(pack.str("url"));
    return files::size(folder_ + "/" + name) > 0 && PackInstaller::readFile(path())[name].str() == noteOf(pack);
}

void PackNotes::expect(const Record& pack) const {
    const std::string name = packNameOf(pack.str("url")), note = noteOf(pack);
    if (name.empty()) throw Error("a pack has no name of its own: " + pack.str("url"));  // it would be the whole folder
    const Value known = PackInstaller::readFile(path());
    // The same pack is expected again, so what has been fetched of it stays.
    if (known[name].str() == note) return;
    auto notes = make<Record>();
    if (known.record())
        for (const auto& [other, what] : *known.record()) {
            if (!isPackName(other.view())) continue;
            if (what.str().starts_with(kindOf(pack)))
                remove(std::string(other.view()));
            else
                notes->set(other, what);
        }
    // The old file goes before the new note is written; the other way round, a crash between them
    // would let the old file pass for the new pack.
    remove(name);
    notes->set(name, note);
    files::write(path(), bytesOf(JSONrev::encode(notes)));
}

void PackNotes::forget(const std::string& kind) const {
    const Value known = PackInstaller::readFile(path());
    if (!known.record()) return;
    // The notes themselves stay, since has() also asks for the file.
    for (const auto& [name, what] : *known.record())
        if (what.str().starts_with(kind + " ") && isPackName(name.view())) remove(std::string(name.view()));
}

void PackNotes::remove(const std::string& name) const {
    files::remove(folder_ + "/" + name);
    files::remove(folder_ + "/" + name + ".tmp");
}

}  // namespace game
