#pragma once
#include <algorithm>
#include <vector>

// What half of them are below: a machine that was busy for a moment does not show in it.
inline double median(std::vector<double> all) {
    std::ranges::sort(all);
    return all[all.size() / 2];
}
