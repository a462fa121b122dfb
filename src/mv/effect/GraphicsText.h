#pragma once
#include <string>
#include <vector>

#include "stage/display/Bitmap.h"
#include "stage/display/Container.h"

namespace mv {

using namespace stage;

// A short line of glyph pictures, centred: numbers, written "#12", in the colours of a set of glyphs, and words,
// written "N" and the word.
class GraphicsText : public Container {
public:
    static constexpr int WIDTH = 300, HEIGHT = 40;

    void setWord(const std::vector<std::string>& words, const std::string& glyphs = {});

protected:
    void onMade() override;

private:
    void draw(const std::string& key, int gap);

    Ref<Bitmap> view_;
    int end_ = 0;  // of what has been drawn
};

}  // namespace mv
