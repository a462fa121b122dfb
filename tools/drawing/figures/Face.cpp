// Faces are painted on the skull, as round it as they are wide.
#include <algorithm>

#include "Bones.h"
#include "Marks.h"

namespace drawing {

namespace {

const Vec dark = rgb(0x2a1d28), white = rgb(0xfffaf2);

// Collects the marks of one face, from the skin outwards: a later mark lies over an earlier one,
// as the pupil does over the iris. Places are measured from the middle of the face, and side_ says
// which half is being painted.
class Painter {
public:
    // Keeps references only, so the look has to outlive the painter.
    Painter(const HumanLook& look, Mood mood) : look_(look), face_(look.face), mood_(mood) {}

    // For one use, as the marks are moved out at the end. The loop leaves side_ at 1 for the
    // mouth.
    Marks paint() {
        cheeks();
        for (float side : {-1.f, 1.f}) {
            side_ = side;
            eye();
            brow();
        }
        mouth();
        return std::move(marks_);
    }

private:
    // On the present side of the face; slants and places are given for the right one.
    void put(const Mark& mark) { marks_.on(side_, mark); }
    Vec skin(uint32_t toward, float part) const { return mix(look_.skin, rgb(toward), part); }

    void cheeks() {
        for (float side : {-1.f, 1.f}) {
            side_ = side;
            put({9.6f, -6.6f, 4, 2.7f, skin(0xf0705c, look_.female ? .75f : .55f), 0, 0, .8f, true});
            if (face_.wrinkles) {
                put({8.4f, -7.2f, .6f, 3.2f, skin(0x7a4038, .45f), 0, -.35f, .8f});
                put({10.8f, -2.6f, 2, .45f, skin(0x7a4038, .4f), 0, .35f, .8f});
            }
            // Three freckles at 7.4, 9.4 and 11.4, the middle one set lower so that they don't
            // form a line.
            for (float at : {0.f, 1.f, 2.f})
                if (face_.freckles) put({7.4f + at * 2, -5.6f - (at == 1 ? 1.3f : 0), .6f, .6f, skin(0x9a5030, .6f)});
        }
        side_ = 1;
        if (face_.wrinkles)
            for (float high : {7.4f, 9.2f}) put({0, high, 4.6f, .42f, skin(0x7a4038, .4f), .012f, 0, .8f});
        // Tints the skin about a third of the way to the hair's colour.
        if (!look_.beard.empty()) put({0, -10, 9, 6.5f, mix(look_.skin, look_.hair, .35f), 0, 0, .8f, true});
        put({0, -5, 1.3f, .8f, skin(0xa8503c, .55f), .1f});
        if (face_.scar) {
            // On the right side only, and straight through the place of the eye. Eyes are put
            // later, so they cover its middle.
            put({6.6f, 0, .65f, 8, skin(0xb04038, .7f), 0, .3f});
            put({8, -4, 1.8f, .45f, skin(0xb04038, .7f), 0, .2f});
        }
        // Three strokes side by side, the outer two leaning away from the middle one.
        if (face_.mark)
            for (float lean : {-1.f, 0.f, 1.f}) put({lean * 1.3f, 6.4f, .8f, 1.9f, rgb(0xc8323c), 0, lean * .5f});
    }

    void eye() {
        const float x = 6.4f, z = -1.8f;
        // Tested before the mood, so the patch stays on whatever the face does, while the other
        // eye still follows the mood.
        const bool patched = face_.eyes == "patch" && side_ > 0;
        if (patched) {
            put({x, z, 4.4f, 4.2f, rgb(0x241c22)});
            put({-2, 3.4f, 14, .8f, rgb(0x241c22), 0, -.42f});
            return;
        }
        // These moods replace the eyes altogether, whatever kind the face has. Calm and fierce go
        // on below.
        switch (mood_) {
            case Mood::blinking:
                return put({x, z - 1, 3.3f, .8f, dark, .1f});
            case Mood::laughing:
                return put({x, z, 3.4f, .95f, dark, -.2f});
            case Mood::hurt:
                // Two strokes with opposite slants, one above the other, for an eye squeezed shut;
                // for Mood::gone they share one centre and make a cross.
                put({x + .4f, z + 1.1f, 3, .75f, dark, 0, .5f});
                return put({x + .4f, z - 1.3f, 3, .75f, dark, 0, -.5f});
            case Mood::gone:
                put({x, z, 3, .75f, dark, 0, 1});
                return put({x, z, 3, .75f, dark, 0, -1});
            default:
                break;
        }
        // Smiling and beady eyes end here, so a fierce mood shows only in the brows and mouth of
        // such a face.
        if (face_.eyes == "smiling") return put({x, z - .2f, 3.4f, .95f, dark, -.16f});
        if (face_.eyes == "beady") {
            put({x - .4f, z, 1.7f, 2.1f, dark});
            return put({x - 1, z + .9f, .6f, .7f, white});
        }
        const bool sharp = face_.eyes == "sharp" || mood_ == Mood::fierce, narrow = face_.eyes == "narrow";
        // Narrow wins over sharp for the height, but not for the tilt: narrow eyes in a fierce
        // mood are 2.5 high and still tilt by .08.
        const float high = narrow ? 2.5f : sharp ? 3.4f : 4.3f, tilt = sharp ? .08f : -.12f;
        put({x, z, 3.3f, high, mix(white, look_.skin, .2f)});
        put({x - .2f, z - .1f, 2.75f, high, mix(dark, face_.iris, .35f)});
        put({x - .2f, z - high * .42f, 2.1f, high * .6f, mix(face_.iris, white, .4f), 0, 0, 1, true});
        put({x - .2f, z + .1f, 1.2f, high * .5f, dark});
        // Lashes, which the upper lid throws a shadow from.
        put({x + .1f, z + high * .86f, 3.9f, sharp || narrow ? 1.15f : 1, dark, -.07f, tilt});
        if (look_.female) put({x + 3.6f, z + high * .62f, 1.7f, .6f, dark, 0, .5f});
        // Light falls from the left of the picture, so both eyes shine on the same side.
        marks_.put({x * side_ + 1.1f, z + high * .38f, 1.1f, std::min(1.35f, high * .36f), white});
        // Placed with marks_.put() and x * side_, since put() would mirror the offset too: the
        // left eye gets it at -7.4, the right one at 5.4.
        marks_.put({x * side_ - 1, z - high * .45f, .6f, .6f, white, 0, 0, .8f});
    }

    void brow() {
        // White brows keep the plain colour of the hair; others are darkened to stand out from it.
        Vec hair = mix(look_.hair, dark, look_.face.brows == "white" ? 0 : .35f);
        float high = face_.brows == "thick" || face_.brows == "fierce" ? 1.25f
                     : face_.brows == "white"                          ? 1.4f
                     : look_.female                                    ? .6f
                                                                       : .9f;
        float slant = face_.brows == "fierce" ? .3f : face_.brows == "kind" ? -.22f : -.08f, z = 5.2f;
        // Seen from above, what runs round a head rises to its sides.
        slant -= .12f;
        // Moods set the slant outright, after the correction above, so their numbers are final. A
        // plain brow ends at -.08 - .12 = -.2, and a fierce one by nature at .18, still milder
        // than the .38 of the mood.
        if (mood_ == Mood::fierce) slant = .38f, z = 3.6f;
        if (mood_ == Mood::hurt) slant = -.35f, z = 5;
        if (mood_ == Mood::laughing) z = 6;
        put({6.7f, z, 3.7f, high, hair, -.05f, slant});
    }

    void mouth() {
        const Vec lips = look_.female ? rgb(0xc23c48) : skin(0x8c2c30, .75f), inside = rgb(0x7c2430);
        const float z = -8.2f;
        // A copy, which the mood may replace. Calm and blinking leave the face its own mouth.
        std::string shown = face_.mouth;
        if (mood_ == Mood::fierce) shown = "shout";
        if (mood_ == Mood::hurt || mood_ == Mood::gone) shown = "pout";
        if (mood_ == Mood::laughing) shown = "grin";
        if (shown == "shout") {
            put({0, z, 2.6f, 2, inside});
            put({0, z + 1, 1.9f, .6f, white});
        } else if (shown == "grin") {
            put({0, z - .2f, 3.4f, 1.9f, inside, .05f});
            put({0, z + .8f, 2.7f, .75f, white, .05f});
            put({0, z - 1.3f, 1.6f, .6f, rgb(0xe07070), .05f});
        } else if (shown == "stern") {
            put({0, z, 2.7f, .6f, lips, -.05f});
        } else if (shown == "pout") {
            put({0, z, 1.5f, 1.2f, inside});
        } else {
            // Any other name ends here as a small, nearly straight mouth, so an unknown one is no
            // error. The bend lifts the corners when positive, .13 for a smile, and drops them
            // when negative, as in the stern mouth.
            put({0, z, shown == "smile" ? 3.1f : 2, .65f, lips, shown == "smile" ? .13f : .06f});
        }
    }

    const HumanLook& look_;
    const FaceLook& face_;
    Mood mood_;
    float side_ = 1;
    Marks marks_;
};

}  // namespace

// The painter lives only until the end of this expression, which is as long as its references are
// needed. The size of the head is applied here, so the marks above hold for heads of any size.
Model::Paint paintFace(const HumanLook& look, Mood mood) { return Painter(look, mood).paint().on(14 * look.head); }

}  // namespace drawing
