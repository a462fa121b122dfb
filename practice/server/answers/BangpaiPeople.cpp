/*
 * Handles the requests by which players found, join, leave and lead clans. answerClanPeople
 * registers the handlers: on takes the three that bring a player into a clan, onMember those that
 * work on the clan he is in. A handler reads its arguments from the packet, refuses at the first
 * condition that fails, and changes the clan only after that. An outsider is admitted at once by
 * an open clan; a closed one lists him as an applicant for decide, or sends an invitation that
 * accept redeems. Posts are compared as numbers, and the smaller number ranks higher.
 */
#include "core/CsKeys.h"
#include "practice/server/Clans.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"

// Who comes to clans and goes, and who leads them.
namespace practice {

using core::CsKeys;

namespace {

using Visit = Clans::Visit;

// By these words the client knows that it is in.
void welcome(const Visit& visit) { visit.answer("你已加入帮派"); }

void found(const Visit& visit, Packet& request) {
    constexpr double price = 3000;
    // The declarators are evaluated from left to right, so the name is read before the tenet, as
    // they stand in the packet.
    const std::string name = request.readString(), tenet = request.readString();
    if (visit.clan) return visit.refuse("请先退出现在的帮派");
    if (visit.all.findByName(name)) return visit.refuse("这个名字已被使用，请换一个");
    // Exactly 3000 is enough. The cast to int below keeps the decimals out of the text, as
    // to_string of the double would print 3000.000000.
    if (balanceOf(visit.role, Currency::money) < price)
        return visit.refuse("创建帮派要花" + std::to_string(int(price)) + "两，你的银两不足");
    // The price is taken only after all the checks, so a refused founder loses nothing.
    earn(visit.role, Currency::money, -price);
    tellBalance(visit.session, visit.role, Currency::money);
    const Clan& clan = visit.all.found(name, tenet, visit.role);
    visit.session.result(visit.request, 0, "“" + name + "”成立了", makeRecord({{"cid", clan.id}}));
    visit.all.applySoon(visit.role.id);
}

void join(const Visit& visit, Packet& request) {
    Clan* clan = visit.all.find(request.readString());
    if (!clan) return visit.refuse("这个帮派已经解散");
    if (visit.clan) return visit.refuse("请先退出现在的帮派");
    if (clan->isFull()) return visit.refuse("帮派已经满员，换一个试试");
    if (clan->open) {
        visit.all.admit(*clan, visit.role);
        return welcome(visit);
    }
    // Keeps the list free of duplicates, since the push_back below does not look for the id.
    if (clan->hasApplicant(visit.role.id)) return visit.refuse("申请已经送出，请等候回复");
    World& world = visit.all.world;
    const Role* chief = world.find(clan->holder(Clan::CHIEF));
    // A chief whom nobody plays decides here and now: an unfriendly one refuses before anything is
    // recorded, a friendly one sends an invitation. A played chief is only notified. Without a
    // chief's role the application simply waits.
    if (chief && !world.isPlayed(*chief)) {
        if (!isFriendly(*chief)) return visit.refuse("他们近来不收新人，换一个帮派试试");
        visit.all.invite(*clan, visit.role, *chief);
    } else if (chief) {
        notify(world, chief->id, visit.role.name + "申请加入帮派");
    }
    // Reached in all the cases that were not refused, so an applicant who has just been invited is
    // listed as well.
    clan->applicants.push_back(visit.role.id);
    visit.answer("申请已经送出，请等候回复");
}

// The conditions of join are checked again, because the clan may have filled up, or the player
// joined another, between the invitation and his answer.
void accept(const Visit& visit, Packet& request) {
    Clan* clan = visit.all.find(request.readString());
    if (!clan || !clan->hasInvited(visit.role.id)) return visit.refuse("这份邀请已经过期");
    if (visit.clan) return visit.refuse("请先退出现在的帮派");
    if (clan->isFull()) return visit.refuse("帮派已经满员，换一个试试");
    visit.all.admit(*clan, visit.role);
    welcome(visit);
}

void quit(const Visit& visit, Packet&) {
    // The last member may leave even as chief; with two or more the post must be handed on first,
    // or the clan would have no leader.
    if (visit.member->post == Clan::CHIEF && visit.clan->members.size() > 1)
        return visit.refuse("帮主不能离开，请先传位给别人");
    visit.all.leave(*visit.clan, visit.role.id);
    visit.answer("你离开了帮派");
}

void invite(const Visit& visit, Packet& request) {
    Role* role = visit.all.world.find(request.readString());
    // An unknown id gets the same refusal as somebody who has a clan.
    if (!role || !role->clan.empty()) return visit.refuse("对方已经有帮派了");
    if (visit.member->post == Clan::MEMBER) return visit.refuse("请长老以上的同门出面邀请");
    visit.all.invite(*visit.clan, *role, visit.role);
    visit.answer("邀请已经送出");
}

// ---- Applicants

void listApplicants(const Visit& visit, Packet&) {
    auto rows = make<List>();
    // Ids without a role are passed over. The total sent below counts the rows and not the
    // applicants: with five ids, one of them unknown, it is 4.
    for (const std::string& id : visit.clan->applicants)
        if (const Role* role = visit.all.world.find(id))
            rows->add(makeRecord({{"id", id},
                                  {"na", role->name},
                                  {"fc", role->faction},
                                  {"gd", role->sex},
                                  {"lv", role->level},
                                  {"vp", role->vip}}));
    visit.session.sendJson(CsKeys::ACMD_LIST_JOIN_CLAN_REQS, makeRecord({{"rs", rows}, {"tl", rows->size()}}));
}

void decide(const Visit& visit, Packet& request) {
    const std::string id = request.readString();
    Role* role = visit.all.world.find(id);
    if (visit.member->post == Clan::MEMBER) return visit.refuse("请长老以上的同门来审核");
    if (!role || !visit.clan->hasApplicant(id)) return visit.refuse("他已经不在申请之列");
    // Allowing and rejecting share this handler, and the request code tells them apart. Within it
    // this flag hides the function of the same name.
    const bool welcome = visit.request == CsKeys::QCMD_ALLOW_JOIN_CLAN;
    // A full clan can still turn people down. When acceptance fails here, the applicant stays on
    // the list and can be accepted later.
    if (welcome && visit.clan->isFull()) return visit.refuse("帮派已经满员");
    // Both outcomes end the application, so the id goes before they part.
    std::erase(visit.clan->applicants, id);
    if (!welcome) return visit.answer("已经谢绝" + role->name);
    // Somebody who is being played gets an invitation and must still accept it; others join at
    // once.
    if (visit.all.world.isPlayed(*role)) {
        visit.all.invite(*visit.clan, *role, visit.role);
        return visit.answer("已经请" + role->name + "入帮");
    }
    visit.all.admit(*visit.clan, *role);
    visit.answer(role->name + "成了同门");
    visit.all.applySoon(visit.role.id);
}

void setOpen(const Visit& visit, Packet& request) {
    const bool open = request.readByte();
    if (visit.member->post == Clan::MEMBER) return visit.refuse("请长老以上的同门来设置");
    visit.clan->open = open;
    visit.answer(open ? "从此来者不拒" : "从此先审核，再入帮");
    if (open) visit.all.applySoon(visit.role.id);
}

// ---- Posts

// Null, and refused, when the player has no say over him.
Clan::Member* lower(const Visit& visit, const std::string& id) {
    Clan::Member* other = visit.clan->member(id);
    // The comparison is strict, so nobody can act on himself or an equal: a deputy reaches an
    // elder but not another deputy. An id that is not in the clan ends in the same refusal.
    if (other && visit.member->post <= Clan::DEPUTY && visit.member->post < other->post) return other;
    visit.refuse("对方的职位不比你低，你不能这样做");
    return nullptr;
}

void expel(const Visit& visit, Packet& request) {
    const std::string id = request.readString();
    // The refusal has already been sent by lower.
    if (!lower(visit, id)) return;
    visit.all.leave(*visit.clan, id);
    // He asked for nothing, but by this his client knows that he has no clan.
    if (const Ref<Session> expelled = visit.all.world.sessionOf(id))
        expelled->result(CsKeys::QCMD_QUIT_CLAN, 0, visit.role.name + "请你离开了帮派");
    visit.answer();
}

void appoint(const Visit& visit, Packet& request) {
    constexpr int handsOver = 3;
    const int duty = request.readByte();
    const std::string id = request.readString();
    Clan::Member* other = lower(visit, id);
    if (!other) return;
    // The client's duties are not the posts: 3 stands for the chief, while 1 becomes post 2 and 2
    // becomes post 3, the indexes of their titles in names.
    const int post = duty == handsOver ? Clan::CHIEF : duty + 1;
    // Only the chief can hand over his own post. Any other post must be below that of the giver: a
    // deputy with post 2 may name an elder with 3, but not a second deputy.
    if (post == Clan::CHIEF ? visit.member->post != post : visit.member->post >= post)
        return visit.refuse("你不能授予这个职位");
    constexpr const char* names[] = {"", "帮主", "副帮主", "长老"};
    // The old chief becomes a plain member, so that the clan keeps a single chief. He cannot be
    // the one appointed, as lower demands a lower post.
    if (post == Clan::CHIEF) visit.member->post = Clan::MEMBER;
    other->post = post;
    visit.clan->log.push_front(visit.all.world.find(id)->name + "成为" + names[post]);
    visit.answer("任命成功");
}

void recall(const Visit& visit, Packet& request) {
    // Read only to reach the id behind it; whatever post the other held, he becomes a plain
    // member.
    request.readByte();
    Clan::Member* other = lower(visit, request.readString());
    if (!other) return;
    other->post = Clan::MEMBER;
    visit.answer();
}

void impeach(const Visit& visit, Packet&) {
    const std::string id = visit.clan->holder(Clan::CHIEF);
    const Role* chief = visit.all.world.find(id);
    if (id == visit.role.id) return visit.refuse("你就是帮主，想卸任可以传位");
    if (visit.member->post == Clan::MEMBER) return visit.refuse("先成为长老，才能弹劾帮主");
    // The chief's friendliness decides, whether or not somebody plays him.
    if (chief && isFriendly(*chief)) return visit.refuse("帮主处事公道，没有人附和你");
    // If the chief's role cannot be found, nobody is demoted and the post is simply taken over.
    if (chief) visit.clan->member(id)->post = Clan::MEMBER;
    visit.member->post = Clan::CHIEF;
    visit.clan->log.push_front(visit.role.name + "被众人推为帮主");
    visit.answer("众人推你为帮主");
}

}  // namespace

void answerClanPeople(Clans& clans) {
    clans.on(CsKeys::QCMD_CREATE_CLAN, found);
    clans.on(CsKeys::QCMD_JOIN_CLAN, join);
    clans.on(CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, accept);
    clans.onMember(CsKeys::QCMD_QUIT_CLAN, quit);
    clans.onMember(CsKeys::QCMD_INVITE_JOIN_CLAN, invite);
    clans.onMember(CsKeys::QCMD_LIST_JOIN_CLAN_REQS, listApplicants);
    clans.onMember(CsKeys::QCMD_ALLOW_JOIN_CLAN, decide);
    clans.onMember(CsKeys::QCMD_REJECT_JOIN_CLAN, decide);
    clans.onMember(CsKeys::QCMD_SET_CLAN_AUTO_JOIN, setOpen);
    clans.onMember(CsKeys::QCMD_KICKOUT_CLAN_MEMBER, expel);
    clans.onMember(CsKeys::QCMD_APPOINT_CLAN_DUTY, appoint);
    clans.onMember(CsKeys::QCMD_RECALL_CLAN_DUTY, recall);
    clans.onMember(CsKeys::QCMD_IMPEACH_CLAN_CHAIR, impeach);
}

}  // namespace practice
