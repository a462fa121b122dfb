#include <gtest/gtest.h>

#include <cmath>
#include <ctime>

#include "stage/base/Numbers.h"
#include "stage/base/Signal.h"
#include "stage/base/Single.h"
#include "stage/base/Utf.h"
#include "stage/base/Value.h"

using namespace stage;

namespace {

struct Note : Object {
    int pitch = 3;
};
struct LoudNote : Note {};

struct Hearer : Object {
    std::string heard;
    void bare() { heard += "b"; }
    void note(Note& note) { heard += std::to_string(note.pitch); }
    void loud(LoudNote&) { heard += "L"; }
};

struct Keeper : Object, Single<Keeper> {
    friend class Single<Keeper>;
    Keeper* seen = nullptr;

protected:
    void onMade() override { seen = &inst(); }
};

}  // namespace

TEST(References, WeakOnesReadAsNothingOnceTheObjectIsGone) {
    size_t before = Object::living();
    Weak<Note> weak;
    {
        auto note = make<Note>();
        weak = note;
        EXPECT_EQ(weak.get(), note.get());
    }
    EXPECT_FALSE(weak);
    EXPECT_TRUE(weak.expired());
    EXPECT_EQ(Object::living(), before);
    EXPECT_THROW(Ref<Note>()->pitch = 1, Error);
}

TEST(References, ASingleIsKnownWhileItIsBeingMade) { EXPECT_EQ(Keeper::inst().seen, &Keeper::inst()); }

TEST(Signals, FindCallbacksByObjectAndMethodOrKey) {
    auto listener = make<Hearer>();
    Signal<Note&> signal;
    signal.add({listener.get(), &Hearer::bare});
    signal.add({listener.get(), &Hearer::bare});
    signal.add({listener.get(), &Hearer::note});
    signal.add({listener.get(), "key", [&](Note&) { listener->heard += "k"; }});
    auto note = make<Note>();
    signal(*note);
    EXPECT_EQ(listener->heard, "b3k");
    signal.remove({listener.get(), &Hearer::note});
    signal.remove({listener.get(), "key", [](Note&) {}});
    signal(*note);
    EXPECT_EQ(listener->heard, "b3kb");
    signal.add({listener.get(), &Hearer::loud});
    EXPECT_THROW(signal(*note), Error);
    listener = nullptr;
    signal(*note);
    EXPECT_TRUE(signal.empty());
}

TEST(Signals, SurviveChangesWhileTheyAreCalled) {
    auto listener = make<Hearer>();
    Signal<> signal;
    std::string order;
    signal.add({listener.get(), "a", [&] {
                    order += "a";
                    signal.remove({listener.get(), "b", [] {}});
                    signal.add({listener.get(), "d", [&] { order += "d"; }});
                }});
    signal.add({listener.get(), "b", [&] { order += "b"; }});
    signal.add({listener.get(), "c", [&] { order += "c"; }});
    signal();
    EXPECT_EQ(order, "ac");
    signal();
    EXPECT_EQ(order, "acacd");
}

TEST(Values, ReadSafelyWhateverTheyHold) {
    auto record = make<Record>();
    record->set("hp", "12.9");
    record->set("name", "小龙");
    record->set("items", make<List>());
    Value value(record);
    EXPECT_EQ(value["hp"].integer(), 12);
    EXPECT_EQ(value["name"].num(), 0);
    EXPECT_EQ(value["name"].num(-1), -1);
    EXPECT_EQ(value["none"]["deeper"][3].integer(7), 7);
    EXPECT_EQ(value["items"].str("-"), "-");
    EXPECT_TRUE(value["items"].truthy());
    EXPECT_FALSE(Value(NAN).truthy());
    Value same = value;
    same.record()->set("hp", 5);
    EXPECT_EQ(value["hp"].num(), 5);
}

TEST(Values, RecordsKeepTheirOrderThroughRemovals) {
    auto record = make<Record>();
    for (int i = 0; i < 200; ++i) record->set(std::to_string(i), i);
    for (int i = 0; i < 200; ++i)
        if (i % 10) record->remove(std::to_string(i));
    for (int i = 200; i < 230; ++i) record->set(std::to_string(i), i);
    record->set("0", "first");
    EXPECT_EQ(record->size(), 50u);
    EXPECT_EQ(record->begin()->value.str(), "first");
    double last = -1;
    for (const auto& entry : *record) {
        EXPECT_GT(entry.value.num(0), last == -1 ? -1 : last);
        last = entry.value.num(0);
    }
    EXPECT_FALSE(record->has("11"));
    EXPECT_TRUE(record->has("229"));
}

namespace {

// So many texts on which the standard library's hash agrees. It has no secrets, so they can be computed: of each two
// words that follow each other, both may change in a way that cancels out.
std::vector<std::string> alikeTexts(int count) {
    constexpr uint64_t factor = 0xC6A4A7935BD1E995, inverse = 0x5F7A0EA7E59B19BD;
    auto shifted = [](uint64_t word) { return word ^ word >> 47; };
    auto partner = [&](uint64_t word) {
        const uint64_t mixed = shifted(word * factor) * factor ^ uint64_t { 1 } << 63;
        return shifted(mixed * inverse) * inverse;
    };
    std::vector<std::string> texts;
    for (int text = 0; text < count; ++text) {
        texts.emplace_back();
        for (int bit = 1; bit < count; bit *= 2) {
            const uint64_t word = text & bit ? partner(7) : 7;
            for (int twice = 0; twice < 2; ++twice)
                texts.back().append(reinterpret_cast<const char*>(&word), sizeof word);
        }
    }
    return texts;
}

clock_t timeToFill(const std::vector<std::string>& keys) {
    const clock_t start = std::clock();
    Record record;
    for (const std::string& key : keys) record.set(key, 1);
    EXPECT_EQ(record.size(), keys.size());
    return std::clock() - start;
}

}  // namespace

TEST(Values, KeysChosenForOneHashSlowNoRecordDown) {
    constexpr int count = 1 << 15;
    const std::vector<std::string> chosen = alikeTexts(count);
    std::vector<std::string> usual = chosen;
    for (int i = 0; i < count; ++i) {
        ASSERT_EQ(std::hash<std::string>()(chosen[i]), std::hash<std::string>()(chosen[0]));
        usual[i] = std::to_string(i) + std::string(chosen[i].size() - std::to_string(i).size(), ' ');
    }
    const clock_t expected = timeToFill(usual);
    EXPECT_LT(timeToFill(chosen), 10 * expected);
}

TEST(Numbers, AreCutReadAndWritten) {
    EXPECT_EQ(whole(-2.9), -2);
    EXPECT_EQ(whole(1 / 0.0), 0);
    EXPECT_EQ(whole(3e9), INT32_MAX);
    EXPECT_EQ(whole64(1e30), INT64_MAX);
    EXPECT_EQ(leadingWhole("99999999999999999999"), INT64_MAX);
    EXPECT_EQ(leadingWhole("-12px"), -12);
    for (auto [number, text] :
         {std::pair(3.0, "3"), {0.5, "0.5"}, {1e21, "1e+21"}, {1e-7, "1e-7"}, {0.1, "0.1"}, {-0.0, "0"}})
        EXPECT_EQ(numberText(number), text);
    EXPECT_TRUE(std::isnan(textNumber("12a")));
    EXPECT_TRUE(std::isnan(textNumber("inf")));
    EXPECT_EQ(textNumber(" 0x1F "), 31);
}

TEST(Texts, AreCountedInUnitsOfSixteenBits) {
    EXPECT_EQ(utf::length("a中😀b"), 5u);
    EXPECT_EQ(utf::slice("a中😀b", 1, 4), "中😀");
    EXPECT_EQ(utf::unitAt("a中😀b", 8), 4u);
    EXPECT_EQ(utf::clean("a\xff\xe4\xb8z\xed\xa0\x80"), "a\uFFFD\uFFFD\uFFFDz\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(utf::fit("中文", 5), "中");
}
