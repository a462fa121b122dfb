#pragma once
#include <functional>

#include "stage/base/Bytes.h"

namespace stage {

// Decodes an Ogg Vorbis file. libvorbisfile would do so, too, but leaves no time to look at the code books.
struct VorbisFile {
    // What follows has so many channels and samples a second; it may change within a file.
    std::function<void(int channels, long rate)> onFormat;
    // Some samples of 16 bits, one after the other for each channel.
    std::function<void(ByteView)> onSamples;

    // A part that is broken ends it: what came before can be heard.
    void read(ByteView file) const;
};

}  // namespace stage
