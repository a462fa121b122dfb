#pragma once
#include <string>

#include "core/SwfLib.h"
#include "stage/base/Value.h"
#include "ui/Page.h"

namespace ui {

// A page of the clan window, made of one panel of its art.
class ClanPage : public Page {
public:
    void setClan(const Value& clan) { clan_ = clan; }

protected:
    explicit ClanPage(std::string panel) : symbol_(std::move(panel)) {}
    void onMade() override {
        Page::onMade();
        panel_ = core::SwfLib::createObject<Container>(symbol_, "bang_pai");
        add(panel_);
    }

    Ref<Container> panel_;
    Value clan_;

private:
    const std::string symbol_;
};

}  // namespace ui
