/*
 * Exercises text fields from cleaning and layout through markup, typing, scrolling and drawing to
 * speed. Many tests build one with field(), whose fonts and size 20 the expected numbers rest on,
 * then change it and compare its text, boxes and positions. Where input or pixels matter, the
 * field goes onto a TestStage, which supplies taps, keys, time and a picture for inkOf() to
 * measure. Positions count units, of which 😀 takes two. A margin of 2 lies on each side of the
 * text, so fitted widths and heights carry an extra 4.
 */
#include <gtest/gtest.h>

#include <ctime>

#include "stage/base/Utf.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/input/Keyboard.h"
#include "stage/text/TextField.h"
#include "support/TestStage.h"

using namespace stage;

namespace {

constexpr const char* gameFonts = "黑体,Chinese-Hei,DroidSerif,DroidSansFallback,monospace,Arial";

// Sets the format before the text, because text takes the default format of the moment it arrives.
// What the caller gives is laid over the shared fonts and size 20, so {.size = 30} still keeps the
// fonts.
Ref<TextField> field(std::string_view text = "", const TextFormat& format = {}) {
    auto made = make<TextField>();
    made->setDefaultFormat(TextFormat{.font = gameFonts, .size = 20}.with(format));
    made->setText(text);
    return made;
}

// Everything that can be measured of a text, to compare two ways of coming to it.
std::string measuresOf(const TextField& field) {
    std::string all = std::to_string(field.textWidth()) + " × " + std::to_string(field.textHeight());
    for (int line = 0; line < field.lineCount(); ++line)
        all += "\n" + std::to_string(field.lineStart(line)) + "+" + std::to_string(field.lineLength(line));
    for (int at = 0; at < field.length(); ++at) {
        auto box = field.boxOf(at);
        all += "\n" + std::to_string(at) + " line " + std::to_string(field.lineOf(at)) + ": ";
        // Line ends have no box and add only their line number, which still tells whether both
        // texts broke at the same place.
        if (box) all += std::to_string(box->x) + "," + std::to_string(box->y) + " " + std::to_string(box->width);
    }
    return all;
}

// The box around the pixels that differ from the background.
Rect inkOf(const Ref<Image>& picture, const Rect& in, uint32_t background) {
    // Stays empty when no pixel differs. The alpha byte is masked off, so the background must be
    // given as plain RGB.
    Rect ink;
    for (int y = int(in.y); y < in.bottom(); ++y)
        for (int x = int(in.x); x < in.right(); ++x)
            if ((picture->pixel(x, y) & 0xFFFFFF) != background) ink = ink.united({double(x), double(y), 1, 1});
    return ink;
}

struct ScreenWithClipboard : MemoryScreen {
    using MemoryScreen::MemoryScreen;
    std::string clipboard() override { return copied; }
    void setClipboard(const std::string& text) override { copied = text; }
    std::string copied;
};

}  // namespace

TEST(Text, LineEndsBecomeOneKindAndPositionsCountUnits) {
    // Both "\r\n" and "\n" become "\r". The units are a 0, \r 1, 你 2, 好 3, \r 4, 😀 5 and 6, b 7,
    // \r 8, so the third line starts at 5 and holds 4 units. The last \r opens an empty fourth
    // line at 9, the length, which belongs to a line but has no box.
    auto text = field("a\r\n你好\r😀b\n");
    EXPECT_EQ(text->text(), "a\r你好\r😀b\r");
    EXPECT_EQ(text->length(), 9);
    EXPECT_EQ(text->lineCount(), 4);
    EXPECT_EQ(text->lineStart(2), 5);
    EXPECT_EQ(text->lineLength(2), 4);
    EXPECT_EQ(text->lineOf(9), 3);
    EXPECT_EQ(text->lineOf(10), -1);
    EXPECT_FALSE(text->boxOf(1));
    EXPECT_FALSE(text->boxOf(9));
    text->replace(1, 5, "");
    EXPECT_EQ(text->text(), "a😀b\r");
    text->setText("broken \xFF\xE4\xBD bytes");
    EXPECT_EQ(text->text(), utf::clean("broken \xFF\xE4\xBD bytes"));
    text->setText(std::string_view("a\0b", 3));
    EXPECT_EQ(text->text(), "ab");
    text->setMarkup(std::string_view("<b>a\0b</b>", 11));
    EXPECT_EQ(text->text(), "ab");
    // Other signs end no line, nor turn it around: nobody's words stand where somebody else's begin.
    text->setText("a\u2028b\u2029c\u202Ed\u2067\u05D0e");
    EXPECT_EQ(text->text(), "a\u2028b\u2029c\u202Ed\u2067\u05D0e");
    EXPECT_EQ(text->lineCount(), 1);
    // Each unit must lie to the right of the one before it, so turning the text around at U+202E,
    // U+2067 or the Hebrew letter would show as an x that falls.
    for (int at = 1; at < text->length(); ++at) EXPECT_GT(text->boxOf(at)->x, text->boxOf(at - 1)->x) << at;
}

// Whatever was changed on the way, a text must measure like one that was written at once.
TEST(Text, ChangesGiveWhatAWholeNewTextWouldGive) {
    const std::vector<std::string> pieces = {
        "", "你", "\n", "西游记 Level 38", "\r\n\n", "　", "一段比较长的文字，会换行。\n尾"};
    const std::vector<TextFormat> formats = {{}, {.size = 30}, {.bold = true}, {.leading = 5}, {.letterSpacing = 8}};
    auto changed = field();
    changed->setWraps(true);
    changed->setWidth(160);
    std::u32string model;  // all characters used are one unit each
    std::vector<TextFormat> modelFormats;
    auto toModel = [](const std::string& text) {
        std::u32string result;
        for (size_t byte = 0; byte < text.size();) {
            char32_t character = utf::next(text, byte);
            // Looks at the raw bytes as well as the result, because a lone \n also ends up there
            // as \r. utf::next has already moved byte past the \n, so byte - 2 is the one before
            // it. "\r\n\n" thus gives two line ends: the first \n is skipped, the second finds a
            // \n before it and counts.
            if (character == '\n' && !result.empty() && result.back() == '\r' && text[byte - 2] == '\r') continue;
            result += character == '\n' ? U'\r' : character;
        }
        return result;
    };
    for (int round = 0; round < 300; ++round) {
        Chance::seed(round + 1);
        int length = int(model.size());
        int from = Chance::between(0, length), to = Chance::between(from, std::min(length, from + 20));
        const std::string& piece = pieces[Chance::between(0, int(pieces.size()) - 1)];
        changed->replace(from, to, piece);
        std::u32string added = toModel(piece);
        model.replace(from, to - from, added);
        modelFormats.erase(modelFormats.begin() + from, modelFormats.begin() + to);
        modelFormats.insert(modelFormats.begin() + from, added.size(), changed->defaultFormat());
        if (round % 3 == 0 && !model.empty()) {
            int start = Chance::between(0, int(model.size()) - 1), end = Chance::between(start + 1, int(model.size()));
            TextFormat format = formats[Chance::between(0, int(formats.size()) - 1)];
            // Leading belongs to whole paragraphs, while the model keeps a format for each unit,
            // so it is set on the whole text, where both must agree.
            if (format.leading) start = 0, end = int(model.size());
            changed->setFormat(format, start, end);
            for (int i = start; i < end; ++i) modelFormats[i] = modelFormats[i].with(format);
        }
        if (round % 10) continue;

        std::string text;
        for (char32_t character : model) utf::append(text, character);
        ASSERT_EQ(changed->text(), text) << round;
        auto fresh = field(text);
        fresh->setWraps(true);
        fresh->setWidth(160);
        // Backwards, since what belongs to paragraphs is taken from their first character.
        for (int i = int(model.size()) - 1; i >= 0; --i) {
            ASSERT_EQ(changed->formatAt(i), modelFormats[i]) << round << " at " << i;
            fresh->setFormat(modelFormats[i], i, i + 1);
        }
        ASSERT_EQ(measuresOf(*changed), measuresOf(*fresh)) << round;
    }
}

TEST(Text, FormatsChangeWhatTheySet) {
    // The units are 一 0 to 四 3, the line end 4, 五 5 and 六 6. The first two ranges meet only in
    // unit 2, which must keep the colour of the first and take the bold setting of the second.
    auto text = field("一二三四\n五六");
    text->setFormat({.color = 0xFF0000, .bold = true}, 1, 3);
    text->setFormat({.bold = false}, 2, 4);
    EXPECT_EQ(text->formatAt(1).bold, true);
    EXPECT_EQ(text->formatAt(2).bold, false);
    EXPECT_EQ(text->formatAt(2).color, 0xFF0000u);
    EXPECT_EQ(text->formatAt(3).color, 0u);
    TextFormat shared = text->formatOf(1, 3);
    EXPECT_EQ(shared.color, 0xFF0000u);
    // This asks for no value at all, not for a false one: units 1 and 2 differ in bold, so they
    // share no setting, while both are red.
    EXPECT_FALSE(shared.bold);

    // What belongs to paragraphs reaches all of them.
    text->setFormat({.align = Align::right}, 2, 3);
    EXPECT_EQ(text->formatAt(0).align, Align::right);
    EXPECT_EQ(text->formatAt(5).align, Align::left);
    EXPECT_DOUBLE_EQ(text->boxOf(3)->right(), text->width() - TextField::margin);
    EXPECT_DOUBLE_EQ(text->boxOf(5)->x, TextField::margin);

    // New text is in the default format, whatever stands around it.
    text->append("七");
    EXPECT_EQ(text->formatAt(7), text->defaultFormat());
    text->setDefaultFormat({.size = 30});
    text->append("八");
    EXPECT_EQ(text->formatAt(7).size, 20);
    EXPECT_EQ(text->formatAt(8).size, 30);
    EXPECT_EQ(text->defaultFormat().font, gameFonts);
}

TEST(Text, FitsItsText) {
    auto text = field("你好");
    text->setFitsText(true);
    EXPECT_DOUBLE_EQ(text->width(), 2 * 20 + 4);
    const double line = text->textHeight();
    EXPECT_GE(line, 20);
    EXPECT_DOUBLE_EQ(text->height(), line + 4);
    // Latin letters do not change the height of lines, larger characters do.
    text->setText("Hjgpqy");
    EXPECT_DOUBLE_EQ(text->textHeight(), line);
    text->setText("你\n\n好");
    EXPECT_DOUBLE_EQ(text->textHeight(), 3 * line);
    text->setFormat({.size = 40}, 0, 1);
    EXPECT_DOUBLE_EQ(text->textHeight(), 2 * line + 46);
    EXPECT_DOUBLE_EQ(text->boxOf(0)->y, 2);

    text->setText("你好你好你好");
    text->setWraps(true);
    // Leaves 65 for the text after the margins: three characters take 60, and the 5 to spare are
    // too few for a fourth, so six characters need two lines.
    text->setWidth(3 * 20 + 4 + 5);
    EXPECT_EQ(text->lineCount(), 2);
    EXPECT_DOUBLE_EQ(text->height(), 2 * line + 4);
    text->setFitsText(false);
    text->setText("");
    EXPECT_DOUBLE_EQ(text->height(), 2 * line + 4);
    text->setFitsText(true);
    EXPECT_EQ(text->lineCount(), 1);
    EXPECT_DOUBLE_EQ(text->height(), 4);
}

// In smaller letters on the same base line, where a press finds them.
TEST(Text, ShrinksToItsField) {
    constexpr uint32_t white = 0xFFFFFF;
    test::TestStage test(300, 100);
    const auto shown = [&](std::string_view words) {
        auto text = field(words);
        // Later fields lie over earlier ones at the same place, so the white background keeps the
        // ink of the first words out of the second picture.
        text->setBackground(white);
        text->setWidth(100);
        text->setHeight(27);
        text->setShrinks(true);
        test.stage.add(text);
        const Rect ink = inkOf(test.picture(), {0, 0, 100, 27}, white);
        EXPECT_LE(text->textWidth(), 100) << words;
        return std::pair(text, ink);
    };
    const auto [few, usual] = shown("1520");
    const auto [many, small] = shown("15201340013400");
    EXPECT_EQ(many->formatAt(0), few->formatAt(0));
    EXPECT_LT(small.height, usual.height);
    EXPECT_NEAR(small.bottom(), usual.bottom(), 1);
    const Rect last = *many->boxOf(13);
    EXPECT_NEAR(last.right(), small.right(), 2);
    // The position has to be looked up in the shrunken layout: one pixel inside the last digit's
    // box must lead to unit 13, the last of 14.
    EXPECT_EQ(many->positionAt({last.x + 1, last.y + 1}), 13);

    many->setWidth(200);
    EXPECT_EQ(many->boxOf(0)->height, few->boxOf(0)->height);

    // What wraps gets more into each line, too.
    const char* tale = "清风徐来，水波不兴。同门互助，不欺弱小。";
    auto tall = field(tale);
    tall->setWraps(true);
    tall->setHeight(70);
    EXPECT_GT(tall->textHeight(), 75);
    tall->setShrinks(true);
    EXPECT_LE(tall->textHeight(), 72);
    EXPECT_EQ(tall->lastVisibleLine(), tall->lineCount() - 1);
}

// Inline objects lie over ideographic spaces that a size and a letter spacing give their place.
TEST(Text, PlaceholdersAdvanceExactly) {
    // The advances come to 30, 15, 60 and 2, and text runs from x 2 to 202. At 30 the objects
    // start at 22, after 文; six of them end exactly at 202, and the seventh must open a new line
    // at 2. At 15 all twelve end at 202, so only 字 goes to the next line.
    for (auto [size, spacing] : {std::pair(20., 10.), {40., -25.}, {11., 49.}, {30., -28.}}) {
        auto text = field();
        text->setWraps(true);
        text->setWidth(204);
        const double advance = size + spacing;
        std::string objects;
        for (int i = 0; i < 12; ++i) objects += "　";
        text->setText("文" + objects + "字");
        text->setFormat({.size = size, .letterSpacing = spacing}, 1, 13);
        double x = 22;
        int line = 0;
        for (int i = 1; i < 13; ++i) {
            auto box = text->boxOf(i);
            ASSERT_TRUE(box);
            if (text->lineOf(i) != line) {
                // Only when there was no more room.
                EXPECT_GT(x + advance, 202);
                x = 2;
                line = text->lineOf(i);
            }
            EXPECT_DOUBLE_EQ(box->x, x) << size << " " << spacing << " at " << i;
            EXPECT_DOUBLE_EQ(box->width, advance);
            x = box->right();
        }
        EXPECT_DOUBLE_EQ(text->boxOf(13)->x, text->lineOf(13) == line ? x : 2);
    }
}

TEST(Text, Markup) {
    struct Case {
        const char *markup, *text;
        int at;
        TextFormat format;
    };
    // Two hundred nested tags are more than the field takes as markup, so the last case expects
    // them back as plain text, like tags that are unclosed or crossed. The string must outlive
    // cases, which holds only pointers into it.
    const std::string deep = [] {
        std::string nested = "x";
        for (int i = 0; i < 200; ++i) nested = "<b>" + nested + "</b>";
        return nested;
    }();
    const Case cases[] = {
        {"<font size='30' color=\"#FF8000\">大</font>小", "大小", 0, {.size = 30, .color = 0xFF8000}},
        {"<font color='#FF0000'><b>红</b></font>", "红", 0, {.color = 0xFF0000, .bold = true}},
        {"<font color='#FF0000'>a<font color='#00FF00'>b</font></font>", "ab", 1, {.color = 0x00FF00}},
        {"<font face='Arial' letterSpacing='-3'>a</font>", "a", 0, {.font = "Arial", .letterSpacing = -3}},
        {"<a href='event:go&amp;1' target='_blank'>去</a>", "去", 0, {.url = "event:go&1", .target = "_blank"}},
        {"<i>a</i><u>b</u>", "ab", 1, {.underline = true}},
        {"一<br/>二<br>三", "一\r二\r三", 0, {}},
        {"<p align='center'>一</p><p>二</p>", "一\r二", 0, {.align = Align::center}},
        {"&lt;b&gt; &amp; &quot;&#20320;&quot; &apos;", "<b> & \"你\" '", 0, {}},
        {"<what a='1'>内容 <b>粗</b></what> 完", "内容 粗 完", 3, {.bold = true}},
        {" 空 <b> </b> 格 ", " 空   格 ", 0, {}},
        {"a < b", "a < b", 0, {}},
        {"a <", "a <", 0, {}},
        {"<b>a</b><!-- it's < --><![CDATA[it's <]]>", "ait's <", 1, {}},
        {"<b>没有结束", "<b>没有结束", 3, {}},
        {"<b>错</i>", "<b>错</i>", 0, {}},
        {"", "", 0, {}},
        {deep.c_str(), deep.c_str(), 0, {}},
    };
    for (const Case& each : cases) {
        auto text = field("before");
        text->setMarkup(each.markup);
        EXPECT_EQ(text->text(), each.text);
        EXPECT_EQ(text->formatAt(each.at), text->defaultFormat().with(each.format)) << each.markup;
    }
}

// No place in them may be counted from the start of the text.
TEST(Text, LongLinesTakeTheirLengthInTime) {
    std::string markup;
    // Each piece has 8 characters, so this makes one paragraph of 32000 without a line end. Were
    // each boxOf to count from its start, the loop below would take about 512 million steps.
    for (int i = 0; i < 4000; ++i) markup += "<font color='#FF0000'>云泽</font>国的人们都说";
    auto text = field();
    text->setWidth(400);
    text->setWraps(true);
    const std::clock_t start = std::clock();
    text->setMarkup(markup);
    double right = 0;
    for (int at = 0; at < text->length(); ++at) right = std::max(right, text->boxOf(at)->right());
    EXPECT_LE(right, 400);
    EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, 5);
}

TEST(Text, TypingFollowsTheFieldsRules) {
    test::TestStage test(400, 200);
    test.stage.open(make<ScreenWithClipboard>(400, 200));
    auto text = field("ab");
    int changes = 0;
    text->listen(Event::CHANGE, {text.get(), "count", [&](Event&) { ++changes; }});
    text->setEditable(true);
    // Digits, small letters and an escaped hyphen are allowed, and what follows ^ is taken out
    // again. Of the first typing only - and 1 get through: X is a capital, 你 is not listed, x is
    // excluded, and a field of one line takes no line end.
    text->setAllowed("0-9a-z\\-^x");
    text->setMaxLength(6);
    test.stage.add(text);
    test.tap(90, 12);
    EXPECT_EQ(test.stage.focus(), text.get());
    EXPECT_EQ(text->caret(), 2);

    test.type("X你x-1\n");
    EXPECT_EQ(text->text(), "ab-1");
    test.key(key::enter);
    test.type("2345");
    EXPECT_EQ(text->text(), "ab-123");
    // One change is reported for each run of typing that altered the text, not for each character,
    // and enter reports none here. Text set by the program is silent, too.
    EXPECT_EQ(changes, 2);
    text->setText("code");
    // The program is not bound by the allowed characters, but pasting is: "code!" goes to the
    // clipboard whole and comes back as "code".
    text->append("!");
    EXPECT_EQ(changes, 2);

    test.key('A', {.ctrl = true});
    test.key('X', {.ctrl = true});
    EXPECT_EQ(text->text(), "");
    EXPECT_EQ(test.stage.screen()->clipboard(), "code!");
    test.key('V', {.ctrl = true});
    EXPECT_EQ(text->text(), "code");

    text->setMasked(true);
    test.stage.screen()->setClipboard("kept");
    test.key('A', {.ctrl = true});
    test.key('C', {.ctrl = true});
    EXPECT_EQ(test.stage.screen()->clipboard(), "kept");
    EXPECT_EQ(text->text(), "code");
}

TEST(Text, TheCaretMovesByCharactersWordsAndLines) {
    test::TestStage test(400, 200);
    auto text = field("one two，三四 😀五\nsix");
    text->setEditable(true);
    text->setMultiline(true);
    text->setWidth(300);
    test.stage.add(text);
    test.stage.setFocus(text.get());
    constexpr Modifiers none, ctrl{.ctrl = true}, shift{.shift = true};
    struct Step {
        int code;
        Modifiers keys;
        int caret, from;
    };
    // The units are "one " 0 to 3, "two" 4 to 6, ， 7, 三四 8 and 9, the space 10, 😀 11 and 12, 五 13,
    // the line end 14 and "six" 15 to 17. So right steps from 11 to 13 across both units of 😀.
    // After shift and left, a plain right goes to the end of the selection, 11. The two backspaces
    // take the line end, then 😀五. Each step starts where the one before it ended.
    const Step steps[] = {{key::right, ctrl, 4, 4},      {key::right, ctrl, 7, 7},   {key::right, ctrl, 8, 8},
                          {key::right, ctrl, 11, 11},    {key::right, none, 13, 13}, {key::left, none, 11, 11},
                          {key::left, shift, 10, 10},    {key::right, none, 11, 11}, {key::left, ctrl, 8, 8},
                          {key::end, none, 14, 14},      {key::right, none, 15, 15}, {key::up, none, 0, 0},
                          {key::down, shift, 15, 0},     {key::end, shift, 18, 0},   {key::home, ctrl, 0, 0},
                          {key::end, ctrl, 18, 18},      {key::home, none, 15, 15},  {key::backspace, none, 14, 14},
                          {key::backspace, ctrl, 11, 11}};
    for (const Step& step : steps) {
        test.key(step.code, step.keys);
        EXPECT_EQ(text->caret(), step.caret) << "key " << step.code;
        EXPECT_EQ(text->selectionStart(), step.from) << "key " << step.code;
    }
    EXPECT_EQ(text->text(), "one two，三四 six");
}

TEST(Text, TheCaretBlinksWhileTheFieldHasTheFocus) {
    test::TestStage test(100, 30);
    test.stage.setColor(0xFFFFFF);
    auto text = field();
    text->setEditable(true);
    test.stage.add(text);
    auto seen = [&] { return !inkOf(test.picture(), {0, 0, 100, 30}, 0xFFFFFF).empty(); };
    EXPECT_FALSE(seen());
    test.stage.setFocus(text.get());
    EXPECT_TRUE(seen());
    test.advance(600);
    EXPECT_FALSE(seen());
    test.key(key::home);
    EXPECT_TRUE(seen());
    text->removeFromParent();
    test.stage.add(text);
    test.advance(600);
    EXPECT_FALSE(seen());
}

TEST(Text, ComposedTextIsSeenButNotYetThere) {
    test::TestStage test(200, 40);
    auto text = field("一二");
    text->setEditable(true);
    test.stage.add(text);
    test.stage.setFocus(text.get());
    text->select(1, 1);
    double before = text->boxOf(1)->x;
    // The two letters take up room at the caret while they are composed, so 二 moves to the right,
    // yet text() stays as it was.
    test.stage.keyboard().compose("ni", 2);
    EXPECT_EQ(text->text(), "一二");
    EXPECT_GT(text->boxOf(1)->x, before + 10);
    test.key(key::backspace);
    EXPECT_EQ(text->text(), "一二");
    test.stage.keyboard().compose("", 0);
    test.type("你");
    EXPECT_EQ(text->text(), "一你二");
    EXPECT_EQ(text->caret(), 2);
    test.stage.keyboard().compose("hao", 3);
    // Losing the focus drops the unfinished letters: 二, now unit 2, lies just one character of 20
    // further right than at first, because of 你.
    test.stage.setFocus(nullptr);
    EXPECT_DOUBLE_EQ(text->boxOf(2)->x, before + 20);
}

TEST(Text, ScrollsToItsCaretAndByLines) {
    test::TestStage test(400, 200);
    auto line = field();
    line->setEditable(true);
    line->setWidth(100);
    int scrolls = 0;
    line->listen(Event::SCROLL, {line.get(), "count", [&](Event&) { ++scrolls; }});
    test.stage.add(line);
    test.stage.setFocus(line.get());
    test.type("一二三四五六七八九十");
    // The text is 200 wide, the caret needs one more, and 96 of the field's 100 lie between the
    // margins, which gives 105.
    EXPECT_DOUBLE_EQ(line->scrollX(), 200 + 1 - 96);
    EXPECT_EQ(scrolls, 1);
    EXPECT_EQ(line->positionAt({98, 10}), 10);
    test.key(key::home);
    EXPECT_DOUBLE_EQ(line->scrollX(), 0);
    line->setScrollX(50);
    line->setText("短");
    EXPECT_DOUBLE_EQ(line->scrollX(), 0);

    auto lines = field("1\n2\n3\n4\n5\n6");
    lines->setMultiline(true);
    lines->setHeight(3 * 23 + 4);
    EXPECT_EQ(lines->lastVisibleLine(), 2);
    lines->scrollToLine(2);
    EXPECT_EQ(lines->firstVisibleLine(), 2);
    EXPECT_EQ(lines->lastVisibleLine(), 4);
    EXPECT_EQ(lines->positionAt({5, 10}), 4);
    lines->scrollToLine(100);
    EXPECT_EQ(lines->firstVisibleLine(), 3);
    lines->setText("1\n2");
    EXPECT_EQ(lines->firstVisibleLine(), 0);
}

TEST(Text, ALinkIsToldBeforeTheTap) {
    test::TestStage test(400, 100);
    auto text = field();
    text->setMarkup("去<a href='event:map'>花果山</a>吧");
    text->setWidth(300);
    test.stage.add(text);
    std::string told;
    // Both listeners write into one string, which shows the order of their events. Only the tap on
    // 果 tells of a link, with the "event:" of its url left out; the other two hit 去 and the blank
    // part of the field.
    test.stage.listen(TextEvent::LINK,
                      {&test.stage, "link", [&](Event& event) { told += dynamic_cast<TextEvent&>(event).text + " "; }});
    test.stage.listen(PointerEvent::CLICK, {&test.stage, "click", [&](Event&) { told += "tap "; }});
    Rect link = *text->boxOf(2);
    test.tap(link.x + 5, link.y + 5);
    test.tap(10, 10);
    test.tap(200, 10);
    EXPECT_EQ(told, "map tap tap tap ");
}

TEST(Text, DrawsEachCharacterInItsBox) {
    test::TestStage test(400, 300);
    test.stage.setColor(0x203040);
    const TextFormat formats[] = {{.size = 14}, {.size = 24, .bold = true}, {.font = "没有这种字体", .size = 40}};
    double y = 0;
    for (const TextFormat& format : formats) {
        auto text = field("国 H");
        text->setFormat(format.with({.color = 0xFFFF00}));
        text->setY(y);
        text->setFitsText(true);
        test.stage.add(text);
        auto picture = test.picture();
        Rect all = text->boundsIn(&test.stage);
        for (int at : {0, 2}) {
            Rect box = *text->boxOf(at);
            // Boxes are in the field's coordinates and the picture is in the stage's, so the y of
            // the field has to be added.
            box.y += y;
            Rect ink = inkOf(picture, box, 0x203040);
            EXPECT_GT(ink.width, box.width * 0.6);
            EXPECT_GT(ink.height, *format.size * 0.6);
        }
        Rect blank = *text->boxOf(1);
        EXPECT_TRUE(inkOf(picture, {blank.x + 1, y, blank.width - 2, all.height}, 0x203040).empty());
        y += text->height();
    }
}

TEST(Text, IsSharpWithSeveralPixelsAPoint) {
    // How many pixels lie between the text's colour and the background's: those at its edges.
    auto edges = [](double pixels, double size, bool filtered) {
        auto text = field("云泽国 sharp", {.size = size, .color = 0x000000});
        text->setFitsText(true);
        auto holder = make<Sprite>();
        holder->add(text);
        if (filtered) holder->setFilters({ColorMatrix().brightness(0)});
        auto screen = make<MemoryScreen>(400, 100);
        Painter& painter = screen->begin(0xFFFFFF);
        // Scales the painter itself, so size 20 at two pixels a point should come out like size 40
        // at one. Enlarging a finished small picture instead would blur the edges and change the
        // number of grey pixels.
        painter.state.matrix = {pixels, 0, 0, pixels, 0, 0};
        holder->paint(painter);
        screen->end();
        auto picture = screen->picture();
        int count = 0;
        for (int i = 0; i < 400 * 100; ++i) {
            const uint32_t grey = picture->pixel(i % 400, i / 400) & 0xFF;
            count += grey > 16 && grey < 240;
        }
        return count;
    };
    const int large = edges(1, 40, false);
    EXPECT_GT(large, 100);
    for (bool filtered : {false, true}) EXPECT_NEAR(edges(2, 20, filtered), large, large * 0.1);
}

// Chat histories are long: what does not show costs no pictures.
TEST(Text, OnlyVisibleParagraphsHavePictures) {
    test::TestStage test(400, 100);
    auto text = field("", {.color = 0xFFFFFF});
    for (int i = 0; i < 300; ++i) text->append("第几行\n");
    text->setFitsText(true);
    test.stage.add(text);
    // Counted before the first frame, so pictures made for paragraphs show as growth. The steps of
    // 60 move the field up by 5940, past more than 250 lines, while only a handful fit into a
    // height of 100. Paragraphs that have scrolled out must therefore have given up their
    // pictures.
    size_t before = Object::living();
    for (int i = 0; i < 100; ++i) {
        text->setY(-i * 60);
        test.frames();
    }
    EXPECT_LE(Object::living(), before + 10);
    EXPECT_FALSE(inkOf(test.picture(), {0, 0, 100, 100}, 0).empty());
}

TEST(Text, OutsideTextNeverFails) {
    test::TestStage test(300, 100);
    const std::string texts[] = {std::string("a\0b\x01\x7F\t", 6), "\u202E反\u2028行\u2029段", std::string(20000, 'w'),
                                 "e\u0301\u200D😀👨‍👩‍👧", "\uFFFF\U0010FFFF"};
    // The results are not looked at: the test passes when no combination throws or crashes. At
    // size 12 the width is 0, so wrapping has to come to an end even without room for one
    // character.
    for (const std::string& given : texts)
        for (double size : {-5., 0., 12., 1e9}) {
            auto text = field(given, {.size = size, .leftMargin = 1e9, .indent = -1e9, .letterSpacing = 1e12});
            text->setWraps(size > 0);
            text->setWidth(size == 12 ? 0 : 200);
            test.stage.add(text);
            test.frames(2);
            for (int at = 0; at < std::min(10, text->length()); ++at) text->boxOf(at);
            text->positionAt({-1e12, 1e12});
            text->removeFromParent();
        }
}

// Whoever sends 100 KB of anything must not stop the game. Measured in the processor's time, and with room for the
// sanitizers: what is slow here takes many seconds.
TEST(Text, AnyLongTextIsLaidOutAtOnce) {
    constexpr int length = 100000;
    constexpr double longest = 10;  // ten times what it takes on a busy machine
    // Starts with a letter, so that boxOf(0) has a box to give whatever part follows, even a line
    // end or a lone accent.
    const auto many = [](std::string_view part) {
        std::string text = "a";
        while (text.size() < length) text += part;
        return text;
    };
    for (const char* part : {"a", "&#", "\u0301", "a\u0301\u0323", " ", "\t", "a\t", "\n", "西游记", "word ", "(",
                             "\u200D", "\u202Bא", "aא", "😀", "<b>a</b>", "<br>", "<font size='20'>a</font><i>b</i>"})
        for (bool wraps : {true, false})
            for (bool markup : {true, false}) {
                const std::string text = many(part);
                auto long_ = field();
                long_->setWraps(wraps);
                long_->setWidth(400);
                const std::clock_t start = std::clock();
                markup ? long_->setMarkup(text) : long_->setText(text);
                // Asked before the time is taken, so that the layout counts even if it is put off
                // until something is measured.
                EXPECT_GT(long_->textHeight(), 0);
                EXPECT_TRUE(long_->boxOf(0));
                const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
                EXPECT_LT(seconds, longest) << part << (wraps ? " wrapped" : "") << (markup ? " as markup" : "");
            }
}
