#pragma once
#include "stage/base/Bytes.h"

namespace game {

// The contents of a zlib stream, the form of the data files. Damaged ones are an Error, and so are
// those that hold more than `limit` bytes. What follows the stream does not matter.
stage::Bytes inflated(stage::ByteView packed, size_t limit);

}  // namespace game
