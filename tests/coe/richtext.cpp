/*
 * Checks how markup becomes bare text plus a list of elements, and how a field lays out, shows and
 * responds to what those elements stand for. The parser tests compare two strings, the text and
 * the listing that elementsOf makes. The field tests put a field or a scrolling area on the stage,
 * give it markup, and hold rectangles, pixels and counters against the boxes of nearby characters.
 * A picture, combo box or text box takes up one placeholder character, so the character indices
 * used here count it too. Squares counts what the field asks for, gives back and has in view.
 */
#include <gtest/gtest.h>

#include <ctime>

#include "coe/RichTextArea.h"
#include "core/EventConfig.h"
#include "support/Browser.h"
#include "support/Toolkit.h"
#include "support/describe.h"

using namespace coe;

namespace {

// The elements of a parsed text in short: where they are and what they set.
std::string elementsOf(const HtmlText& text) {
    // Both ends are inclusive, so "2-2" is a single character. A format that is not set prints
    // nothing while one set to false prints "not", which keeps the two apart.
    std::string result;
    for (const HtmlText::Element& element : text.iElements) {
        result += std::to_string(element.start) + "-" + std::to_string(element.end);
        const RichTextFormat& format = element.textFormat;
        if (format.bold) result += *format.bold ? " bold" : " not bold";
        if (format.italic) result += *format.italic ? " italic" : " not italic";
        if (format.underline) result += *format.underline ? " under" : " not under";
        // The cast drops the fraction, so a size of 18.9 is listed as 18.
        if (format.size) result += " size " + std::to_string(int(*format.size));
        if (format.color) result += " color " + std::to_string(*format.color);
        if (format.backgroundColor) result += " back " + std::to_string(*format.backgroundColor);
        if (format.font) result += " font " + *format.font;
        if (auto* link = std::get_if<HtmlText::Link>(&element.info))
            result += " link " + link->id + "," + link->url + "," + link->target;
        if (auto* image = std::get_if<HtmlText::Image>(&element.info))
            result += " img " + image->id + "," + image->src + "," + std::to_string(image->width) + "x" +
                      std::to_string(image->height) + (image->scale ? " scaled" : "");
        if (auto* combo = std::get_if<HtmlText::Combo>(&element.info))
            result += " combo " + std::to_string(combo->items.size()) + "," + std::to_string(combo->selected) + "," +
                      std::to_string(combo->width);
        if (auto* box = std::get_if<HtmlText::TextBox>(&element.info)) result += " box " + box->value;
        result += "; ";
    }
    return result;
}

// Makes plain squares of the size in the tag, and remembers what it was told.
struct Squares : IHtmlObjectFactory {
    Ref<DisplayObject> createObject(const HtmlText::Image& info) override {
        // A refused source is not counted, so made and freed stay comparable.
        if (info.src != "square") return {};
        ++made;
        auto square = make<Sprite>();
        square->graphics().fill(0xFF0000).rect(0, 0, info.width, info.height);
        return square;
    }
    void freeObject(const HtmlText::Image&, const Ref<DisplayObject>&) override { ++freed; }
    // Goes up when a picture comes into view and down when it leaves, so seen is the number in
    // view at that moment, not a total.
    void statusChanged(DisplayObject&, bool inView) override { seen += inView ? 1 : -1; }
    int made = 0, freed = 0, seen = 0;
};

// At size 20 a full-width character takes 20 pixels, and 4 more go to the margins. A width of 204
// therefore holds ten characters to a line, and 404 holds twenty.
Ref<RichTextField> field(test::Toolkit& test, double width = 400, double height = 200) {
    auto made = make<RichTextField>();
    made->setMultiline(true);
    made->setWordWrap(true);
    made->setWidth(width);
    made->setHeight(height);
    made->setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT, .size = 20, .color = 0xFFFFFF});
    test.game->add(made);
    return made;
}

// boxOf does not take scrolling into account, while the rectangles of links and objects are where
// they are seen; taking off scrollY makes them comparable. The character must have a box, since
// the result is dereferenced.
Rect unscrolledBox(const RichTextField& field, int character) {
    Rect box = *field.textField()->boxOf(character);
    box.y -= field.textField()->scrollY();
    return box;
}

}  // namespace

// Tag names are case-sensitive: <B> is dropped like the unknown <sup>, and only the text inside is
// kept. A carriage return goes and a line feed stays, so "\r\n" ends up as one break. Text that
// does not parse comes out whole, tags included, with no elements.
TEST(HtmlText, Markup) {
    // Elements are listed as their tags close, inner before outer: in the first case the font on c
    // (2-2) comes before the bold on bc (1-2). A link or bold tag around no text leaves no
    // element, whereas a picture or control has its placeholder to stand on.
    const struct {
        // An unreadable number counts as 0, as in height='x'. 'a|b||c' makes four items, the empty
        // one included, and a combo without items still gets one. Where links are nested, the
        // inner one is kept and the outer leaves no element.
        const char *markup, *text, *elements;
    } cases[] = {
        {"a<b>b<font color='#FFFF00' size='18.9'>c</font></b>", "abc", "2-2 size 18 color 16776960; 1-2 bold; "},
        {"<u>x<font underline='false' italic=\"true\" face='F'>y</font></u>", "xy",
         "1-1 italic not under font F; 0-1 under; "},
        {"<a href='event:menu 1' target='_blank' id='n'>名</a><a href='x'></a><b/>", "名",
         "0-0 link n,event:menu 1,_blank; "},
        {"文<img src='icon:i1' width='30' height='x' scale='true' id='p'>gone</img>字", "文　字",
         "1-1 img p,icon:i1,30x0 scaled; "},
        {"<combo items='a|b||c' selected='2' width='90'/><combo/>", "　　", "0-0 combo 4,2,90; 1-1 combo 1,0,0; "},
        {"<textfield value='1&amp;2'/>", "　", "0-0 box 1&2; "},
        {"a\r\nb\nc\rd<br>dropped</br>e", "a\nb\ncd\ne", ""},
        {"  <i> </i>  ", "     ", "2-2 italic; "},
        {"<B>x</B><sup>2</sup>", "x2", ""},
        {"&lt;b&gt;&apos;&quot;&#65;", "<b>'\"A", ""},
        // Three digits are read as three, and a pair of UTF-16 counts as two characters.
        {"😀<font color='#FFF' backgroundColor='#10'>x</font>", "😀x", "2-2 color 4095 back 16; "},
        // What is no XML is shown as it was written.
        {"<b>a & b</b>\nc", "<b>a & b</b>\nc", ""},
        {"<b>open", "<b>open", ""},
        {"1 < 2", "1 < 2", ""},
        {"<b>1</b> <", "<b>1</b> <", ""},
        {"<b>a</b><!-- it's <\n --><![CDATA[it's < & \n]]>", "ait's < & \n", "0-0 bold; "},
        {"<a href='1'>x<a href='2'>y</a><a href='3'/></a>", "xy", "1-1 link ,2,; "},
        {"<a href='x\ny'>z</a>", "<a href='x\ny'>z</a>", ""},
        {"", "", ""},
    };
    for (const auto& c : cases) {
        auto parsed = make<HtmlText>(c.markup);
        EXPECT_EQ(parsed->iParsedText, c.text) << c.markup;
        EXPECT_EQ(elementsOf(*parsed), c.elements) << c.markup;
    }
}

TEST(HtmlText, HasNoNuls) {
    // The markup itself has 10 characters with the NUL in its middle. The length of 11 takes in
    // the literal's own terminator as well, so a NUL after the last tag is covered too.
    const auto text = make<HtmlText>(std::string_view("<b>a\0b</b>", 11));
    EXPECT_EQ(text->iParsedText, "ab");
    EXPECT_EQ(elementsOf(*text), "0-1 bold; ");
}

TEST(HtmlText, BoundsWhatMarkupAsksFor) {
    // The tags are balanced, so it is the depth of 100000 that makes the parser give up and show
    // the markup as written. Parsing this by plain recursion could exhaust the stack.
    std::string deep;
    for (int i = 0; i < 100000; ++i) deep += "<b>";
    for (int i = 0; i < 100000; ++i) deep += "</b>";
    EXPECT_EQ(make<HtmlText>(deep)->iParsedText, deep);
    // Sizes are held between 0 and 4096: 2000000000 becomes 4096 and -5 becomes 0.
    EXPECT_EQ(elementsOf(*make<HtmlText>("<img width='2000000000' height='-5'/>")), "0-0 img ,,4096x0; ");
}

TEST(RichText, LinksLieOverTheirText) {
    test::Toolkit test;
    auto text = field(test, 204);
    // The first part is the format of the link's text, green here, and the second the colour of
    // the bar behind it, blue.
    text->ALinkFormat = {{.color = 0x00FF00}, 0x0000FF};
    text->appendHtmlText("去<a href='event:go 1' id='go'>一二三四五六七八九十一二三四五六七八九十一二</a>吧");
    // On three lines: 9, 10 and 3 characters.
    ASSERT_EQ(text->getLinkCount(), 3);
    // A link that wraps counts once for each line it touches, and its parts share one address. The
    // index after the last part gives nothing rather than failing.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(text->getLinkHref(i), "event:go 1");
    EXPECT_FALSE(text->getLinkHref(3));
    EXPECT_FALSE(text->getLinkRectByOrder(3, text.get()));
    // The link's 22 characters are 1 to 22. After 去 there is room for nine of them on the first
    // line (1 to 9), then ten (10 to 19), then three (20 to 22), with 吧 following at 23.
    const int starts[] = {1, 10, 20}, ends[] = {9, 19, 22};
    for (int i = 0; i < 3; ++i) {
        const Rect link = *text->getLinkRectByOrder(i, text.get());
        const Rect from = unscrolledBox(*text, starts[i]), to = unscrolledBox(*text, ends[i]);
        // A part reaches from the left edge of its first character to the right edge of its last,
        // so neither 去 nor 吧 is covered.
        EXPECT_EQ(link, (Rect{from.x, from.y, to.right() - from.x, from.height})) << i;
        // A bar of the link's background lies behind it.
        EXPECT_EQ(test.picture()->pixel(int(link.x) + 1, int(link.bottom()) - 1), 0xFF0000FF) << i;
    }
    EXPECT_EQ(text->textField()->formatAt(1).color, 0x00FF00);
    EXPECT_EQ(text->getObjectRect("go", text.get()), text->getLinkRectByHref("event:go 1", text.get()));

    // The tap ends at the link, and its command comes out of the field.
    std::vector<std::string> heard;
    int taps = 0;
    // Listening on the game rather than on the field shows that the link event travels up to the
    // parents, while the tap that caused it must not.
    test.game->listen(TextEvent::LINK, {test.game.get(), "link",
                                        [&](Event& event) { heard.push_back(dynamic_cast<TextEvent&>(event).text); }});
    test.game->listen(core::EventConfig::CLICK, {test.game.get(), "tap", [&](Event&) { ++taps; }});
    // Measured against the stage, because tap takes stage coordinates.
    const Rect last = *text->getLinkRectByOrder(2, &test.stage);
    test.tap(last.x + 5, last.y + 5);
    // The "event:" prefix is taken off, so listeners get only the command after it.
    EXPECT_EQ(heard, std::vector<std::string>{"go 1"});
    EXPECT_EQ(taps, 0);
}

TEST(RichText, OpensOtherLinksOutside) {
    test::Toolkit test;
    auto browser = make<test::Browser>();
    // Must come before the tap, so that the address goes to this recorder.
    Device::use(browser);
    auto text = field(test);
    text->appendHtmlText("<a href='http://a.cn/?b=1&amp;c=$(x)' target='_blank'>一二三</a>");
    test.tap(20, 15);
    // The &amp; is decoded once by the parser, and the rest of the address, $(x) included, is
    // handed on unchanged.
    EXPECT_EQ(browser->opened, std::vector<std::string>{"http://a.cn/?b=1&c=$(x)"});
}

TEST(RichText, PicturesStandOverTheirPlaceholders) {
    test::Toolkit test;
    auto text = field(test, 404);
    auto squares = make<Squares>();
    text->addObjectFactory(squares);
    // A line of plain text is about 23 high, so these sizes cover pictures that fit within a line
    // and ones, up to 90, that have to push it higher.
    for (auto [width, height] : {std::pair(30, 30), {20, 20}, {60, 16}, {10, 90}}) {
        std::string tag =
            "<img id='p' src='square' width='" + std::to_string(width) + "' height='" + std::to_string(height) + "'/>";
        text->setHtmlText("上\n文" + tag + "字\n下");
        // In this text 上 is 0, 文 is 2, the placeholder 3, 字 4 and 下 6. The picture has to fill the
        // gap between 2 and 4 without reaching into the lines above and below.
        const Rect picture = *text->getObjectRect("p", text.get());
        EXPECT_EQ(picture.x, unscrolledBox(*text, 2).right());
        EXPECT_NEAR(unscrolledBox(*text, 4).x, picture.right(), 0.1);
        EXPECT_GE(picture.y, unscrolledBox(*text, 0).bottom()) << height;
        EXPECT_LE(picture.bottom(), unscrolledBox(*text, 6).y) << height;
    }
    // Where there is no room for it, there is no picture.
    text->setHtmlText("<img id='p' src='square' width='500' height='20'/>");
    EXPECT_FALSE(text->getObjectRect("p", text.get()));
    text->setText("");
    // Each setHtmlText replaces the picture of the round before, so the counts agree only if those
    // were given back as well as the last.
    EXPECT_EQ(squares->made, squares->freed);
    EXPECT_EQ(text->getImageCount(), 0);
}

// What stands on a line goes down with it when something higher is added there.
TEST(RichText, LinesThatGrowHigher) {
    test::Toolkit test;
    auto text = field(test);
    text->addObjectFactory(make<Squares>());
    text->appendHtmlText("<a href='x'>链接</a><img id='p' src='square' width='20' height='20'/>");
    // Taken before the line grows, since the distance between picture and link has to survive the
    // change.
    const double gap = text->getObjectRect("p", text.get())->y - text->getLinkRectByOrder(0, text.get())->y;
    text->appendHtmlText("<img src='square' width='20' height='60'/>");
    EXPECT_GT(unscrolledBox(*text, 0).y, 30);
    // Comparing with character 0 shows that the link's rectangle was moved along with the text and
    // not left where it was first laid out.
    EXPECT_EQ(text->getLinkRectByOrder(0, text.get())->y, unscrolledBox(*text, 0).y);
    EXPECT_EQ(text->getObjectRect("p", text.get())->y - unscrolledBox(*text, 0).y, gap);
}

TEST(RichText, ControlsInTheText) {
    test::Toolkit test;
    auto text = field(test);
    text->appendHtmlText(
        "上\n用<combo id='c' items='甲|乙' selected='1' width='90'/>和"
        "<font color='#FF0000'><textfield id='t' value='128' width='50'/></font>个\n下");
    // Items are counted from 0, so selected='1' is 乙.
    auto* combo = text->need<ComboBox>("c");
    EXPECT_EQ(combo->text(), "乙");
    const Rect box = *text->getObjectRect("c", text.get());
    EXPECT_EQ(box.x, unscrolledBox(*text, 2).right());
    EXPECT_NEAR(box.right(), unscrolledBox(*text, 4).x, 1);
    EXPECT_GE(box.y, unscrolledBox(*text, 0).bottom());
    EXPECT_LE(box.bottom(), unscrolledBox(*text, 8).y);

    // Its text stands on the line of the text around it, and looks like it.
    auto* number = text->need<TextField>("t");
    // The colour comes from the font tag around the control, and the size from the field's default
    // format.
    EXPECT_EQ(number->formatAt(0).color, 0xFF0000);
    EXPECT_EQ(number->formatAt(0).size, 20);
    // The box is relative to the inner field, so that field's own position is added before
    // comparing with 用 on the same line.
    EXPECT_EQ(number->y() + number->boxOf(0)->y, unscrolledBox(*text, 2).y);
}

TEST(RichText, OnlyWhatIsInViewIsOnTheDisplay) {
    test::Toolkit test;
    // Room for three lines of 23 pixels plus the margins.
    auto text = field(test, 400, 4 + 3 * 23);
    auto squares = make<Squares>();
    text->addObjectFactory(squares);
    for (int i = 0; i < 10; ++i)
        text->appendHtmlText("<img id='p" + std::to_string(i) + "' src='square' width='16' height='16'/>行\n");
    // Pictures are created when their line comes into view: ten were appended, but only the first
    // three were asked for.
    EXPECT_EQ(squares->made, 3);
    EXPECT_EQ(squares->seen, 3);
    // Lines count from 0, so p5 comes to the top. Three pictures leave and three arrive, which
    // keeps the balance at 3.
    text->textField()->scrollToLine(5);
    EXPECT_EQ(squares->seen, 3);
    EXPECT_FALSE(text->getObjectRect("p0", text.get()));
    const Rect box = *text->getObjectRect("p5", text.get());
    EXPECT_NEAR(box.y, 4, 3);
    text->setHeight(4 + 5 * 23);
    EXPECT_EQ(squares->seen, 5);
    // Too little is left to stay scrolled so far.
    text->deleteLines(0, 6);
    EXPECT_NEAR(text->getObjectRect("p6", text.get())->y, 4, 3);
}

TEST(RichText, DeletingLines) {
    test::Toolkit test;
    auto text = field(test, 204, 600);
    auto squares = make<Squares>();
    text->addObjectFactory(squares);
    auto line = [](int i) {
        const std::string n = std::to_string(i);
        // Each line gets a picture of another height, so a rest that is moved by the wrong amount
        // shows up in the pixels.
        return "<img id='p" + n + "' src='square' width='16' height='" + std::to_string(16 + i) + "'/><a href='" + n +
               "' id='a" + n + "'>链接" + n + "</a><font backgroundColor='#FF00FF'>底</font>\n";
    };
    // What is left looks as if the rest had never been there.
    for (int i = 0; i < 6; ++i) text->appendHtmlText(line(i));
    text->deleteLines(0, 2);
    text->deleteLines(1, 1);
    // Must be taken before the field is emptied and refilled with the same three lines for
    // comparison.
    auto shown = test.picture();
    EXPECT_EQ(text->getLinkHref(0), "2");
    EXPECT_EQ(text->getLinkCount(), 3);
    EXPECT_EQ(squares->freed, 3);
    text->setText("");
    for (int i : {2, 4, 5}) text->appendHtmlText(line(i));
    auto fresh = test.picture();
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 210; ++x) ASSERT_EQ(shown->pixel(x, y), fresh->pixel(x, y)) << x << "," << y;

    // More than there are, and none.
    text->deleteLines(9, 1);
    text->deleteLines(1, 0);
    EXPECT_EQ(text->getLinkCount(), 3);
    text->deleteLines(0, 100);
    EXPECT_EQ(text->text(), "");
    EXPECT_EQ(text->getLinkCount(), 0);

    // A paragraph that is cut within does not run on into the next.
    text->appendText("一二三四五六七八九十一二三四五六七八九十\n下");
    text->deleteLines(1, 1);
    EXPECT_EQ(text->text(), "一二三四五六七八九十\r下");
}

TEST(RichText, AreaGrowsWithItsText) {
    test::Toolkit test;
    auto area = make<RichTextArea>();
    area->setWidth(300);
    area->setHeight(100);
    test.game->add(area);
    int heard = 0;
    area->listen(TextEvent::LINK, {area.get(), "link", [&](Event&) { ++heard; }});
    for (int i = 0; i < 20; ++i) area->appendHtmlText("<a href='event:x'>一行文字一行文字</a>\n");
    // Scrolling to the bottom takes time, so the frames have to pass before positions are read.
    area->scrollBottom();
    test.frames(30);
    // The last line is a link, and can be tapped at the pane's lower end; a drag is no tap.
    const Rect last = *area->textField()->getLinkRectByOrder(19, &test.stage);
    EXPECT_GT(last.y, 40);
    EXPECT_LE(last.bottom(), 100);
    test.tap(last.x + 10, last.y + 10);
    EXPECT_EQ(heard, 1);
    // Begins on the same link and moves 70 pixels up, so only the way travelled tells it from the
    // tap before.
    test.drag({20, last.y + 10}, {20, last.y - 60});
    test.frames(60);
    EXPECT_EQ(heard, 1);
}

// Or the smileys of a long talk would keep the phone busy.
TEST(RichText, PicturesRestWhileScrolledAway) {
    test::Toolkit test;
    auto area = make<RichTextArea>();
    area->setWidth(300);
    area->setHeight(100);
    auto squares = make<Squares>();
    area->addObjectFactory(squares);
    for (int i = 0; i < 20; ++i) area->appendHtmlText("<img src='square' width='20' height='20'/>\n");
    EXPECT_EQ(squares->seen, 0) << "not on the stage yet";
    test.game->add(area);
    test.frames(2);
    // At 100 pixels high the pane has room for four to six such lines, depending on how the edges
    // cut them.
    const int atTop = squares->seen;
    EXPECT_GE(atTop, 4);
    EXPECT_LE(atTop, 6);
    area->scrollBottom();
    test.frames(30);
    EXPECT_GE(squares->seen, 3);
    EXPECT_LE(squares->seen, 6);
    // Leaving the stage has to report the pictures still in view as gone, which brings the balance
    // to exactly zero.
    area->removeFromParent();
    EXPECT_EQ(squares->seen, 0);
}

// As tests/stage/text.cpp does for plain text fields.
TEST(RichText, AnyLongMarkupIsLaidOutAtOnce) {
    test::Toolkit test;
    constexpr int length = 100000;
    constexpr double longest = 10;  // ten times what it takes on a busy machine
    // The parts cover plain text, broken and valid entities, breaks, formats, links, backgrounds,
    // pictures and controls. Repeated to 100000 bytes, they expose work that grows with the square
    // of the length.
    for (const char* part : {"a", "&#", "&amp;", "\n", "<br/>", "<b>a</b>", "<b>a</b>\n", "<a href='event:go'>a</a>",
                             "<a href='event:go'>西游记</a> ", "<font backgroundColor='#800000'>a</font> ",
                             "<img src='square'/>", "<combo items='1|2'/>", "<textfield/>", "<u><i>a</i></u>"})
        for (const char* around : {"", "a"}) {
            std::string text;
            while (text.size() < length) text += part;
            // The outer link makes the parser and the layout deal with one element that spans the
            // whole text, or with links nested in it.
            if (*around) text = "<a href='event:all'>" + text + "</a>";
            auto area = make<RichTextArea>();
            area->addObjectFactory(make<Squares>());
            area->setWidth(400);
            area->setHeight(200);
            test.stage.add(area);
            const std::clock_t start = std::clock();
            area->setHtmlText(text);
            // Drawing is inside the timed span, so work that is put off until then counts too.
            test.stage.draw();
            const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
            EXPECT_GT(area->textField()->numLines(), 0);
            EXPECT_LT(seconds, longest) << part << (*around ? " within a link" : "");
            // Otherwise the next round would also pay for drawing this area.
            area->removeFromParent();
        }
}
