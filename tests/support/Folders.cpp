#include "support/Folders.h"

// The only file that knows them, so that compilers' caches serve every checkout.
namespace test {

std::string built() { return BUILD_DIR; }
std::string source() { return SOURCE_DIR; }

}  // namespace test
