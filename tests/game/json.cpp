/*
 * Checks JSONrev in both directions with tables of cases: values against the text written for
 * them, texts against the values read, and faulty texts against the message and place of the
 * error. Reading is laxer than standard JSON, with comments and raw control characters allowed,
 * but ends in a JSONParseError for texts that break off, nest far too deep or hold too many
 * values.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "game/json/JSONParseError.h"
#include "game/json/JSONrev.h"
#include "stage/base/Bytes.h"

using namespace game;
using namespace stage;

TEST(JSONWriting, KeepsToTheSystemsLayout) {
    auto record = make<Record>();
    record->set("a", 1);
    record->set("b", makeList({1, "x"}));
    auto holder = makeList({make<Record>(), nullptr, true});
    // Records are spread over lines that end in CR LF and close with a single LF, while lists add
    // no breaks of their own. A member without a JSON form, such as a Blob, is left out with its
    // key, and numbers that are not finite become null.
    const std::pair<Value, std::string> cases[] = {
        {make<Record>(), "{\r\n\r\n}\n"},
        {make<List>(), "[]"},
        {record, "{\r\n\"a\":1,\r\n\"b\":[1,\"x\"]\r\n}\n"},
        {holder, "[{\r\n\r\n}\n,null,true]"},
        {makeRecord({{"f", make<Blob>()}}), "{\r\n\r\n}\n"},
        {NAN, "null"},
        {-INFINITY, "null"},
        {1e21, "1e+21"},
        {-3, "-3"},
        {0.1, "0.1"},
        {1e-7, "1e-7"},
        {"\"\\/\b\f\n\r\t\x01\x1f\x7f é", "\"\\\"\\\\/\\b\\f\\n\\r\\t\\u0001\\u001f\x7f é\""},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(JSONrev::encode(value), text);
}

TEST(JSONWriting, RefusesWhatHoldsItself) {
    auto record = make<Record>();
    record->set("self", record);
    EXPECT_THROW(JSONrev::encode(record), Error);
    // Breaks the circle, or the record's reference to itself would keep it alive.
    record->clear();
}

TEST(JSONReading, TakesWhatTheSystemsTextsHold) {
    // Reading stops after the first value, so "1 2" gives 1. An unknown escape keeps its
    // backslash, half a surrogate pair becomes U+FFFD, and a number too small for a double becomes
    // 0.
    const std::pair<const char*, Value> cases[] = {
        {"1 2", 1},
        {"truex", true},
        {" \t\r\n/* a */ // b\n -0.5e1", -5},
        {"123456789012345678", 123456789012345678.0},
        {"0.1", 0.1},
        {"1e-400", 0},
        {R"("\q")", R"(\q)"},
        {R"("\u00e9\u4F60\ud83d\ude00\/\"\\\b\f\n\r\t")", "é你😀/\"\\\b\f\n\r\t"},
        {R"("\ud83d!")", "\xEF\xBF\xBD!"},
        {"\"a\nb\x01\"", "a\nb\x01"},
        {"null", nullptr},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(JSONrev::decode(text), value) << text;

    Value read = JSONrev::decode("/*x*/[1,//y\n{\"a\":{\"b\":[]},\"a\":2,\"\":3},false]");
    EXPECT_EQ(read.list()->size(), 3u);
    // The second "a" replaces the first, leaving "a" and the empty key.
    EXPECT_EQ(read[1].record()->size(), 2u);
    EXPECT_EQ(read[1]["a"], 2);
    EXPECT_EQ(read[1][""], 3);
}

TEST(JSONReading, RenamesKeysAtEveryDepth) {
    // A key mapped to an empty name keeps its own, as l does. Escapes are resolved before the
    // look-up, and string values are not renamed.
    Record names{{"n", "name"}, {"l", ""}};
    Value read = JSONrev::decode(R"({"n":1,"o":{"\u006e":2},"l":[{"n":3}],"x":"n"})", &names);
    EXPECT_EQ(JSONrev::encode(read),
              "{\r\n\"name\":1,\r\n\"o\":{\r\n\"name\":2\r\n}\n,\r\n\"l\":[{\r\n\"name\":3\r\n}\n],"
              "\r\n\"x\":\"n\"\r\n}\n");
    EXPECT_TRUE(JSONrev::decode(R"({"n":1})").record()->has("n"));
}

TEST(JSONReading, SaysWhatIsWrongAndWhere) {
    struct Case {
        std::string text;
        const char* message;
        // Place of the character the reader has reached, counted from 1. A character refused by
        // itself gives its own place, 1 for "?"; a token refused as a whole has been read past, so
        // the ] at place 4 of "[1,]" gives 5.
        int location;
    };
    const Case cases[] = {
        {"[1,]", "Unexpected ]", 5},
        {"{\"a\":1,}", "Expecting string but found }", 9},
        {"{1:2}", "Expecting string but found 1", 3},
        {"{\"a\" 1}", "Expecting : but found 1", 7},
        {"[1 \"x\"]", "Expecting ] or , but found x", 7},
        {"{\"a\":1 true}", "Expecting } or , but found true", 12},
        {"01", "A digit cannot immediately follow 0", 2},
        {"1.", "Expecting a digit", 3},
        {"-x", "Expecting a digit", 2},
        {"1e", "Scientific notation number needs exponent value", 3},
        {"1e400", "Number Infinity is not valid!", 6},
        {"tru", "Expecting 'true' but found tru", 4},
        {"nüllx", "Expecting 'null' but found nüll", 4},
        {"\"\\u00G0\"", " Excepted a hex digit, but found: G", 6},
        {"\"ab", "Unterminated string literal", 4},
        {"?", "Unexpected ? encountered", 1},
        {"/x", "Unexpected x encountered (expecting '/' or '*' )", 2},
        {"/* x", "Multi-line comment not closed", 5},
    };
    for (const auto& [text, message, location] : cases) {
        try {
            Value read = JSONrev::decode(text);
            ADD_FAILURE() << text << " was read as " << read.str();
        } catch (const JSONParseError& error) {
            EXPECT_STREQ(error.what(), message) << text;
            EXPECT_EQ(error.location(), location) << text;
            EXPECT_EQ(error.text(), text);
        }
    }
}

TEST(JSONReading, ShowsTheTextAroundAnError) {
    // Places count UTF-16 units: the face is two of them.
    std::string text = "[\"😀\", \"0123456789012345678901234567890\" ?, \"behind\", \"0123456789012345678901234567\"]";
    try {
        JSONrev::decode(text);
        FAIL();
    } catch (const JSONParseError& error) {
        EXPECT_EQ(error.location(), 42);
        // The source shows the 20 units up to the place and 30 behind it, 23 to 72 here.
        EXPECT_EQ(error.toString(),
                  "description: Unexpected ? encountered\nlocation: 42\n"
                  "source: 45678901234567890\" ?, \"behind\", \"01234567890123456");
    }
}

TEST(JSONReading, EndsWithAnErrorWhateverTheTextLacks) {
    for (std::string text : {"", "  // nothing", "[", "{\"a\"", "{\"a\":", "[1,", "/", "\"\\", "\"\\u12", "-", "//"})
        EXPECT_THROW(JSONrev::decode(text), JSONParseError) << text;
    // Must end in an error before the nesting uses up the stack.
    EXPECT_THROW(JSONrev::decode(std::string(10'000'000, '[')), JSONParseError);
    std::string many = "[";
    for (int i = 0; i < 199'998; ++i) many += "{},";
    // 199,998 records and one more are accepted; a 200,000th is refused.
    EXPECT_EQ(JSONrev::decode(many + "{}]").list()->size(), 199'999u);
    EXPECT_THROW(JSONrev::decode(many + "{},{}]"), JSONParseError);
    std::string deep = std::string(500, '[') + std::string(500, ']');
    EXPECT_EQ(JSONrev::encode(JSONrev::decode(deep)), deep);
}
