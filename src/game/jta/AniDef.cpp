/*
 * Actions are built by read(), their frames get encoded pictures from appendLib(), and
 * finishLoading() ends the wait for further ones. Libraries name frames of actions that exist
 * already, so read() has to come first. Both readers parse all their input before they change the
 * animation, which is why an Error leaves it intact.
 */
#include "game/jta/AniDef.h"

#include <utility>

#include "game/jta/DecodeSupport.h"
#include "game/jta/JtaReader.h"
#include "stage/draw/PictureFile.h"
#include "stage/loop/Clock.h"

namespace game {

void AniDef::read(const Ref<Blob>& bytes) {
    JtaReader file(bytes);
    if (!file.startsWithMark()) throw Error("wrong jta format");
    int fileVersion = file.int32(), libraries = 0, actions = INT32_MAX;
    if (fileVersion < 0 || fileVersion > CUR_VERSION) throw Error("unknown jta version " + std::to_string(fileVersion));
    if (fileVersion >= 10) {
        libraries = file.count8();
        file.skip(3);
    } else if (fileVersion >= 7) {
        file.skip(4);
    }
    // Older files have no count, so the loop below runs until the bytes end.
    if (fileVersion >= 7) actions = file.count8();

    std::vector<Ref<ActionData>> list;
    for (int i = 0; i < actions && file.left() > 0; ++i) {
        auto index = static_cast<size_t>(file.count8());
        auto action = make<ActionData>(this, int(index));
        action->read(file, file.count32(), fileVersion);
        // The index comes from the file: blocks 0 and 3 give a list of four with null at 1 and 2,
        // and a repeated index keeps the later block.
        if (index >= list.size()) list.resize(index + 1);
        list[index] = action;
    }
    disposeActions();
    actionList = std::move(list);
    version = fileVersion;
    libCount = libraries;
}

void AniDef::appendLib(const Ref<Blob>& bytes) {
    constexpr int twoPictures = 2;
    JtaReader file(bytes);
    if (!file.startsWithMark()) throw Error("wrong jtd format");
    file.skip(4);

    struct Entry {
        FrameData* frame;
        ByteView raw, rawAlpha;
    };
    std::vector<Entry> entries;
    for (int i = file.count32(); i > 0; --i) {
        ActionData* action = getAction(file.int8());
        int direction = file.int8(), frame = file.int8(), size = file.count32();
        Entry entry{};
        // A size of exactly 2 is a marker: two pictures follow, each after its own length. The
        // bytes are taken even for an action that is missing, which keeps the reader at the start
        // of the next entry.
        entry.raw = file.take(size == twoPictures ? file.count32() : size);
        if (size == twoPictures) entry.rawAlpha = file.take(file.count32());
        if (action) entry.frame = action->storedFrame(direction, frame);
        if (entry.frame) entries.push_back(entry);
    }
    for (const Entry& entry : entries) {
        FrameData& frame = *entry.frame;
        if (frame.img || frame.state == FrameData::State::decoding) continue;
        frame.raw = entry.raw;
        frame.rawAlpha = entry.rawAlpha;
        frame.file = bytes;
        frame.owner->owner->setState(frame, FrameData::State::stored);
    }
}

void AniDef::finishLoading() {
    loaded = true;
    loading = false;
    for (const auto& action : actionList)
        if (action) action->endLoading();
}

void AniDef::decodeFirst() {
    // The new priority must be set before the loop, since putQueue() reads it to choose the main
    // queue. Older entries stay in the normal queue, where decode() passes over frames that are
    // done or under way.
    if (std::exchange(frameDecodePriority, 1) == 1) return;
    for (const auto& action : actionList)
        if (action && action->queued && !action->ready) DecodeSupport::putQueue(action);
}

bool AniDef::takes(const FrameData& frame) {
    constexpr int64_t mostPixels = 32'000'000;
    int64_t pixels = pixels_;
    try {
        for (ByteView file : {frame.raw, frame.rawAlpha}) {
            if (file.empty()) continue;
            const PictureFile::Size size = PictureFile::sizeOf(file);
            Image::checkSize(size.width, size.height, mostPixels);
            pixels += size.width * size.height;
        }
    } catch (const Error&) {
        return false;
    }
    // Both pictures of a frame count, and a refused frame adds nothing. At 31,800,000 pixels a 400
    // x 300 picture still fits with 31,920,000, but with an equally large one for transparency it
    // would reach 32,040,000.
    if (pixels > mostPixels) return false;
    pixels_ = pixels;
    return true;
}

void AniDef::reset() {
    libCount = 0;
    loaded = loading = false;
    releasedTime = 0;
    version = CUR_VERSION;
    disposeActions();
}

void AniDef::disposeActions() {
    // The decoding queue may hold an action longer than this list does; it recognises a disposed
    // one by its null owner.
    for (const auto& action : actionList)
        if (action) action->dispose();
    actionList.clear();
    pixels_ = 0;
}

void AniDef::addRef() {
    releasedTime = 0;
    ++ref;
}

void AniDef::releaseRef() {
    if (--ref == 0) releasedTime = static_cast<int64_t>(Clock::wall() / 1000);
}

ActionData* AniDef::getAction(int index) const {
    return index >= 0 && index < int(actionList.size()) ? actionList[index].get() : nullptr;
}

}  // namespace game
