#include "game/update/ServerAddressInfo.h"

namespace game {

namespace {
const ServerAddressInfo publicSet{.verCheck = "http://" UPDATE_HOST "/edition/mVer.do",
                                  .verCheck2 = "http://" UPDATE_IP "/edition/mVer.do",
                                  .verCheckTcpHost = UPDATE_TCP_IP,
                                  .verCheckTcpPort = 38001,
                                  .verReg = "http://" UPDATE_IP "/edition/mReg.do",
                                  .login = "http://" ENTRY_HOST "/mobile/mLogin.do",
                                  .register_ = "http://" ENTRY_HOST "/mobile/mReg.do",
                                  .areaList = "http://" AREAS_IP "/mAreas.do"};

const ServerAddressInfo testSet{.verCheck = "http://" TEST_HOST "/mVer.do",
                                .verCheck2 = "http://" TEST_HOST "/mVer.do",
                                .verCheckTcpHost = TEST_TCP_IP,
                                .verCheckTcpPort = 38000,
                                .verReg = "http://" TEST_HOST "/mReg.do",
                                .login = "http://" TEST_HOST "/mobile/mLogin.do",
                                .register_ = "http://" TEST_HOST "/mobile/mReg.do",
                                .areaList = "http://" TEST_HOST "/mAreas.do"};
}  // namespace

ServerAddressInfo& ServerAddressInfo::current() {
    static ServerAddressInfo chosen = publicSet;
    return chosen;
}

void ServerAddressInfo::setTest(bool test) { current() = test ? testSet : publicSet; }

}  // namespace game
