#pragma once
#include <string>

#include "game/loader/FileReader.h"
#include "stage/art/AssetLibrary.h"
#include "stage/base/Value.h"
#include "stage/draw/Image.h"
#include "stage/net/HttpRequest.h"

namespace game {

// Loads anything: pictures, asset libraries ("movieclip") and plain bytes ("binary"), from the resource
// server, the device, or a range of a pack. Each load ends in one COMPLETE or one ERROR event, on a
// later tick; one object serves load after load. It keeps itself alive while it loads.
class LoaderExt : public EventDispatcher {
public:
    // What the properties of a load may hold; callers keep things of their own there, too.
    static constexpr const char* TYPE = "type";  // instead of what the extension says
    static constexpr const char* WEIGHT = "weight";
    static constexpr const char* HEADERS = "headers";
    static constexpr const char* PREVENT_CACHING = "preventCache";
    static constexpr const char* SYNC_MODE = "syncMode";      // a local file: on the very next frame
    static constexpr const char* RAW_CONTENT = "rawContent";  // a Blob that is there already
    static constexpr const char* PROGRESS_ENABLED = "progress_enabled";

    void load(const std::string& url, const Ref<Record>& props = {});
    // Ends a load silently and forgets the address and the content.
    void close();

    // An Image, an AssetLibrary or a Blob; null before the end and after a failure.
    const Ref<Object>& content() const { return content_; }
    template <class T>
    T* contentAs() const {
        return dynamic_cast<T*>(content_.get());
    }
    const std::string& error() const { return error_; }
    const std::string& url() const { return url_; }
    const Ref<Record>& props() const { return props_; }

    double weight() const { return weight_; }
    double bytesLoaded() const { return bytesLoaded_; }
    double bytesTotal() const { return bytesTotal_; }        // -1 until it is known
    double percentLoaded() const { return percentLoaded_; }  // 0 to 1
    double weightPercentLoaded() const { return percentLoaded_ * weight_; }

protected:
    std::string url_;
    Ref<Record> props_;

private:
    void read(bool atOnce);
    void request();
    void receive(Bytes bytes);
    void decode(Bytes bytes);
    void onProgress(ProgressEvent& event);
    void onFailed(ErrorEvent& event) { fail(event.text); }
    void complete(Ref<Object> content);
    void fail(const std::string& text);
    void stop();

    std::string type_, error_;
    Ref<Object> content_;
    double weight_ = 1, bytesLoaded_ = 0, bytesTotal_ = -1, percentLoaded_ = 0;

    // What is at work for the load, if anything.
    Ref<FileReader> fileReader_;
    Ref<HttpRequest> request_;
    Ref<ImageDecoder> decoder_;
    Ref<Object> alive_;
    int loads_ = 0;  // tells a load from the ones before
};

}  // namespace game
