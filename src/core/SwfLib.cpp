/*
 * Keeps the loaded asset libraries in one static map and makes images and display objects from
 * their symbols. loadSwf() asks the download manager for a missing library, onLibLoaded() puts it
 * into the map, and check() polls the map by timer until it can answer the pending load(). Lookups
 * go through library(), which throws for a name not in the map, and getClass(), which picks the
 * symbol's variant. Objects made by create() also pass through replaceBackground() before they are
 * handed out.
 */
#include "core/SwfLib.h"

#include "core/Extentions.h"
#include "core/ports/WinFrameFactoryPort.h"
#include "game/Logger.h"
#include "game/Timers.h"
#include "game/utils/UtilsStr.h"
#include "game/world/DownloadManager.h"
#include "stage/display/Container.h"
#include "stage/text/TextField.h"

namespace core {

namespace {

// How often a library is looked for, in ticks.
constexpr int firstLook = 6, nextLook = 24;

// A panel's art can leave its window frame to the toolkit: its lowest child then holds a text that
// names the class of screens.
void replaceBackground(DisplayObject& object) {
    // Each step yields null when the art is built otherwise, so a panel without the marker text is
    // left as it is.
    auto* panel = dynamic_cast<Container*>(&object);
    auto* holder = panel ? dynamic_cast<Container*>(panel->at(0)) : nullptr;
    auto* text = holder ? holder->find<TextField>("_IamTempBg_") : nullptr;
    if (!text) return;
    std::string suffix = game::UtilsStr::trim(text->text());
    if (suffix.empty()) return;
    try {
        // A text of "960x640" asks for the suffix "_960x640". The port's default create() returns
        // null, and the panel then keeps its holder.
        Ref<DisplayObject> frame = WinFrameFactoryPort::inst().create("full", "_" + suffix);
        if (!frame) return;
        // The frame takes the holder's place, so the position has to be copied before the holder
        // is replaced.
        frame->setPosition(holder->x(), holder->y());
        panel->replace(holder, frame);
    } catch (const Error& error) {
        game::Logger::print(panel->symbol() + " stays without its window frame: " + error.what(),
                            game::Logger::TYPE_GENERAL, game::Logger::SEVERITY_ERROR);
    }
}

}  // namespace

SwfLib& SwfLib::common() {
    // The Ref is allocated and never deleted, so the returned reference stays valid even while
    // other statics are destroyed at exit.
    static const auto* lib = new Ref(make<SwfLib>("common"));
    return *lib->get();
}

SwfLib& SwfLib::ui_common() {
    static const auto* lib = new Ref(make<SwfLib>("ui_common"));
    return *lib->get();
}

std::string SwfLib::pathOf(const std::string& library) {
    return Extentions::getVersionedFilePath("lib", library + ".art");
}

void SwfLib::loadSwf(const std::string& library, bool inBatch) {
    if (ready(library)) return;
    const std::string path = pathOf(library);
    Ref<Record> props = new Record{{"category", "lib"}, {"name", library}};
    auto& downloads = game::DownloadManager::inst();
    if (inBatch)
        downloads.addBatch(path, props);
    else
        downloads.load(path, props);
}

void SwfLib::onLibLoaded(const std::string& library, const Ref<AssetLibrary>& art) {
    // Refusing null here keeps it out of the map, which library() relies on when it dereferences
    // an entry.
    if (!art) throw Error(library + " is no asset library");
    libs_[library] = art;
}

void SwfLib::load(const Delegate<void(const Value&)>& callback, Value argument, const Delegate<void()>& failed) {
    callback_ = callback;
    failed_ = failed;
    // Holds the callback's owner while the load is pending.
    waiting_ = callback.keeper();
    argument_ = std::move(argument);
    loadSwf(iLibName);
    // A library that is already there is still answered through the timer, after 1 tick instead of
    // 6, so callers get the same order of events either way.
    game::Timers::inst().add(ready() ? 1 : firstLook, 1, {this, &SwfLib::check});
}

void SwfLib::check() {
    const bool arrived = ready();
    // Without `failed` the polling goes on every 24 ticks until the library appears. With it,
    // polling ends as soon as the library is neither present nor being downloaded.
    if (!arrived && (!failed_ || game::DownloadManager::inst().isLoading(pathOf(iLibName)))) {
        game::Timers::inst().add(nextLook, 1, {this, &SwfLib::check});
        return;
    }
    // Let go before the call, in which the next one may be asked for.
    Delegate<void(const Value&)> callback = std::exchange(callback_, {});
    // The local reference keeps the owner alive until the call below has returned.
    Ref<Object> waiting = std::exchange(waiting_, {});
    Delegate<void()> failed = std::exchange(failed_, {});
    Value argument = std::exchange(argument_, {});
    // `failed` can't be empty here: a missing library without it has returned above.
    arrived ? callback(argument) : failed();
}

const AssetLibrary& SwfLib::library(std::string_view name) {
    auto found = libs_.find(name);
    if (found == libs_.end()) throw Error("the asset library " + std::string(name) + " is not loaded");
    return *found->second.get();
}

std::string SwfLib::getClass(std::string_view symbol, std::string_view libraryName) {
    const AssetLibrary& art = library(libraryName);
    // With the suffix "_800x480", "mall" is tried as "mall_800x480"; cutting the name back to 4
    // characters then gives "mall".
    std::string name = std::string(symbol) + RES_SUFFIX;
    if (art.has(name)) return name;
    name.resize(symbol.size());
    return art.has(name) ? name : std::string();
}

Ref<Image> SwfLib::createImage(std::string_view symbol, std::string_view libraryName) {
    Ref<Image> image = library(libraryName).image(getClass(symbol, libraryName));
    if (!image) {
        throw Error("the asset library " + std::string(libraryName) + " has no picture " + std::string(symbol));
    }
    return image;
}

void SwfLib::prepareImage(std::string_view symbol, std::string_view libraryName) {
    // A library that is not loaded is passed over silently, where library() would throw.
    if (ready(libraryName)) library(libraryName).prepareImage(getClass(symbol, libraryName));
}

Ref<DisplayObject> SwfLib::create(std::string_view symbol, std::string_view libraryName) {
    std::string name = getClass(symbol, libraryName);
    // An empty name means that neither the suffixed nor the bare symbol exists.
    if (name.empty()) {
        throw Error("the asset library " + std::string(libraryName) + " has no symbol " + std::string(symbol));
    }
    Ref<DisplayObject> object = library(libraryName).create(name);
    replaceBackground(*object.get());
    return object;
}

}  // namespace core
