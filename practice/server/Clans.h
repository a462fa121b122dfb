#pragma once
#include <algorithm>
#include <deque>
#include <string>
#include <vector>

#include "practice/server/World.h"

namespace practice {

struct Clan {
    enum Post { CHIEF = 1, DEPUTY, ELDER, MEMBER };
    static constexpr int skills = 5, room = 30;

    struct Member {
        std::string id;
        int post = MEMBER, title = 0, week = 0;
        bool gifted = false;  // has had today's welfare
    };

    std::string id, name, tenet;
    double money = 0;
    bool open = false;  // takes everybody
    int levels[skills] = {};
    std::vector<Member> members = {};
    std::vector<std::string> applicants = {}, invited = {};
    std::deque<std::string> log = {};  // the newest first

    Member* member(const std::string& who);
    std::string holder(int post) const;
    bool isFull() const { return members.size() >= room; }
    bool hasApplicant(const std::string& who) const { return std::ranges::find(applicants, who) != applicants.end(); }
    bool hasInvited(const std::string& who) const { return std::ranges::find(invited, who) != invited.end(); }
};

// All clans of the world. Who is in one has its id as his `clan`.
class Clans : public Object {
public:
    explicit Clans(World& world) : world(world) {}

    // Null when there is none.
    Clan* find(const std::string& id);
    Clan* findByName(const std::string& name);
    double power(const Clan& clan);
    std::vector<Clan*> ranking();

    Clan& found(const std::string& name, const std::string& tenet, Role& chief);
    void admit(Clan& clan, Role& role, int post = Clan::MEMBER);
    // The last one closes the door behind him.
    void leave(Clan& clan, const std::string& id);
    // He is asked whether he comes, when a player is behind him; else he comes after a moment, if he likes.
    void invite(Clan& clan, Role& role, const Role& by);
    // Somebody wants to join a player's clan, after a moment.
    void applySoon(const std::string& player);

    // What a request is about.
    struct Visit {
        Clans& all;
        Session& session;
        Role& role;
        int request;
        Clan* clan;            // his own
        Clan::Member* member;  // himself in it
        void answer(const std::string& message = "") const { session.result(request, 0, message); }
        void refuse(const std::string& reason) const { session.result(request, 1, reason); }
    };
    using Answer = void (*)(const Visit& visit, Packet& request);
    void on(int command, Answer answer, bool onlyMembers = false);
    void onMember(int command, Answer answer) { on(command, answer, true); }

    World& world;

protected:
    void onMade() override;

private:
    std::deque<Clan> all_;
    int last_ = 1;
};

// Who comes and goes, and who leads: answers/BangpaiPeople.cpp.
void answerClanPeople(Clans& clans);

}  // namespace practice
