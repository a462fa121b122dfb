/*
 * Builds two pages: one of shapes drawn with the vector commands, one of a small image that is
 * mirrored, turned and scaled. In both a local helper places a sample with its caption and returns
 * it for further calls. Mirroring and turning work about the top left corner, so the samples are
 * moved afterwards to stand above their captions.
 */
#include "Page.h"
#include "stage/display/Bitmap.h"

namespace gallery {

static Ref<Sprite> buildShapes() {
    Ref<Sprite> page = make<Sprite>();
    auto shape = [&](double x, double y, const std::string& what) -> Graphics& {
        Ref<Sprite> sprite = make<Sprite>();
        sprite->setPosition(x, y);
        page->add(sprite);
        note(*page, what, x, y + 166);
        // The reference outlives the local Ref because the page holds the sprite.
        return sprite->graphics();
    };
    // The first rectangle is filled and outlined; the second comes after endFill() and has just
    // the outline.
    shape(60, 100, "矩形与细线").line(0, 0xF3DDA0).fill(0x2E8B7A).rect(0, 0, 150, 100).endFill().rect(20, 120, 110, 30);
    shape(270, 100, "圆角与粗线").line(6, 0xD9B36A).fill(0x1C3033).roundRect(3, 3, 150, 140, 30).endFill();
    shape(480, 100, "椭圆与半透明")
        .fill(0xC9432F)
        .ellipse(75, 60, 75, 50)
        .fill(0xF3DDA0, .5)
        .ellipse(90, 100, 60, 50)
        .endFill();
    // Shapes within one fill cut holes into each other where they overlap, so the circle and the
    // small square stay open.
    shape(690, 100, "挖洞")
        .fill(0xF1E3C2)
        .rect(0, 0, 170, 150)
        .circle(60, 60, 40)
        .roundRect(105, 85, 50, 50, 10)
        .endFill();
    // By the same rule the circle of 75 is solid, that of 50 cuts a ring out, and that of 22 is
    // solid again.
    shape(920, 100, "洞中之岛").fill(0xD9B36A).circle(80, 75, 75).circle(80, 75, 50).circle(80, 75, 22).endFill();
    Graphics& star = shape(60, 370, "折线");
    star.line(4, 0xF3DDA0).fill(0xB5402F);
    const double points[][2] = {{75, 0},   {95, 55},  {150, 55}, {106, 88}, {122, 145},
                                {75, 110}, {28, 145}, {44, 88},  {0, 55},   {55, 55}};
    star.moveTo(75, 0);
    // The first point equals the start and adds nothing visible; the line back to it after the
    // loop closes the star.
    for (const auto& point : points) star.lineTo(point[0], point[1]);
    star.lineTo(75, 0).endFill();
    shape(270, 370, "曲线").line(5, 0x8FF0D3).moveTo(0, 120).curveTo(40, 0, 80, 70).curveTo(120, 140, 160, 20);
    // A dim layer with windows cut into it, as hints use it.
    Ref<Bitmap> behind = make<Bitmap>(lantern(), true);
    behind->setPosition(560, 385);
    // Added before the dim layer and so below it. The hole starts at 550 and 380, just outside the
    // corner of the lantern.
    page->add(behind);
    shape(480, 370, "幕布上的洞").fill(0, .6).rect(0, 0, 330, 150).roundRect(70, 10, 120, 120, 16).endFill();
    return page;
}

static Ref<Sprite> buildImages() {
    Ref<Sprite> page = make<Sprite>();
    // Asymmetric, so that turning and mirroring can be told apart.
    Ref<Image> flag = make<Image>(120, 120);
    Ref<Sprite> drawing = make<Sprite>();
    drawing->graphics().fill(0xC9432F).rect(10, 8, 100, 60).fill(0x8A5A1D).rect(4, 2, 8, 116).endFill();
    drawing->add(text("旗", 30, 8, 44, 0xFFF3CF));
    // The drawing is never added to the page. It is rendered once into the image, which the
    // bitmaps below share.
    flag->draw(*drawing);
    auto put = [&](double x, double y, const std::string& what) {
        Ref<Bitmap> bitmap = make<Bitmap>(flag, true);
        bitmap->setPosition(x, y);
        page->add(bitmap);
        note(*page, what, x - 10, y + 140);
        return bitmap;
    };
    put(70, 100, "原样");
    Ref<Bitmap> mirrored = put(270, 100, "左右镜像");
    mirrored->setScaleX(-1);
    // A scale of -1 flips the picture to the left of its x. Moved by its width of 120, it covers
    // 270 to 390 again.
    mirrored->setX(270 + 120);
    Ref<Bitmap> upside = put(470, 100, "上下镜像");
    upside->setScaleY(-1);
    upside->setY(100 + 120);
    Ref<Bitmap> quarter = put(670, 100, "转 90 度");
    quarter->setRotation(90);
    // A quarter turn clockwise also brings the picture to the left of its x, here by its height of
    // 120.
    quarter->setX(670 + 120);
    Ref<Bitmap> turned = put(890, 100, "转 30 度");
    turned->setRotation(30);
    // At 30 degrees the lower left corner swings 60 to the left, half of the height, and so comes
    // to lie at 870.
    turned->setX(890 + 40);
    Ref<Bitmap> both = put(1090, 100, "镜像后再转");
    both->setScaleX(-1);
    both->setRotation(-20);
    both->setX(1090 + 110);
    Ref<Bitmap> large = put(70, 340, "放大两倍");
    large->setScaleX(2);
    large->setScaleY(2);
    // The last child is the caption that put() has just added. It would stand at 480, inside a
    // picture that now reaches down to 580.
    page->at(page->count() - 1)->setY(600);
    Ref<Bitmap> rough = put(380, 340, "放大，不平滑");
    rough->setSmoothing(false);
    rough->setScaleX(2);
    rough->setScaleY(2);
    page->at(page->count() - 1)->setY(600);
    Ref<Bitmap> small = put(700, 340, "缩小");
    small->setScaleX(.4);
    small->setScaleY(.4);
    Ref<Bitmap> slanted = put(860, 340, "压扁再转");
    slanted->setScaleY(.5);
    slanted->setRotation(25);
    slanted->setX(920);
    return page;
}

static Page shapes("shapes", "形状", buildShapes);
static Page images("images", "图片", buildImages);

}  // namespace gallery
