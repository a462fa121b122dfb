/*
 * Builds a page of text fields that differ in one setting each, such as allowed characters,
 * masking, length or wrapping. input() makes a captioned field with common looks, adds it to the
 * page and returns it for the setting in question.
 */
#include "Page.h"
#include "stage/display/Stage.h"

namespace gallery {

static Ref<TextField> input(Sprite& page, const std::string& what, const std::string& typed, double y) {
    page.add(text(what, 60, y + 4, 22));
    Ref<TextField> field = text("", 320, y, 24, 0xFFFFFF);
    // Turned off so that the field keeps the width and height given next instead of following its
    // text.
    field->setFitsText(false);
    field->setWidth(420);
    field->setHeight(36);
    field->setEditable(true);
    field->setSelectable(true);
    field->setBorder(0xC3974C);
    field->setBackground(0x0C3A40);
    field->setText(typed);
    page.add(field);
    return field;
}

static Ref<Sprite> build() {
    Ref<Sprite> page = make<Sprite>();
    input(*page, "名字", "云中鹤", 100);
    input(*page, "只许数字", "20260101", 160)->setAllowed("0-9");
    input(*page, "密码", "secret", 220)->setMasked(true);
    input(*page, "最多八字", "", 280)->setMaxLength(8);
    input(*page, "太长的文字", "天地玄黄宇宙洪荒日月盈昃辰宿列张寒来暑往秋收冬藏", 340);
    Ref<TextField> letter =
        input(*page, "多行", "第一行\n第二行较长，写到边上就会自动换到下一行去，不会超出边框。\n第三行", 400);
    letter->setMultiline(true);
    letter->setWraps(true);
    letter->setHeight(150);
    Ref<TextField> selected = input(*page, "光标与选中", "选中中间四字试试", 580);
    // A field has no stage until it is added to one, so the focus waits for that event. The range
    // 2 to 6 leaves out its end and selects the four characters in the middle of eight.
    selected->listen(Event::ADDED_TO_STAGE, {selected.get(), "focus", [field = selected.get()](Event&) {
                                                 field->stage()->setFocus(field);
                                                 field->select(2, 6);
                                             }});
    return page;
}

static Page page("inputs", "输入框", build);

}  // namespace gallery
