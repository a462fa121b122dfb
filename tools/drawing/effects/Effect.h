#pragma once
#include <string>
#include <vector>

#include "Vec.h"
#include "jta/AnimationWriter.h"
#include "stage/base/Value.h"

namespace drawing {

// Skill and scene effects: soft lights, strokes and petals on nothing. Written in
// practice/content/figures/effect; `kind` names the painter, `color` and `glow` dye it.
void drawEffect(const stage::Record& source, const std::string& path);
// One moment of it, `at` from 0 to 1.
stage::Ref<stage::Image> effectPicture(const stage::Record& source);

}  // namespace drawing
