/*
 * Sorts the requests that deal with the player's belongings into four kinds and finds the entry of
 * a given request. The lists below are joined once, on the first call of all(), into one table
 * that stays as it is from then on. find() searches it by request number, then looks at the
 * arguments, because an OFFER counts as a deal only when its first argument is truthy. A request
 * outside the lists gives null.
 */
#include "core/Deal.h"

#include <algorithm>

#include "core/CsKeys.h"

namespace core {

namespace {

constexpr int usual[] = {
    // items and money
    CsKeys::QCMD_USE_ITEM, CsKeys::QCMD_DROP_ITEM, CsKeys::QCMD_BUY_ITEM_FROM_NPC, CsKeys::QCMD_BUY_ITEM_FROM_USER,
    CsKeys::QCMD_BUY_ITEM_FROM_MALL, CsKeys::QCMD_SALE_ITEM_TO_NPC, CsKeys::QCMD_HANG_ON_ITEM,
    CsKeys::QCMD_HANG_OFF_ITEM, CsKeys::QCMD_GIVE_ITEM, CsKeys::QCMD_GIVE_MONEY, CsKeys::QCMD_GIVE_ITEM_TO_NPC,
    CsKeys::QCMD_GIVE_MONEY_TO_NPC, CsKeys::QCMD_TALK_TO_NPC, CsKeys::QCMD_TOUCH_NPC, CsKeys::QCMD_TOUCH,
    CsKeys::QCMD_REQ_EXCHANGE, CsKeys::QCMD_DAILY_UPGRADE_ITEM, CsKeys::QCMD_TANBAO_ADD, CsKeys::QCMD_TANBAO_GAIN,
    CsKeys::QCMD_TANBAO_CANCEL, CsKeys::QCMD_TANBAO_ZHUFU, CsKeys::QCMD_XYLP_RESET, CsKeys::QCMD_XYLP_TURN,
    CsKeys::QCMD_DIAOYU_LIFT, CsKeys::QCMD_REFRESH_RT, CsKeys::QCMD_FINISH_RT, CsKeys::QCMD_DH_ITEM_FROM_IS_ARENA,
    CsKeys::QCMD_FETCH_DAILY_TARGET_JIANLI, CsKeys::QCMD_FETCH_VIP_LIBAO, CsKeys::QCMD_FETCH_FL,
    CsKeys::QCMD_CREATE_CLAN, CsKeys::QCMD_DONATE_CLAN_MONEY, CsKeys::QCMD_FETCH_CLAN_DAILY_FULI,
    CsKeys::QCMD_NATION_DONATE, CsKeys::QCMD_NATION_FETCH_PRIZE, CsKeys::QCMD_RELIVE,
    // equipment
    CsKeys::QCMD_TAKE_OFF, CsKeys::QCMD_AUTO_EQUIP, CsKeys::QCMD_REPAIR_EQUIP, CsKeys::QCMD_EQUIP_LOCK_ATTR,
    CsKeys::QCMD_TILIAN_EQUIP, CsKeys::QCMD_MAKE_EMBC, CsKeys::QCMD_JOIN_EMBC, CsKeys::QCMD_EMBED_ON,
    CsKeys::QCMD_EMBED_OFF,
    // the player himself
    CsKeys::QCMD_XQ_UP_MP, CsKeys::QCMD_XQ_UP_XQHR, CsKeys::QCMD_XQ_UP_SKILL, CsKeys::QCMD_LEARN_SKILL,
    CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, CsKeys::QCMD_LEARN_CLAN_SKILL, CsKeys::QCMD_ACTIVE_CLAN_SKILL,
    CsKeys::QCMD_UPGRADE_CLAN_SKILL_MLVL, CsKeys::QCMD_SELECT_ENABLE_SCHEME, CsKeys::QCMD_SIGN_ON,
    CsKeys::QCMD_SIGN_OFF, CsKeys::QCMD_UP_DHXM, CsKeys::QCMD_USE_FAJUE, CsKeys::QCMD_TISHENG_JINGJIE,
    CsKeys::QCMD_DUJIE, CsKeys::QCMD_TISHENG_CLAN_TITLE, CsKeys::QCMD_CJ_GET_PRIZE, CsKeys::QCMD_CJ_USE_TITLE,
    // his companions
    CsKeys::QCMD_CALL_OUT, CsKeys::QCMD_CALL_BACK, CsKeys::QCMD_UP_DOWN, CsKeys::QCMD_CHUCK,
    CsKeys::QCMD_RELIVE_RETINUE, CsKeys::QCMD_MODIFY_RETINUE_NAME, CsKeys::QCMD_MOUNT_BIANSHEN, CsKeys::QCMD_TILIAN_PET,
    CsKeys::QCMD_TILIAN_PET_JINGPO, CsKeys::QCMD_FUTI, CsKeys::QCMD_CANCEL_FUTI, CsKeys::QCMD_GOD_GUIWEI};

// A request belongs in one list only: find() stops at the first match, so an entry here would
// never be seen behind the same one in `usual`.
constexpr int luck[] = {CsKeys::QCMD_EQUIP_XJ,           CsKeys::QCMD_EQUIP_PZ,     CsKeys::QCMD_EQUIP_WASH,
                        CsKeys::QCMD_RONGLIAN_EQUIP,     CsKeys::QCMD_MAKE_EMB,     CsKeys::QCMD_MAKE_MOUNT,
                        CsKeys::QCMD_MAKE_PET,           CsKeys::QCMD_ADD_MOUNT_ZZ, CsKeys::QCMD_ADD_PET_ZZ,
                        CsKeys::QCMD_ADD_PET_BLESSING_ZZ};

constexpr int offers[] = {CsKeys::QCMD_GOD_STAR, CsKeys::QCMD_GOD_QIECUO_SKILL, CsKeys::QCMD_SIGN_PRIZE,
                          CsKeys::QCMD_CHONGZHI_YOULI};

constexpr int loot[] = {CsKeys::QCMD_PICK_ITEM, CsKeys::QCMD_TOUCH_CORPSE};

std::vector<Deal> listAll() {
    std::vector<Deal> all;
    // The lists are arrays of different lengths, hence of different types, so the parameter is
    // `auto`.
    const auto add = [&](Deal::Kind kind, const auto& requests) {
        for (int request : requests) all.push_back({request, kind});
    };
    add(Deal::USUAL, usual);
    add(Deal::LUCK, luck);
    add(Deal::OFFER, offers);
    add(Deal::LOOT, loot);
    return all;
}

}  // namespace

const std::vector<Deal>& Deal::all() {
    // Built on first use and never deleted, so that pointers from find() stay good until the
    // program ends, even while other statics are being destroyed.
    static const auto& deals = *new std::vector<Deal>(listAll());
    return deals;
}

const Deal* Deal::find(int request, const std::vector<Value>& arguments) {
    const auto found = std::ranges::find(all(), request, &Deal::request);
    if (found == all().end()) return nullptr;
    // An OFFER sent with {0}, or with no arguments, gives true here and so null below; with {1} it
    // is a deal. The other kinds pass whatever their arguments are.
    const bool onlyAsks = found->kind == OFFER && (arguments.empty() || !arguments[0].truthy());
    // Points into the shared table, so the caller must not delete it.
    return onlyAsks ? nullptr : &*found;
}

}  // namespace core
