/*
 * Judges fates by the player's current heroes, troops and items, and writes their texts. HeroFate
 * turns the condition ids of its table row into FateCondition objects, while the comparison of
 * numbers is left to FateWorth, which asks HeroHoldings how far a thing has come. No result is
 * stored, so a call reflects the state of the managers at that moment.
 */
#include "Fates/HeroFate.h"

#include <algorithm>

#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "Treasures/FabaoManager.h"
#include "Util/Number.h"
#include "shared/battle/AttrInfo.h"
#include "shared/heroes/FateWorth.h"

// ---------------------------------------------------------------- conditions

const Hero* FateCondition::getHero() const {
    // Only in a hero condition is type_id a hero id. In the others it is a troop type or an item
    // id, so the owner stands in.
    return HeroManager::instance().getHero(checkType(FateCondType::kHero) ? m_config->type_id : m_ownerId);
}

const std::string& FateCondition::getName() const {
    // The function returns a reference, so the empty name needs storage that outlives the call.
    static const std::string kNobody;
    const Hero* hero = getHero();
    return isItemType() ? ItemUtil::getName(m_config->type_id) : hero ? hero->getName() : kNobody;
}

namespace {

// The progress of the player's heroes, troops and items, as the conditions of fates need it.
class HeroHoldings final : public FateWorth::Holdings {
public:
    // An owner whom the player hasn't got becomes null, which makes his troops and items count as
    // missing (-1).
    explicit HeroHoldings(int ownerId) : m_owner(gotHero(ownerId)) {}

    std::optional<FateWorth::Growth> ofHero(int heroId) const override {
        const Hero* hero = gotHero(heroId);
        if (!hero) return std::nullopt;
        // valueOf() reads place arg_type - 1, so the order matters: arg_type 2 compares the level.
        return {{hero->getTotalPhase(), hero->getLevel(), hero->getAwakeLevel()}};
    }
    std::optional<FateWorth::Growth> ofTroop(int type) const override {
        if (!m_owner) return std::nullopt;
        const Soilder& troop = m_owner->getSoilder(type);
        // A locked troop has phase 0 and isn't missing, so it still meets a need of 0. The third
        // place is filled with 0.
        return {{troop.isUnlock() ? troop.getPhase() : 0, m_owner->getAwakeSoilder(type).getPhase()}};
    }
    std::optional<FateWorth::Growth> ofItem(int itemId) const override {
        if (!m_owner) return std::nullopt;
        // Only what the owner wears counts. The item id alone decides, first against the treasure,
        // then against each equipment position.
        const Fabao* treasure = FabaoManager::instance().getFabao(m_owner->getFabaoUid());
        if (treasure && treasure->getItemId() == itemId)
            return {{treasure->getLevel(), treasure->getJinglianDegree(), treasure->getStarLevel()}};
        for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
            const Equip* equip = EquipManager::instance().getEquip(m_owner->getEquipUid(pos));
            if (equip && equip->getEquipId() == itemId) return {{equip->getLevel(), equip->getStrengthLv()}};
        }
        return std::nullopt;
    }

private:
    static const Hero* gotHero(int heroId) {
        const Hero* hero = HeroManager::instance().getHero(heroId);
        return hero && hero->isGot() ? hero : nullptr;
    }
    const Hero* m_owner;
};

}  // namespace

int FateCondition::getValue() const { return static_cast<int>(FateWorth::valueOf(*m_config, HeroHoldings(m_ownerId))); }

std::string FateCondition::getNeedText(int level) const {
    const std::optional<int> need = FateWorth::needOf(*m_config, level);
    if (!need) return "";
    // Missing things have the value -1, so a need of 0 asks only for having or wearing the thing.
    if (*need <= 0) return Serialize::format(isItemType() ? "Fate_wear" : "Fate_own", getName());
    const std::string key =
        "Fate_need" + std::to_string(static_cast<int>(m_config->type)) + "_" + std::to_string(m_config->arg_type);
    if (!Serialize::find(key)) return "";
    const bool isStars = checkType(FateCondType::kHero) && m_config->arg_type == FateHeroType::kPhase;
    // The table counts phases through all stars, but the text speaks of stars: a need of 3 *
    // kPhases is shown as 3.
    return Serialize::format(key, getName(), isStars ? *need / HeroUtil::kPhases : *need);
}

// ---------------------------------------------------------------- fates

std::vector<FateCondition> HeroFate::getAllConditionList() const {
    std::vector<FateCondition> conditions;
    for (const int id : m_config.condition_set) {
        // An id without a row is skipped, just as canRise() treats it as no obstacle.
        if (const auto row = ConditionNewConfig::find(id)) conditions.emplace_back(*row, m_heroId);
    }
    return conditions;
}

bool HeroFate::dependsOn(int heroId) const {
    const auto asksOfHim = [heroId](const FateCondition& one) {
        return one.getHero() && one.getHero()->getId() == heroId;
    };
    return heroId == m_heroId || std::ranges::any_of(getAllConditionList(), asksOfHim);
}

bool HeroFate::canUpgrade() const { return FateWorth::canRise(m_config, m_level, HeroHoldings(m_heroId)); }

bool HeroFate::invitesUpgrade() const {
    // A troop type can be far enough without being the one he leads. Such a fate can be raised but
    // isn't advertised. Conditions of other types pass.
    const auto isLed = [](const FateCondition& one) {
        const Soilder* led = one.getHero() ? one.getHero()->getCurSoilder() : nullptr;
        return !one.checkType(FateCondType::kSoilder) || (led && led->getId() == one.getConfig().type_id);
    };
    return canUpgrade() && std::ranges::all_of(getAllConditionList(), isLed);
}

// Level 1 reads numeral[0] and has its own wording. Level 3 reads numeral[2] and is worded with
// the number 2. Level 0 gives an empty text.
std::string HeroFate::getDescByLevel(int level) const {
    if (level < 1 || level > getMaxLevel()) return "";
    const double value = m_config.numeral[static_cast<size_t>(level - 1)];
    const std::string step =
        level == 1 ? Serialize::text("Fate_first") : Serialize::format("Fate_star", Number::numberToWord(level - 1));
    // Percentages are stored as fractions: 0.05 is passed on as 5.
    return isPercentAttr(m_config.attr_id)
               ? Serialize::format("Fate_percent", step, getAttrName(m_config.attr_id), value * 100)
               : Serialize::format("Fate_number", step, getAttrName(m_config.attr_id), value);
}

std::string HeroFate::getNeedText() const {
    std::string text;
    for (const FateCondition& condition : getAllConditionList()) {
        const std::string need = condition.getNeedText(m_level);
        // The separator depends on the text so far, so a condition without a text leaves no stray
        // comma.
        if (!need.empty()) text += (text.empty() ? "" : "，") + need;
    }
    return text;
}
