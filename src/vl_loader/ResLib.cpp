#include "vl_loader/ResLib.h"

#include "game/Logger.h"
#include "game/loader/EasyLoader.h"
#include "stage/files/Files.h"

namespace vl_loader {

using game::EasyLoader;
using game::LoaderExt;

void ResLib::load(const std::string& dataFolder) {
    const std::string newest = dataFolder + "/res/lib/ui_loader.art";
    if (files::exists(newest))
        EasyLoader::load(files::addressOf(newest), {}, {this, &ResLib::onLoaded});
    else
        loadOwn();
}

void ResLib::loadOwn() { EasyLoader::load("app:/res/lib/ui_loader.art", {}, {this, &ResLib::onOwnLoaded}); }

void ResLib::onLoaded(LoaderExt& loader) {
    library_ = loader.contentAs<AssetLibrary>();
    if (library_) {
        dispatch(Event::COMPLETE);
        return;
    }
    game::Logger::print(loader.error(), game::Logger::TYPE_RESOURCE, game::Logger::SEVERITY_ERROR);
    loadOwn();
}

void ResLib::onOwnLoaded(LoaderExt& loader) {
    library_ = loader.contentAs<AssetLibrary>();
    if (library_)
        dispatch(Event::COMPLETE);
    else
        dispatch(make<ErrorEvent>(loader.error()));
}

}  // namespace vl_loader
