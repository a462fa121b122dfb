#pragma once
#include <functional>

namespace practice {

// Once, after so many milliseconds.
void after(double milliseconds, std::function<void()> act);

}  // namespace practice
