#pragma once
#include <string>

namespace stage::files {

// A path as the system is given it. That would read one with a NUL only up to there, and so find another file; it gets
// the empty one instead, which names none.
inline std::string systemPath(const std::string& path) { return path.find('\0') == path.npos ? path : ""; }

}  // namespace stage::files
