#include "Fates/HeroFate.h"

#include <algorithm>

#include "Battle/AttrInfo.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "Treasures/FabaoManager.h"
#include "Util/Number.h"

// ---------------------------------------------------------------- conditions

const Hero* FateCondition::getHero() const {
    return HeroManager::instance().getHero(checkType(FateCondType::kHero) ? m_config->type_id : m_ownerId);
}

const std::string& FateCondition::getName() const {
    static const std::string kNobody;
    const Hero* hero = getHero();
    return isItemType() ? ItemUtil::getName(m_config->type_id) : hero ? hero->getName() : kNobody;
}

namespace {

constexpr int kMissing = -1;

int valueOf(const Equip& equip, int measure) {
    return measure == FateEquipType::kLv           ? equip.getLevel()
           : measure == FateEquipType::kStrengthen ? equip.getStrengthLv()
                                                   : kMissing;
}

int valueOf(const Fabao& treasure, int measure) {
    switch (measure) {
        case FateFabaoType::kLv: return treasure.getLevel();
        case FateFabaoType::kRefineLv: return treasure.getJinglianDegree();
        case FateFabaoType::kStarlv: return treasure.getStarLevel();
        default: return kMissing;
    }
}

int valueOf(const Hero& hero, int measure) {
    return measure == FateHeroType::kLv        ? hero.getLevel()
           : measure == FateHeroType::kAwakeLv ? hero.getAwakeLevel()
                                               : hero.getTotalPhase();
}

int troopValueOf(const Hero& hero, const ConditionNewConfig& condition) {
    if (condition.arg_type == FateSoilderType::kAwakeLv) return hero.getAwakeSoilder(condition.type_id).getPhase();
    const Soilder& troop = hero.getSoilder(condition.type_id);
    return troop.isUnlock() ? troop.getPhase() : 0;
}

}  // namespace

int FateCondition::getValue() const {
    const Hero* hero = getHero();
    if (!hero || !hero->isGot()) return kMissing;
    switch (m_config->type) {
        case FateCondType::kHero: return valueOf(*hero, m_config->arg_type);
        case FateCondType::kSoilder: return troopValueOf(*hero, *m_config);
        case FateCondType::kFabao: {
            const Fabao* treasure = FabaoManager::instance().getFabao(hero->getFabaoUid());
            return treasure && treasure->getItemId() == m_config->type_id ? valueOf(*treasure, m_config->arg_type)
                                                                          : kMissing;
        }
        case FateCondType::kEquip: break;
    }
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        const Equip* equip = EquipManager::instance().getEquip(hero->getEquipUid(pos));
        if (equip && equip->getEquipId() == m_config->type_id) return valueOf(*equip, m_config->arg_type);
    }
    return kMissing;
}

std::optional<int> FateCondition::getNeed(int level) const {
    const bool isAsked = level >= 0 && level < static_cast<int>(m_config->arg_value.size());
    return isAsked ? std::optional(m_config->arg_value[static_cast<size_t>(level)]) : std::nullopt;
}

bool FateCondition::isMet(int level) const {
    const std::optional<int> need = getNeed(level);
    return !need || getValue() >= *need;
}

std::string FateCondition::getNeedText(int level) const {
    const std::optional<int> need = getNeed(level);
    if (!need) return "";
    if (*need <= 0) return Serialize::format(isItemType() ? "Fate_wear" : "Fate_own", getName());
    const std::string key =
        "Fate_need" + std::to_string(static_cast<int>(m_config->type)) + "_" + std::to_string(m_config->arg_type);
    if (!Serialize::find(key)) return "";
    const bool isStars = checkType(FateCondType::kHero) && m_config->arg_type == FateHeroType::kPhase;
    return Serialize::format(key, getName(), isStars ? *need / HeroUtil::kPhases : *need);
}

// ---------------------------------------------------------------- fates

std::vector<FateCondition> HeroFate::getAllConditionList() const {
    std::vector<FateCondition> conditions;
    for (const int id : m_config.condition_set) {
        if (const auto* row = ConditionNewConfig::find(id)) conditions.emplace_back(*row, m_heroId);
    }
    return conditions;
}

bool HeroFate::dependsOn(int heroId) const {
    const auto asksOfHim = [heroId](const FateCondition& one) {
        return one.getHero() && one.getHero()->getId() == heroId;
    };
    return heroId == m_heroId || std::ranges::any_of(getAllConditionList(), asksOfHim);
}

bool HeroFate::canUpgrade() const {
    return !isFull() &&
           std::ranges::all_of(getAllConditionList(), [this](const FateCondition& one) { return one.isMet(m_level); });
}

bool HeroFate::invitesUpgrade() const {
    const auto isLed = [](const FateCondition& one) {
        const Soilder* led = one.getHero() ? one.getHero()->getCurSoilder() : nullptr;
        return !one.checkType(FateCondType::kSoilder) || (led && led->getId() == one.getConfig().type_id);
    };
    return canUpgrade() && std::ranges::all_of(getAllConditionList(), isLed);
}

std::string HeroFate::getDescByLevel(int level) const {
    if (level < 1 || level > getMaxLevel()) return "";
    const double value = m_config.numeral[static_cast<size_t>(level - 1)];
    const std::string step =
        level == 1 ? Serialize::text("Fate_first") : Serialize::format("Fate_star", Number::numberToWord(level - 1));
    return isPercentAttr(m_config.attr_id)
               ? Serialize::format("Fate_percent", step, getAttrName(m_config.attr_id), value * 100)
               : Serialize::format("Fate_number", step, getAttrName(m_config.attr_id), value);
}

std::string HeroFate::getNeedText() const {
    std::string text;
    for (const FateCondition& condition : getAllConditionList()) {
        const std::string need = condition.getNeedText(m_level);
        if (!need.empty()) text += (text.empty() ? "" : "，") + need;
    }
    return text;
}
