#include "stage/device/Device.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "stage/device/Extension.h"
#include "stage/loop/Loop.h"

using namespace stage;

TEST(Device, AnswersForThisSystem) {
    // The language is read anew at each call: zh_CN.UTF-8 becomes zh-CN, and C becomes en.
    // LANGUAGE is cleared so that the machine's own setting cannot interfere.
    setenv("LANG", "zh_CN.UTF-8", 1);
    unsetenv("LANGUAGE");
    Device& device = Device::inst();
    EXPECT_TRUE(device.systemName().starts_with("Linux "));
    EXPECT_EQ(device.runtimeType(), "Desktop");
    EXPECT_EQ(device.language(), "zh-CN");
    setenv("LANG", "C", 1);
    EXPECT_EQ(device.language(), "en");
    EXPECT_FALSE(device.debugger());
    EXPECT_GT(device.screenWidth(), 0);
    EXPECT_GT(device.screenHeight(), 0);
    EXPECT_GT(device.screenDensity(), 0);
    int a, b, c;
    EXPECT_EQ(std::sscanf(device.appVersion().c_str(), "%d.%d.%d", &a, &b, &c), 3);
    for (const NetworkInterface& each : device.networkInterfaces())
        EXPECT_TRUE(each.name == "wifi" || each.name == "mobile") << each.name;
}

TEST(Device, ExitEndsTheLoopWithItsCode) {
    // Queued with later, so that exit is called from inside the running loop.
    Loop::inst().later([] { Device::inst().exit(3); });
    EXPECT_EQ(Loop::inst().run(), 3);
}

TEST(Device, CanBeReplaced) {
    struct Phone : Device {
        std::string systemName() override { return "Android 4.4"; }
        std::string runtimeType() override { return "Mobile"; }
    };
    // The phone overrides two answers and stays in place after this test; openAddress, used in the
    // next one, is still the code of Device.
    Device::use(make<Phone>());
    EXPECT_EQ(Device::inst().systemName(), "Android 4.4");
    EXPECT_EQ(Device::inst().runtimeType(), "Mobile");
}

// A program of our own stands in for the browser's starter, and writes down each argument it gets.
TEST(Device, OpensOnlyWebAddressesAsOneArgument) {
    std::string folder = testing::TempDir() + "opener." + std::to_string(getpid());
    std::filesystem::create_directory(folder);
    // The notes get the name "opened" only after the last argument, so once that file exists it is
    // complete.
    std::ofstream(folder + "/xdg-open") << "#!/bin/sh\nfor each; do echo \"[$each]\" >>" << folder << "/part; done\nmv "
                                        << folder << "/part " << folder << "/opened\n";
    chmod((folder + "/xdg-open").c_str(), 0755);
    setenv("PATH", (folder + ":" + std::getenv("PATH")).c_str(), 1);
    // Static, because the listener is a plain function pointer that captures nothing and stays
    // registered after the test.
    static std::vector<std::string> refused;
    Loop::inst().onError.add(+[](const std::string& text) { refused.push_back(text); });

    for (const char* address : {"", "http", "http://", "file:///etc/passwd", "javascript:alert(1)", "-h", "ftp://x/",
                                " http://x/", "http://x/\n--help", "mailto:x@y?cc=secret"})
        Device::inst().openAddress(address);
    EXPECT_EQ(refused.size(), 10u);
    // The report of a refused address must not repeat what its query carried.
    EXPECT_EQ(refused.back().find("secret"), std::string::npos);

    Device::inst().openAddress("HTTPS://pay.example/a b;touch x?u=1&v=$(id)'\"`#甲");
    for (int i = 0; i < 500 && !std::filesystem::exists(folder + "/opened"); ++i) Loop::inst().poll(10);
    std::ifstream opened(folder + "/opened");
    // One pair of brackets means one argument. Space, $, quotes, the backtick and the UTF-8 bytes
    // of 甲 are escaped, while the scheme keeps its capitals.
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(opened), {}),
              "[HTTPS://pay.example/a%20b;touch%20x?u=1&v=%24(id)%27%22%60#%E7%94%B2]\n");
    EXPECT_EQ(refused.size(), 10u);
    std::filesystem::remove_all(folder);
}

TEST(Extension, AScriptedOneStandsInForTheDevices) {
    EXPECT_FALSE(Extension::create("unzip"));
    static Ref<ScriptedExtension> unzip = make<ScriptedExtension>();
    Extension::provide("unzip", [] { return unzip; });
    Ref<Extension> extension = Extension::create("unzip");

    static std::string heard;
    extension->listen(StatusEvent::STATUS, Listener(+[](Event& event) {
                          auto& status = dynamic_cast<StatusEvent&>(event);
                          heard += status.level + ":" + status.code + " ";
                      }));
    unzip->on("UNZIP", [](const std::vector<Value>& arguments) -> Value {
        // Answers given during a call are queued: heard stays empty until the loop is polled,
        // though call has returned the handler's value already.
        unzip->answer("1", "PROGRESS");
        unzip->answer("", "SUCCESS");
        return arguments.size();
    });
    EXPECT_EQ(extension->call("UNZIP", {"folder", true}).num(), 2);
    EXPECT_TRUE(extension->call("ZIP").isNothing());
    EXPECT_EQ(heard, "");
    Loop::inst().poll();
    EXPECT_EQ(heard, "PROGRESS:1 SUCCESS: ");

    // This answer is still queued when the extension is disposed of, and must not arrive any more.
    unzip->answer("late", "FAILURE");
    extension->dispose();
    Loop::inst().poll();
    EXPECT_EQ(heard, "PROGRESS:1 SUCCESS: ");
}
