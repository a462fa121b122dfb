#pragma once
#include <string>

#include "stage/base/Value.h"

namespace game {

using namespace stage;

// What the packs in the data folder are, whole or begun: a new version may have the file name of the old one, which
// must neither be installed in its place nor go on as its beginning. Packs are those of an UpdatePlan.
class PackNotes {
public:
    explicit PackNotes(std::string dataFolder) : folder_(std::move(dataFolder)) {}

    // Whether the whole pack lies there.
    bool has(const Record& pack) const;
    // Before it is fetched: older packs of its kind go, and what has its name but is another one. An Error when that
    // fails.
    void expect(const Record& pack) const;

    // Deletes all packs of that kind of the version record, whole or not.
    void forget(const std::string& kind) const;

private:
    std::string path() const { return folder_ + "/packs.db"; }
    void remove(const std::string& name) const;
    const std::string folder_;
};

}  // namespace game
