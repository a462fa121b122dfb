/*
 * Adds one hat to a head that is already in the model, chosen by the hat's name in the look. Each
 * kind is a stack of rings joined into a tube, with balls and limbs for knots, tails and plumes.
 * Stiff parts are placed with at() and ring(), loose ends with hanging(), so cloth trails when the
 * body sways while the hat itself stays put. A name that matches no case, the empty one included,
 * adds nothing.
 */
#include "HeadParts.h"

namespace drawing {

namespace {

class Hat : private HeadParts {
public:
    using HeadParts::HeadParts;

    void build() {
        const std::string& hat = look_.hat;
        if (hat == "straw") {
            Vec straw = rgb(0xdcb56a), edge = rgb(0xa87c3c);
            // Woven rings: the distance from the middle is cut into bands 3.1 wide, and the first
            // 22% of each is half blended with the edge colour. At 5 the remainder is .61, so the
            // straw stays plain; at 6.3 it is .03, so the ring shows.
            model_.paintNext([=](const Vec& own, const Vec& color) {
                return std::fmod(std::hypot(own.x, own.y) / 3.1f, 1.f) < .22f ? mix(color, edge, .5f) : color;
            });
            model_.tube({ring({0, 0, 8.6f}, 23, 22, edge), ring({0, 0, 9.6f}, 23, 22, straw),
                         ring({0, -.5f, 15.4f}, 13, 12.5f, straw), ring({0, -1, 21}, 4, 4, straw),
                         ring({0, -1, 24}, .5f, .5f, edge)},
                        {24, .015f, 0});
        } else if (hat == "crown") {
            const Vec gold = rgb(0xecba48);
            model_.tube({ring({0, -1, 12.6f}, 7.6f, 7.1f, gold), ring({0, -1, 15.4f}, 8.3f, 7.7f, gold),
                         ring({0, -1, 20.4f}, 6, 5.4f, gold)},
                        {5, .22f, pi / 2});
            // The gold lies at about y 6.4 at this height, so a ball centred at 7 stands out in
            // front.
            ball({0, 7, 16}, {2, 2, 2}, rgb(0xd0403c));
        } else if (hat == "scarf" || hat == "band") {
            // A band is the scarf with a higher lower edge, 6 instead of 5, and a ball at the
            // front.
            bool thin = hat == "band";
            model_.tube({ring({0, -1, thin ? 6.f : 5.f}, 16.5f, 15, look_.sash),
                         ring({0, -1.2f, 9}, 15.4f, 14.9f, look_.sash)});
            if (thin) ball({0, 13.8f, 7.6f}, {2.2f, 1.2f, 1.6f}, look_.trim);
            // Side is 0 and 1 here, not -1 and 1: both tails leave the back near the middle and
            // fall to the same side, one further out. The lag grows from none at the knot to 2 at
            // the tip, so the tip swings most.
            for (float side : {0.f, 1.f})
                limb({{at({side * 2, -15, 6.5f}), 2},
                      {hanging({3 + side * 4, -20, 1 - side * 2}, .9f), 2.2f},
                      {hanging({4 + side * 7, -21, -8 - side}, 2), 1.4f}},
                     look_.sash, .4f);
        } else if (hat == "scholar") {
            Vec cloth = look_.robe * .7f;
            model_.tube({ring({0, -2, 6.6f}, 15.6f, 14.8f, cloth), ring({0, -2, 9.4f}, 14, 13.2f, cloth),
                         ring({0, -2, 13.4f}, 12.4f, 11.8f, cloth), ring({0, -3, 19}, 10, 7.5f, cloth)});
            for (float side : {-1.f, 1.f})
                limb({{at({8 * side, -9, 13}), 1.4f},
                      {hanging({18 * side, -10, 12}, .2f), 2.6f},
                      {hanging({25 * side, -11, 9}, .4f), 2}},
                     cloth, .4f);
        } else if (hat == "kerchief") {
            Vec cloth = look_.sash;
            // Spots appear where both sines are near a peak of the same sign. At x = z = 1.43 the
            // product is about 1, which gives a spot; on either axis it is 0, which gives plain
            // cloth.
            model_.paintNext([](const Vec& own, const Vec& color) {
                return std::sin(own.x * 1.1f) * std::sin(own.z * 1.1f) > .55f ? mix(color, {1, 1, 1}, .6f) : color;
            });
            // The rings sit back so that the face stays free. At height 0 the cloth reaches y 9 in
            // front, while the skull reaches about 13.8; at the sides it is wider than the skull
            // and covers it.
            model_.tube({ring({0, -4.6f, -7}, 13.4f, 11, cloth), ring({0, -4.2f, 0}, 16.6f, 13.2f, cloth),
                         ring({0, -3, 7}, 16, 14.4f, cloth), ring({0, -2.2f, 13}, 11.6f, 12, cloth),
                         ring({0, -2, 17}, 2, 2, cloth)});
            for (float side : {-1.f, 1.f})
                limb({{at({side, -13, -7}), 1.6f}, {hanging({side * 5, -16, -13}, .7f), 2.4f}}, cloth, .5f);
        } else if (hat == "helmet") {
            Vec iron = rgb(0x8f98a4);
            // Cloth, rim and dome are one tube. The rings at 7.4 and 7.5 almost touch, so trim
            // changes to iron in a sharp line.
            model_.tube({ring({0, -4, -7}, 13.6f, 11, look_.sash), ring({0, -4, 4}, 16.4f, 13.4f, look_.sash),
                         ring({0, -2, 5}, 16.8f, 15.2f, look_.trim), ring({0, -2, 7.4f}, 16.6f, 15, look_.trim),
                         ring({0, -2, 7.5f}, 16, 14.6f, iron), ring({0, -2, 13.6f}, 11, 11, iron),
                         ring({0, -2, 18}, 2.4f, 2.4f, iron)});
            limb({{at({0, -2, 17}), 1}, {at({0, -2, 22}), 1}}, look_.trim);
            limb({{at({0, -2, 23}), 2}, {hanging({0, -7, 23}, .5f), 3}, {hanging({0, -11, 16}, 1), 1}}, rgb(0xd23c34));
        }
    }
};

}  // namespace

void addHat(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones) {
    Hat(model, look, pose, bones).build();
}

}  // namespace drawing
