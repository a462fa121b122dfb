/*
 * Shows the part of a large tiled picture that is in view and fetches its pieces as the view
 * moves. A fixed table of slots lies in a container that shifts by less than a piece; beyond that,
 * topLeft_ changes and the slots get other images. The window pairs each slot with a piece
 * relative to topLeft_, from the centre outward, and nextPlace_ walks along it as the timer asks
 * for what is missing. Whatever changes the canvas, the scale or the piece size has to go through
 * layOut, which rebuilds slots and window.
 */
#include "game/world/map/TileMap.h"

#include <algorithm>
#include <cmath>

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/world/DownloadManager.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {

constexpr int mostConnections = 3, mostInFlight = 4;
constexpr size_t largestPiece = 4 << 20;  // as a file; usual ones have less than 100 KB

// The cells of a table from its centre outward: up, right, down and left, and on in longer and longer arms.
std::vector<Cell> spiral(int columns, int rows) {
    // Arms are 1, 1, 2, 2, 3, 3... steps long, and steps outside the table are walked but not
    // kept. A table of 3 x 2 starts at (1,1) and goes on with (1,0), (2,0), (2,1), (0,1), (0,0).
    constexpr Cell ways[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    std::vector<Cell> cells;
    const size_t all = static_cast<size_t>(columns) * rows;
    if (all == 0) return cells;
    Cell at{columns / 2, rows / 2};
    cells.push_back(at);
    for (int arm = 0; cells.size() < all; ++arm)
        for (int step = 0; step <= arm / 2; ++step) {
            at = {at.x + ways[arm % 4].x, at.y + ways[arm % 4].y};
            if (at.x >= 0 && at.x < columns && at.y >= 0 && at.y < rows) cells.push_back(at);
        }
    return cells;
}

// One more than fits, since the view may begin inside a piece: 1000 pixels over pieces of 512 need
// 3, as a view from 511 touches pieces 0, 1 and 2.
int piecesAcross(double length, int piece) { return whole(std::ceil(length / piece)) + 1; }

}  // namespace

TileMap::TileMap() = default;
TileMap::~TileMap() = default;

void TileMap::onMade() {
    setInsideTakesPointer(false);
    container_ = make<Container>();
    thumbnailView_ = make<Bitmap>(nullptr, true);
    add(container_);
    loader_ = make<BulkLoader>(mostConnections);
    loader_->listen(BulkItemEvent::ITEM_COMPLETE, {this, &TileMap::onLoaded});
    loader_->listen(BulkItemEvent::ITEM_ERROR, {this, &TileMap::onFailed});
}

void TileMap::create(bool /*floating*/) {
    dispose();
    setScale(1);
}

void TileMap::dispose() {
    stopLoading();
    Timers::inst().remove({this, &TileMap::frameScript});
    source_ = {};
    complete_ = false;
    archive_ = nullptr;
    thumbnail_ = nullptr;
    thumbnailView_->setImage(nullptr);
    pieces_.clear();
    // With no columns the window comes out empty, so the layOut below leaves nothing to show or
    // fetch.
    columns_ = rows_ = 0;
    layOut();
}

void TileMap::setSize(int width, int height) {
    if (width == givenWidth_ && height == givenHeight_) return;
    givenWidth_ = width;
    givenHeight_ = height;
    layOut();
}

void TileMap::setScale(double scale) {
    scale_ = scale;
    container_->setScaleX(scale);
    container_->setScaleY(scale);
    layOut();
}

void TileMap::layOut() {
    if (givenWidth_ <= 0 || givenHeight_ <= 0) return;
    slotColumns_ = piecesAcross(canvasWidth(), pieceWidth_);
    slotRows_ = piecesAcross(canvasHeight(), pieceHeight_);
    slots_.clear();
    window_.clear();
    container_->removeAll();
    // Added before the slots, so that it lies beneath them and shows through where a slot has no
    // image.
    container_->add(thumbnailView_);
    for (int row = 0; row < slotRows_; ++row)
        for (int column = 0; column < slotColumns_; ++column) {
            slots_.push_back(make<Bitmap>());
            slots_.back()->setPosition(column * pieceWidth_, row * pieceHeight_);
            container_->add(slots_.back());
        }
    // Before a grid has been read there is no map size to plan with. Otherwise the new, empty
    // slots are filled at once from the pieces in memory.
    if (pathInfo_->pathWidth() > 0) planWindow();
}

void TileMap::planWindow() {
    auto centred = [this](double canvas, int map) {
        return map < canvas ? std::floor((canvas - map) / 2) * scale_ : 0;
    };
    displayOffset_ = {centred(canvasWidth(), pathInfo_->mapWidth()), centred(canvasHeight(), pathInfo_->mapHeight())};
    for (Cell cell : spiral(std::min(slotColumns_, columns_), std::min(slotRows_, rows_)))
        window_.push_back({cell.y * slotColumns_ + cell.x, cell.y * columns_ + cell.x});
    nextPlace_ = 0;
    setViewPos(viewX_, viewY_);
}

void TileMap::setViewPos(double x, double y) {
    viewX_ = whole(x);
    viewY_ = whole(y);
    int column = viewX_ / pieceWidth_, row = viewY_ / pieceHeight_;
    int topLeft = row * columns_ + column;
    // Another corner means other pieces in every place, so the search for missing ones starts
    // again at the centre.
    if (topLeft != topLeft_) nextPlace_ = 0;
    topLeft_ = topLeft;
    // At x = 1300 with pieces of 512 the corner is column 2 and the container moves left by the
    // remaining 276, times the scale. The thumbnail goes back by 1024 inside it and so stays
    // aligned with the pieces.
    container_->setPosition(displayOffset_.x - viewX_ % pieceWidth_ * scale_,
                            displayOffset_.y - viewY_ % pieceHeight_ * scale_);
    thumbnailView_->setPosition(-column * pieceWidth_, -row * pieceHeight_);
    showPieces();
}

void TileMap::showPieces() {
    if (source_.single()) {
        for (const Ref<Bitmap>& slot : slots_) slot->setImage(pieces_[0]);
        return;
    }
    for (const Place& place : window_) {
        int piece = topLeft_ + place.piece;
        if (piece < 0 || piece >= columns_ * rows_) continue;
        auto loaded = pieces_.find(piece);
        if (loaded != pieces_.end())
            slots_[place.slot]->setImage(loaded->second);
        else if (thumbnail_)
            slots_[place.slot]->setImage(nullptr);
    }
    hideCoveredThumbnail();
}

// Drawing a whole screen that nobody sees would cost as much as one that is seen.
void TileMap::hideCoveredThumbnail() {
    thumbnailView_->setVisible(!std::all_of(window_.begin(), window_.end(), [this](const Place& place) {
        return topLeft_ + place.piece >= columns_ * rows_ || slots_[place.slot]->image();
    }));
}

void TileMap::switchImage(int index) {
    if (index == image_) return;
    image_ = index;
    pieces_.clear();
    // Clearing the loader here would drop the files of that map, and completeIfDone would not be
    // reached through them.
    if (arrival_) return;  // the loader is busy with the next map, which starts with image 0
    loader_->clear();
    inFlight_.clear();
    nextPlace_ = 0;
    setViewPos(viewX_, viewY_);
}

// One piece a tick, so that the game stays smooth while one walks.
void TileMap::frameScript() {
    if (arrival_) return;
    if (tooManyPieces_) forgetFarPieces();
    while (inFlight_.size() < mostInFlight && nextPlace_ < window_.size()) {
        int piece = topLeft_ + window_[nextPlace_++].piece;
        // Places whose piece is loaded or on its way are passed over within the same tick; only a
        // real request ends the loop.
        bool known = pieces_.contains(piece) || std::find(inFlight_.begin(), inFlight_.end(), piece) != inFlight_.end();
        if (piece >= 0 && piece < columns_ * rows_ && !known) return loadPiece(piece);
    }
}

// The item's id is the bare piece number, which onLoaded and onFailed turn back into an int. Bytes
// found in the archive travel with the item as its raw content.
void TileMap::loadPiece(int piece) {
    std::string name = std::to_string(piece) + ".jpg";
    std::string folder = source_.imagePath + (image_ == 0 ? "" : "-" + std::to_string(image_)) + "/";
    auto props = make<Record>();
    if (const ZipEntry* entry = archive_ ? archive_->getEntryByName(name) : nullptr) {
        Bytes bytes;
        try {
            bytes = archive_->getEntryData(*entry, largestPiece);
        } catch (const Error&) {
            // Nothing is no picture: the loader will say so.
        }
        props->set(LoaderExt::RAW_CONTENT, make<Blob>(std::move(bytes)));
    }
    inFlight_.push_back(piece);
    loader_->add(DownloadManager::inst().getURL(folder + name), std::to_string(piece), props);
}

void TileMap::takePiece(int piece, const Ref<Image>& image) {
    std::erase(inFlight_, piece);
    pieces_[piece] = image;
    // With 3 x 3 slots the 26th piece sets the flag; the sweep itself waits for the next tick.
    if (static_cast<int>(pieces_.size()) > (slotColumns_ + 2) * (slotRows_ + 2)) tooManyPieces_ = true;
    for (const Place& place : window_)
        if (topLeft_ + place.piece == piece) slots_[place.slot]->setImage(image);
    hideCoveredThumbnail();
}

void TileMap::forgetFarPieces() {
    tooManyPieces_ = false;
    // With the corner in column 5, 3 slot columns and a level of 2, columns 3 to 10 stay.
    int left = topLeft_ % columns_ - keepPiecesLevel_;
    int top = whole(static_cast<double>(topLeft_) / columns_ - keepPiecesLevel_);
    int right = left + slotColumns_ + 2 * keepPiecesLevel_, bottom = top + slotRows_ + 2 * keepPiecesLevel_;
    std::erase_if(pieces_, [&](const auto& piece) {
        int column = piece.first % columns_, row = piece.first / columns_;
        return column < left || column > right || row < top || row > bottom;
    });
}

// A thumbnail 400 wide for a map of 8000 has scale 0.05, so a request for 0.1 doubles it to 800.
// Without a thumbnail the result is a single pixel and the offset stays as it was.
Ref<Image> TileMap::createThumbnail(double scale, Point& offset) {
    if (!thumbnail_) return make<Image>(1, 1);
    offset = {};
    if (scale == 0 || scale == thumbnailScale_) return thumbnail_;
    double ratio = scale / thumbnailScale_;
    auto scaled =
        make<Image>(std::max(1, whole(thumbnail_->width() * ratio)), std::max(1, whole(thumbnail_->height() * ratio)));
    scaled->draw(*thumbnail_, {.matrix = {.a = ratio, .d = ratio}, .smoothing = true});
    return scaled;
}

}  // namespace game
