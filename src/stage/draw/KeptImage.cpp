/*
 * Keeps images that can be made again, and lets go of those unused for too long. Entries that hold
 * an image stand in one list, ordered by their last use.
 */
#include "stage/draw/KeptImage.h"

#include <list>

#include "stage/loop/Clock.h"

namespace stage {

namespace {
double now = 0;  // the time of the latest picture: near enough, and asked for once
}  // namespace

struct KeptImage::Kept {
    Ref<Image> image;
    Weak<Image> shown;
    double usedAt = 0;
    std::list<Kept*>::iterator place;  // while it holds the image

    // The longest unused first.
    static std::list<Kept*>& all() {
        // Never deleted, so entries destroyed at the end of the program still find it.
        static auto& all = *new std::list<Kept*>;
        return all;
    }
    void hold(const Ref<Image>& held) {
        if (!image) place = all().insert(all().end(), this);
        image = held;
        shown = held;
        use();
    }
    void use() {
        // The time stands still between two calls of letGo(), so an entry moves at most once in
        // between.
        if (usedAt == now) return;
        usedAt = now;
        all().splice(all().end(), all(), place);
    }
    void drop() {
        if (!image) return;
        all().erase(place);
        // shown stays, so get() can take the image back while others keep it alive.
        image = nullptr;
    }
};

void KeptImage::Free::operator()(Kept* kept) const {
    // Without this the list would keep a pointer to the deleted entry.
    kept->drop();
    delete kept;
}

Image* KeptImage::get() const {
    if (!kept_) return nullptr;
    if (kept_->image)
        kept_->use();
    else if (Image* image = kept_->shown.get())
        kept_->hold(image);
    return kept_->image.get();
}

void KeptImage::set(const Ref<Image>& image) {
    if (!image) return kept_.reset();
    if (!kept_) kept_.reset(new Kept);
    kept_->hold(image);
}

void KeptImage::letGo() {
    // The front is the oldest, so the loop can stop at the first one young enough. At 50000 those
    // used before 20000 go.
    now = Clock::running();
    std::list<Kept*>& all = Kept::all();
    while (!all.empty() && all.front()->usedAt < now - keptFor) all.front()->drop();
}

}  // namespace stage
