// The wrappers of the device's extensions.
#include <gtest/gtest.h>

#include "stage/loop/Loop.h"
#include "vl_loader/ane/UNZIPANE.h"
#include "vl_loader/ane/VovodezANE.h"

using namespace vl_loader;

namespace {

// Notes every call, "UNZIP(/res,false) ", and answers it with its name.
struct Native : ScriptedExtension {
    Value call(const std::string& function, const std::vector<Value>& arguments) override {
        std::string text;
        // The comma comes only once there is text, so {5, "a"} is noted as "5,a".
        for (const Value& argument : arguments) text += (text.empty() ? "" : ",") + argument.str();
        calls += function + "(" + text + ") ";
        return function;
    }
    void dispose() override { calls += "disposed "; }

    static Ref<Native> provided(const char* id) {
        auto native = make<Native>();
        // The factory hands out this same object, so a test can read the calls and send answers
        // through the pointer it holds.
        Extension::provide(id, [native] { return native; });
        return native;
    }
    std::string calls;
};

}  // namespace

TEST(Extensions, OfTheStoreChannelGetOnlyWhatTheyTake) {
    // This has to come before Native::provided, which registers an extension under the id.
    EXPECT_THROW(VovodezANE::vovodezProxy(), Error) << "the device has none";
    const auto native = Native::provided("com.oramo.velmor.ane.VovodezANE");
    const Ref<VovodezProxy> proxy = VovodezANE::vovodezProxy();
    EXPECT_EQ(proxy, VovodezANE::vovodezProxy());
    proxy->call("vzInit", {"361", "key"});
    proxy->call("login", {1, "a state"});
    proxy->call("payment", {5, "仙币", "o-5"});
    for (const char* operation : {"userInfo", "memberCenter", "unknown", "logout"}) proxy->call(operation);
    // The operations arrive in capitals, login loses both of its arguments, and "unknown" does not
    // reach the extension at all.
    EXPECT_EQ(native->calls, "VZINIT(361,key) LOGIN() PAYMENT(5,仙币,o-5) USERINFO() MEMBERCENTER() LOGOUT() ");
}

TEST(Extensions, ThatUnzipAreCalledAndHeardUntilTheyAreDisposed) {
    const auto native = Native::provided("com.oramo.velmor.ane.unzip.UNZIPANE");
    const Ref<UNZIPProxy> proxy = UNZIPANE::unZIPProxy();
    std::string heard;
    proxy->listen(StatusEvent::STATUS, {proxy.get(), "status", [&](Event& event) {
                                            auto& status = static_cast<StatusEvent&>(event);
                                            heard += status.level + " " + status.code + ";";
                                        }});
    EXPECT_EQ(proxy->pushFile("/a.zip").str(), "PUSHFILE");
    EXPECT_EQ(proxy->unzip("/res").str(), "UNZIP");
    // The first argument arrives as the event's code and the second as its level, hence "PROGRESS
    // 3:10;" in heard. The loop is polled before the result is checked.
    native->answer("3:10", "PROGRESS");
    Loop::inst().poll();

    // Disposing twice must reach the extension once, as the single "disposed " in calls shows.
    for (int i = 0; i < 2; ++i) proxy->dispose();
    // This answer comes after the disposal, so it must not show up in heard; the pushFile below
    // must throw without reaching the extension.
    native->answer("", "SUCCESS");
    Loop::inst().poll();
    EXPECT_THROW(proxy->pushFile("/b.zip"), Error);
    EXPECT_EQ(native->calls, "PUSHFILE(/a.zip) UNZIP(/res,false) disposed ");
    EXPECT_EQ(heard, "PROGRESS 3:10;");
}
