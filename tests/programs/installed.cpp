// What players get: the installed app as a process of its own, and the signed packs. The test sees only its screen and
// what the practice servers hear.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <chrono>

#include "game/update/ServerAddressInfo.h"
#include "practice/server/UpdateServer.h"
#include "practice/server/World.h"
#include "programs/Desktop.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/Resources.h"
#include "support/Wait.h"

using namespace stage;
using namespace std::chrono_literals;

namespace {

// The insides of what a player presses; see art/ui_loader.yaml, account.yaml and login.yaml.
const Rect agree{420, 480, 180, 40}, logIn{640, 560, 225, 44}, enterArea{720, 608, 260, 44}, play{480, 624, 320, 56};
const Rect account{502, 370, 360, 38}, password{502, 450, 360, 38};

struct InstalledApp : testing::Test {
    using Condition = std::function<bool()>;

    void SetUp() override {
        test::readDefinitions();
        const std::string address = game::ServerAddressInfo::current().areaList, here = "http://127.0.0.1:";
        ASSERT_TRUE(address.starts_with(here)) << "the app is built for other servers";
        waitUntil("the servers' port, which the tests of another checkout may have", [&] {
            try {
                servers = make<practice::World>(test::built(), std::stoi(address.substr(here.size())));
            } catch (const Error&) {
            }
            return bool(servers);
        });
        servers->roles = {{.id = "u1", .name = "小龙", .level = 12, .seasoned = true}};
        updates = make<practice::UpdateServer>(servers->web);
        updates->offerBuilt(test::built() + "/updates");
    }

    void start() {
        servers->web->heard.clear();
        app.emplace(desktop.command("'" + test::built() + "/velmor/velmor' >'" + desktop.home / "printed" + "' 2>&1"));
    }
    void quit() {
        app->askToEnd();
        waitUntil("the end of the app", [this] { return app->result().has_value(); });
        EXPECT_EQ(app->result(), 0);
        EXPECT_EQ(printed(), "") << "errors that nobody caught";
        waitUntil("the end of its line", [this] { return !servers->sessionOf("u1"); });
    }
    std::string printed() const { return app ? std::string(textOf(files::read(desktop.home / "printed"))) : ""; }

    // The servers work meanwhile, and the player tries something now and then.
    void waitUntil(
        const std::string& what, const Condition& done, const std::function<void()>& attempt = [] {}) {
        const auto now = std::chrono::steady_clock::now;
        for (const auto limit = now() + 150s;;) {
            const bool hopeless = now() > limit || (app && app->result());
            if (done()) return;
            if (hopeless) {
                files::write(test::source() + "/build/screens/installed-app.png", desktop.picture()->encodePng());
                throw Error("waited in vain for " + what + ", see build/screens/installed-app.png\n" + printed());
            }
            attempt();
            test::waitFor([&, next = now() + 200ms] { return now() > next; });
        }
    }

    // A golden button has come to rest there.
    bool shows(const Rect& button) const {
        const Ref<Image> picture = desktop.picture();
        return std::ranges::all_of(std::array{button.x, button.right()}, [&](double x) {
            const uint32_t color = picture->pixel(int(x), int(button.y + button.height / 2));
            const int red = color >> 16 & 255, green = color >> 8 & 255, blue = color & 255;
            return red > 170 && red > green + 25 && green > blue + 60;
        });
    }
    // A thin line on an even, dark ground, as none of the loader's pictures has it.
    bool showsCaret(const Rect& emptyField) const {
        const Ref<Image> picture = desktop.picture();
        const int y = int(emptyField.y + emptyField.height / 2);
        const uint32_t ground = picture->pixel(int(emptyField.right()), y);
        int others = 0;
        for (int x = int(emptyField.x); x < emptyField.right(); ++x) others += picture->pixel(x, y) != ground;
        return (ground & 0x808080) == 0 && others > 0 && others < 5;
    }
    void click(const Rect& on) const { desktop.click({on.x + on.width / 2, on.y + on.height / 2}); }
    void press(const Rect& button, const std::string& what, const Condition& done) {
        waitUntil(what, done, [&] {
            if (shows(button)) click(button);
        });
    }
    void fillIn(const Rect& field, const std::string& text) {
        waitUntil(
            "a caret", [&] { return showsCaret(field); }, [&] { click(field); });
        desktop.type(text);
    }
    bool wasAsked(std::string_view path) const {
        return std::ranges::any_of(servers->web->heard, [&](const auto& one) { return one.path.starts_with(path); });
    }

    // From the login on. Only a client that has loaded the scene walks in it.
    void enterVillage(Point walkTo) {
        press(logIn, "the login", [this] { return wasAsked("/mAreas.do"); });
        press(enterArea, "the area", [this] { return wasAsked("/entry.do"); });
        press(play, "the role", [this] { return servers->land->figureOf("u1"); });
        const auto place = [this] { return servers->land->figureOf("u1")->cell; };
        waitUntil(
            "a step", [&, before = place()] { return place() != before; }, [&] { desktop.click(walkTo); });
        EXPECT_EQ(servers->land->figureOf("u1")->scene, "s1");
    }

    test::Desktop desktop;
    Ref<practice::World> servers;
    Ref<practice::UpdateServer> updates;
    std::optional<test::Process> app;
};

}  // namespace

TEST_F(InstalledApp, FetchesTheGameOnceAndPlaysIt) {
    start();
    waitUntil("the question whether to download", [this] { return shows(agree); });
    EXPECT_FALSE(wasAsked("/packs/"));
    press(agree, "the download", [this] { return wasAsked("/packs/"); });
    waitUntil("the game", [this] { return shows(logIn); });
    fillIn(account, "player");
    fillIn(password, practice::World::password);
    enterVillage({760, 420});
    quit();

    // The account is remembered, too.
    start();
    enterVillage({520, 300});
    EXPECT_TRUE(wasAsked("/edition/mVer.do"));
    EXPECT_FALSE(wasAsked("/packs/"));
    quit();
}
