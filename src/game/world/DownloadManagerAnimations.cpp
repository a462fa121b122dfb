// How animations and their frame libraries come to the cache.
#include <algorithm>

#include "game/utils/UtilsStr.h"
#include "game/world/AnimationManager.h"
#include "game/world/DownloadManager.h"
#include "stage/base/Numbers.h"

namespace game {

namespace {
// In the properties of an animation's item: the library that is being fetched, and their number.
constexpr const char *INDEX = "index", *COUNT = "count";

// What an animation's own file counts in its progress. Whether libraries follow shows only in the file.
constexpr double headShare = 0.1;

bool isFrameLib(const LoadingItem& item) { return UtilsStr::getFileExt(item.url()) == "jtd"; }
}  // namespace

Ref<AniDef> DownloadManager::animationOf(const std::string& path) {
    return UtilsStr::getFileExt(path) == "jta" ? AnimationManager::inst().getAnimation(path) : nullptr;
}

std::string DownloadManager::logName(const LoadingItem& item) {
    bool numbered = isFrameLib(item) && item.props()->num(COUNT) != 0;
    return numbered ? item.id() + "-" + numberText(item.props()->num(INDEX)) : item.id();
}

double DownloadManager::progressOf(const LoadingItem& item) {
    if (!animationOf(item.id())) return item.percentLoaded();
    if (!isFrameLib(item)) return headShare * item.percentLoaded();
    const double count = std::max(item.props()->num(COUNT), 1.0);
    return headShare + (1 - headShare) * (item.props()->num(INDEX) + item.percentLoaded()) / count;
}

bool DownloadManager::takeAnimation(LoadingItem& item) {
    Ref<AniDef> animation = animationOf(item.id());
    if (!animation) return true;
    if (isFrameLib(item)) {
        AnimationManager::inst().setFrameLib(item.contentAs<Blob>(), *animation);
        return !loadNextFrameLib(*animation, item);
    }
    if (!AnimationManager::inst().setAnimation(*animation, item.contentAs<Blob>())) {
        failBatch(item);
        return false;
    }
    if (animation->libCount == 0) {
        animation->finishLoading();
        return true;
    }
    item.props()->set(COUNT, animation->libCount - 1);
    item.props()->set(BulkLoader::PRIOR, batch_.contains(item.id()));
    loadFrameLib(*animation, item, 0);
    return false;
}

// Without one of its libraries an animation still shows the rest; only a batch wants it whole.
void DownloadManager::skipAnimation(LoadingItem& item) {
    Ref<AniDef> animation = animationOf(item.id());
    if (!animation) return;
    bool whole = batch_.contains(item.id()) || item.props()->num(COUNT) == 0;
    if (isFrameLib(item) && !whole)
        loadNextFrameLib(*animation, item);
    else
        animation->loading = false;
}

// False when that was the last one: the animation is complete then.
bool DownloadManager::loadNextFrameLib(AniDef& animation, LoadingItem& item) {
    int next = whole(item.props()->num(INDEX)) + 1;
    if (next < item.props()->num(COUNT)) {
        loadFrameLib(animation, item, next);
        return true;
    }
    animation.finishLoading();
    return false;
}

void DownloadManager::loadFrameLib(const AniDef& animation, LoadingItem& item, int index) {
    item.props()->set(INDEX, index);
    loader_->add(getURL(animation.id + "-" + std::to_string(index) + ".jtd"), item.id(), item.props());
}

}  // namespace game
