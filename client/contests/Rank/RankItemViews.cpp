/*
 * Fills the rows of the rankings from one message type whose keys mean something different in each
 * ranking. setModel() is the common path: it stores the record, writes place and name, and calls
 * refreshInfo(), which for lords goes on to refreshLevelInfo(). The derived rows replace one of
 * these two steps. showMine() takes the same path and then marks the row as the player's own.
 * ownRankRecord() builds a record of the same form from local data.
 */
#include "Rank/RankItemViews.h"

#include <nlohmann/json.hpp>

#include "Elements/Rows.h"
#include "Legion/FamilyManager.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

std::shared_ptr<RankOfficeItemView> createRankItem(RankType type) {
    switch (type) {
        case RankType::Overlord: return create<RankOverlordItemView>();
        case RankType::Level: return create<RankLevelItemView>();
        case RankType::Family: return create<RankFamilyItemView>();
        default: return create<RankOfficeItemView>();
    }
}

msg::msgrankrank ownRankRecord(RankType type) {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    // A legion reuses the fields of a lord: role_icon carries the number of members, the first key
    // the score and the second the level. RankFamilyItemView reads them back in the same way, so
    // both must change together. Without a legion, the player's own record is built instead.
    if (type == RankType::Family && family) {
        msg::msgrankrank legion;
        legion.set_role_id(family->getId());
        legion.set_role_name(family->getName());
        legion.set_role_icon(static_cast<int>(family->getMemberList().size()));
        legion.set_rank_first_key(family->getScore());
        legion.set_rank_second_key(family->getLevel());
        return legion;
    }
    const GamePlayer& player = GamePlayer::instance();
    const MatchManager& match = MatchManager::instance();
    msg::msgrankrank record;
    record.set_role_id(player.getPlayerID());
    record.set_role_name(player.getRoleName());
    record.set_role_icon(player.getIcon());
    record.set_role_effect(player.getEffect());
    record.set_role_level(player.getLevel());
    if (family) record.set_group_name(family->getName());
    // The office value packs two numbers into one: tier 12 with 3 stars gives 12 × 10000 + 3 =
    // 120003, and refreshLevelInfo() divides by kRankTier to get 12 back. The overlord ranking has
    // no local value; its 0 is shown as an empty text.
    record.set_rank_first_key(type == RankType::Office  ? match.getRankLv() * kRankTier + match.getStar()
                              : type == RankType::Level ? player.getLevel()
                                                        : 0);
    return record;
}

void RankOfficeItemView::initNode() {
    need("bg").setTouch({.onEnded = [this](const Touch&) { onViewClick(); }, .isScale = false});
}

void RankOfficeItemView::setModel(const msg::msgrankrank& record, int place) {
    m_record = record;
    need<RankRow>("bg").setPlace(place);
    need("mine").setVisible(false);
    need<Label>("name").setString(record.role_name());
    refreshInfo(record);
}

void RankOfficeItemView::showMine(const msg::msgrankrank& record, int place) {
    // Must come first, because setModel() hides the "mine" mark and sets the place without the
    // flag for an own row.
    setModel(record, place);
    need<RankRow>("bg").setPlace(place, true);
    need<Label>("name").setColorId("G2");
    need("mine").setVisible(true);
}

void RankOfficeItemView::refreshInfo(const msg::msgrankrank& record) {
    setPlayerIconNodeImage(need<Sprite>("icon"), record.role_icon(), record.role_name());
    setPlayerEffectNodeTo(need("icon"), record.role_effect());
    need<Label>("family").setString(record.group_name().empty() ? Serialize::text("Rank_none") : record.group_name());
    refreshLevelInfo(record);
}

void RankOfficeItemView::refreshLevelInfo(const msg::msgrankrank& record) {
    MatchTier::show(*this, record.rank_first_key() / kRankTier);
}

void RankOfficeItemView::onViewClick() {
    // A tap on the player's own row opens nothing. The record is read at the time of the tap, so
    // it is that of the latest setModel().
    if (m_record.role_id() != GamePlayer::instance().getPlayerID())
        g_scene->openDialog("RoleInfoPanel", {{"id", m_record.role_id()}});
}

void RankLevelItemView::refreshLevelInfo(const msg::msgrankrank& record) {
    need("marquisicon").setVisible(false);
    need<Label>("marquis").setString("Lv." + std::to_string(record.rank_first_key()));
}

void RankOverlordItemView::refreshLevelInfo(const msg::msgrankrank& record) {
    need("marquisicon").setVisible(false);
    const int64_t times = record.rank_first_key();
    need<Label>("marquis").setString(times > 0 ? std::to_string(times) : "");
}

// Replaces the whole step without calling the base class, so the portrait, the effect and the
// legion's name aren't written, and refreshLevelInfo() isn't reached.
void RankFamilyItemView::refreshInfo(const msg::msgrankrank& record) {
    need<Label>("integral").setString(std::to_string(record.rank_first_key()));
    need<Label>("level").setString("Lv." + std::to_string(record.rank_second_key()));
    need<Label>("people").setString(std::to_string(record.role_icon()));
}
