#pragma once
#include "coe/Form.h"
#include "stage/base/Single.h"
#include "ui/nation/NationDialog.h"
#include "ui/nation/UserSearch.h"
#include "ui/nation/posts.h"

namespace ui::nation {

// Gives somebody a post.
class RenZhiUI : public NationDialog, public Single<RenZhiUI> {
public:
    // To whom the player wants.
    void open(Post post = Post::soldier);
    // To this one.
    void openFor(const std::string& name);
    // Which posts the player may give. An open dialog keeps the one that is chosen.
    void setHighest(Post post);

private:
    friend class Single<RenZhiUI>;
    RenZhiUI() : NationDialog("提示", "nation_title3") {}
    void build() override;
    void refresh() override;
    void onHide() override { endSearch(); }
    void onOk() override;
    void setPosts();
    void endSearch();

    Ref<coe::Form> _formOfRM;
    std::string name_;
    bool locked_ = false;
    Post post_ = Post::soldier, highest_ = Post::king;
    Ref<UserSearch> search_;
};

}  // namespace ui::nation
