#pragma once
#include "stage/base/Bytes.h"

namespace stage {

// The samples of a sound as the mixer plays them.
namespace samples {
constexpr int rate = 44100, channels = 2, frameSize = channels * sizeof(int16_t);
}

constexpr size_t mostSoundBytes = 64 << 20;  // in a file

// Those in the bytes of an MP3, Ogg Vorbis or WAV file. An Error for what is none, or would take much memory however
// small the file is. Worker threads may use it.
Bytes readSound(ByteView file);

}  // namespace stage
