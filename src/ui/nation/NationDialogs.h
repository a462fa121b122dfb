#pragma once
#include "stage/base/Single.h"
#include "ui/nation/NationDialog.h"
#include "ui/nation/RadioButton.h"
#include "ui/nation/posts.h"

// The nation's smallest dialogs.
namespace ui::nation {

// Puts the king's rule to the vote; with how many have done so.
class TanHeUI : public NationDialog, public Single<TanHeUI> {
public:
    void setData(int votes);

private:
    friend class Single<TanHeUI>;
    TanHeUI() : NationDialog("弹劾国王") { setDragAnywhere(true); }
    void refresh() override;
    void onOk() override { act(core::CsKeys::QCMD_NATION_IMPEACH); }

    int votes_ = 0;
};

// Takes somebody's post away.
class BaMianUI : public NationDialog, public Single<BaMianUI> {
public:
    void setData(Post post, const std::string& name, const std::string& userId);

private:
    friend class Single<BaMianUI>;
    BaMianUI() : NationDialog("提示", "nation_title7") {}
    void refresh() override;
    void onOk() override { act(core::CsKeys::QCMD_NATION_RECALL, userId_); }

    Post post_ = Post::commoner;
    std::string name_, userId_;
};

class XiuGaiUI : public NationDialog, public Single<XiuGaiUI> {
    friend class Single<XiuGaiUI>;
    XiuGaiUI() : NationDialog("修改对话框", "nation_title4") { setDragAnywhere(true); }
    void build() override;
    void onOk() override;
};

// Fetches what was allotted to the player.
class TishiUI : public NationDialog, public Single<TishiUI> {
public:
    void setData(const Value& nation);

private:
    friend class Single<TishiUI>;
    TishiUI() : NationDialog("提示") { setDragAnywhere(true); }
    void refresh() override;
    void onOk() override { hide(); }
    void onFetched(const Value& result);

    Value nation_;
};

// The player gives up his own post.
class ChiGuanUI : public NationDialog, public Single<ChiGuanUI> {
public:
    void getData(Post post);

private:
    friend class Single<ChiGuanUI>;
    ChiGuanUI() : NationDialog("提示", "nation_title8") {}
    void refresh() override;
    void onOk() override { act(core::CsKeys::QCMD_NATION_RESIGN); }

    Post post_ = Post::commoner;
};

// Belongs to another nation from now on. Stays open.
class ChongXuanUI : public NationDialog, public Single<ChongXuanUI> {
    friend class Single<ChongXuanUI>;
    ChongXuanUI() : NationDialog("重选国家") { setDragAnywhere(true); }
    void build() override;
    void onOk() override;

    Ref<RadioButton> nations_;
};

class JuanZengUI : public NationDialog, public Single<JuanZengUI> {
    friend class Single<JuanZengUI>;
    JuanZengUI() : NationDialog("捐赠对话框") { setDragAnywhere(true); }
    void onOk() override;
};

}  // namespace ui::nation
