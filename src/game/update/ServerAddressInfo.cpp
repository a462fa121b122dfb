#include "game/update/ServerAddressInfo.h"

namespace game {

namespace {
// A host's setting may say "http://" or "https://" itself.
std::string at(const std::string& host, const char* path, const char* scheme = "http://") {
    return (host.find("://") == host.npos ? scheme : "") + host + path;
}

const ServerAddressInfo testSet{.verCheck = at(TEST_HOST, "/mVer.do"),
                                .verCheck2 = at(TEST_HOST, "/mVer.do"),
                                .verCheckTcpHost = TEST_TCP_IP,
                                .verCheckTcpPort = 38000,
                                .verReg = at(TEST_HOST, "/mReg.do"),
                                .login = at(TEST_HOST, "/mobile/mLogin.do"),
                                .register_ = at(TEST_HOST, "/mobile/mReg.do"),
                                .areaList = at(TEST_HOST, "/mAreas.do")};
}  // namespace

ServerAddressInfo ServerAddressInfo::publicSet(const std::string& entryHost) {
    // Passwords travel there.
    const auto atEntry = [&](const char* path) { return at(entryHost, path, "https://"); };
    return {.verCheck = at(UPDATE_HOST, "/edition/mVer.do"),
            .verCheck2 = at(UPDATE_IP, "/edition/mVer.do"),
            .verCheckTcpHost = UPDATE_TCP_IP,
            .verCheckTcpPort = 38001,
            .verReg = at(UPDATE_IP, "/edition/mReg.do"),
            .login = atEntry("/mobile/mLogin.do"),
            .register_ = atEntry("/mobile/mReg.do"),
            .areaList = at(AREAS_IP, "/mAreas.do")};
}

ServerAddressInfo& ServerAddressInfo::current() {
    static ServerAddressInfo chosen = publicSet(ENTRY_HOST);
    return chosen;
}

void ServerAddressInfo::setTest(bool test) { current() = test ? testSet : publicSet(ENTRY_HOST); }

}  // namespace game
