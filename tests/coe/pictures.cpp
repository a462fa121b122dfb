/*
 * Loads icons and pictures from a local test server and checks which image a loader ends up with,
 * where it is placed and what stays cached; a last test covers the scale of value bars. The
 * fixture is itself the icon port, so it decides which address an icon id leads to and which
 * addresses are accepted. Loading is asynchronous: tests start it, then run the toolkit until a
 * completion is counted or the loader's state changes. The served images differ in size, so a
 * width or height tells which one arrived.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "coe/DefaultHtmlObjectFactory.h"
#include "coe/StarSprite.h"
#include "coe/UILoader.h"
#include "coe/ValueBar.h"
#include "coe/ports/IconPort.h"
#include "stage/display/Bitmap.h"
#include "support/HttpServer.h"
#include "support/Toolkit.h"

using namespace coe;

namespace {

// Icons come from a server that has small ones of 20 × 10 pixels and a large one for "p1" alone.
struct Pictures : testing::Test, IconPort {
    test::Toolkit test{1280, 720, {"ui_common"}};
    test::HttpServer server;
    Ref<UILoader> view = make<UILoader>();
    int completed = 0;

    void SetUp() override {
        IconPort::set(this);
        put("/i1.png", 20, 10);
        put("/i2.png", 20, 15);
        put("/p1.png", 20, 10);
        put("/p1_b.png", 60, 80);
        watch(view);
    }
    // The port is held as a plain pointer to this fixture, which is destroyed after the test, so
    // it must be unset here.
    void TearDown() override { IconPort::set(nullptr); }
    std::string address(const std::string& id, bool big) override {
        // There are two ways to lack a large icon: "i2" has no address for one, while "i1" gets an
        // address under which the server has nothing.
        if (id == "i2" && big) return "";
        return server.address("/" + id + (big ? "_b" : "") + ".png");
    }
    bool isOurs(const std::string& address) override { return address.starts_with(server.address("/")); }
    void put(const std::string& path, int width, int height) {
        Bytes png = make<Image>(width, height, 0xFF40A0C0)->encodePng();
        server.put(path, {.body = std::string(png.begin(), png.end())});
    }
    // Completions of all watched loaders go into one counter, so a test with two loaders sees
    // their sum.
    void watch(const Ref<UILoader>& loader) {
        loader->listen(Event::COMPLETE, {loader.get(), "complete", [this](Event&) { ++completed; }});
        test.game->add(loader);
    }
    // Suits icons that are not cached yet: the view must be empty right after the call, and a
    // cached icon would be there at once without a counted completion. The count is taken before
    // the source is set so that no completion is missed.
    void loadIcon(const std::string& id, bool big = false) {
        int before = completed;
        big ? view->setBigIconSrc(id) : view->setIconSrc(id);
        EXPECT_TRUE(view->empty());
        EXPECT_TRUE(test.until([&] { return completed > before; }));
    }
    // Child 1 lies above the content and is either the progress circle or the error picture.
    // Passing the circle as the exception asks whether something else has taken its place.
    bool showsSign(DisplayObject* but = nullptr) { return view->count() > 1 && view->at(1) != but; }
};

}  // namespace

TEST_F(Pictures, OfRichTextAreIconsOrComeFromAnAddress) {
    // The expected place is the spare room shared out by alignment. The second case has 40 - 20 =
    // 20 to spare across, halved to 10, and 35 - 15 = 20 down, used in full. Scaling fills the
    // given 30 by 20 instead.
    const std::pair<std::string, Rect> cases[] = {
        {"src='icon:i1'", {0, 0, 20, 10}},
        {"src='icon:i2' width='40' height='35' halign='1' valign='2'", {10, 20, 20, 15}},
        {"src='icon:i1' width='40' height='30' halign='2' valign='1'", {20, 10, 20, 10}},
        {"src='" + server.address("/p1_b.png") + "' width='30' height='20' scale='true'", {0, 0, 30, 20}}};
    const auto factory = make<DefaultHtmlObjectFactory>();
    for (const auto& [attributes, place] : cases) {
        SCOPED_TRACE(attributes);
        const auto text = make<HtmlText>("<img " + attributes + "/>");
        const auto& info = std::get<HtmlText::Image>(text->iElements.at(0).info);
        const Ref<DisplayObject> made = factory->createObject(info);
        auto& picture = dynamic_cast<UILoader&>(*made);
        ASSERT_TRUE(test.until([&] { return picture.loaded(); }));
        EXPECT_EQ(picture.content()->boundsIn(&picture), place);
        EXPECT_FALSE(picture.takesPointer());
        // Handing the object back must also empty it, so that it does not keep its picture.
        factory->freeObject(info, made);
        EXPECT_TRUE(picture.empty());
    }
}

TEST_F(Pictures, OfRichTextComeFromNobodyElse) {
    test::HttpServer stranger;
    const auto view = make<DefaultHtmlObjectFactory>()->createObject({.src = stranger.address("/i1.png")});
    // The condition never holds, so this just lets time pass in which a forbidden request could
    // arrive.
    test.until([] { return false; }, 200);
    EXPECT_TRUE(stranger.requests().empty());
}

TEST_F(Pictures, IconsAreFetchedOnce) {
    loadIcon("i1");
    EXPECT_EQ(view->width(), 20);
    auto second = make<UILoader>();
    watch(second);
    second->setIconSrc("i1");
    // The second loader is filled within the call itself, with no further request to the server.
    EXPECT_TRUE(second->loaded());
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(server.requests().size(), 1u);
}

TEST_F(Pictures, LargeIconsFallBackToSmallOnes) {
    loadIcon("p1", true);
    EXPECT_EQ(view->height(), 80);
    // The object is on display, so another view fetches its own; once it is free it is used again.
    auto second = make<UILoader>();
    watch(second);
    second->setBigIconSrc("p1");
    EXPECT_FALSE(second->loaded());
    view->clear();
    // Its own fetch is still under way, yet asking again for the same id finds the object that the
    // first view has just released.
    second->setBigIconSrc("p1");
    EXPECT_TRUE(second->loaded());

    // Heights of 10 and 15 are those of the small icons, so both ways of lacking a large one end
    // in the fallback.
    loadIcon("i1", true);
    EXPECT_EQ(view->height(), 10);
    loadIcon("i2", true);
    EXPECT_EQ(view->height(), 15);
    // Neither is there.
    view->setShowProgress(true);
    view->setBigIconSrc("i404");
    EXPECT_TRUE(showsSign());
    // The circle is remembered because the failure shows as another object in the same place, not
    // as a further child.
    DisplayObject* circle = view->at(1);
    EXPECT_TRUE(test.until([&] { return showsSign(circle); }));
    EXPECT_FALSE(view->loaded());
    view->clear();
    EXPECT_FALSE(showsSign());
    view->setErrorImage(false);
    view->setIconSrc("i404");
    EXPECT_TRUE(test.until([&] { return !showsSign(); }));
}

TEST_F(Pictures, OnlyTheNewestSourceIsShown) {
    view->setSrc(server.address("/i1.png"));
    view->setSrc(server.address("/p1_b.png"));
    EXPECT_TRUE(test.until([&] { return completed > 0; }));
    // The wait gives the reply for the first source time to arrive. It must neither replace the
    // newer picture nor count as a completion.
    test.until([] { return false; }, 200);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(view->content()->height(), 80);
    view->setSrc("");
    EXPECT_TRUE(view->empty());
}

TEST_F(Pictures, ArePlacedInTheirView) {
    struct Case {
        Align align;
        UILoader::VerticalAlign vertical;
        double width, height;  // 0 is not set
        Point at;
    };
    using Vertical = UILoader::VerticalAlign;
    // A 20 by 10 image in a view 51 wide has 31 to spare, and half of that is cut to 15. Without a
    // size the view counts as 0 by 0, so centring gives (0 - 20) / 2 = -10 and the bottom gives 0
    // - 10 = -10.
    for (auto [align, vertical, width, height, at] : {Case{Align::left, Vertical::top, 50, 50, {0, 0}},
                                                      {Align::center, Vertical::middle, 51, 50, {15, 20}},
                                                      {Align::right, Vertical::bottom, 50, 50, {30, 40}},
                                                      {Align::center, Vertical::bottom, 0, 0, {-10, -10}}}) {
        auto made = make<UILoader>();
        made->setHorizontalAlign(align);
        made->setVerticalAlign(vertical);
        if (width > 0) made->setWidth(width);
        if (height > 0) made->setHeight(height);
        made->setSrc(make<Image>(20, 10));
        EXPECT_EQ((Point{made->content()->x(), made->content()->y()}), at);
        EXPECT_EQ(made->width(), width > 0 ? width : 20);
        // Scaling stretches each direction on its own: the width becomes 40, while the height is
        // the one set, or the image's 10 if there is none. Proportions are not kept.
        made->setScaleContent(true);
        made->setWidth(40);
        EXPECT_EQ(made->content()->x(), 0);
        EXPECT_EQ(made->content()->width(), 40);
        EXPECT_EQ(made->content()->height(), height > 0 ? height : 10);
    }
}

TEST_F(Pictures, TheOldestIconsLeaveFirst) {
    auto image = make<Image>(1, 1);
    auto has = [](int i) { return bool(UILoader::getIconFromCache(std::to_string(i))); };
    // The flag exempts an icon from removal. Beside it 121 others still fit, and one more drops
    // the oldest in one go: 19 is gone and 20 is still there.
    UILoader::addIconCache("u11", image, true);
    for (int i = 0; i < 121; ++i) UILoader::addIconCache(std::to_string(i), image);
    UILoader::addIconCache("0", image, true);  // is there already, and stays what it was
    EXPECT_TRUE(has(0));
    UILoader::addIconCache("121", image);
    EXPECT_FALSE(has(19));
    EXPECT_TRUE(has(20));
    EXPECT_TRUE(UILoader::getIconFromCache("u11"));
}

TEST_F(Pictures, BarsShowAPart) {
    auto bar = make<ValueBar>();
    auto part = [&] { return static_cast<Container*>(bar->at(0))->need<DisplayObject>("bar")->scaleX(); };
    // The scale before a value is set stands for a full bar, and the expected parts are measured
    // against it.
    double whole = part();
    // Values above the maximum stop at a full bar. A maximum of 0 and NaN on either side give an
    // empty one, so no invalid scale reaches the display.
    for (auto [value, maximum, expected] :
         {std::tuple(50.0, 100.0, 0.5), {150.0, 100.0, 1.0}, {5.0, 0.0, 0.0}, {NAN, 100.0, 0.0}, {5.0, NAN, 0.0}}) {
        bar->setValue(value, maximum);
        EXPECT_NEAR(part(), expected * whole, 1e-9) << value << " of " << maximum;
    }
}
