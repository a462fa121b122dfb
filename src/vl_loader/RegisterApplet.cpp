#include "vl_loader/RegisterApplet.h"

#include "game/Logger.h"
#include "game/json/JSONrev.h"
#include "game/update/ServerAddressInfo.h"
#include "game/update/UpdatePlan.h"
#include "stage/device/Device.h"
#include "stage/net/HttpRequest.h"
#include "vl_loader/LoaderCore.h"

namespace vl_loader {

using game::Logger;

namespace {

Ref<Record> clientFacts(const LoaderCore& core) {
    Device& device = Device::inst();
    auto facts = makeRecord({{"screenWidth", core.screenWidth()},
                             {"screenHeight", core.screenHeight()},
                             {"airVersion", device.runtimeVersion()},
                             {"dpi", device.screenDensity()},
                             {"screenX", device.screenWidth()},
                             {"screenY", device.screenHeight()}});
    const Value phone = core.shell() ? core.shell()->get("phoneInfo") : Value();
    auto take = [&](const char* source, std::initializer_list<std::pair<const char*, const char*>> names) {
        if (!phone[source].record()) return false;
        for (const auto& [key, fact] : names) facts->set(key, phone[source][fact]);
        return true;
    };
    take("connectivityInfo", {{"connType", "typeName"}, {"connSubType", "subTypeName"}});
    if (!take("buildInfo", {{"brand", "BRAND"}, {"model", "MODEL"}, {"device", "DEVICE"}, {"buildVer", "VERSION"}}))
        facts->set("device", device.systemName());
    take("telephony", {{"subsId", "subscriberId"}, {"deviceId", "deviceId"}, {"operator", "networkOperatorName"}});
    return facts;
}

std::string report(const LoaderCore& core) {
    const ResourceUpdater& updater = core.resourceUpdater();
    const Record &account = updater.accountInfo(), &versions = updater.localVersion();
    auto text = makeRecord({{"client_id", account.get("clientID")}, {"user_id", account.get("account")}});
    const std::pair<const char*, const char*> kinds[] = {{"app_ver", game::APP_VER}, {"game_ver", game::GAME_VER},
                                                         {"def_ver", game::DEF_VER}, {"lib_ver", game::LIB_VER},
                                                         {"res0_ver", game::PLVL0},  {"res35_ver", game::PLVL35}};
    for (const auto& [key, kind] : kinds) text->set(key, versions.integer(kind));
    text->set("client", clientFacts(core));
    return game::JSONrev::encode(text);
}

// One report with its repeats. It lives as long as its request does.
class Sending : public Object {
public:
    Sending(std::string address, std::string text) : address_(std::move(address)), text_(std::move(text)) {}
    void send() {
        alive_ = this;
        const ByteView body = bytesOf(text_);
        request_->load(
            address_,
            {.method = "POST", .headers = {{"Content-Type", "text/plain"}}, .body = {body.begin(), body.end()}});
    }

private:
    void onMade() override {
        request_->listen(Event::COMPLETE, {this, &Sending::onSent});
        request_->listen(Event::ERROR, {this, &Sending::onFailed});
    }
    void onSent() {
        Logger::print("mReg complete");
        alive_ = nullptr;
    }
    void onFailed() {
        constexpr int mostRepeats = 3;
        if (repeats_++ < mostRepeats)
            send();
        else
            alive_ = nullptr;
    }

    const std::string address_, text_;
    const Ref<HttpRequest> request_ = make<HttpRequest>();
    int repeats_ = 0;
    Ref<Object> alive_;
};

}  // namespace

void RegisterApplet::run() {
    static bool sent = false;
    if (std::exchange(sent, true)) return;
    try {
        const LoaderCore& core = LoaderCore::inst();
        const std::string address = game::ServerAddressInfo::current().verReg + "?qd=" + encodeQuery(core.partnerId());
        make<Sending>(address, report(core))->send();
    } catch (const std::exception& error) {
        Logger::print(std::string("RegisterApplet ") + error.what());
    }
}

}  // namespace vl_loader
