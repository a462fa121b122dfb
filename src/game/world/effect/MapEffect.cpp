/*
 * Plays an effect from an animation or from a symbol of an asset file, and can let it wander.
 * create() sets the look and the range, setPlaying() starts loading and the timer, and frameStep()
 * then drives everything. Wandering waits for ready_, which onAssetLoaded() sets for an asset and
 * playAnimation() for an animation. From then on pauses and walks along line_ alternate.
 */
#include "game/world/effect/MapEffect.h"

#include <algorithm>
#include <cmath>

#include "game/Timers.h"
#include "game/loader/LoaderExt.h"
#include "game/mappath/UtilsDir.h"
#include "game/utils/UtilsStr.h"
#include "game/world/DownloadManager.h"
#include "game/world/JtBitmap.h"
#include "game/world/effect/EffectLook.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"

namespace game {

MapEffect::MapEffect() = default;
MapEffect::~MapEffect() = default;

void MapEffect::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    inner_ = make<Container>();
    add(inner_);
    settings_ = make<PlaySettings>();
    // The animation is made on settings_, so action, direction and frame are steered from here.
    animation_ = make<JtBitmap>(settings_);
    loader_ = make<LoaderExt>();
    loader_->listen(Event::COMPLETE, {this, &MapEffect::onAssetLoaded});
}

void MapEffect::create(const std::string& source, const Record& record) {
    source_ = source;
    ready_ = false;
    isAsset_ = UtilsStr::getFileExt(source) == "art";
    if (!isAsset_) {
        settings_->reset();
        animation_->setSource(source);
        inner_->add(animation_);
    }
    setAlpha(record.num("alpha", 1));
    inner_->setBlend(blendOf(record.get("blend_mode")));
    inner_->setFilters(colorFilters(record.get("color")));
    inner_->setScaleX(record.num("scale", 1));
    inner_->setScaleY(record.num("scale", 1));
    inner_->setRotation(record.num("rotation"));
    readRange(record);
}

void MapEffect::readRange(const Record& record) {
    const Value& range = record.get("range");
    rangeWidth_ = range[0].num();
    rangeHeight_ = range[1].num();
    // Without a range both sizes are 0 and the effect stays at its origin.
    inner_->setPosition(Chance::next() * rangeWidth_, Chance::next() * rangeHeight_);
    pauseSeconds_ = record.integer("interval");
    // The first tick after loading brings this to 0 and so starts the first walk.
    pause_ = 1;
    line_.reset();
    double speed = range.list() ? record.num("speed", 1) : 0;
    // Slow effects move less often, fast ones further: speed 0.25 gives a move every 4 ticks with
    // step 1, speed 2.5 one every tick with step 3.
    moveInterval_ = speed > 0 ? whole(std::ceil(1 / speed)) : 0;
    moveTicks_ = 0;
    step_ = whole(std::ceil(speed));
}

void MapEffect::dispose() {
    setPlaying(false);
    // Takes out the animation or the asset's symbol, so that a later create() starts with an empty
    // container.
    inner_->removeAll();
    animation_->unload();
    loader_->close();
}

void MapEffect::setPlaying(bool playing) {
    if (!playing) return Timers::inst().remove({this, &MapEffect::frameStep});
    Timers::inst().add(1, 0, {this, &MapEffect::frameStep});
    if (!isAsset_)
        animation_->load();
    else if (!ready_)
        loader_->load(DownloadManager::inst().getURL(source_));
}

// An asset file shows the symbol that is called like the file.
void MapEffect::onAssetLoaded() {
    auto* library = loader_->contentAs<AssetLibrary>();
    size_t name = source_.rfind('/') + 1;
    // From "a/b/tree.art" this takes "tree". Without a slash rfind() gives npos, which plus 1 is
    // 0, the start of the name.
    std::string symbol = source_.substr(name, source_.rfind('.') - name);
    if (!library || !library->has(symbol)) return;
    inner_->add(library->create(symbol));
    ready_ = true;
}

void MapEffect::frameStep() {
    if (ready_ && moveInterval_ > 0) wander();
    if (!isAsset_) playAnimation();
}

void MapEffect::playAnimation() {
    const ActionData* standing = animation_->getAction(AniDef::STAND);
    // Happens once, when the standing action has arrived. The random first frame keeps equal
    // effects from playing in step.
    if (!ready_ && standing && standing->ready) {
        ready_ = true;
        settings_->curFrame = whole(Chance::next() * standing->frameCount);
        settings_->direction = standing->getSuggestedDir();
    }
    animation_->draw();
    animation_->nextFrame();
}

void MapEffect::wander() {
    if (pause_ > 0) {
        if (--pause_ == 0) startWander();
        return;
    }
    if (++moveTicks_ < moveInterval_) return;
    moveTicks_ = 0;
    if (line_.hasNext()) {
        Point next;
        line_.next(next);
        inner_->setPosition(next.x, next.y);
        line_.skip(step_);
    } else {
        double longest = pauseSeconds_ / 2.0;
        // An interval of 4 gives a pause of 2 to 4 seconds. The added tick keeps pause_ above 0
        // even for interval 0; at 0, wander() would never reach startWander() again.
        pause_ = whole((longest + Chance::next() * longest) * Frames::rate + 1);
        setAction(AniDef::STAND);
    }
}

void MapEffect::startWander() {
    // Start and goal are cut to whole pixels for the line.
    Point from{std::trunc(inner_->x()), std::trunc(inner_->y())};
    Point goal{std::trunc(Chance::next() * rangeWidth_), std::trunc(Chance::next() * rangeHeight_)};
    line_.start(from, goal);
    settings_->direction = UtilsDir::getDirectionOfTwoPoints(from, goal);
    setAction(AniDef::WALK);
}

void MapEffect::setAction(int action) {
    settings_->action = action;
    // A frame reached in the old action means nothing in the new one, which begins anew.
    settings_->rewind();
}

}  // namespace game
