#pragma once
#include <map>
#include <string>

#include "stage/art/AssetLibrary.h"
#include "stage/base/Delegate.h"
#include "stage/base/Value.h"

namespace core {

using namespace stage;

// The art of the screens: named asset libraries, each loaded once and kept for the whole run. An
// object of this class stands for one of them, loaded or not:
//
//     Ref<SwfLib> lib = make<SwfLib>("mall");
//     lib->load({this, &MallUI::build});
//     ...
//     Ref<Clip> panel = lib->createObject<Clip>("商城");
//
// A symbol is looked up for the class of the screen first ("商城_960x640"), then by its bare name.
class SwfLib : public Object {
public:
    // The ending of symbols for the present class of screens; the toolkit sets it at start.
    static inline std::string RES_SUFFIX = "_800x480";

    explicit SwfLib(std::string name) : iLibName(std::move(name)) {}

    static SwfLib& common();
    static SwfLib& ui_common();

    bool ready() const { return ready(iLibName); }
    // Has the library fetched when it is missing, and calls back, some ticks later, once it is there. A
    // new call replaces the one that still waits. Who gives `failed` is told when it can't be fetched; all
    // others wait for it to come another way.
    void load(const Delegate<void(const Value&)>& callback, Value argument = {}, const Delegate<void()>& failed = {});

    template <class T = DisplayObject>
    Ref<T> createObject(std::string_view symbol) const {
        return createObject<T>(symbol, iLibName);
    }
    Ref<Image> createImage(std::string_view symbol) const { return createImage(symbol, iLibName); }
    std::string getClass(std::string_view symbol) const { return getClass(symbol, iLibName); }

    // A new instance. A symbol that the library lacks, or that is no T, is an Error; so is, here and
    // below, a library that is not loaded.
    template <class T = DisplayObject>
    static Ref<T> createObject(std::string_view symbol, std::string_view library) {
        Ref<DisplayObject> object = create(symbol, library);
        if (auto* wanted = dynamic_cast<T*>(object.get())) return wanted;
        throw Error(std::string(symbol) + " of the asset library " + std::string(library) + " is of another kind");
    }
    // The image of a picture symbol, shared by all who ask: copy it before drawing into it.
    static Ref<Image> createImage(std::string_view symbol, std::string_view library);
    // Has a worker decode it, if the library is there: for large ones that are needed in a moment.
    static void prepareImage(std::string_view symbol, std::string_view library);
    // The full name under which the library has the symbol; empty when it has none.
    static std::string getClass(std::string_view symbol, std::string_view library);

    static bool ready(std::string_view library) { return libs_.contains(library); }
    // Has a missing library fetched, alone or with the download manager's next batch.
    static void loadSwf(const std::string& library, bool inBatch = false);
    // Takes in a library that was fetched.
    static void onLibLoaded(const std::string& library, const Ref<AssetLibrary>& art);

    // Where it lies below "res".
    static std::string pathOf(const std::string& library);

    const std::string iLibName;

private:
    static const AssetLibrary& library(std::string_view name);
    static Ref<DisplayObject> create(std::string_view symbol, std::string_view library);
    void check();

    static inline std::map<std::string, Ref<AssetLibrary>, std::less<>> libs_;

    Delegate<void(const Value&)> callback_;
    Delegate<void()> failed_;
    Ref<Object> waiting_;  // whose callback it is
    Value argument_;
};

}  // namespace core
