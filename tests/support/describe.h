#pragma once
#include <string>

#include "stage/base/Bytes.h"
#include "stage/base/Value.h"

namespace test {

// A value in one line, keys in their order: {a:1,b:["x",true]}.
std::string describe(const stage::Value& value);

// Bytes written out by hand: "00 0A 'text' 01".
stage::Bytes bytes(std::string_view written);
std::string hex(stage::ByteView bytes);

}  // namespace test
