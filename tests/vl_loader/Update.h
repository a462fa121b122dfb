#pragma once
#include <map>
#include <string>

#include "support/TemporaryFolder.h"

namespace test {

// An update from 1 to 2 as packs, with signed program code, and a client's folders where 1 is installed.
class Update {
public:
    Update();

    // The file of a pack: "lib", "def", "res0".
    std::string pack(const std::string& name) const { return folder / (name + "_v2.zip"); }
    // Unpacks version 1 as if it had come long ago, and forgets everything else.
    void installOld();
    std::string data() const { return folder / "documents/velmor"; }

    // 1 or 2 when all files of the pack are of that version, 0 when they are of both; an Error when one is neither.
    int installed(const std::string& name) const;

    TemporaryFolder folder;

private:
    using Files = std::map<std::string, std::string>;  // by their paths below "res"
    std::map<std::string, Files> packs_[2];
};

// Signs a file as the maker does.
void sign(const std::string& path);

}  // namespace test
