#pragma once
#include <string>

#include "stage/base/Bytes.h"

namespace game {

// Whether the maker has signed the bytes, by the key of the build's settings.
bool isSigned(stage::ByteView bytes, stage::ByteView signature);

// A file of program code that was downloaded, ready to be loaded. An Error when it is missing, when the signature
// beside it ("NAME.sig") is not that of these bytes, or when it was built for another stage.
stage::Bytes readCode(const std::string& path);

}  // namespace game
