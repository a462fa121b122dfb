/*
 * Offers the posts below the player's own for one member and sends the chosen one. setData has to
 * come first, as refresh reads both values it stores.
 */
#include "ui/bangpai/RenZhiUI.h"

#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using game::UtilsStr;

void RenZhiUI::setData(const Value& member, ClanPost post) {
    member_ = member;
    post_ = post;
    reopen();
}

void RenZhiUI::build() {
    PanelScreen::build();
    posts_ = make<coe::ComboBox>();
    place(*panel_, "mcPosts", posts_);
    onTap(*panel_, "btn", {this, &RenZhiUI::appoint});
}

void RenZhiUI::refresh() {
    std::vector<Value> posts;
    // appoint relies on this order: the elder is item 0, the deputy item 1. A chief sees both, a
    // deputy only the elder.
    for (ClanPost post : {CLAN_ELDER, CLAN_DEPUTY})
        if (post_ < post) posts.emplace_back(postName(post));
    posts_->setItems(posts);
    panel_->need<TextField>("txt")->setMarkup(
        UtilsStr::colored(Texts::text("bang_pai_text1"), "#FFFFFF") +
        UtilsStr::colored("[" + UtilsStr::encodeHTML(member_["na"].str()) + "]", "#22BB22") +
        UtilsStr::colored(Texts::text("bang_pai_text2"), "#FFFFFF"));
}

void RenZhiUI::appoint() {
    constexpr int deputy = 1, elder = 2;
    if (posts_->selectedIndex() < 0) return;
    const std::string id = member_["id"].str();
    const auto answered = [this, id](const Value&) {
        // The window stays open if it has meanwhile been given another member.
        if (member_["id"].view() == id) hide();
    };
    ask(CsKeys::QCMD_APPOINT_CLAN_DUTY, {this, "answered", answered}, posts_->selectedIndex() == 1 ? deputy : elder,
        id);
}

}  // namespace ui
