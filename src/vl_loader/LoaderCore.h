#pragma once
#include <string>

#include "game/loader/LoaderExt.h"
#include "stage/device/Extension.h"
#include "stage/input/KeyEvent.h"
#include "stage/module/ModuleRoot.h"
#include "vl_loader/FlashScreen.h"
#include "vl_loader/ILoaderUI.h"
#include "vl_loader/ResLib.h"
#include "vl_loader/ResourceUpdater.h"

namespace vl_loader {

using namespace stage;

// All that the installed app does before the game takes over: it brings the data folder up to date, asks the player
// before large downloads, and loads and starts the game. The shell runs it, and a newer one from the data folder in its
// place; what both and the game ask of it by name:
//
//     get    version  partnerId  useTestDataDir  shellVersion  quitting
//     set    useTestDataDir
//     call   start(window sized, first start)  quitBox(text)
class LoaderCore : public ModuleRoot {
public:
    static constexpr int MY_VERSION = 381;
    enum ScreenClass { RS_1280 = 0, RS_960 = 1, RS_800 = 2, RS_480 = 3 };
    // Sent when the screens are there, so that those of the core before may go.
    static const Name INIT;

    // The latest one of this module; an Error without one.
    static LoaderCore& inst();

    Value get(const std::string& name) override;
    void set(const std::string& name, const Value& value) override;
    Value call(const std::string& operation, const std::vector<Value>& arguments = {}) override;
    void dispose() override;

    ModuleRoot* shell() const { return dynamic_cast<ModuleRoot*>(static_cast<DisplayObject*>(parent())); }
    int shellVersion() const;
    // The store channel, by the app's id.
    const std::string& partnerId() const { return partnerId_; }

    // The longer and the shorter side.
    int screenWidth() const { return screenWidth_; }
    int screenHeight() const { return screenHeight_; }
    ScreenClass resType() const { return resType_; }

    ResourceUpdater& resourceUpdater() const { return *updater_; }

    // A new instance of a symbol of the screen library.
    template <class T>
    Ref<T> createObject(const std::string& symbol) const {
        Ref<DisplayObject> object = library_->library().create(symbol);
        if (auto* wanted = dynamic_cast<T*>(object.get())) return wanted;
        throw Error(symbol + " of the loader's art is of another kind");
    }
    Ref<Image> createPicture(int number) const;

    void notifyFlashScreenGone();

protected:
    void onMade() override;

private:
    // LoaderCore.cpp: the start
    void start(bool windowSized, bool firstStart);
    void onSized();
    void measureScreen();
    void openLog();
    void onLibraryLoaded();
    void onLibraryMissing(ErrorEvent& error);
    void startUpdater();
    void initUpdater();
    void startStoreChannel();
    void onStoreStatus(StatusEvent& status);
    void onKey(KeyEvent& event);

    // LoaderCoreUpdate.cpp: bringing the data folder up to date
    void checkVersion();
    void onVersionChecked();
    ResourceUpdater::Packs filterDownloads();
    std::string description() const;
    void confirmSize();
    void confirmNetwork();
    void onCancelled();
    void copyBounded();
    void onCopied();
    void download();
    void onProgress(ProgressEvent& progress);
    void onUpdateComplete();
    void onSignature(game::LoaderExt& signature);
    void onUpdateError(ErrorEvent& error);

    // LoaderCoreGame.cpp: the game
    void loadGame();
    void startLoading();
    void loadModule();
    Ref<ModuleRoot> createGame();
    void startGame(const Ref<ModuleRoot>& game);
    void onGameFailed(const Ref<ModuleRoot>& game, const std::string& text);

    std::string dataFolder() const;
    void showQuitBox(const std::string& text);

    std::string partnerId_;
    bool useTestDataDir_ = false, updated_ = false, disposed_ = false;
    int screenWidth_ = 0, screenHeight_ = 0;
    ScreenClass resType_ = RS_1280;

    Ref<FlashScreen> flashScreen_;
    const Ref<ResLib> library_ = make<ResLib>();
    Ref<ILoaderUI> screens_;
    Ref<ResourceUpdater> updater_;
    Ref<EventDispatcher> storeProxy_;
    bool finishing_ = false;  // an installation that was cut short
    bool newCore_ = false, readyToLoadGame_ = false, quitting_ = false;
    std::string newApp_;
};

}  // namespace vl_loader
