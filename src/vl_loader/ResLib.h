#pragma once
#include "game/loader/LoaderExt.h"

namespace vl_loader {

using namespace stage;

// The art of the loader's screens, the library "ui_loader": the newest one, or the app's own when that is broken. Ends
// in one COMPLETE or one ERROR.
class ResLib : public EventDispatcher {
public:
    void load(const std::string& dataFolder);
    bool hasDefinition(const std::string& symbol) const { return library_->has(symbol); }
    const AssetLibrary& library() const { return *library_; }

private:
    void loadOwn();
    void onLoaded(game::LoaderExt& loader);
    void onOwnLoaded(game::LoaderExt& loader);
    Ref<AssetLibrary> library_;
};

}  // namespace vl_loader
