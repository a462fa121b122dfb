#pragma once
#include <string>
#include <vector>

#include "coe/GridView.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// Somebody wants to enter an instance with his team, whose members say here that they are ready. When he himself is,
// all go in.
class InstanceEnquireUI : public Screen, public Single<InstanceEnquireUI> {
public:
    void onServer_InstanceMember(const Value& query);
    // Invitations end with the role that they were for.
    void forget();

protected:
    void onMade() override;

private:
    friend class Single<InstanceEnquireUI>;
    InstanceEnquireUI() : Screen("instance_enquire") {}
    void build() override;
    void refresh() override;
    void onHide() override;

    struct Invitation {
        Value query;
        std::vector<std::string> ready = {};  // members, by their ids
        bool goes = false;                    // he who asked got ready while this one waited
    };
    void showMembers();
    void onConfirmed(const std::string& user);
    void confirm();
    void enter();
    void onAnswered(const Value& query);

    Invitation current_;
    bool taken_ = false;               // since the window was opened; until it closes it shows this one
    std::vector<Invitation> waiting_;  // one of each host; the newest is the last, and shown first
    Ref<Container> panel_;
    Ref<coe::GridView> members_;
};

}  // namespace ui
