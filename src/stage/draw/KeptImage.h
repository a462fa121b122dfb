#pragma once
#include <memory>

#include "stage/draw/Image.h"

namespace stage {

// Holds an image that can be made again: when nobody has asked for it for a while, as in a closed window, it is let go.
// What others still show is found again here.
class KeptImage {
public:
    // Null when there is none, or none any more.
    Image* get() const;
    void set(const Ref<Image>& image);

    // To be called after each picture of the screen.
    static void letGo();
    static constexpr double keptFor = 30000;  // ms since it was last asked for

private:
    struct Kept;
    struct Free {
        void operator()(Kept* kept) const;
    };
    std::unique_ptr<Kept, Free> kept_;
};

}  // namespace stage
