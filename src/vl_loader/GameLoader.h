#pragma once
#include <string>

#include "stage/module/ModuleRoot.h"

namespace vl_loader {

using namespace stage;

// The shell: the installed app's outermost object, and the first on the stage. It runs one loader core at a time, the
// one built into the app or a newer one from the data folder, and answers what the core and the game ask about the app.
// Both may be of any age, so they are reached by names only:
//
//     get     core  partnerId  partnerProxy  appVersion  phoneInfo  unzipProxy  flashScreenBgColor  fetchedCore
//     set     useTestDataDir  fetchedCore (the version of a core that was fetched in this run)
//     call    start  restart  installAPK(path)  createEmbedMain  quitBox(text)  dispose
//
// This base knows no platform.
class GameLoader : public ModuleRoot {
public:
    Value get(const std::string& name) override;
    void set(const std::string& name, const Value& value) override;
    Value call(const std::string& operation, const std::vector<Value>& arguments = {}) override;

    // Chooses a core and starts it; once more after a core has fetched a newer one.
    void start();
    // Not while a quit box is open, which would go with it.
    void dispose() override;

    int appVersion() const { return appVersion_; }

protected:
    void onMade() override;

    virtual Value partnerProxy() { return {}; }
    virtual Ref<Record> readPhoneInfo() { return make<Record>(); }
    virtual void installAPK(const std::string& /*path*/) {}
    // A game that is built into the app.
    virtual Ref<ModuleRoot> createEmbedMain() { return {}; }

private:
    void onAdded();
    void onResize();
    Ref<ModuleRoot> storedCore() const;
    void run(const Ref<ModuleRoot>& core);
    void removeOldCore();
    std::string corePath() const;

    int appVersion_ = 0, fetchedCore_ = 0;
    bool windowSized_ = false, useTestDataDir_ = false;
    Ref<ModuleRoot> core_, oldCore_;
    Ref<Record> phoneInfo_;
};

}  // namespace vl_loader
