/*
 * Makes the ninety people nobody plays by arithmetic on their index alone, so that the same ones
 * come out at each call; whether one is friendly follows from his id in the same way.
 */
#include "practice/server/Cast.h"

#include "stage/base/Numbers.h"

namespace practice {

namespace {

constexpr int count = 90, lowest = 5, firstId = 101;
constexpr const char* families[] = {"林", "苏", "白", "江", "沈", "叶", "陆", "秦", "温", "顾", "谢", "楚", "宋"};
constexpr const char* women[] = {"青禾", "若兰", "小满", "采薇", "晚晴", "微云", "知秋", "听雪", "念慈", "月眠"};
constexpr const char* men[] = {"不语", "长风", "望舒", "听雨", "若水", "怀瑾", "行舟", "守一", "子期", "千帆"};

}  // namespace

std::deque<Role> cast() {
    std::deque<Role> people;
    for (int i = 0; i < count; ++i) {
        const bool woman = i % 2 == 0;
        const int given = i / 2 % 10;
        // For i = 4 this gives 沈小满, id u105, a woman of level 9, faction 2 and nation 1.
        people.push_back({.id = "u" + std::to_string(firstId + i),
                          .name = std::string(families[i % 13]) + (woman ? women : men)[given],
                          .faction = 1 + i % 3,
                          .sex = woman ? 2 : 1,
                          .level = lowest + i,
                          .vip = i % 3 ? 0 : i * 7 % 11,
                          .nation = std::to_string(1 + i / 2 % 2),
                          .account = "",
                          .seasoned = true});
    }
    return people;
}

// One number in four declines: u104 does, u105 does not.
bool isFriendly(const Role& person) { return leadingWhole(person.id.substr(1)) % 4 != 0; }

}  // namespace practice
