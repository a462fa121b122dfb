#pragma once
#include <string>

#include "stage/files/Files.h"

namespace game {

using namespace stage;

// The address of a file that lies unpacked in a pack: "PACK-!!-OFFSET-SIZE/PATH". The path is only
// there to tell what kind of file it is.
struct PackAddress {
    std::string pack;
    int64_t offset = 0, size = 0;

    static bool is(std::string_view address) { return address.find("-!!-") != address.npos; }
    static PackAddress read(std::string_view address);
    std::string write(std::string_view path) const;
};

// Reads a local file or a range of a pack by its address. Ends in COMPLETE or an ErrorEvent, on a
// later tick; in none after close().
class FileReader : public EventDispatcher {
public:
    // At once means on the very next frame, however long the disk takes; pack ranges do not know it.
    void load(const std::string& address, bool atOnce = false);
    void close();
    Bytes& content() { return content_; }

private:
    void readNow();
    void onRead();
    void onFailed(ErrorEvent& event);

    std::string path_;
    Ref<files::Job> job_;
    Bytes content_;
};

}  // namespace game
