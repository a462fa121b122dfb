#include "tooltip/RoleImage.h"

#include "core/Defs.h"
#include "game/Timers.h"
#include "game/utils/UtilsStr.h"

namespace tooltip {

using game::JtBitmap;

void RoleImage::onMade() {
    Sprite::onMade();
    playing_->direction = 5;
    container_ = make<Sprite>();
    for (Ref<JtBitmap>* layer : {&body_, &clothing_, &weapon_}) {
        *layer = make<JtBitmap>(playing_);
        container_->add(*layer);
    }
    add(container_);
    listen(Event::ADDED_TO_STAGE, {this, &RoleImage::updatePlaying});
    listen(Event::REMOVED_FROM_STAGE, {this, &RoleImage::updatePlaying});
}

void RoleImage::setBody(int faction, int gender) {
    faction_ = faction;
    gender_ = gender;
    ready_ = false;
    if (faction && gender) {
        body_->setSource("user/zs_u" + std::to_string(faction) + std::to_string(gender));
        body_->load();
    } else {
        for (const Ref<JtBitmap>& layer : {body_, clothing_, weapon_}) layer->unload();
    }
    updatePlaying();
}

int RoleImage::tierOf(std::string_view item) {
    return core::Defs::getInt("item", game::UtilsStr::getIdFromRid(item), "jta_lvl", 1);
}

void RoleImage::setClothing(std::string_view item) {
    if (item.empty())
        clothing_->unload();
    else
        setClothingByOrd(tierOf(item));
}

void RoleImage::setWeapon(std::string_view item) {
    if (item.empty())
        weapon_->unload();
    else
        setWeaponByOrd(tierOf(item));
}

void RoleImage::setClothingByOrd(int tier) { wear(*clothing_, "yf_", tier); }
void RoleImage::setWeaponByOrd(int tier) { wear(*weapon_, "wq_", tier); }

void RoleImage::wear(JtBitmap& layer, const char* kind, int tier) {
    layer.setSource(std::string("user/zs_") + kind + std::to_string(tier) + "_" + std::to_string(faction_) +
                    std::to_string(gender_));
    layer.load();
}

void RoleImage::setSize(int width, int height) {
    widest_ = width;
    tallest_ = height;
}

void RoleImage::setAction(int action) {
    playing_->action = action;
    playing_->rewind();
}

void RoleImage::setDirection(int direction) {
    playing_->direction = direction;
    playing_->rewind();
}

void RoleImage::updatePlaying() {
    if (stage() && body_->defined())
        game::Timers::inst().add(1, 0, {this, &RoleImage::tick});
    else
        game::Timers::inst().remove({this, &RoleImage::tick});
}

void RoleImage::tick() {
    if (!ready_) fit();
    for (const Ref<JtBitmap>& layer : {body_, clothing_, weapon_})
        if (layer->defined()) layer->draw();
    body_->nextFrame();
}

void RoleImage::fit() {
    const game::ActionData* action = body_->getAction(playing_->action);
    const game::DirData* direction = action && action->ready ? action->getDir(playing_->direction) : nullptr;
    if (!direction) return;
    ready_ = true;
    const Rect& size = direction->boundsRect;
    container_->setScaleX(widest_ && size.width > widest_ ? widest_ / size.width : 1);
    container_->setScaleY(tallest_ && size.height > tallest_ ? tallest_ / size.height : 1);
}

}  // namespace tooltip
