#pragma once
#include "partner/IPartnerImpl.h"
#include "stage/device/Extension.h"

namespace partner {

// The part that is the same for all channels with a native extension.
class StoreChannel : public IPartnerImpl {
public:
    void init(const Value& proxy) final;
    void login() override { call("login"); }
    Variables getLoginVariables(const std::string& areaId) override;
    std::optional<Variables> getPaymentVariables() override;

protected:
    // How the extension tells of a login.
    struct LoginAnswer {
        const char *uid, *token;  // the fields; an empty uid where the channel tells none
        std::optional<int> cancelled = {};
        size_t extension = 0;  // some channels log in through another one's
    };
    StoreChannel(std::string id, LoginAnswer login) : id_(std::move(id)), login_(login) {}

    // Prepares the extensions.
    virtual void start() = 0;
    // Whatever one of them says.
    virtual void onStatus(size_t extension, const Record& answer, const std::string& level);
    virtual void onLoggedIn(const Record& answer, const std::string& level);
    virtual void finishLogin();

    Value call(const std::string& function, const std::vector<Value>& arguments = {}, size_t extension = 0);
    // Of this channel.
    std::string setting(const std::string& key) const;
    // For channels that must log out before they can log in again.
    void loginAnew(const std::vector<Value>& logoutArguments = {});

private:
    void onEvent(StatusEvent& event);
    void loginAfterLogout() { call("login"); }

    const std::string id_;
    const LoginAnswer login_;
    std::vector<Ref<Extension>> extensions_;
};

// A channel whose extension has a member centre.
class MemberChannel : public StoreChannel {
public:
    using StoreChannel::StoreChannel;
    void callFunc(const std::string& name, const std::vector<Value>&) override {
        if (name == "memberCenter") call("memberCenter");
    }
};

}  // namespace partner
