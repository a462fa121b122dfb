/*
 * Answers the web requests that lead a client from login to a game server. Login hands out a user
 * id and a secret; the area list names the areas with the account's roles and the addresses for
 * entering and paying; entering returns the key and port for the entry server. Most pages check a
 * signature over chosen parameters before they act. Accounts, roles and sessions are read from the
 * shared World, where registration adds accounts and the recharge page credits a player who is
 * online.
 */
#include <zlib.h>

#include <algorithm>

#include "core/AccountInfo.h"
#include "game/json/JSONrev.h"
#include "partner/Secrets.h"
#include "practice/server/Vip.h"
#include "stage/net/HttpRequest.h"

// Accounts, areas and payment: what is asked over the web before and beside the game.
namespace practice {

using core::AccountInfo;
using partner::ckey;
using Reply = WebServer::Reply;
using Request = WebServer::Request;

namespace {

constexpr int refused = 1;
constexpr const char *loginSecret = "practice-dkey", *loginTime = "1700000000", *loginExt = "practice";

Reply json(const Value& value) { return {game::JSONrev::encode(value)}; }
// A refusal is still an HTTP 200; the client learns of it from `code` and the text in `msg`.
Reply refuse(const std::string& reason) { return json(makeRecord({{"code", refused}, {"msg", reason}})); }

// Joins the bare values in the order of `names`, without separators: qd=5, client_id=7, uid=ann,
// pwd=x gives "57annx". The order must be the one the client signs with; an absent parameter
// counts as empty text.
bool isSigned(const Request& request, std::initializer_list<const char*> names, const std::string& key) {
    std::string values;
    for (const char* name : names) values += request[name];
    return request["ckey"] == ckey({values}, key);
}

Reply login(World& world, const Request& request) {
    if (!isSigned(request, {"qd", "client_id", "uid", "pwd"}, AccountInfo::ENTRY_KEY)) return refuse("签名错误");
    auto account = world.accounts.find(request["uid"]);
    if (account == world.accounts.end() || account->second != request["pwd"]) return refuse("账号或密码错误");
    // The "a-" marks the id as a user's: "player" goes out as "a-player", and accountOf takes the
    // prefix off again when later requests bring it back.
    return json(makeRecord(
        {{"uid", "a-" + account->first}, {"dkey", loginSecret}, {"time", std::atoi(loginTime)}, {"ext", loginExt}}));
}

Reply registration(World& world, const Request& request) {
    if (!isSigned(request, {"qd", "client_id", "name", "pwd"}, AccountInfo::ENTRY_KEY)) return refuse("签名错误");
    constexpr size_t shortest = 2;
    if (request["name"].size() < shortest || request["pwd"].empty()) return refuse("账号至少两个字符，密码不能为空");
    // emplace leaves an existing entry as it is, so a taken name keeps its password and is
    // refused.
    if (!world.accounts.emplace(request["name"], request["pwd"]).second) return refuse("这个账号已被注册");
    return json(makeRecord({{"id", "a-" + request["name"]}}));
}

// What the client calls the account of a user.
std::string accountOf(const std::string& user) { return user.starts_with("a-") ? user.substr(2) : user; }

Reply areaList(World& world, const Request& request) {
    const auto area = [&, account = accountOf(request["uid"])](const char* id, const char* name) {
        auto entry = makeRecord({{"id", id}, {"name", name}});
        // Takes the first role of this account in this area; without one the entry keeps just its
        // id and name.
        const auto role = std::ranges::find_if(
            world.roles, [&](const Role& one) { return one.account == account && one.area == id; });
        if (role == world.roles.end()) return entry;
        entry->set("rna", role->name);
        entry->set("rlv", role->level);
        entry->set("rfc", role->faction);
        entry->set("rse", role->sex);
        return entry;
    };
    auto smooth = area("1", "清溪"), home = area(homeArea, "听雨"), crowded = area("3", "望舒");
    home->set("pri", 1);
    crowded->set("sta", 2);
    auto areas = makeList({makeList({smooth, home, crowded}), makeList({area("11", "青禾"), area("12", "长风")}),
                           makeList({area("21", "若水")})});
    // The client learns from here where to enter an area and where to order, so both paths must
    // agree with the table at the end.
    const std::string text = game::JSONrev::encode(makeRecord(
        {{"areas", areas}, {"entry", world.web->address("/entry.do")}, {"fill", world.web->address("/order.do")}}));
    // compressBound is the worst case for this length. compress then puts the real length into
    // `size`, and the buffer is cut to it so that no padding follows the packed data.
    std::string packed(compressBound(text.size()), 0);
    uLongf size = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(text.data()), text.size());
    packed.resize(size);
    return {packed, 200, "application/octet-stream"};
}

// An account login is signed with its own secret, which is not sent; a store channel's with the entry key.
Reply enterArea(World& world, const Request& request) {
    // The mere presence of "t" marks an account login and decides both which values are signed and
    // with which key. The secret is the one that login returned as `dkey`.
    const bool byAccount = request.query.contains("t");
    const bool good = byAccount ? isSigned(request, {"i", "u", "a", "t", "e"}, loginSecret)
                                : isSigned(request, {"i", "u", "a", "k"}, AccountInfo::ENTRY_KEY);
    if (!good) return refuse("签名错误");
    return json(makeRecord({{"id", request["u"]},
                            {"key", World::keyOf(accountOf(request["u"]), request["a"])},
                            {"host", "127.0.0.1"},
                            {"port", world.entry->port()},
                            {"area", request["a"]}}));
}

Reply order(World&, const Request& request) {
    if (!isSigned(request, {"cid", "sid", "uif"}, AccountInfo::ENTRY_KEY)) return refuse("签名错误");
    return json(makeRecord({{"oid", "o-" + request["amount"]},
                            {"notify_url", "notify"},
                            {"area_num", 1},
                            {"access_token", "token"},
                            {"params", "params"},
                            {"charge_url", "charge"}}));
}

// Who plays on this account.
Role* playerOf(World& world, const std::string& account) {
    // An account may have several roles; the first with a session on a line counts, and roles that
    // are offline are passed over.
    for (Role& role : world.roles)
        if (role.account == account && world.sessionOf(role.id)) return &role;
    return nullptr;
}

// Where the maker's own accounts pay: for a link with an amount nobody has to pay here. The last one leads back into
// the game.
Reply rechargePage(World& world, const Request& request) {
    std::string page = "<!DOCTYPE html><meta charset=utf-8><title>充值</title><h1>充值</h1>";
    Role* player = playerOf(world, accountOf(request["userId"]));
    const int amount = Value(request["amount"]).integer();
    // With a player online, an amount above zero is credited at once and any other gets the list
    // of offers. Without such a player the page holds just its heading and the link back.
    if (player && amount > 0) {
        recharge(world, *player, amount);
        page += "<p>" + std::to_string(amount) + "仙币已到账</p>";
    } else if (player) {
        // Each link leads to this same page with the amount filled in. The user id gets its "a-"
        // again, since accountOf is applied when the link is followed.
        for (const char* offer : {"100", "500", "2000", "10000", "100000"})
            page += "<p><a href=\"/fill.do?userId=a-" + encodeQuery(player->account) + "&amount=" + offer + "\">" +
                    offer + "仙币</a></p>";
    }
    return {page + "<a href=\"/fill.do\">返回游戏</a>", 200, "text/html"};
}

Answers accounts([](World& world) {
    const std::pair<const char*, Reply (*)(World&, const Request&)> pages[] = {
        {"/mobile/mLogin.do", login}, {"/mobile/mReg.do", registration},
        {"/mAreas.do", areaList},     {"/entry.do", enterArea},
        {"/order.do", order},         {"/fill.do", rechargePage}};
    // One signature for all pages lets the table hold plain function pointers, which is why order
    // takes a world it does not use.
    for (const auto& [path, answer] : pages)
        world.web->on(path, [&world, answer = answer](const Request& request) { return answer(world, request); });
});

}  // namespace

}  // namespace practice
