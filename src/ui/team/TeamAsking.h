#pragma once
#include "core/CsKeys.h"
#include "mv/Player.h"

namespace ui {

using namespace stage;

// The window that shows a team follows what becomes of it, whoever asked.
void onTeamLeft(const Value& result);
void onTeamChanged(const Value& result);

// Mixed into the page of teams and the window of one team: what both ask of the server.
template <class Base>
class TeamAsking : public Base {
protected:
    using Base::Base;

    void leave(const std::string& leader = {}) {
        if (leader.empty())
            this->ask(core::CsKeys::QCMD_TEAM_QUIT, &onTeamLeft);
        else
            this->ask(core::CsKeys::QCMD_TEAM_QUIT, &onTeamLeft, leader);
    }
    // Who joins a team leaves his own for it.
    void join(const std::string& leader) {
        if (!mv::Player::inst().teamId().empty()) this->askUncovered(core::CsKeys::QCMD_TEAM_QUIT, &onTeamLeft);
        this->ask(core::CsKeys::QCMD_TEAM_JOIN, &onTeamChanged, 0, leader);
    }
    // Then he hears of the new team only.
    void prompt(int request, const Value& result) override {
        if (request != core::CsKeys::QCMD_TEAM_QUIT || !this->waits(core::CsKeys::QCMD_TEAM_JOIN))
            Base::prompt(request, result);
    }
};

}  // namespace ui
