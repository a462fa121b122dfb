/*
 * Takes a load through two stages: getting the bytes, from a Blob in the properties, a FileReader
 * or an HttpRequest, and then decoding them by type in decode(). Either stage ends in complete()
 * or fail(), which both call stop() before they send their event, so a listener can use the same
 * object for its next load. stop() also raises loads_, by which a delayed step sees that its load
 * is over.
 */
#include "game/loader/LoaderExt.h"

#include <cmath>

#include "game/utils/UtilsStr.h"
#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"
#include "stage/draw/PictureFile.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"

namespace game {

namespace {
// A given type wins over the extension: "a.png" is an image, but plain bytes if the type says
// "binary". Unknown extensions are binary, too.
std::string typeOf(const Record& props, const std::string& url) {
    const std::string type = utf::lower(props.str(LoaderExt::TYPE));
    if (!type.empty()) return type;
    std::string extension = UtilsStr::getFileExt(url);
    if (extension == "art") return "movieclip";
    for (const char* image : {"jpg", "jpeg", "gif", "png"})
        if (extension == image) return "image";
    return "binary";
}

// An address that no cache on the way has seen before.
std::string uncached(const std::string& url) {
    // "a" becomes "a?nocache=N", and "a?b=1" becomes "a?b=1&nocache=N".
    double number = std::floor(Chance::next() * 100 * Clock::running());
    return url + (url.find('?') == url.npos ? "?" : "&") + "nocache=" + numberText(number);
}
}  // namespace

void LoaderExt::load(const std::string& given, const Ref<Record>& props) {
    std::string url = given;  // may be this object's own
    stop();
    props_ = props ? props : make<Record>();
    url_ = url;
    type_ = typeOf(*props_, url);
    weight_ = props_->num(WEIGHT);
    // A load without a weight of its own must still count in a sum of weights.
    if (weight_ == 0) weight_ = 1;
    bytesLoaded_ = percentLoaded_ = 0;
    bytesTotal_ = -1;
    content_ = nullptr;
    error_.clear();
    alive_ = this;

    if (auto* raw = props_->get(RAW_CONTENT).as<Blob>()) {
        // Put off, so that the caller can add its listeners after load(). If another load() or a
        // close() comes first, the number differs and the bytes are not decoded.
        Loop::inst().later([self = Ref<LoaderExt>(this), load = loads_, raw = Ref<Blob>(raw)] {
            if (self->loads_ == load) self->decode(raw->bytes);
        });
    } else if (url.starts_with("file:/") || url.starts_with("app:/")) {
        read(props_->flag(SYNC_MODE));
    } else {
        request();
    }
}

void LoaderExt::read(bool atOnce) {
    fileReader_ = make<FileReader>();
    fileReader_->listen(Event::COMPLETE,
                        {this, "read", [this](Event&) { receive(std::move(fileReader_->content())); }});
    fileReader_->listen(Event::ERROR, {this, &LoaderExt::onFailed});
    fileReader_->load(url_, atOnce);
}

void LoaderExt::request() {
    HttpRequest::Options options;
    if (const Record* headers = props_->record(HEADERS))
        for (const auto& [name, value] : *headers) options.headers.emplace_back(name.view(), value.str());
    options.fresh = props_->flag(PREVENT_CACHING);
    if (type_ == "image") options.sizeLimit = PictureFile::mostBytes;
    request_ = make<HttpRequest>();
    request_->listen(Event::COMPLETE, {this, "loaded", [this](Event&) { decode(std::move(request_->bytes())); }});
    request_->listen(Event::ERROR, {this, &LoaderExt::onFailed});
    request_->listen(ProgressEvent::PROGRESS, {this, &LoaderExt::onProgress});
    // Only the request gets the changed address; url() still gives the plain one.
    request_->load(options.fresh ? uncached(url_) : url_, std::move(options));
}

// Files come in one piece.
void LoaderExt::receive(Bytes bytes) {
    // A progress listener may close this object or start another load; the bytes of the old one
    // are then dropped.
    int load = loads_;
    auto size = static_cast<double>(bytes.size());
    auto progress = make<ProgressEvent>(size, size);
    onProgress(*progress);
    if (load == loads_) decode(std::move(bytes));
}

void LoaderExt::onProgress(ProgressEvent& event) {
    // Without this flag the byte counts and the percentage stay at their starting values to the
    // end, even for a load that succeeds.
    if (!props_->flag(PROGRESS_ENABLED)) return;
    bytesLoaded_ = event.loaded;
    bytesTotal_ = event.total;
    // An empty file has a total of 0 and counts as fully loaded, which also avoids dividing by 0.
    percentLoaded_ = event.total > 0 ? event.loaded / event.total : 1;
    // A progress that can't be shown must not keep the content from arriving.
    Loop::inst().guard([&] { dispatch(event.copy()); });
}

void LoaderExt::decode(Bytes bytes) {
    if (type_ == "image") {
        decoder_ = make<ImageDecoder>();
        decoder_->listen(Event::COMPLETE, {this, "decoded", [this](Event&) { complete(decoder_->image()); }});
        decoder_->listen(Event::ERROR, {this, &LoaderExt::onFailed});
        return decoder_->decode(std::move(bytes));
    }
    // Libraries are read on the spot and report a failure by throwing, while images go to a
    // decoder that answers by event.
    if (type_ != "movieclip") return complete(make<Blob>(std::move(bytes)));
    Ref<AssetLibrary> library;
    try {
        library = AssetLibrary::read(std::move(bytes));
    } catch (const std::exception& error) {
        return fail(error.what());
    }
    complete(library);
}

void LoaderExt::complete(Ref<Object> content) {
    // stop() clears alive_, perhaps the last reference, so this one holds the object through the
    // dispatch. The content is stored after stop() and before the event, where listeners look for
    // it.
    Ref<Object> alive = alive_;
    stop();
    content_ = std::move(content);
    dispatch(Event::COMPLETE);
}

void LoaderExt::fail(const std::string& text) {
    Ref<Object> alive = alive_;
    // Copied before stop(), which lets go of the reader, request or decoder the text may come
    // from.
    error_ = text;
    stop();
    dispatch(make<ErrorEvent>(error_));
}

void LoaderExt::stop() {
    // Makes steps still under way for the old load recognisable as outdated. Address, content and
    // error are left alone here.
    ++loads_;
    if (fileReader_) fileReader_->close();
    if (request_) request_->close();
    if (decoder_) decoder_->close();
    fileReader_ = nullptr;
    request_ = nullptr;
    decoder_ = nullptr;
    alive_ = nullptr;
}

void LoaderExt::close() {
    Ref<Object> alive(this);
    stop();
    url_.clear();
    content_ = nullptr;
}

}  // namespace game
