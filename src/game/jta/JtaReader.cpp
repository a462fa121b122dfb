/*
 * Fields are all read through take(), which checks the bounds before it moves the position, so a
 * failed take() leaves it unchanged.
 */
#include "game/jta/JtaReader.h"

#include <string>

#include "stage/base/Error.h"

namespace game {

ByteView JtaReader::take(int size) {
    if (size < 0 || static_cast<size_t>(size) > left()) throw Error("the animation data ends too early");
    ByteView taken = bytes_.subspan(position_, static_cast<size_t>(size));
    position_ += taken.size();
    return taken;
}

int JtaReader::counted(int count) {
    if (count < 0) throw Error("the animation data has a count of " + std::to_string(count));
    return count;
}

bool JtaReader::startsWithMark() {
    constexpr std::string_view mark = "oramo";
    // A 16-bit length of 5 precedes the letters. Data that ends within either throws instead of
    // giving false.
    return int16() == int(mark.size()) && textOf(take(int(mark.size()))) == mark;
}

}  // namespace game
