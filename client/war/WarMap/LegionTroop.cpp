/*
 * Copies the server's data about heroes, troops and formations into local objects and adds up
 * their values. A troop owns its heroes, but it finds its owner and its march through the map. A
 * formation holds just the id of its troop and asks the map for it at each call. It therefore
 * shows the troop's latest state and needs a fallback for a missing troop. The totals of troops
 * and formations share one helper.
 */
#include "WarMap/LegionTroop.h"

#include "Item/ItemUtil.h"
#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "WarMap/WarMap.h"
#include "proto/legiontype.pb.h"

namespace {

// Adds up the getter that the caller passes as a member pointer. Two heroes with 300 and 450
// soldiers give 750 for getHp, and an empty list gives 0.
int64_t sumOf(const std::vector<LegionCard>& cards, int64_t (LegionCard::*value)() const) {
    int64_t sum = 0;
    for (const LegionCard& card : cards) sum += (card.*value)();
    return sum;
}

}  // namespace

// --- heroes

void LegionCard::updateInfo(const msg::legioncard& info) {
    m_id = info.id();
    m_heroId = Number::toCount(info.card_type());
    m_star = Number::toCount(info.star());
    m_level = Number::toCount(info.level());
    m_fightPower = Number::toAmount(info.fight_power());
    m_pos = Number::toCount(info.pos());
    m_hp = Number::toAmount(info.hp());
    m_maxHp = Number::toAmount(info.max_hp());
    m_resType = static_cast<LegionTransType>(info.res_type());
    m_resNum = Number::toAmount(info.res_num());
}

// The hero type also serves as the item number for the name, quality and icon. The id of the
// single hero would not work here.
std::string LegionCard::getName() const { return ItemUtil::getName(m_heroId); }
int LegionCard::getQuality() const { return ItemUtil::getQuality(m_heroId); }
std::string LegionCard::getIcon() const { return ItemUtil::getIconImage(m_heroId); }

// --- troops

void LegionTroop::updateInfo(const msg::legiontroop& info) {
    m_id = info.id();
    m_roleId = info.role_id();
    m_cityId = static_cast<int>(info.city_id());
    m_state = static_cast<LegionTroopState>(info.state());
    m_type = static_cast<LegionTroopType>(info.type());
    m_addHpEndTime = info.endtime();
    m_hpAddSpeedTime = Number::toCount(info.add_speed_time());
    // The list is replaced, not merged: heroes who are absent from the message disappear, and
    // values changed with setHp() are lost. Pointers from getCard() must not be kept across an
    // update. The march id isn't touched here.
    m_cardList.clear();
    for (const msg::legioncard& card : info.card_list()) m_cardList.emplace_back(card);
}

const LegionCard* LegionTroop::getCard(int pos) const { return findIn(m_cardList, pos, &LegionCard::getPos); }

// Without the test for a positive id, a troop with owner 0 would count as the player's own while
// the player's id is also 0.
bool LegionTroop::isMy() const { return m_roleId > 0 && m_roleId == GamePlayer::instance().getPlayerID(); }
bool LegionTroop::isOur() const {
    // The legion is known through the owner's role, so a troop whose role isn't on the map is not
    // ours.
    const LegionMapRole* role = m_map.getRole(m_roleId);
    return role && m_map.isOurs(role->getLegionId());
}
int64_t LegionTroop::getTotalHp() const { return sumOf(m_cardList, &LegionCard::getHp); }
int64_t LegionTroop::getTotalMaxHp() const { return sumOf(m_cardList, &LegionCard::getMaxHp); }
int64_t LegionTroop::getTotalTransNum() const { return sumOf(m_cardList, &LegionCard::getTransNum); }
int64_t LegionTroop::getFightPower() const { return sumOf(m_cardList, &LegionCard::getFightPower); }

bool LegionTroop::isCanAddHp() const {
    return m_state == LegionTroopState::kIdle || m_state == LegionTroopState::kDefensive;
}
int LegionTroop::getMaxAddHpSpeedTime() {
    return static_cast<int>(ArgConfig::getNumber("legion_war_mending_speedup_max_times"));
}
int LegionTroop::getAddHpSpeedCost() {
    return static_cast<int>(ArgConfig::getNumber("legion_war_mending_speedup_cost"));
}
// The troop's own message doesn't carry the march id. It has to be set through setMarchId() and is
// 0 until then.
const LegionMarch* LegionTroop::getMarch() const { return m_map.getMarch(m_marchId); }

// --- formations

void LegionBianDui::reset() {
    // A reset also drops the name, unlike an update without a troop.
    m_troopId = 0;
    m_name.clear();
}

void LegionBianDui::updateInfo(const msg::biandui& info) {
    m_troopId = info.troop_id();
    if (m_troopId > 0) m_name = info.name();  // an empty formation keeps its last name
}

const LegionTroop* LegionBianDui::getTroop() const { return m_map.getTroop(m_troopId); }
// Three cases count as empty: the formation has no troop, the map doesn't know the troop, or the
// troop has no heroes.
bool LegionBianDui::isEmpty() const {
    const LegionTroop* troop = getTroop();
    return !troop || troop->isEmpty();
}
LegionTroopState LegionBianDui::getState() const {
    const LegionTroop* troop = getTroop();
    return troop ? troop->getState() : LegionTroopState::kIdle;
}
int LegionBianDui::getCityId() const {
    const LegionTroop* troop = getTroop();
    return troop ? troop->getCityId() : 0;
}
const std::vector<LegionCard>& LegionBianDui::getCardList() const {
    // The method returns a reference, so the empty list has to outlive the call. The reference to
    // a troop's real list is good only until that troop is updated or removed.
    static const std::vector<LegionCard> none;
    const LegionTroop* troop = getTroop();
    return troop ? troop->getCardList() : none;
}
// The totals go through getCardList(), so they are 0 without a troop.
int64_t LegionBianDui::getFightPower() const { return sumOf(getCardList(), &LegionCard::getFightPower); }
int64_t LegionBianDui::getTotalHp() const { return sumOf(getCardList(), &LegionCard::getHp); }
int64_t LegionBianDui::getTotalTransNum() const { return sumOf(getCardList(), &LegionCard::getTransNum); }
const LegionCard* LegionBianDui::getCard(int pos) const {
    const LegionTroop* troop = getTroop();
    return troop ? troop->getCard(pos) : nullptr;
}
const LegionCard* LegionBianDui::getLeader() const {
    const LegionCard* first = getCard(1);
    // The hero in slot 1 leads. If that slot is free, the first hero in the list takes his place:
    // with heroes listed in slots 3 and 5, it is the one in slot 3. The test for an empty
    // formation has to come before front(), which is undefined for an empty list; in that case
    // `first` is null and is returned.
    return first || isEmpty() ? first : &getCardList().front();
}
