/*
 * Hands the bytes to the loop as a job and turns its outcome into an image and one event. The job
 * writes only to a shared Result; the decoder's own members are touched in done, without a lock.
 */
#include <optional>

#include "stage/draw/Image.h"
#include "stage/draw/PictureFile.h"
#include "stage/event/Event.h"
#include "stage/loop/Loop.h"

namespace stage {

ImageDecoder::~ImageDecoder() = default;

void ImageDecoder::decode(Bytes bytes) {
    // This also clears image_, so that done can tell success by it.
    close();
    struct Result {
        std::optional<PictureFile> picture;
        std::string error;
    };
    auto result = std::make_shared<Result>();
    auto job = [result, bytes = std::move(bytes)] {
        try {
            result->picture.emplace(bytes);
        } catch (const std::exception& error) {
            result->error = error.what();
        }
    };
    auto done = [this, result] {
        // The decoder must outlive its handlers, which may already call decode() again.
        Ref<ImageDecoder> alive = std::move(keeper_);
        busy_ = false;
        if (result->picture) image_ = result->picture->image();
        if (image_)
            dispatch(Event::COMPLETE);
        else
            dispatch(make<ErrorEvent>(result->error));
    };
    busy_ = true;
    keeper_ = this;
    ticket_ = Loop::inst().work(std::move(job), std::move(done));
}

void ImageDecoder::close() {
    // keeper_ may be the last reference, so it is let go only after the members are reset.
    Ref<ImageDecoder> alive = std::move(keeper_);
    ticket_.reset();
    image_ = nullptr;
    busy_ = false;
}

}  // namespace stage
