#include "game/update/ServerAddressInfo.h"

namespace game {

namespace {
// A host's setting may say "http://" or "https://" itself.
std::string at(const std::string& host, const char* path, const char* scheme = "http://") {
    return (host.find("://") == host.npos ? scheme : "") + host + path;
}

// Passwords travel there.
std::string atEntry(const char* path) { return at(ENTRY_HOST, path, "https://"); }

const ServerAddressInfo publicSet{.verCheck = at(UPDATE_HOST, "/edition/mVer.do"),
                                  .verCheck2 = at(UPDATE_IP, "/edition/mVer.do"),
                                  .verCheckTcpHost = UPDATE_TCP_IP,
                                  .verCheckTcpPort = 38001,
                                  .verReg = at(UPDATE_IP, "/edition/mReg.do"),
                                  .login = atEntry("/mobile/mLogin.do"),
                                  .register_ = atEntry("/mobile/mReg.do"),
                                  .areaList = at(AREAS_IP, "/mAreas.do")};

const ServerAddressInfo testSet{.verCheck = at(TEST_HOST, "/mVer.do"),
                                .verCheck2 = at(TEST_HOST, "/mVer.do"),
                                .verCheckTcpHost = TEST_TCP_IP,
                                .verCheckTcpPort = 38000,
                                .verReg = at(TEST_HOST, "/mReg.do"),
                                .login = at(TEST_HOST, "/mobile/mLogin.do"),
                                .register_ = at(TEST_HOST, "/mobile/mReg.do"),
                                .areaList = at(TEST_HOST, "/mAreas.do")};
}  // namespace

ServerAddressInfo& ServerAddressInfo::current() {
    static ServerAddressInfo chosen = publicSet;
    return chosen;
}

void ServerAddressInfo::setTest(bool test) { current() = test ? testSet : publicSet; }

}  // namespace game
