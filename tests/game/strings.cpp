/*
 * Pins down the text helpers: names of files and sizes, placeholders, bracket markup and its
 * escaping, path checks, durations, dates, prices and ids. Many tests are tables of input and
 * expected output that one loop runs through, so a new case is a new row. Tests that depend on
 * shared settings, such as the font sizes, the time zone or the clock, set them first.
 */
#include <gtest/gtest.h>

#include "game/ports/TextPort.h"
#include "game/utils/Paths.h"
#include "game/utils/Utils.h"
#include "stage/loop/Clock.h"

using namespace game;

TEST(Texts, OfPathsAndIds) {
    EXPECT_EQ(UtilsStr::getIdFromRid("sword@12@3"), "sword");
    EXPECT_EQ(UtilsStr::getIdFromRid("sword"), "sword");
    EXPECT_EQ(UtilsStr::getFileFullName("a/b\\c.png"), "c.png");
    EXPECT_EQ(UtilsStr::getFileFullName("c.png"), "c.png");
    EXPECT_EQ(UtilsStr::getFileExt("a/b.PNG?x=1"), "png");
    // The query is cut off before the dot is looked for, so the one in 1.2 does not count.
    EXPECT_EQ(UtilsStr::getFileExt("a/b?x=1.2"), "");
    EXPECT_EQ(UtilsStr::getFileExt("a/b"), "");
    EXPECT_EQ(UtilsStr::removeFileExt("a.b/c.d"), "a.b/c");
    // Spaces and line ends are trimmed, but a tab stays and stops the trimming.
    EXPECT_EQ(UtilsStr::trim(" \r\n\ta b\t \n"), "\ta b\t");
    EXPECT_EQ(UtilsStr::trim(" \n "), "");
    // An empty text starts with nothing, not even with an empty start, while any other text does,
    // as the next line shows.
    EXPECT_FALSE(UtilsStr::startsWith("", ""));
    EXPECT_TRUE(UtilsStr::startsWith("a", ""));
    EXPECT_TRUE(UtilsStr::endsWith("a/b", "/b"));
}

TEST(Texts, OfSizes) {
    // Decimals are cut and not rounded: 1048575 / 1024 is 1023.999 and gives 1023.99K. An exact
    // quotient gets no zeros added, so 1536 is 1.5K, while 1025 shows its two places as 1.00K.
    // Amounts below 1024, negative ones among them, stay in bytes, and M is the largest unit even
    // for 2047 of them.
    for (auto [bytes, decimals, text] :
         std::initializer_list<std::tuple<int, int, const char*>>{{512, 2, "512B"},
                                                                  {-5000, 2, "-5000B"},
                                                                  {1024, 2, "1K"},
                                                                  {1025, 2, "1.00K"},
                                                                  {1536, 2, "1.5K"},
                                                                  {1536, 0, "1K"},
                                                                  {102400, 2, "100K"},
                                                                  {1048575, 2, "1023.99K"},
                                                                  {1048576, 2, "1M"},
                                                                  {2147483647, 3, "2047.999M"}})
        EXPECT_EQ(UtilsStr::getSizeName(bytes, decimals), text);
}

TEST(Texts, WithNumberedPlaceholders) {
    // What is put in is not searched again, so the {1} that comes with the first argument stays.
    // Braces without a number in them are plain text.
    EXPECT_EQ(UtilsStr::formatString("{0}-{1}{x}{}{", "a{1}", 2), "a{1}-2{x}{}{");
    EXPECT_EQ(UtilsStr::formatString("{0}{{0}}", 1.5), "1.5{1.5}");
    // Without arguments the format comes back as it is, and nothing is reported missing.
    EXPECT_EQ(UtilsStr::formatString("{0}"), "{0}");
    // The error repeats the digits as they were written. The long number exceeds 64 bits and must
    // not wrap round to an argument that exists.
    for (auto [format, missing] :
         {std::pair("{1}", "1"), {"{01}", "01"}, {"{99999999999999999999}", "99999999999999999999"}}) {
        try {
            UtilsStr::formatString(format, "a");
            ADD_FAILURE() << format;
        } catch (const Error& error) {
            EXPECT_EQ(error.what(), std::string("argument missing ") + missing);
        }
    }
}

TEST(Markup, OfTagsInBrackets) {
    // The relative sizes in the table start from the small one: +2 gives 14 + 2 = 16, -2 gives 12,
    // and -x counts as no change.
    UtilsStr::UBB_SMALL_FONT_SIZE = 14;
    UtilsStr::UBB_LARGE_FONT_SIZE = 20;
    // Tags are known in any case, and unknown ones stay as text. Opening and closing tags are
    // turned one by one, so a lone [b] gives a lone <b>. Only img, and url without an address,
    // need their end, since the text between is the address. A value ends at the first closing
    // bracket: in [color=[b]] it is "[b", and the second bracket is text. Quotes in values are
    // escaped, so that they cannot end the attribute.
    for (auto [text, html] : std::initializer_list<std::pair<const char*, const char*>>{
             {"[b]x[/B]", "<b>x</b>"},
             {"a[X][]b[", "a[X][]b["},
             {"[url]t[/url]", "<a href=\"t\" target=\"_blank\">t</a>"},
             {"[URL=event:menu 1 a]t[/url=x]", "<a href=\"event:menu 1 a\" target=\"_blank\">t</a>"},
             {"[img]s[/img]!", "<img src=\"s\"/>!"},
             {"[b][img]s", "<b>[img]s"},
             {"[url]s", "[url]s"},
             {"[size=+2][size=-2][size=-x]", "<font size=\"16\"><font size=\"12\"><font size=\"14\">"},
             {"[size=large][size=Large][size=18]", "<font size=\"20\"><font size=\"Large\"><font size=\"18\">"},
             {"[size][color=][color]", "<font size=\"null\"><font color=\"\"><font color=\"null\">"},
             {"[move]a[/move][fly]",
              "<marquee scrollamount=\"3\">a</marquee><marquee behavior=\"alternate\" scrollamount=\"3\">"},
             {"[color=[b]]x", "<font color=\"[b\">]x"},
             {"[color=[b[i]x", "<font color=\"[b[i\">x"},
             {"[url=\"a\"]", "<a href=\"&quot;a&quot;\" target=\"_blank\">"},
             {"[img]a\" b=\"[/img]", "<img src=\"a&quot; b=&quot;\"/>"}})
        EXPECT_EQ(UtilsStr::parseUBB(text), html) << text;
}

TEST(Markup, OfThousandsOfTagsInOneAnotherStaysSmall) {
    std::string text;
    for (int i = 0; i < 9000; ++i) text += "[color=";
    text += std::string(9000, ']');
    // The text is 9000 * 7 + 9000 = 72000 characters long. Work that wrapped each level around the
    // one before would go far beyond the 5000 allowed on top.
    EXPECT_LT(UtilsStr::parseUBB(text).size(), text.size() + 5000);
}

TEST(Markup, IsNotMadeOfPlainText) {
    // Existing entities are escaped once more. A double quote stays here, whereas encodeAttribute
    // on the next line replaces it.
    EXPECT_EQ(UtilsStr::encodeHTML("&lt;<a href='\"'>"), "&amp;lt;&lt;a href=&apos;\"&apos;&gt;");
    EXPECT_EQ(UtilsStr::encodeAttribute("a\" b='<&"), "a&quot; b=&apos;&lt;&amp;");
    // A name can neither end the tag that it is put into nor bring one along.
    EXPECT_EQ(UtilsStr::parseUBB("[url=event:" + UtilsStr::encodeAttribute("x][url=event:pay]") + "]x[/url]"),
              "<a href=\"event:x&#93;&#91;url=event:pay&#93;\" target=\"_blank\">x</a>");
}

TEST(Paths, StayWhereTheyBelong) {
    using namespace std::string_literals;
    for (std::string path :
         std::initializer_list<std::string>{"npc/r4.jta", "a", "中文/图.png", "a..b/.c", "50%/a%20b?c"})
        EXPECT_TRUE(isResourcePath(path)) << path;
    // Percent codes are read before the check: %2e is a dot, %2F a slash, %5c a backslash and %00
    // a zero byte. A part also ends at ? or #, which makes "..?a" a step upwards. The suffix s
    // keeps the zero byte inside the string.
    for (std::string path : std::initializer_list<std::string>{
             "", "/a", "a//b", "a/", "./a", "a/../b", "..", "a\\b", "c:a", "http://x/a", "a\0"s, "a-!!-1-2/b",
             "%2e%2E/a", "a/.%2e/b", "a%2F..%2fb", "a%5cb", "a%00", "..?a", "a/..#b"})
        EXPECT_FALSE(isResourcePath(path)) << path;
    // Names in packs are checked less strictly than resource paths: "./a" and "a//b" pass. One
    // letter before a colon is refused as a drive, while "ab:c" is a name.
    for (std::string name : std::initializer_list<std::string>{"a/b", "./a", "a//b", "a..b", "ab:c"})
        EXPECT_TRUE(isPackedName(name)) << name;
    for (std::string name :
         std::initializer_list<std::string>{"", "/a", "C:/a", "c:a", "../a", "a/..", "a/../b", "a\0b"s})
        EXPECT_FALSE(isPackedName(name)) << name;
}

TEST(Helpers, SayDurationsInWords) {
    struct Words : TextPort {
        std::string text(const std::string& key) override { return " " + key + ";"; }
    } words;
    TextPort::set(&words);
    // A larger unit is used only for more than one of it: 60 stays in seconds, and 3660 is one
    // hour and the 60 seconds left. Parts that are zero are left out, unless the whole duration is
    // zero.
    for (auto [seconds, text] :
         std::initializer_list<std::pair<int, const char*>>{{0, "0 miao;"},
                                                            {59, "59 miao;"},
                                                            {60, "60 miao;"},
                                                            {120, "2 fen;"},
                                                            {3660, "1 xiao_shi;60 miao;"},
                                                            {86400, "24 xiao_shi;"},
                                                            {90061, "1 tian;1 xiao_shi;1 fen;1 miao;"},
                                                            {-5, "-5 miao;"}})
        EXPECT_EQ(Utils::getTimeName(seconds), text);
}

TEST(Helpers, WriteDatesAndPrices) {
    // The date is written in local time: the moment is 01:05:03 in UTC and 09:05:03 in this zone.
    setenv("TZ", "Asia/Shanghai", 1);
    EXPECT_EQ(Utils::formatDate(1734656703000), "2024-12-20 09:05:03");
    // Groups are counted from the right, and the sign is no digit: "-123" must not become "-,123".
    for (auto [digits, price] : std::initializer_list<std::pair<const char*, const char*>>{{"", ""},
                                                                                           {"999", "999"},
                                                                                           {"1000", "1,000"},
                                                                                           {"123456", "123,456"},
                                                                                           {"1234567", "1,234,567"},
                                                                                           {"-123", "-123"}})
        EXPECT_EQ(Utils::formatPrice(digits), price);
}

TEST(Helpers, ReadWhatOthersSend) {
    EXPECT_EQ(Utils::toNumber("12.5"), 12.5);
    EXPECT_EQ(Utils::toNumber(nullptr), 0);
    EXPECT_EQ(Utils::toNumber(""), 0);
    EXPECT_TRUE(std::isnan(Utils::toNumber("x")));
    EXPECT_EQ(Utils::getItemMainType("fangju.yifu.x"), "fangju");
    EXPECT_EQ(Utils::getItemSubType("fangju.yifu"), "yifu");
    EXPECT_EQ(Utils::getItemSubType("fangju"), "");

    // The braces may be missing. Only code is read as a number, and it is 0 when absent or
    // unreadable. A value ends at the next colon, so the url keeps just "http", and a key without
    // a value is still present.
    auto status = Utils::parseResultString("{code:0,uid:123,url:http:x,flag}");
    EXPECT_EQ(status->get("code"), 0);
    EXPECT_EQ(status->get("uid"), "123");
    EXPECT_EQ(status->get("url"), "http");
    EXPECT_TRUE(status->has("flag"));
    EXPECT_EQ(Utils::parseResultString("code:7,")->get("code"), 7);
    EXPECT_EQ(Utils::parseResultString("")->get("code"), 0);
    EXPECT_EQ(Utils::parseResultString("{code:x}")->get("code"), 0);
}

TEST(Helpers, MakeIds) {
    // The clock stands still between the two ids, so the time alone cannot make them differ.
    stage::Clock::makeVirtual();
    std::string first = UtilsStr::generateUID(), second = UtilsStr::generateUID();
    EXPECT_EQ(first.size(), 10u);
    EXPECT_EQ(first.find_first_not_of("0123456789"), std::string::npos);
    EXPECT_NE(first, second);
}
