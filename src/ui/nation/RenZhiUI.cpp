/*
 * Gives a post to a player found by name. open and openFor store the wanted post and name, refresh
 * copies them into the form, and onOk looks up the id before it sends the appointment. The combo
 * box begins at soldier, so its index is one less than the number of the post.
 */
#include "ui/nation/RenZhiUI.h"

#include <algorithm>

#include "core/Texts.h"
#include "ui/panels.h"

namespace ui::nation {

using coe::CoeConfig;
using core::CsKeys;
using core::Texts;

void RenZhiUI::open(Post post) {
    post_ = post;
    name_.clear();
    locked_ = false;
    reopen();
}

void RenZhiUI::openFor(const std::string& name) {
    post_ = Post::soldier;
    name_ = name;
    locked_ = true;
    reopen();
}

void RenZhiUI::setHighest(Post post) {
    if (highest_ == post) return;
    highest_ = post;
    if (!built()) return;
    // The choice is read back before setPosts replaces the list it belongs to.
    post_ = static_cast<Post>(_formOfRM->getSelectedIndex("renMingCB") + 1);
    setPosts();
}

void RenZhiUI::build() {
    NationDialog::build();
    const int wide = CoeConfig::SMALL_FONT_SIZE * 9;
    _formOfRM = make<coe::Form>();
    _formOfRM->addText({}, {}, Texts::text("nation_ren_ming"));
    _formOfRM->newLine();
    _formOfRM->addCapAligned(Texts::text("nation_rz_txt2_0"))->addInput("playerName", wide, "", 1, Align::center);
    _formOfRM->newLine();
    _formOfRM->addCapAligned(Texts::text("nation_rz_txt2_1"))->addComboBox("renMingCB", wide);
    placeForm(_formOfRM);
}

void RenZhiUI::refresh() {
    NationDialog::refresh();
    endSearch();
    _formOfRM->setText("playerName", name_);
    _formOfRM->setEnabled("playerName", !locked_);
    setPosts();
}

void RenZhiUI::setPosts() {
    std::vector<Value> posts;
    for (int post = 1; post <= static_cast<int>(highest_); ++post) posts.emplace_back(textOf(static_cast<Post>(post)));
    _formOfRM->setList("renMingCB", posts);
    // A post above the highest is lowered to it: king (4) with highest general (2) selects index
    // 1, the last row.
    _formOfRM->setSelectedIndex("renMingCB", static_cast<int>(std::min(post_, highest_)) - 1);
}

void RenZhiUI::endSearch() {
    if (search_) search_->endWaits();
}

void RenZhiUI::onOk() {
    // Taken before the search starts, so changing the combo box meanwhile doesn't alter the
    // appointment.
    const int post = _formOfRM->getSelectedIndex("renMingCB") + 1;
    const auto found = [this, post](const std::string& userId) { act(CsKeys::QCMD_NATION_APPOINT, post, userId); };
    // Kept so that endSearch can stop it when the dialog is hidden or refreshed; a late answer
    // then appoints nobody.
    search_ = make<UserSearch>(_formOfRM->getText("playerName"), UserSearch::Found{this, "found", found}, this);
}

}  // namespace ui::nation
