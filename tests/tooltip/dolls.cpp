/*
 * Checks the layered figures that show a character's body, clothing and weapon. The fixture places
 * dolls on a simulated stage and lets time pass until their images are decoded; the tests then
 * read the layers' images, scale and animation frame.
 */
#include <gtest/gtest.h>

#include "support/Resources.h"
#include "support/Toolkit.h"
#include "tooltip/RoleImage.h"

using namespace stage;
using tooltip::RoleImage;

namespace {

struct Dolls : test::Toolkit, test::Resources {
    Ref<RoleImage> place(int faction, int gender, double x, double y) {
        auto doll = make<RoleImage>();
        doll->setBody(faction, gender);
        doll->setPosition(x, y);
        game->add(doll);
        return doll;
    }
    // Until nothing more is decoded.
    void draw() {
        // Refuses sixty times before it agrees, a fixed wait rather than a check that decoding is
        // done.
        int rest = 60;
        until([&] { return --rest < 0; });
    }
    static const Container& layers(const RoleImage& doll) { return static_cast<Container&>(*doll.at(0)); }
    // Names the visible layers from the bottom up: body, clothing, weapon. A layer without an
    // image is left out.
    static std::string layersOf(const RoleImage& doll) {
        std::string seen;
        for (int i = 0; i < 3; ++i) {
            auto& layer = static_cast<game::JtBitmap&>(*layers(doll).at(i));
            if (layer.image()) seen += layer.def()->id.substr(std::string("user/zs_").size()) + " ";
        }
        return seen;
    }
};

}  // namespace

TEST(Dolls, WearWhatTheyAreGiven) {
    Dolls test;
    Ref<RoleImage> first;
    // Twelve dolls cover three factions, two genders and two outfits, six to a row.
    for (int i = 0; i < 12; ++i) {
        auto doll = test.place(i / 4 + 1, i / 2 % 2 + 1, 100 + i % 6 * 210, 330 + i / 6 * 350);
        doll->setClothing(i % 2 ? "i12@7" : "i124");
        doll->setWeapon(i % 2 ? "i2" : "i25");
        if (i == 1) first = doll;
    }
    test.draw();
    test.save("dolls");
    EXPECT_EQ(test.layersOf(*first), "u11 yf_2_11 wq_2_11 ");
    first->setClothing("");
    test.draw();
    EXPECT_EQ(test.layersOf(*first), "u11 wq_2_11 ");
    // Without a valid gender there is no body, and the weapon disappears with it.
    first->setBody(2, 0);
    test.draw();
    EXPECT_EQ(test.layersOf(*first), "");
}

TEST(Dolls, FitIntoTheirBox) {
    Dolls test;
    auto doll = test.place(1, 1, 300, 400);
    test.draw();
    EXPECT_EQ(test.layers(*doll).scaleX(), 1);
    const double width = doll->width();
    // A zero leaves that direction unbounded, so the width alone is scaled.
    doll->setSize(60, 0);
    doll->setBody(1, 1);
    test.draw();
    EXPECT_NEAR(test.layers(*doll).scaleX(), 60 / width, .05);
    EXPECT_EQ(test.layers(*doll).scaleY(), 1);
    // Another body is measured anew.
    doll->setSize(0, 0);
    doll->setBody(1, 2);
    test.draw();
    EXPECT_EQ(test.layers(*doll).scaleX(), 1);
}

TEST(Dolls, RestWhileNobodySeesThem) {
    Dolls test;
    auto doll = test.place(3, 2, 300, 400);
    test.draw();
    auto& body = static_cast<game::JtBitmap&>(*test.layers(*doll).at(0));
    // The local reference keeps the doll alive off the stage, so body stays valid.
    test.game->remove(doll.get());
    const int frame = body.settings()->curFrame;
    test.frames(30);
    EXPECT_EQ(body.settings()->curFrame, frame);
    test.game->add(doll);
    test.frames(8);
    EXPECT_NE(body.settings()->curFrame, frame);
    doll->setDirection(3);
    // Turning restarts the animation at once, without waiting for a frame.
    EXPECT_EQ(body.settings()->curFrame, 0);
}
