#pragma once
#include <string>

namespace test {

// The folder of the build, in which art and practice world lie, and that of the sources.
std::string built();
std::string source();

}  // namespace test
