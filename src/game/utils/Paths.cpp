/*
 * Judges paths by their text alone, without a look at the disk. Both checks cut the path at its
 * slashes and refuse it at the first bad segment. isResourcePath tests twice, the path as written
 * and then decoded, and both forms must pass.
 */
#include "game/utils/Paths.h"

#include "stage/files/Percent.h"

namespace game {

namespace {
template <class Test>
bool anySegment(std::string_view path, Test test) {
    while (true) {
        size_t slash = path.find('/');
        if (test(path.substr(0, slash))) return true;
        // The last segment has been tested by now, too: "a/" yields "a" and then an empty one,
        // which staysInside refuses and isPackedName accepts.
        if (slash == std::string_view::npos) return false;
        path.remove_prefix(slash + 1);
    }
}

bool staysInside(std::string_view path) {
    using namespace std::string_view_literals;
    return path.find_first_of("\\:\0"sv) == path.npos && path.find("-!!-") == path.npos &&
           !anySegment(path, [](auto segment) {
               segment = segment.substr(0, segment.find_first_of("?#"));  // where a server sees the path end
               return segment.empty() || segment == "." || segment == "..";
           });
}
}  // namespace

// Servers read "%2e%2e" as "..".
bool isResourcePath(std::string_view path) { return staysInside(path) && staysInside(stage::percentDecode(path)); }

bool isPackedName(std::string_view name) {
    // A colon in second place counts as a drive: "c:x" is refused, "ab:x" is not.
    bool drive = name.size() > 1 && name[1] == ':';
    return !name.empty() && name[0] != '/' && !drive && name.find('\0') == name.npos &&
           !anySegment(name, [](auto segment) { return segment == ".."; });
}

}  // namespace game
