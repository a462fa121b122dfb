/*
 * Makes a uniquely named folder under the system's temporary one and removes it with all its
 * contents on destruction, ignoring errors.
 */
#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

namespace test {

// An empty folder that goes away with the test.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string pattern = (std::filesystem::temp_directory_path() / "stage-XXXXXX").string();
        if (const char* made = mkdtemp(pattern.data())) path = made;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        if (!path.empty()) std::filesystem::remove_all(path, ignored);
    }
    // A copy would delete the folder while the other object still uses it.
    TemporaryFolder(const TemporaryFolder&) = delete;
    std::string operator/(const std::string& name) const { return path + "/" + name; }

    std::string path;
};

}  // namespace test
