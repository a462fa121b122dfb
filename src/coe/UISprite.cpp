/*
 * Gives a sprite a background shape of 10 by 10, added when it is made.
 */
#include "coe/UISprite.h"

namespace coe {

UISprite::UISprite() : iBackground(make<Shape>()) { iBackground->graphics().fill(0, 0).rect(0, 0, 10, 10); }

void UISprite::onMade() {
    Sprite::onMade();
    add(iBackground);
}

}  // namespace coe
