/*
 * Lets roles found, see, join and leave teams, and sets some teams going among the people whom
 * nobody plays. Membership is found by scanning roles for a team id, while the map in `Teams`
 * holds only name and leader, so the two must change together: `found` adds an entry, `enter` and
 * `leave` move a role, and `leave` drops an empty team. Joining goes through `admit`, which guards
 * the size. Requests to played roles become proposals, answered later through `world.touches`; the
 * others decide by `isFriendly`.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "practice/server/Company.h"
#include "practice/server/Start.h"

// Teams. Who is in one has its id as `Role::team`; what else there is to know of them stands here.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1;
constexpr size_t largest = 5;
// These two names tie a proposal to its answer: `propose` is given one, and the handler of the
// same name in `world.touches` takes the reply.
constexpr const char* invitation = "team_invitation";
constexpr const char* application = "team_application";

// `leader` is a role's id, not a name. The members are not listed here; see `members`.
struct Team {
    std::string id, name, leader;
};

// The handlers share one object through `Ref`. Callbacks given to `world_.soon` hold only `this`,
// so the object has to outlive them.
class Teams : public Object {
public:
    explicit Teams(World& world) : world_(world) {}

    // People whom nobody plays go about in teams, too.
    void gather() {
        // Leaders are people 0, 4, 8 and so on to 20, with 0, 1, 2, 0, 1, 2 mates behind them. The
        // last one touched is 22, so the world needs at least 23 people before this runs.
        constexpr size_t teams = 6, apart = 4;
        for (size_t i = 0; i < teams; ++i) {
            Team& team = found(world_.people[i * apart]);
            for (size_t mate = 1; mate <= i % 3; ++mate) world_.people[i * apart + mate].team = team.id;
        }
    }

    // The role's own team fills the top of the answer, the others go into `ts`. Distance plays no
    // part: every team in the map is told, and without a team the fields at the top stay unset.
    void listNear(Session& session, const Role& role) {
        auto answer = make<Record>();
        auto others = make<List>();
        for (const auto& [id, team] : all_) {
            const size_t count = members(id).size();
            if (id == role.team) {
                answer->set("id", id);
                answer->set("na", team.name);
                answer->set("mc", count);
            } else {
                others->add(makeRecord({{"id", id}, {"na", team.name}, {"mc", count}, {"dz", team.leader}}));
            }
        }
        answer->set("ts", others);
        session.sendJson(CsKeys::ACMD_NEAR_TEAMS, answer);
    }

    void view(Session& session, const std::string& user) {
        const Role* one = world_.find(user);
        const Team* team = one ? teamOf(*one) : nullptr;
        if (!team)
            return session.result(CsKeys::QCMD_TEAM_VIEW, refused, one ? one->name + "还没有队伍" : "找不到这个人");
        auto list = make<List>();
        for (const Role* member : members(team->id))
            list->add(makeRecord({{"id", member->id},
                                  {"na", member->name},
                                  {"fc", member->faction},
                                  {"se", member->sex},
                                  {"pv", member->vip},
                                  {"lv", member->level},
                                  {"pp", healthOf(*member)}}));
        session.sendJson(CsKeys::ACMD_VIEW_TEAM, makeRecord({{"dz", team->leader}, {"ms", list}}));
    }

    void create(Session& session, Role& role) {
        if (teamOf(role)) return session.result(CsKeys::QCMD_TEAM_CREATE, refused, "你已经有队伍了");
        // `found` runs first, as an argument, and makes the team that `enter` then announces.
        enter(role, found(role));
        session.result(CsKeys::QCMD_TEAM_CREATE, 0, "队伍已创建，可以邀请朋友了");
    }

    void quit(Session& session, Role& role) {
        if (!teamOf(role)) return session.result(CsKeys::QCMD_TEAM_QUIT, refused, "你还没有队伍");
        leave(role);
        session.result(CsKeys::QCMD_TEAM_QUIT, 0, "你离开了队伍");
    }

    void kick(Session& session, const Role& role, const std::string& user) {
        const Team* team = teamOf(role);
        Role* member = world_.find(user);
        // The member must be in the leader's own team. As `team` was found, `role.team` is not
        // empty, so somebody without a team cannot match it.
        if (!team || team->leader != role.id || !member || member->team != role.team)
            return session.result(CsKeys::QCMD_TEAM_KICK, refused, "只有队长才能请出队员");
        if (member == &role) return session.result(CsKeys::QCMD_TEAM_KICK, refused, "想离开的话，请退出队伍");
        leave(*member);
        notify(world_, user, "你已被请出队伍");
        session.result(CsKeys::QCMD_TEAM_KICK, 0, member->name + "离开了队伍");
    }

    // The leader decides.
    void apply(Session& session, const Role& role, const std::string& leader) {
        // Despite its name, `leader` may be the id of any member: the team is looked up through
        // him, and its real leader is asked.
        const Role* other = world_.find(leader);
        const Team* team = other ? teamOf(*other) : nullptr;
        if (!team) return session.result(CsKeys::QCMD_TEAM_JOIN, refused, "这支队伍已经解散，看看别的队伍吧");
        if (world_.isPlayed(*world_.find(team->leader))) {
            propose(world_, team->leader, role.name + "想加入你的队伍", application, role.id);
            return session.result(CsKeys::QCMD_TEAM_JOIN, 0, "已向队长申请，等他答复");
        }
        // The answer is settled now but given later. Id and name are copied because the team may
        // be gone by then; `admit` looks the id up again.
        world_.soon(role.id,
                    [this, id = team->id, name = other->name, yes = isFriendly(*other)](Session& session, Role& role) {
                        if (!yes)
                            return session.result(CsKeys::QCMD_TEAM_JOIN, refused, name + "在等朋友，去问问别的队伍吧");
                        if (admit(session, role, id)) session.result(CsKeys::QCMD_TEAM_JOIN, 0, "你加入了队伍");
                    });
    }

    void invite(Session& session, Role& role, const std::string& user) {
        const Role* other = world_.find(user);
        if (!other || other == &role) return session.result(CsKeys::QCMD_TEAM_JOIN, refused, "找不到这个人");
        if (teamOf(*other)) return session.result(CsKeys::QCMD_TEAM_JOIN, refused, other->name + "已经有队伍了");
        // One who invites without having a team founds it now, so that there is something to join.
        // He keeps it even if the other declines.
        if (!teamOf(role)) enter(role, found(role));
        if (world_.isPlayed(*other)) {
            const bool there = propose(world_, user, role.name + "邀请你加入队伍", invitation, role.id);
            return session.result(CsKeys::QCMD_TEAM_JOIN, there ? 0 : refused,
                                  there ? "已邀请" + other->name + "，等他答复" : other->name + "不在线");
        }
        // The team is read from `role.team` when the callback runs. If the host has left it
        // meanwhile, the id is empty and `admit` refuses.
        world_.soon(role.id, [this, user](Session& session, Role& role) {
            Role& other = *world_.find(user);
            if (!isFriendly(other))
                return session.result(CsKeys::QCMD_TEAM_JOIN, refused, other.name + "正忙着，去邀请别人吧");
            if (admit(session, other, role.team)) session.result(CsKeys::QCMD_TEAM_JOIN, 0, other.name + "加入了队伍");
        });
    }

    // A player agrees to what another, or one of the people, asked him: `joins` comes into the team of `user`.
    void accept(Session& session, Role& joins, const Role& user) {
        // Serves both directions: an invited player joins his host, or an applicant joins the
        // leader who agrees. In the second case `session` is the leader's, not that of the one who
        // joins. Being in that team already ends in the refusal below.
        if (const Team* team = teamOf(user); team && team->id != joins.team) {
            // He must be out of the old team before he enters the new one. `team` stays valid even
            // if the old one is erased, since it is another entry and `std::map` does not move its
            // elements.
            if (teamOf(joins)) leave(joins);
            if (!admit(session, joins, team->id)) return;
            notify(world_, team->leader, joins.name + "加入了队伍");
            notify(world_, joins.id, "你加入了" + team->name);
        } else {
            session.result(CsKeys::QCMD_TOUCH, refused, "队伍已经解散了");
        }
    }

private:
    // Ids run t1, t2 and so on and are not used twice, so a late answer to a dissolved team cannot
    // hit a newer one. The leader must be without a team, since nothing here takes him out of one.
    Team& found(Role& leader) {
        const std::string id = "t" + std::to_string(++last_);
        leader.team = id;
        return all_[id] = {id, leader.name + "队", leader.id};
    }
    // Null for an empty id as well as for one that the map does not hold.
    const Team* teamOf(const Role& role) const {
        const auto team = all_.find(role.team);
        return team == all_.end() ? nullptr : &team->second;
    }
    // Goes through all roles on each call. Players come before people, and `leave` relies on this
    // order when it picks a new leader.
    std::vector<Role*> members(const std::string& id) {
        std::vector<Role*> found;
        for (std::deque<Role>* all : {&world_.roles, &world_.people})
            for (Role& role : *all)
                if (role.team == id) found.push_back(&role);
        return found;
    }
    // A percentage: 45 of 60 gives 75. Whoever has no figure on the land, or one without a
    // maximum, counts as healthy.
    int healthOf(const Role& role) {
        const Figure* figure = world_.land->figureOf(role.id);
        return figure && figure->maxHp > 0 ? 100 * figure->hp / figure->maxHp : 100;
    }
    // Everybody in sight hears of it.
    void enter(Role& role, const Team& team) {
        // The team is set first; therefore `members` returns the newcomer as well, and he is
        // skipped below.
        world_.setTeam(role, team.id);
        for (const Role* mate : members(team.id))
            if (mate != &role) meet(role, *mate);
    }
    bool admit(Session& session, Role& role, const std::string& id) {
        const auto team = all_.find(id);
        // Counted before he enters: with four members there is room and he becomes the fifth, with
        // five there is none. A team that no longer exists refuses, too.
        const bool room = team != all_.end() && members(id).size() < largest;
        if (room)
            enter(role, team->second);
        else
            session.result(CsKeys::QCMD_TEAM_JOIN, refused, "队伍已经满了");
        return room;
    }
    // Call it only for a role whose team is in the map. The id is copied because `setTeam`
    // overwrites it, and the rest are counted only after he is out. An empty team is erased; if
    // the leader went, the first of the rest follows him.
    void leave(Role& role) {
        const std::string id = role.team;
        world_.setTeam(role, "");
        const std::vector<Role*> rest = members(id);
        if (rest.empty())
            all_.erase(id);
        else if (all_[id].leader == role.id)
            all_[id].leader = rest[0]->id;
    }

    World& world_;
    std::map<std::string, Team> all_;
    int last_ = 0;
};

// Somebody asks a newcomer along who comes home from beyond the village: there no fight is disturbed.
void invite(World& world, const Role& newcomer) {
    constexpr size_t whom = 4;
    // Person 4 leads the second team that `gather` made, so changing the spacing there changes who
    // asks here.
    const Role& leader = world.people[whom];
    // Marked before the proposal goes out, so each newcomer is asked only once, whatever he
    // answers.
    newcomer.state->set("invited", true);
    propose(world, newcomer.id, leader.name + "：身手不错！要不要和我们一起走？", invitation, leader.id);
}

}  // namespace

static Answers teams([](World& world) {
    const Ref<Teams> teams = make<Teams>(world);
    teams->gather();
    world.on(CsKeys::QCMD_NEAR_TEAMS,
             [teams](Session& session, Role& role, Packet&) { teams->listNear(session, role); });
    world.on(CsKeys::QCMD_TEAM_VIEW,
             [teams](Session& session, Role&, Packet& request) { teams->view(session, request.readString()); });
    world.on(CsKeys::QCMD_TEAM_CREATE,
             [teams](Session& session, Role& role, Packet&) { teams->create(session, role); });
    world.on(CsKeys::QCMD_TEAM_QUIT, [teams](Session& session, Role& role, Packet&) { teams->quit(session, role); });
    world.on(CsKeys::QCMD_TEAM_KICK, [teams](Session& session, Role& role, Packet& request) {
        teams->kick(session, role, request.readString());
    });
    world.on(CsKeys::QCMD_TEAM_JOIN, [teams](Session& session, Role& role, Packet& request) {
        // The byte comes before the user id: anything but 0 invites that user, 0 applies to his
        // team.
        const bool invites = request.readByte() != 0;
        const std::string user = request.readString();
        invites ? teams->invite(session, role, user) : teams->apply(session, role, user);
    });
    // The last word is the id of the role that proposed, as given to `propose`. Here the one who
    // touches joins; for an application below, the one who proposed does.
    world.touches[invitation] = [&world, teams](Session& session, Role& role, const Words& words) {
        if (const Role* host = world.find(words.back())) teams->accept(session, role, *host);
    };
    world.touches[application] = [&world, teams](Session& session, Role& role, const Words& words) {
        if (Role* guest = world.find(words.back())) teams->accept(session, *guest, role);
    };
    world.witnesses.emplace_back([&world](Session&, Role& role, World::Deed deed, const std::string& what) {
        constexpr int known = 8, grown = 15;  // levels
        // Levels 8 to 14 qualify, and only for a role without a team on lively land.
        if (deed == World::Deed::arrives && what == "s1" && world.land->lively && role.level >= known &&
            role.level < grown && role.team.empty() && !role.state->flag("invited"))
            world.soon(role.id, [&world](Session&, Role& role) {
                // Asked again, because two arrivals may both have queued this before the first one
                // ran.
                if (!role.state->flag("invited")) invite(world, role);
            });
    });
});

}  // namespace practice
