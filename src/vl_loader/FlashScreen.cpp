/*
 * Shows the logos one after another on a filled background, then reports to the core. Loading
 * starts when the object is made and may end before or after show(); whichever comes second finds
 * both ready_ and the stage set and calls showNext(). From there showNext() takes one logo from
 * the queue, starts its fade and calls itself by timer until the queue is empty, when end()
 * follows.
 */
#include "vl_loader/FlashScreen.h"

#include "game/Timers.h"
#include "stage/display/Bitmap.h"
#include "stage/display/Stage.h"
#include "stage/files/Files.h"
#include "vl_loader/LoaderCore.h"

namespace vl_loader {

using game::Timers;

void FlashScreen::onMade() {
    std::vector<std::string> logos = {"app:/icons/oramo.png"};
    const std::string channel = LoaderCore::inst().partnerId();
    // "oramo" is in the list already and would show twice. A channel without an icon file adds
    // nothing, and "duoku" goes before the maker's logo where others go after it.
    if (!channel.empty() && channel != "oramo" && files::exists(files::appFolder() + "/icons/" + channel + ".png"))
        logos.insert(channel == "duoku" ? logos.begin() : logos.end(), "app:/icons/" + channel + ".png");
    game::EasyLoader::loadMultiple(logos, {}, {this, &FlashScreen::onLoaded});
}

// A logo that can't be read is left out.
void FlashScreen::onLoaded(const game::EasyLoader::Loaders& loaders) {
    for (const auto& loader : loaders)
        if (Image* logo = loader->contentAs<Image>()) logos_.push_back(make<Bitmap>(logo, true));
    ready_ = true;
    if (stage()) showNext();
}

void FlashScreen::show(Stage& stage) {
    const LoaderCore& core = LoaderCore::inst();
    const Value color = core.shell() ? core.shell()->get("flashScreenBgColor") : Value();
    graphics()
        .fill(static_cast<uint32_t>(color.integer()))
        .rect(0, 0, core.screenWidth() + 100, core.screenHeight() + 200);
    stage.add(this);
    if (ready_) showNext();
}

void FlashScreen::showNext() {
    constexpr int time = 36;
    if (logos_.empty()) return end();
    const Ref<DisplayObject> logo = logos_.front();
    logos_.pop_front();
    const LoaderCore& core = LoaderCore::inst();
    logo->setPosition((core.screenWidth() - logo->width()) / 2, (core.screenHeight() - logo->height()) / 2);
    add(logo);
    step_ = 0;
    logo->setAlpha(0.1);
    Timers::inst().add(1, 0, {this, &FlashScreen::fade});
    Timers::inst().add(time, 1, {this, &FlashScreen::showNext});
}

// The newest appears in 18 ticks, the one before vanishes in 10.
void FlashScreen::fade() {
    constexpr int appears = 18, vanishes = 10;
    ++step_;
    // Step 1 gives 3/20 = 0.15 and step 18 gives 20/20, going on from the 0.1 set by showNext().
    // The old logo gets 0.9 at step 1 and 0 at step 10, when it is removed and the newest becomes
    // the only child.
    at(count() - 1)->setAlpha(std::min(1.0, (2 + step_) / double(2 + appears)));
    if (count() > 1) at(0)->setAlpha(std::max(0, vanishes - step_) / double(vanishes));
    if (count() > 1 && step_ >= vanishes) removeAt(0);
    if (step_ >= appears) Timers::inst().remove({this, &FlashScreen::fade});
}

void FlashScreen::end() {
    Timers::inst().remove({this, &FlashScreen::fade});
    removeFromParent();
    Timers::inst().add(1, 1, {&LoaderCore::inst(), &LoaderCore::notifyFlashScreenGone});
}

}  // namespace vl_loader
