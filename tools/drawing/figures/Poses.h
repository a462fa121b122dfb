#pragma once
#include <string>
#include <vector>

#include "Human.h"

namespace drawing::poses {

// `part` goes from 0 to 1 over an action. How one fights depends on the weapon: "sword", "blade" or "magic".
HumanPose standing(float part);
HumanPose walking(float part, bool female);
// To one side and, later, to the other.
void lookAbout(HumanPose& pose, float part);
// At rest or on the way, a weapon is carried as its owner likes it.
void carry(HumanPose& pose, const std::string& style);
HumanPose ready(const std::string& style, float part);
HumanPose striking(const std::string& style, float part);
HumanPose hurt(float part);
HumanPose falling(float part);
HumanPose sitting(float part);
HumanPose riding(float part, float bounce);
HumanPose ridingStrike(const std::string& style, float part);

// What villagers do all day: hammer, sort, stroke, wave, play, sweep, read, yawn, drink, laugh, show, peek.
constexpr int gestureFrames = 8;
HumanPose gesture(const std::string& name, float part);

// Poses at their moments, and what lies between them.
struct Key {
    float at;
    HumanPose pose;
};
HumanPose between(const HumanPose& a, const HumanPose& b, float part);
HumanPose through(const std::vector<Key>& keys, float part);

inline float turnOf(float part) { return 2 * pi * part; }

}  // namespace drawing::poses
