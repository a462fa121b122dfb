#pragma once
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "practice/server/Cast.h"
#include "practice/server/GameServer.h"
#include "practice/server/Land.h"
#include "practice/server/WebServer.h"

namespace practice {

class World;
using Words = std::vector<std::string>;
// All texts that are left in a request.
Words wordsIn(Packet& request);

// What the servers answer is written in answers/, a file for each part of the client. Each adds itself:
//
//     static Answers mall([](World& world) {
//         world.on(CsKeys::QCMD_BUY_ITEM_FROM_MALL, [](Session& session, Role& role, Packet& request) { ... });
//     });
struct Answers {
    explicit Answers(void (*install)(World&)) { all().push_back(install); }
    static std::vector<void (*)(World&)>& all();
};

// The servers of the practice world, and what they know: one for accounts and areas, one entry server and its lines.
class World : public Object {
public:
    // The login key that the entry server takes from `player` in the home area; behind it stand another area and
    // another account.
    static constexpr const char* loginKey = "practice-key";
    static std::string keyOf(const std::string& account, const std::string& area = homeArea);
    // Of the accounts that are there from the beginning: "player", "player2" and so on.
    static constexpr const char* password = "123456";
    // Where test builds of the client look for accounts, areas and updates.
    static constexpr int publicPort = 38080;

    // The folder of the build, with who and what stands in each scene; the scenes are bare without one.
    explicit World(std::string folder = {}, int webPort = 0) : folder_(std::move(folder)), webPort_(webPort) {}

    std::deque<Role> roles;            // that players have made
    std::deque<Role> people = cast();  // whom nobody plays
    std::map<std::string, std::string> accounts = {{"player", password},
                                                   {"player2", password},
                                                   {"player3", password},
                                                   {"player4", password}};  // with their passwords
    // So many wait before the next player who comes to the entry server; one gets in each second.
    int queue = 0;

    Ref<WebServer> web;
    Ref<GameServer> entry;
    std::vector<Ref<GameServer>> lines;

    // Has the client of this program ask these servers for accounts, areas and web pages. Its own start chooses
    // others, so this comes after it.
    void receiveClient() const { receiveClient(web->address()); }
    static void receiveClient(const std::string& webAddress);

    // Answers a request on every line, to those who play there. Fails when a command has an answer; a test may replace
    // it.
    using Answer = std::function<void(Session&, Role&, Packet&)>;
    void on(int command, Answer answer);
    // The same for functions that also want the world, or the command, as they answer several.
    void on(int command, std::function<void(World&, Session&, Role&, Packet&)> answer);
    void on(int command, std::function<void(int command, Session&, Role&, Packet&)> answer);
    void replace(int command, Answer answer);
    // Whom many requests name in their first byte. Each family answers for its own; the request comes whole.
    enum class For { player, pet, mount, god };
    void on(int command, For whom, Answer answer);

    // Players and the people whom nobody plays.
    Role* find(const std::string& id);
    Role* findByName(const std::string& name);
    bool isPlayed(const Role& role) const;

    // To the player of a role, wherever he is; false when he isn't there.
    bool send(const std::string& role, int command, const Packet& body = {});
    bool sendJson(const std::string& role, int command, const Value& body);
    // Somebody tells him something, in the dialogue box (ACMD_TALK).
    void talk(const std::string& role, const Value& conversation);
    // Does something after a moment, if the player is still there then: how people accept, refuse and answer.
    void soon(const std::string& role, std::function<void(Session&, Role&)> act);
    // What everybody sees of a role.
    void setTeam(Role& role, const std::string& team);
    void setDuty(Role& role, int duty);

    // Sends the client of this session to a line.
    void redirect(Session& session, const std::string& role, size_t line);
    Value roleList(const std::string& account = "player", const std::string& area = homeArea) const;
    // The message with which a scene begins for this role, who stands where one arrives. Without a scene he stays where
    // he is, if he is anywhere yet.
    Value firstThings(const Role& role, const std::string& scene = {});

    // What the people of the scenes do when a player takes up their operations, by its id; with what he filled in.
    std::map<std::string, std::function<void(Session&, Role&, const Words&)>> operations;
    // What players do at places of the scenes, by what the ids begin with, and with offers that came with a result.
    std::map<std::string, std::function<void(Session&, Role&, const Words&)>> touches;
    // Called when a role comes to a person, who may have something to say at once; the window opens only if nobody has.
    std::vector<std::function<bool(Session&, Role&, const std::string& rid)>> greetings;
    // Called for each window of a person (the record of ACMD_VIEW_NPC, with its `rid`), to add to what he offers.
    std::vector<std::function<void(Role&, Record&)>> offers;
    // Called for each scene that a role enters, to leave out of the message whom he does not see.
    std::vector<std::function<void(const Role&, Record&)>> views;
    // That window, as it is for this role now.
    std::function<Value(Role&, const std::string& rid)> personFor;

    // Told of what players do, with the definition of the monster, item or scene; the scene where one dies. Whatever
    // else they ask for and get is `does`, with the request's name ("QCMD_EQUIP_XJ") or the id of what they touched.
    enum class Deed { arrives, kills, picks, uses, dies, does };
    std::vector<std::function<void(Session&, Role&, Deed, const std::string&)>> witnesses;
    void tell(const std::string& role, Deed deed, const std::string& what);
    // Called twice a second while somebody plays.
    std::vector<std::function<void()>> beats;

    // Where the role plays; null when it does not. Held, for a fault may end it with any message.
    Ref<Session> sessionOf(const std::string& role);

    // What happens in the scenes.
    Ref<Land> land;

protected:
    void onMade() override;

private:
    GameServer::Answer toPlayers(int command, Answer answer);
    void left(const Session& session);

    const std::string folder_;
    const int webPort_;
    std::map<std::pair<int, For>, Answer> answersFor_;
};

}  // namespace practice
