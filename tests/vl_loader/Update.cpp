/*
 * Makes two versions of three packs in memory, with version 1 at index 0, and zips the second for
 * a server to offer. installOld lays version 1 out with a matching resver.db, and installed
 * compares what lies on disk with both versions in memory. The code files are signed before they
 * go into the packs, so the signature travels as one more file of "lib".
 */
#include "vl_loader/Update.h"

#include <cstdlib>

#include "stage/files/Files.h"
#include "support/Folders.h"

namespace test {

using namespace stage;

namespace {

// The same size and seed give the same bytes, so versions differ only through their seeds; the
// uint32_t arithmetic wraps by design.
std::string noise(size_t size, uint32_t seed) {
    std::string text(size, '\0');
    for (char& byte : text) byte = static_cast<char>((seed = seed * 1664525 + 1013904223) >> 24);
    return text;
}

std::string contents(const std::string& path) { return std::string(textOf(files::read(path))); }

void run(const std::string& command) {
    if (std::system(command.c_str()) != 0) throw Error("failed: " + command);
}

}  // namespace

void sign(const std::string& path) {
    // With leak detection on, a leak in the signer would end it with an error code, which run
    // turns into an exception.
    run("ASAN_OPTIONS=detect_leaks=0 '" + built() + "/signer' '" + built() + "/practice_key.pem' '" + path + "'");
}

Update::Update() {
    for (int version : {1, 2}) {
        auto& packs = packs_[version - 1];
        const std::string code = folder / "code";
        files::write(code, files::read(built() + "/modules/game" + std::to_string(version) + ".so"));
        sign(code);
        packs["lib"] = {{"lib/Cloudmere", contents(code)},
                        {"lib/Cloudmere.sig", contents(code + ".sig")},
                        {"lib/login.art", noise(300'000, version)}};
        packs["def"] = {{"data/defs.o", noise(50'000, 10 + version)}, {"data/more.o", noise(50'000, 20 + version)}};
        // Seeds differ by version, so file 0 uses 101 and 102; file 50 makes unpacking last
        // longer.
        for (uint32_t i = 0; i < 100; ++i)
            packs["res0"]["img/" + std::to_string(i)] = noise(i == 50 ? 3'500'000 : 30'000, 100 * (i + 1) + version);
    }
    for (const auto& [name, contained] : packs_[1]) {
        const std::string from = folder / ("packing/" + name);
        for (const auto& [path, text] : contained) files::write(from + "/" + path, bytesOf(text));
        // Zipping from inside the folder keeps the paths in the pack relative to "res".
        run("cd '" + from + "' && zip -qr1 '" + pack(name) + "' .");
    }
}

void Update::installOld() {
    files::remove(folder / "documents");
    for (const auto& [name, contained] : packs_[0])
        for (const auto& [path, text] : contained) files::write(data() + "/res/" + path, bytesOf(text));
    files::write(data() + "/resver.db", bytesOf(R"({"lib_ver":1,"def_ver":1,"plvl0":1,"plvl35":0})"));
}

int Update::installed(const std::string& name) const {
    bool found[] = {false, false};
    for (const auto& [path, old] : packs_[0].at(name)) {
        const std::string now = contents(data() + "/res/" + path);
        const bool isNew = now == packs_[1].at(name).at(path);
        if (!isNew && now != old) throw Error(path + " is neither the old nor the new file");
        // Index 0 notes an old file and 1 a new one, so both set means a mixture and gives 0.
        found[isNew] = true;
    }
    return found[0] && found[1] ? 0 : found[1] ? 2 : 1;
}

}  // namespace test
