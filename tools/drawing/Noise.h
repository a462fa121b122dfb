/*
 * Gives repeatable random patterns over a plane: nothing is stored, so the same place and seed
 * give the same value. speck() hashes the points of a lattice, and the other functions blend or
 * compare what it returns.
 */
#pragma once
#include "Vec.h"

namespace drawing {

// Even chance for each place of a lattice, 0 to 1.
inline float speck(int x, int y, uint32_t seed = 0) {
    uint32_t h = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + seed * 2246822519u;
    h = (h ^ h >> 13) * 1274126177u;
    return float((h ^ h >> 16) & 0xffff) / 65535;
}

inline float noise(float x, float y, uint32_t seed = 0) {
    // floor, not a plain cast: -0.3 belongs to the cell from -1 to 0, but a cast would give 0.
    int left = int(std::floor(x)), top = int(std::floor(y));
    float u = smooth(0, 1, x - float(left)), v = smooth(0, 1, y - float(top));
    return mix(mix(speck(left, top, seed), speck(left + 1, top, seed), u),
               mix(speck(left, top + 1, seed), speck(left + 1, top + 1, seed), u), v);
}

// Like clouds: large shapes with smaller ones in them.
inline float clouds(float x, float y, int layers, uint32_t seed = 0) {
    float sum = 0, weight = 1, all = 0;
    for (int i = 0; i < layers; ++i) {
        sum += noise(x, y, seed + uint32_t(i)) * weight;
        all += weight;
        weight *= .5f;
        x *= 2.03f;
        y *= 2.03f;
    }
    // Needs at least one layer, or it is 0 by 0. Three weigh 1 + .5 + .25 = 1.75.
    return sum / all;
}

// How far the nearest joint between paving stones is, in stones; 0 on the joint.
inline float paving(float x, float y, uint32_t seed, float* stone = nullptr) {
    int left = int(std::floor(x)), top = int(std::floor(y));
    float nearest = 9, second = 9;
    // The middle of a stone lies .2 to .8 into its cell, so the nearest may well be in a
    // neighbouring one.
    for (int j = top - 1; j <= top + 1; ++j) {
        for (int i = left - 1; i <= left + 1; ++i) {
            float dx = float(i) + .2f + .6f * speck(i, j, seed) - x,
                  dy = float(j) + .2f + .6f * speck(i, j, seed + 1) - y;
            float distance = dx * dx + dy * dy;
            if (distance < nearest) {
                second = nearest;
                nearest = distance;
                if (stone) *stone = speck(i, j, seed + 2);
            } else if (distance < second) {
                second = distance;
            }
        }
    }
    // Squares were enough to compare. Midway between two stones both roots are equal, hence 0.
    return std::sqrt(second) - std::sqrt(nearest);
}

}  // namespace drawing
