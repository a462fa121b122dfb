/*
 * Lays out one sheet of text samples: single lines that each show one format, a line of markup,
 * glowing text, four wrapped blocks and a boxed field. build() puts the sheet together and returns
 * it. A running y places the left column from the top down, while the right column has fixed
 * places. The Page at the end takes build as the function that makes its content.
 */
#include "Page.h"

namespace gallery {

static Ref<TextField> formatted(const std::string& what, double x, double y, const TextFormat& format) {
    Ref<TextField> field = text(what, x, y, 24);
    field->setFormat(format);
    return field;
}

// Size, wrapping and border are set before the text and its format, so the samples share one frame
// and differ only in how the lines run inside it.
static Ref<TextField> block(const std::string& what, double x, double y, double width, double height,
                            const TextFormat& format) {
    Ref<TextField> field = text("", x, y, 20);
    field->setFitsText(false);
    field->setMultiline(true);
    field->setWraps(true);
    field->setWidth(width);
    field->setHeight(height);
    field->setBorder(0x8FA79C);
    field->setText(what);
    field->setFormat(format);
    return field;
}

static Ref<Sprite> build() {
    Ref<Sprite> page = make<Sprite>();
    double y = 80;
    // Takes y by reference, so the calls must stay in reading order. Seven of them bring y from 80
    // to 360, and the 14 added afterwards to 374, where the markup goes.
    auto line = [&](const std::string& what, const TextFormat& format) {
        page->add(formatted(what, 40, y, format));
        y += 40;
    };
    line("云山深处有仙人 Plain 0123", {});
    line("粗体：一剑霜寒十四州", {.bold = true});
    line("斜体：长风破浪会有时", {.italic = true});
    line("下划线：千里共婵娟", {.underline = true});
    line("字距加宽", {.letterSpacing = 8});
    line("小字十四号", {.size = 14});
    line("大字四十号", {.size = 40});
    y += 14;

    Ref<TextField> mixed = text("", 40, y, 24);
    mixed->setMarkup(
        "<font color='#ffcc66'>金</font><font color='#7fe0c4'>木</font><font color='#7fb8ff'>水</font>"
        "<font color='#ff8a6a'>火</font><font color='#d8b98a'>土</font> <b>粗</b><i>斜</i><u>线</u> "
        "<a href='event:map'><u><font color='#8ff0d3'>前往桃花源</font></u></a> &lt;符号&gt;");
    page->add(mixed);
    note(*page, "标记：颜色、粗斜线、链接、实体", 40, y + 34);

    Ref<TextField> glowing = text("发光描边文字", 40, y + 72, 30, 0xFFF3CF);
    glowing->setFilters({Glow{.color = 0x8C2C1E, .blurX = 5, .blurY = 5, .strength = 6}});
    page->add(glowing);

    const std::string story =
        "从前有座山，山上有座庙，庙里有个老和尚在给小和尚讲故事。The quick brown fox jumps over the lazy dog.";
    const std::pair<const char*, TextFormat> blocks[] = {
        {"左对齐，首行缩进", {.align = Align::left, .indent = 40}},
        {"居中，行距加宽", {.align = Align::center, .leading = 8}},
        {"右对齐", {.align = Align::right}},
        {"左右边距", {.leftMargin = 40, .rightMargin = 40}},
    };
    // i % 2 picks the column and i / 2, a whole-number division, the row: i = 3 gives x = 900 and
    // top = 330. The 4 is the length of blocks and has to grow with it.
    for (int i = 0; i < 4; ++i) {
        double x = 540 + i % 2 * 360, top = 90 + i / 2 * 240;
        page->add(block(story, x, top, 330, 180, blocks[i].second));
        note(*page, blocks[i].first, x, top + 184);
    }
    Ref<TextField> boxed = text("边框与底色", 540, 590, 24, 0x3B2A1A);
    boxed->setBorder(0x8F6C39);
    boxed->setBackground(0xF1E3C2);
    page->add(boxed);
    return page;
}

static Page page("texts", "文字", build);

}  // namespace gallery
