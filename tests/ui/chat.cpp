/*
 * Checks how chat text turns into pictures and how a choice among rows behaves. Smiley codes first
 * become img tags, and a factory then makes a playing clip from such an image's src; badges take
 * the same way through a rich text field. The radio group is driven by taps and read back through
 * the frames of its clips. The tests build their own Toolkit, with the screen size and resources
 * that they need, before making display objects.
 */
#include <gtest/gtest.h>

#include "coe/RichTextField.h"
#include "stage/display/Bitmap.h"
#include "support/Toolkit.h"
#include "ui/main/SmileyFactory.h"
#include "ui/main/VipIconFactory.h"
#include "ui/nation/RadioButton.h"

using namespace coe;

TEST(Smileys, CodesInTexts) {
    test::Toolkit test(1280, 720, {"smiley"});
    // Keeps the code as it was typed, so /XiN must come out with its capitals.
    auto image = [](const std::string& code) { return "<img width='30' height='30' src='smiley:/" + code + "'/>"; };
    // A code needs no separator after it: in /xin/kunabc/ both codes are replaced and abc/ stays
    // as text, its lone slash included. A code cut short, such as /xi, is left as it is.
    const std::pair<std::string, std::string> cases[] = {
        {"好/xin", "好" + image("xin")},
        {"/xin/kunabc/", image("xin") + image("kun") + "abc/"},
        {"/XiN", image("XiN")},
        {"/xi /zzz", "/xi /zzz"},
        // Tags stay whole, closing ones as well as addresses.
        {"<a href='http://x/se'>/se</a>/zan", "<a href='http://x/se'>" + image("se") + "</a>" + image("zan")},
        {"", ""},
    };
    for (const auto& [text, result] : cases) EXPECT_EQ(ui::SmileyFactory::parseSmiley(text), result);
}

TEST(Smileys, EveryCodePlaysInEveryClassOfScreens) {
    const std::string codes[] = {"kun", "se",    "zj",   "kel",   "lh",  "jiong", "fn",  "hanx", "cy", "shou",
                                 "tp",  "shuai", "dh",   "liang", "ll",  "tx",    "xia", "yiw",  "hx", "zan",
                                 "mg",  "xin",   "qiao", "bs",    "niu", "gz",    "yun", "jk",   "wy", "bq"};
    test::Toolkit test(1280, 720, {"smiley"});
    auto smileys = make<ui::SmileyFactory>();
    for (const char* suffix : {"_480x320", "_800x480", "_960x540", "_960x640", "_1280x720"}) {
        // The suffix is static and outlives the loop. The list ends with _1280x720, which fits the
        // size of this Toolkit.
        core::SwfLib::RES_SUFFIX = suffix;
        for (std::string code : codes) {
            // The table is in small letters, so asking in capitals shows that the lookup ignores
            // case.
            for (char& c : code) c = char(std::toupper(c));
            HtmlText::Image info{.src = "smiley:/" + code};
            Ref<DisplayObject> made = smileys->createObject(info);
            auto* clip = dynamic_cast<Clip*>(made.get());
            ASSERT_TRUE(clip) << code << suffix;
            EXPECT_GT(clip->frameCount(), 1);
            smileys->statusChanged(*clip, true);
            EXPECT_TRUE(clip->playing());
            // A freed clip has to stop, and the next request for the same image has to get that
            // very clip back instead of a new one.
            smileys->freeObject(info, made);
            EXPECT_FALSE(clip->playing());
            EXPECT_EQ(smileys->createObject(info).get(), clip);
        }
    }
    // Both an unknown code and a src without the smiley:/ prefix give null.
    EXPECT_FALSE(smileys->createObject({.src = "smiley:/none"}));
    EXPECT_FALSE(smileys->createObject({.src = "smiley"}));
    EXPECT_FALSE(smileys->createObject({.src = "vip:1"}));
}

// In front of a name, and never over it.
TEST(VipIcons, StandBeforeNames) {
    for (auto [width, height, tag] :
         {std::tuple(480, 320, "width='30' height='20'"), {1280, 720, "width='40' height='27'"}}) {
        test::Toolkit test(width, height, {"vip_icon"});
        auto text = make<RichTextField>();
        text->addObjectFactory(make<ui::VipIconFactory>());
        text->setWidth(300);
        test.game->add(text);
        text->appendHtmlText("<img id='v' src='vip:12' " + std::string(tag) + "/>名");
        auto* badge = text->need<Bitmap>("v");
        // The bounds count the drawn pixels, not the empty border of the picture. The badge is
        // character 0 of the field, so the name begins at box 1, and the 0.1 allows for rounding.
        const Rect seen = badge->image()->visibleBounds();
        EXPECT_GT(seen.width, 20);
        EXPECT_LE(badge->x() + seen.right(), text->textField()->boxOf(1)->x + 0.1);
        text->removeFromParent();
    }
    EXPECT_FALSE(make<ui::VipIconFactory>()->createObject({.src = "icon:1"}));
}

TEST(RadioButtons, OneIsSelected) {
    test::Toolkit test(1280, 720, {"nation"});
    auto group =
        make<ui::RadioButton>(std::vector<ui::RadioButton::Row>{{"天宫", 10, 10}, {"地府", 10, 60}, {"", 10, 110}});
    test.game->add(group);
    // The rows are not ready right after add(); they need frames to run first. The ASSERT below
    // guards the unchecked casts in the lambda.
    EXPECT_FALSE(group->_ready);
    test.frames(2);
    ASSERT_TRUE(group->_ready);
    // Gives one digit per row: 122 means that row 0 is on frame 1, the selected look, and the
    // other two are on frame 2.
    auto frames = [&] {
        std::string frames;
        for (int i = 0; i < 3; ++i) frames += std::to_string(dynamic_cast<Clip*>(group->at(i))->currentFrame());
        return frames;
    };
    EXPECT_EQ(frames(), "122");
    EXPECT_EQ(group->getSelected(), 0);
    // The second tap on the same row must not take the selection away again.
    test.tap(group->at(1));
    test.tap(group->at(1));
    EXPECT_EQ(frames(), "212");
    EXPECT_EQ(group->getSelected(), 1);
}
