/*
 * Keeps the player's saint level, the reward boxes and two sums of fight power, and reports
 * changes to the rest of the client. updateInfo() takes over the level and the claimed boxes and
 * derives the state of each box from them. calcSaintFightPower() adds up the strongest heroes and
 * notifies observers. The getters compare these values with the level table, and saintLevelSource
 * passes the bonus of the level on to the heroes.
 */
#include "Saint/SaintInfo.h"

#include <algorithm>

#include "Hero/Fighters.h"
#include "Hero/Hero.h"
#include "Hero/HeroManager.h"
#include "Player/GamePlayer.h"
#include "Saint/SaintPowerUpEffectView.h"
#include "Serialize.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroWorth.h"
#include "shared/heroes/SaintHeroes.h"

// The bonus of the saint level for all heroes.
static const HeroSource saintLevelSource({
    .give =
        [](const Hero&) {
            // The level is read at each call, so the source holds no copy that could become
            // outdated.
            const SaintInfo& saint = HeroManager::instance().getSaintInfo();
            return saint.getSaintAttrAdditionList(saint.getSaintLevel());
        },
    .onlyAdds = true,
});

const std::string& getSaintPowerActionName(SaintPowerAction action) {
    return Serialize::text("Hero_saintAction" + std::to_string(static_cast<int>(action)));
}

SaintInfo::SaintInfo() {
    // The boxes are created once, all locked. updateInfo() later changes only their states.
    for (const SaintBoxConfig& row : SaintBoxConfig::rows())
        m_boxes.push_back({row.id, row.level, SaintBoxState::kLock, rewardsOf(row.reward)});
}

void SaintInfo::updateInfo(std::optional<int> level, const std::optional<std::set<int>>& claimed) {
    m_saintLev = level.value_or(m_saintLev);
    if (claimed) m_rewardedIdList = *claimed;
    // The target is worked out anew from the locked boxes. An old value would otherwise win in the
    // minimum below, even after its box was reached.
    m_saintTargetLev.reset();
    for (Box& box : m_boxes) {
        // The claimed ids are tested first, because a claimed box usually meets the level
        // condition too. For example, at level 12 with box 1 claimed, boxes 1 to 4 for levels 5,
        // 10, 15 and 20 become kClose, kOpen, kLock and kLock, and the target level is 15.
        box.state = m_rewardedIdList.contains(box.id) ? SaintBoxState::kClose
                    : box.level <= m_saintLev         ? SaintBoxState::kOpen
                                                      : SaintBoxState::kLock;
        if (box.state == SaintBoxState::kLock)
            m_saintTargetLev = std::min(box.level, m_saintTargetLev.value_or(box.level));
    }
    // This comes last, because the source reads the new level from this object.
    HeroManager::instance().update(saintLevelSource);
}

int SaintInfo::getSaintHeroNum() const { return saintHeroesAt(GamePlayer::instance().getLevel()); }

std::vector<const Hero*> SaintInfo::strongest(size_t count) const {
    const std::vector<Hero*> heroes = getFighters(nullptr, count);
    return {heroes.begin(), heroes.end()};
}

void SaintInfo::calcSaintFightPower(bool isGain) {
    const int heroNum = getSaintHeroNum();
    int64_t saint = 0, strong = 0;
    int place = 0;
    // One list serves both sums, so it must be long enough for the larger group. If 10 heroes
    // count for the saint level, saint adds up all 10 and strong the first 6; if 4 count, saint
    // stops after 4. With fewer heroes, the loop just ends earlier.
    for (const Hero* hero : strongest(static_cast<size_t>(std::max(kSaintStrongGroupNum, heroNum)))) {
        if (place < kSaintStrongGroupNum) strong += hero->getFightPower();
        if (place < heroNum) saint += hero->getFightPower();
        ++place;
    }
    // The new sums are stored before anyone is notified, so that observers who call the getters
    // see them.
    const int64_t oldSaint = std::exchange(m_saintPower, saint), oldStrong = std::exchange(m_saintStrongPower, strong);
    const HeroManager& manager = HeroManager::instance();
    // This event is sent even if both sums are unchanged, while the observers below hear only of
    // real changes.
    EventDispatcher::instance().dispatcher(saint_change);
    if (saint != oldSaint) manager.notifyObservers(&HeroObserver::onSaintHeroInfoChange, oldSaint, saint);
    if (strong == oldStrong) return;
    if (isGain) SaintPowerUpEffectView::showStrongPower(oldStrong, strong);
    // -1 means that observers show the new value without counting up.
    manager.notifyObservers(&HeroObserver::onSaintStrongPowerChange, isGain ? oldStrong : -1, strong);
}

std::vector<const Hero*> SaintInfo::getStrongestGroup() const { return strongest(kSaintStrongGroupNum); }

SaintInfo::Progress SaintInfo::getSaintProgress() const {
    const auto now = SaintLevelConfig::find(m_saintLev);
    const auto next = SaintLevelConfig::find(m_saintLev + 1);
    if (!now || !next) return {};
    const int64_t width = next->militarypower - now->militarypower;
    // If this level requires 1000 and the next 1500, a power of 1200 gives 200 of 500, and 1700
    // gives 500 of 500. The inner maximum keeps the upper bound from falling below 0, which
    // std::clamp doesn't allow.
    return {std::clamp(m_saintPower - now->militarypower, int64_t{0}, std::max(width, int64_t{0})), width};
}

int64_t SaintInfo::getNextPower() const {
    const auto next = SaintLevelConfig::find(m_saintLev + 1);
    return next ? next->militarypower : 0;
}

int SaintInfo::getLevelsAhead() const {
    // At level 3 with a power of 900, if levels 4, 5 and 6 require 500, 800 and 1000, the result
    // is 2.
    return static_cast<int>(std::ranges::count_if(SaintLevelConfig::rows(), [this](const SaintLevelConfig& row) {
        return row.id > m_saintLev && m_saintPower >= row.militarypower;
    }));
}

AttributeMap SaintInfo::getSaintAttrAdditionList(int level) const { return HeroWorth::ofSaint(level); }

RewardList SaintInfo::getRewardListById(int id) const {
    const auto box = std::ranges::find(m_boxes, id, &Box::id);
    return box != m_boxes.end() && box->state == SaintBoxState::kOpen ? box->reward : RewardList();
}

bool SaintInfo::hasSanitReward() const {
    // Claimed boxes count as well, so this remains true when nothing is left to claim.
    // hasSanitRewardOpen() tells whether a box can be claimed now.
    return std::ranges::any_of(m_boxes, [](const Box& box) { return box.state != SaintBoxState::kLock; });
}

bool SaintInfo::hasSanitRewardOpen() const {
    return std::ranges::any_of(m_boxes, [](const Box& box) { return box.state == SaintBoxState::kOpen; });
}
