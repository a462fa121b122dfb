/*
 * Turns grids drawn as text into the packed binary form that PathInfo decodes. gridFile() writes a
 * header of fixed length and then two planes of two-byte cells, and packs the whole with zlib;
 * gridOf() feeds the result straight to a PathInfo.
 */
#include "support/PathGrids.h"

#include <zlib.h>

namespace test {

using namespace game;

namespace {

// Highest byte first: the value 300 in 2 bytes becomes 1, 44.
void put(Bytes& bytes, int value, int size) {
    for (int shift = 8 * (size - 1); shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(value >> shift));
}

// The value takes the low three bits and the tag those above, so a value must stay below 8: tag 2
// with value 3 gives 19.
void putTagged(Bytes& bytes, uint8_t area, int tag, int value) {
    bytes.push_back(area);
    bytes.push_back(static_cast<uint8_t>(tag * 8 + value));
}

void putCell(Bytes& bytes, char look) {
    switch (look) {
        case '.':
            return putTagged(bytes, 1, 0, 0);
        case '#':
            return putTagged(bytes, 1, 0, 3);
        case 'p':
            return putTagged(bytes, 1, PathValue::PASSABLE_TAG, 3);
        case 'b':
            return putTagged(bytes, 2, 0, 0);
        case '7':
            return putTagged(bytes, 1, PathValue::OUTSIDE_TAG, 7);
        default:
            return putTagged(bytes, 1, 0, look - '0');
    }
}

}  // namespace

Bytes packed(const Bytes& bytes) {
    uLongf size = compressBound(bytes.size());
    Bytes result(size);
    compress(result.data(), &size, bytes.data(), bytes.size());
    result.resize(size);
    return result;
}

// Needs at least one row, and rows of equal length, since the width is read from the first. 60
// rows give connectedY 30 and a picture of 30 * 40 = 1200 by 29 * 20 = 580 pixels.
Bytes gridFile(const GridRows& rows, Cell basePoint) {
    const int width = static_cast<int>(rows[0].size()), height = static_cast<int>(rows.size());
    const int connectedY = height / 2;
    Bytes bytes;
    for (int field :
         {width, height, std::max(1, connectedY) * 40, std::max(1, height - 1 - connectedY) * 20, connectedY, 3})
        put(bytes, field, 4);
    put(bytes, basePoint.x, 2);
    put(bytes, basePoint.y, 2);
    // The fields fill 28 bytes; zeros pad the header to 60, where the cells begin.
    bytes.resize(60);
    for (const std::string& row : rows)
        for (char look : row) putCell(bytes, look);
    // The second plane: the area again, and as projection what the cell is itself.
    for (const std::string& row : rows)
        for (char look : row) putCell(bytes, look);
    return packed(bytes);
}

Ref<PathInfo> gridOf(const GridRows& rows, Cell basePoint) {
    auto grid = make<PathInfo>();
    grid->decode(gridFile(rows, basePoint));
    return grid;
}

}  // namespace test
