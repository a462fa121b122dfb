#pragma once
#include <functional>
#include <string>

namespace test {
class TestStage;
}

namespace practice {

// Plays the game by itself, from its login to a fight, and shows what is worth a picture, with a name for it.
void tour(const std::function<void(test::TestStage& stage, const std::string& name)>& show);

}  // namespace practice
