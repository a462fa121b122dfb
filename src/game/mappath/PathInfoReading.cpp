// Grid files: one zlib stream of a header and one or two planes of cells, row by row.
#include <zlib.h>

#include <limits>

#include "game/Timers.h"
#include "game/mappath/PathInfo.h"
#include "stage/loop/Clock.h"

namespace game {

namespace {

// Header reads the first 30 of these bytes, and the rest is unpacked and ignored.
constexpr size_t headerSize = 60;
constexpr int newestVersion = 3;
constexpr int mostCells = 1'000'000;  // a search without a way looks at all of them
constexpr int longestMapSide = 100'000;

// Gives what is asked for and no more, so that a small broken file cannot fill the memory.
class Unpacking {
public:
    // zlib reads from the packed bytes during later calls, so they must stay in place and
    // unchanged as long as this object lives.
    explicit Unpacking(ByteView packed) {
        if (inflateInit(&stream_) != Z_OK) throw Error("no memory to unpack a path grid");
        stream_.next_in = const_cast<Bytef*>(packed.data());
        stream_.avail_in = static_cast<uInt>(packed.size());
    }
    ~Unpacking() { inflateEnd(&stream_); }
    // A copy would end the same zlib stream a second time.
    Unpacking(const Unpacking&) = delete;

    Bytes take(size_t size) {
        Bytes bytes(size);
        stream_.next_out = bytes.data();
        stream_.avail_out = static_cast<uInt>(size);
        int result = inflate(&stream_, Z_NO_FLUSH);
        // Z_BUF_ERROR only says that no progress was possible; whether enough bytes came is
        // decided by what is left of the output.
        if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR) throw Error("a path grid is damaged");
        if (stream_.avail_out > 0) throw Error("a path grid ends too early");
        return bytes;
    }
    // The checksum comes at the end, behind whatever else there is. A grid has little else.
    void finish() {
        // Unpacks at most 4096 * 256 = 1048576 further bytes and throws them away. Z_STREAM_END
        // comes only after zlib has compared the checksum, so a return from here means that it
        // matched.
        constexpr uInt step = 4096, steps = 256;
        Bytef unused[step];
        for (uInt i = 0; i < steps; ++i) {
            stream_.next_out = unused;
            stream_.avail_out = step;
            const int result = inflate(&stream_, Z_NO_FLUSH);
            if (result == Z_STREAM_END) return;
            if (result == Z_BUF_ERROR) throw Error("a path grid ends too early");
            if (result != Z_OK) break;
        }
        throw Error("a path grid is damaged");
    }

private:
    z_stream stream_{};
};

struct Header {
    int32_t pathWidth, pathHeight, mapWidth, mapHeight, connectedY, version;
    int16_t baseX, baseY;
    int8_t cellWidth, cellHeight;

    explicit Header(const Bytes& bytes) {
        const uint8_t* next = bytes.data();
        auto read = [&](auto& field) {
            uint32_t number = 0;
            // The highest byte comes first: 0, 0, 1, 44 make 300. The cast to the field's own type
            // brings back the sign, so the two bytes 255, 254 make -2.
            for (size_t i = 0; i < sizeof field; ++i) number = number << 8 | *next++;
            field = static_cast<std::remove_reference_t<decltype(field)>>(number);
        };
        // The order of these reads is the order in the file.
        for (auto* field : {&pathWidth, &pathHeight, &mapWidth, &mapHeight, &connectedY, &version}) read(*field);
        read(baseX), read(baseY), read(cellWidth), read(cellHeight);

        auto within = [](int value, int most) { return value > 0 && value <= most; };
        if (version < 0 || version > newestVersion) throw Error("a path grid has an unknown version");
        // The sides are checked before they are multiplied, so the product is at most 4096 * 4096
        // = 16777216 and fits an int. A grid of 2000 by 600 passes the sides but fails the limit
        // of cells.
        if (!within(pathWidth, PathInfo::longestSide) || !within(pathHeight, PathInfo::longestSide) ||
            pathWidth * pathHeight > mostCells || !within(mapWidth, longestMapSide) ||
            !within(mapHeight, longestMapSide) || cellWidth < 0 || cellHeight < 0)
            throw Error("a path grid has impossible sizes");
    }

    int planes() const { return version == 0 ? 1 : 2; }
    // Version 0 has one byte for a cell, later versions two in each of two planes: 100 by 50 cells
    // take 5000 or 20000 bytes.
    size_t cellsSize() const { return static_cast<size_t>(pathWidth) * pathHeight * (version == 0 ? 1 : 4); }
};

// The upper four bits are the area, the lower four the code. Byte 62 is area 3 with code 14, which
// becomes value 3.
void readOldCell(PathValue& cell, uint8_t byte) {
    constexpr uint8_t outside = 15, blocked = 14;
    uint8_t code = byte & 15;
    cell.area = cell.realArea = byte >> 4;
    cell.tag = code == outside ? PathValue::OUTSIDE_TAG : 0;
    cell.value = code == outside ? PathValue::OUTSIDE : code == blocked ? 3 : code;
}

// Byte 26 gives tag 3 and value 2.
void split(uint8_t byte, uint8_t& tag, uint8_t& value) {
    tag = byte >> 3;
    value = byte & 7;
}

}  // namespace

// The state of one reading, which goOn() carries from tick to tick. The first three members are
// filled by position, and keeper is made from callback, so their order matters.
struct PathInfo::Reading {
    Bytes file;
    bool useFileCellSize;
    Delegate<void(const std::string&)> callback;
    Ref<Object> keeper = callback.keeper();

    Bytes cells;
    const uint8_t* next = nullptr;
    int version = 0, planes = 0, rowsRead = 0;  // the rows of both planes

    // Unpacks and checks the whole file before it touches the grid; only the rows are left for
    // later ticks.
    void begin(PathInfo& grid) {
        Unpacking unpacking(file);
        Header header(unpacking.take(headerSize));
        cells = unpacking.take(header.cellsSize());
        unpacking.finish();
        // Points into cells, which must not change from here on.
        next = cells.data();
        file.clear();
        version = header.version;
        planes = header.planes();

        // A file that gives just one of the two cell sizes counts as giving none, and gets both
        // defaults.
        bool sized = header.cellWidth != 0 && header.cellHeight != 0;
        if (useFileCellSize)
            grid.configCell(sized ? header.cellWidth : cfg_cellWidth, sized ? header.cellHeight : cfg_cellHeight);
        grid.allocMemory(header.pathWidth, header.pathHeight);
        grid.pathWidth_ = header.pathWidth;
        grid.pathHeight_ = header.pathHeight;
        grid.mapWidth_ = header.mapWidth;
        grid.mapHeight_ = header.mapHeight;
        grid.connectedY_ = header.connectedY;
        grid.basePoint_ = {header.baseX, header.baseY};
    }

    // True when the last row has been read.
    bool goOn(PathInfo& grid, double milliseconds) {
        double start = Clock::running();
        if (!next) begin(grid);
        const int rows = planes * grid.pathHeight_;
        while (rowsRead < rows) {
            // Rows are counted through both planes: with 50 rows, count 60 is row 10 of the second
            // plane.
            readRow((*grid.rows_)[rowsRead % grid.pathHeight_], grid.pathWidth_, rowsRead >= grid.pathHeight_);
            // The clock is asked after a row, so each call gets at least one row further even when
            // unpacking has used up the time.
            if (++rowsRead < rows && Clock::running() - start > milliseconds) return false;
        }
        return true;
    }

    void readRow(Row& row, int width, bool secondPlane) {
        for (int x = 0; x < width; ++x) {
            PathValue& cell = row[x];
            if (secondPlane) {
                // Version 1 has this byte too but makes no use of it; it must still be stepped
                // over, and realArea keeps the area from the first plane.
                uint8_t area = *next++;
                if (version > 1) cell.realArea = area;
                split(*next++, cell.projectionTag, cell.projectionValue);
                continue;
            }
            // Rows are used again, and an owner left from the last scene would let recover() put
            // an old value back.
            cell.env = 0;
            if (version == 0) {
                readOldCell(cell, *next++);
            } else {
                cell.area = cell.realArea = *next++;
                split(*next++, cell.tag, cell.value);
            }
        }
    }
};

PathInfo::PathInfo() { configCell(cfg_cellWidth, cfg_cellHeight); }
// Defined here because unique_ptr can destroy a Reading only where that type is complete.
PathInfo::~PathInfo() = default;

void PathInfo::decode(const Bytes& file, bool useFileCellSize) {
    // A reading still under way would otherwise write over this grid on a later tick.
    cancelAsyncDecode();
    try {
        // With endless time goOn() reads all rows in one call.
        Reading{file, useFileCellSize}.goOn(*this, std::numeric_limits<double>::infinity());
    } catch (const Error&) {
        clear();
        throw;
    }
}

void PathInfo::decodeAsync(Bytes file, const Delegate<void(const std::string&)>& callback, bool useFileCellSize) {
    // Replaces a reading under way, whose callback is then not called.
    reading_.reset(new Reading{std::move(file), useFileCellSize, callback});
    Timers::inst().add(1, 0, {this, &PathInfo::readOn});
}

void PathInfo::cancelAsyncDecode() {
    if (!reading_) return;
    reading_.reset();
    Timers::inst().remove({this, &PathInfo::readOn});
}

void PathInfo::readOn() {
    std::string error;
    try {
        // Returns without a new timer, since the one from decodeAsync() goes on until
        // cancelAsyncDecode() removes it.
        if (!reading_->goOn(*this, cfg_decodeBatchTime)) return;
    } catch (const Error& wrong) {
        error = wrong.what();
        clear();
    }
    // Both are copied because cancelAsyncDecode() destroys the reading. That has to happen before
    // the call, so that the callback finds asyncDecoding() false and may start the next reading at
    // once.
    auto callback = reading_->callback;
    Ref<Object> keeper = reading_->keeper;
    cancelAsyncDecode();
    callback(error);
}

}  // namespace game
