/*
 * Lays painted ellipses over a skull's own color, point by point, each over the result of those
 * put before it, so later marks cover earlier ones.
 */
#include "Marks.h"

namespace drawing {

Vec Mark::over(const Vec& below, float px, float pz) const {
    float dx = px - x, dz = pz - z, reach = wide + high;
    if (std::abs(dx) > reach || std::abs(dz) > reach) return below;
    float u = dx + dz * slant, v = dz - dx * slant - bend * dx * dx;
    float away = u * u / (wide * wide) + v * v / (high * high);
    if (away >= 1) return below;
    return mix(below, color, soft ? strength * (1 - away) : strength);
}

Model::Paint Marks::on(float wide) const {
    // The marks are copied into the paint, so marks put afterwards don't show in it.
    return [marks = all_, size = 14 / wide](const Vec& own, const Vec& color) {
        if (own.y < 0) return color;
        float x = std::atan2(own.x, own.y) * 14, z = own.z * size;
        Vec painted = color;
        for (const Mark& mark : marks) painted = mark.over(painted, x, z);
        return painted;
    };
}

}  // namespace drawing
