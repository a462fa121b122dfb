/*
 * Brings in a scene's grid, thumbnail and first piece or archive, and swaps them in together once
 * nothing is outstanding. The same loader later carries single pieces, and arrival_ tells the two
 * apart: while it is set, items belong to the new scene, otherwise their ids are piece numbers. A
 * missing thumbnail or piece is logged and the scene completes without it, while a bad grid ends
 * the load with IO_ERROR.
 */
#include <algorithm>

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/world/DownloadManager.h"
#include "game/world/map/TileMap.h"

namespace game {

namespace {

// Thousands of views for the specks of a broken file would only be in the way.
constexpr int smallestPieceSide = 32;

void logFailure(const std::string& what) {
    Logger::print("load failed " + what, Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
}

// Errors of the network name the address themselves.
std::string failure(const std::string& url, const std::string& error) {
    return error.starts_with(url + ":") ? error : url + ":" + error;
}

// "maps/12" becomes "maps/thumb/12.jpg", and "12" becomes "thumb/12.jpg".
std::string thumbnailOf(const std::string& imagePath) {
    size_t name = imagePath.rfind('/') + 1;  // 0 without a folder
    return imagePath.substr(0, name) + "thumb/" + imagePath.substr(name) + ".jpg";
}

}  // namespace

void TileMap::load(const std::string& datPath, const std::string& imagePath, int flags) {
    stopLoading();
    // The scene is already there, so only the event is sent, a tick later and after load has
    // returned. The flags are not compared.
    if (complete_ && datPath == source_.datPath && imagePath == source_.imagePath)
        return Timers::inst().add(1, 1, {this, &TileMap::showAgain});

    Source source{datPath, imagePath, flags};
    arrival_ = std::make_unique<Arrival>(Arrival{source});
    if (!datPath.empty()) fetch(datPath + ".dat", "path");
    fetch(thumbnailOf(imagePath), "thumb");
    // A single picture is fetched by its path as given. Of loose pieces, number 0 comes first
    // because its size becomes that of all places.
    fetch(source.single() ? imagePath : imagePath + (source.zipped() ? ".zip" : "/0.jpg"), "piece");
}

void TileMap::fetch(const std::string& path, const std::string& id) {
    auto props = make<Record>();
    props->set(LoaderExt::SYNC_MODE, true);
    loader_->add(DownloadManager::inst().getURL(path), id, props);
}

// Whatever is still on its way will not be heard of again.
void TileMap::stopLoading() {
    Timers::inst().remove({this, &TileMap::showAgain});
    loader_->clear();
    // Must come before the arrival goes: onGridRead reads the source from it.
    if (arrival_) pathInfo_->cancelAsyncDecode();
    arrival_.reset();
    inFlight_.clear();
    // Pieces dropped on their way have to be asked for again, so the window is searched from its
    // start.
    nextPlace_ = 0;
}

void TileMap::showAgain() {
    switchImage(0);
    dispatch(make<MapEvent>(MapEvent::PATH_READY));
}

void TileMap::onLoaded(BulkItemEvent& event) {
    LoadingItem& item = *event.item;
    if (!arrival_) {
        // A piece that is larger than its place would cover others, and a few of them fill the memory.
        const Ref<Image> image = item.contentAs<Image>();
        if (image->width() > pieceWidth_ || image->height() > pieceHeight_) return onFailed(event);
        return takePiece(std::stoi(item.id()), image);
    }
    takeFile(item);
    completeIfDone();
}

void TileMap::takeFile(LoadingItem& item) {
    if (item.id() == "thumb") {
        arrival_->thumbnail = item.contentAs<Image>();
    } else if (item.id() == "path") {
        // Decoding overwrites the grid that the shown map uses. If this load is then broken off,
        // asking for the former map has to fetch it anew instead of taking the short way in load.
        complete_ = false;  // the grid of the shown map goes now
        pathInfo_->decodeAsync(std::move(item.contentAs<Blob>()->bytes), {this, &TileMap::onGridRead});
    } else if (arrival_->source.zipped()) {
        arrival_->archive = make<ZipBuffer>(std::move(item.contentAs<Blob>()->bytes));
        arrival_->archive->createNameIndex();
        if (!arrival_->archive->problem().empty()) logFailure(failure(item.url(), arrival_->archive->problem()));
    } else {
        arrival_->firstPiece = item.contentAs<Image>();
    }
}

// Only the grid cannot be done without.
void TileMap::onFailed(BulkItemEvent& event) {
    const LoadingItem& item = *event.item;
    if (!arrival_) {
        std::erase(inFlight_, std::stoi(item.id()));
        return logFailure(source_.imagePath + "/" + item.id() + ".jpg");
    }
    std::string text = failure(item.url(), item.error());
    if (item.id() == "path") return fail(text);
    logFailure(text);
    completeIfDone();
}

void TileMap::onGridRead(const std::string& error) {
    if (error.empty()) return completeIfDone();
    fail(failure(DownloadManager::inst().getURL(arrival_->source.datPath + ".dat"), error));
}

// Asked after each file and after the decoding, since either may finish last.
void TileMap::completeIfDone() {
    if (loader_->itemCount() == 0 && !pathInfo_->asyncDecoding()) complete();
}

void TileMap::complete() {
    // Taken out first, so that from here on the loader's items count as pieces and a listener of
    // PATH_READY finds no load in progress.
    auto arrived = std::move(arrival_);
    complete_ = true;
    source_ = arrived->source;
    archive_ = arrived->archive;
    thumbnail_ = arrived->thumbnail;
    // A thumbnail of 400 for a map of 8000 gives 0.05, and the view enlarges it 20 times.
    thumbnailScale_ = thumbnail_ ? static_cast<double>(thumbnail_->width()) / std::max(1, pathInfo_->mapWidth()) : 1;
    thumbnailView_->setImage(thumbnail_);
    thumbnailView_->setScaleX(1 / thumbnailScale_);
    thumbnailView_->setScaleY(1 / thumbnailScale_);

    pieces_.clear();
    tooManyPieces_ = false;
    pieceWidth_ = pieceHeight_ = usualPieceSide;
    Ref<Image> first = arrived->firstPiece;
    // If the first piece is missing or too small, the usual side is assumed and piece 0 is
    // requested like the others.
    if (first && std::min(first->width(), first->height()) >= smallestPieceSide) {
        pieces_[0] = first;
        pieceWidth_ = first->width();
        pieceHeight_ = first->height();
    }
    // Rounds up, so a partly filled last piece counts: 1300 pixels in pieces of 512 make 3
    // columns.
    columns_ = (pathInfo_->mapWidth() + pieceWidth_ - 1) / pieceWidth_;
    rows_ = (pathInfo_->mapHeight() + pieceHeight_ - 1) / pieceHeight_;
    image_ = 0;
    viewX_ = viewY_ = 0;
    // Needs the piece size, the counts and the view position set above.
    layOut();

    if (source_.single())
        Timers::inst().remove({this, &TileMap::frameScript});
    else
        Timers::inst().add(1, 0, {this, &TileMap::frameScript});
    dispatch(make<MapEvent>(MapEvent::PATH_READY));
}

// What is shown stays, but the next load begins from nothing.
void TileMap::fail(const std::string& text) {
    stopLoading();
    source_ = {};
    complete_ = false;
    // The grid may no longer fit the pieces shown, so no more are fetched by it.
    Timers::inst().remove({this, &TileMap::frameScript});
    logFailure(text);
    dispatch(make<MapEvent>(MapEvent::IO_ERROR, text));
}

}  // namespace game
