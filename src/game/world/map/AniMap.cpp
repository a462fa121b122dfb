/*
 * Shows a map as one looping animation and reads its path grid beside it. A load starts two tracks
 * that don't wait for each other: the loader brings the grid, which ends in PATH_READY or
 * IO_ERROR, while a timer looks at the animation each tick and reports IMAGE_READY once its
 * standing action can be drawn. The timer runs on until dispose, as it also draws and advances the
 * frames.
 */
#include "game/world/map/AniMap.h"

#include <algorithm>

#include "game/Logger.h"
#include "game/Timers.h"
#include "game/world/DownloadManager.h"
#include "game/world/JtBitmap.h"
#include "stage/base/Numbers.h"

namespace game {

AniMap::AniMap() = default;
AniMap::~AniMap() = default;

void AniMap::onMade() {
    MapBase::onMade();
    iPlaySettings = make<PlaySettings>();
    iAnimation = make<JtBitmap>(iPlaySettings);
    iAnimation->setAllowEmpty(false);
    iContainer->add(iAnimation);
    loader_ = make<BulkLoader>(1);
    loader_->listen(BulkItemEvent::ITEM_COMPLETE, {this, &AniMap::onGridLoaded});
    loader_->listen(BulkItemEvent::ITEM_ERROR, {this, &AniMap::onGridFailed});
}

void AniMap::create(bool floating) {
    MapBase::create(floating);
    iPlaySettings->reset();
    imageReady_ = false;
}

void AniMap::dispose() {
    stopGrid();
    iAnimation->unload();
    Timers::inst().remove({this, &AniMap::frameScript});
}

// Also takes back a PATH_READY that is still waiting for its tick, so that an earlier load can't
// announce itself during the next one.
void AniMap::stopGrid() {
    loader_->clear();
    Timers::inst().remove({this, &AniMap::tellPathReady});
}

void AniMap::load(const std::string& datPath, const std::string& imagePath, int /*flags*/) {
    stopGrid();
    // Without a grid file the event still comes a tick later, after load has returned, and not
    // from within the call.
    if (datPath.empty())
        Timers::inst().add(1, 1, {this, &AniMap::tellPathReady});
    else
        loader_->add(DownloadManager::inst().getURL(datPath + ".dat"), "path");
    imageReady_ = false;
    iAnimation->setSource(imagePath);
    iAnimation->load();
    Timers::inst().add(1, 0, {this, &AniMap::frameScript});
}

void AniMap::onGridLoaded(BulkItemEvent& event) {
    PathInfo& grid = *pathInfo();
    try {
        grid.decode(event.item->contentAs<Blob>()->bytes);
    } catch (const Error& error) {
        return fail(event.item->id(), error.what());
    }
    iBaseOffset = grid.getRealPosition(grid.basePoint());
    // A floating map is its own canvas and takes its size from the grid; any other keeps the size
    // its owner gave and is only centred anew.
    if (iFloating)
        setSize(grid.mapWidth(), grid.mapHeight());
    else
        updateDisplayOffset();
    tellPathReady();
}

void AniMap::onGridFailed(BulkItemEvent& event) { fail(event.item->id(), event.item->error()); }

void AniMap::fail(const std::string& id, const std::string& error) {
    Logger::print("load failed " + id + ": " + error, Logger::TYPE_RESOURCE, Logger::SEVERITY_ERROR);
    dispatch(make<MapEvent>(MapEvent::IO_ERROR, id));
}

void AniMap::tellPathReady() { dispatch(make<MapEvent>(MapEvent::PATH_READY)); }

void AniMap::frameScript() {
    const ActionData* standing = iAnimation->getAction(AniDef::STAND);
    if (!imageReady_ && standing && standing->ready) {
        imageReady_ = true;
        // Set before the event and before the first draw below, so both already have the suggested
        // direction.
        iPlaySettings->direction = standing->getSuggestedDir();
        dispatch(make<MapEvent>(MapEvent::IMAGE_READY));
    }
    iAnimation->draw();
    iAnimation->nextFrame();
}

// Uses the first frame of direction 1 and leaves the offset untouched when there is none. A frame
// of 300 x 200 at (-150, -100) in scale 0.5 gives an image of 150 x 100 and the offset (-75, -50).
Ref<Image> AniMap::createThumbnail(double scale, Point& offset) {
    const ActionData* standing = iAnimation->getAction(AniDef::STAND);
    const FrameData* frame = standing ? standing->getFrame(1, 0) : nullptr;
    if (!frame || !frame->img) return {};
    offset = {frame->rect.x, frame->rect.y};
    if (scale == 0) return frame->img;
    offset = {offset.x * scale, offset.y * scale};
    auto scaled =
        make<Image>(std::max(1, whole(frame->img->width() * scale)), std::max(1, whole(frame->img->height() * scale)));
    scaled->draw(*frame->img, {.matrix = {.a = scale, .d = scale}, .smoothing = true});
    return scaled;
}

}  // namespace game
