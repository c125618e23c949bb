/*
 * Answers what a beast is worth, how its texts read and whether it can grow, from table rows plus
 * the level, stars and experience that setInfo() stores. The rows are held by reference, so they
 * must outlive the beasts. isCanUpLv() and isCanUpStar() also depend on the player's items, and
 * the former on the lord's level, so their results can change without a call of setInfo().
 */
#include "Beasts/GameBeast.h"

#include <cmath>

#include "Bag/DepotManager.h"
#include "Beasts/GodBeastManager.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "platform/Files.h"
#include "platform/Utf8.h"
#include "shared/battle/AttrType.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/BeastWorth.h"

std::string GameBeastStar::getSkillIcon() const {
    return "Icons/Skill/" + std::to_string(m_config.skill_icon > 0 ? m_config.skill_icon : 1) + ".png";
}

std::pair<std::string, std::string> GameBeastStar::getSkillDes() const {
    const auto skill = SkillConfig::find(m_config.skill_id);
    return skill ? std::pair(skill->name, skill->desp) : std::pair<std::string, std::string>();
}

// Tests the beast's level and the cost, but not whether a further star exists;
// GameBeast::isCanUpStar() checks that first.
bool GameBeastStar::isCanUp() const {
    const GameBeast* beast = GodBeastManager::instance().getBeast(m_config.type);
    return beast && beast->getLv() >= m_config.need_level &&
           DepotManager::instance().getItemOrResEnought(rewardsOf(m_config.star_up_cost));
}

GameBeast::GameBeast(const MythicalAnimalsAttributeConfig& config) : m_config(config) {
    for (int star = 0; star <= getMaxStarLv(); ++star) {
        // A star without a row gets no entry, and getStar() then returns null for it.
        if (const auto row = MythicalAnimalsStarConfig::of(config.id, star)) m_starData.emplace(star, *row);
    }
}

void GameBeast::setInfo(int level, int starLv, int exp) {
    m_lv = level;
    m_starLv = starLv;
    m_exp = exp;
}

const GameBeastStar* GameBeast::getStar(int starLv) const { return findIn(m_starData, starLv); }

std::string GameBeast::figureOf(int beastId, const std::string& shared) {
    return Files::exists("figures/" + shared + ".json") ? shared : "Beast" + std::to_string(beastId);
}

int GameBeast::getQuality() const { return ItemUtil::getQuality(m_config.id); }

AttributeMap GameBeast::getAttr(std::optional<int> level, std::optional<int> starLv, bool notOtherAttr) const {
    // With base 100, growth 10, level 5 and a star attribute of 0.2, this gives (100 + 5 x 10) x
    // 1.2 = 180.
    AttributeMap attrs = BeastWorth::ofBeast(m_config, level.value_or(m_lv), starLv.value_or(m_starLv));
    if (!notOtherAttr && getStar(starLv.value_or(m_starLv))) {
        attrs[AttrType::kFirst] = getSpeed();
        attrs[AttrType::kAngerValue] = getAnger();
    }
    return attrs;
}

AttributeMap GameBeast::getConverAttr() const { return BeastWorth::forHeroes(m_config, m_lv, m_starLv); }

std::vector<std::string> GameBeast::getAttrStr(std::optional<int> level, std::optional<int> starLv,
                                               bool withAnger) const {
    constexpr size_t kWidest = 4;  // characters of the longest attribute name that a beast has
    const AttributeMap attrs = getAttr(level, starLv);
    std::vector<int> order;
    for (const auto& [attrId, base, growth] : m_config.attribute) order.push_back(attrId);
    order.push_back(AttrType::kFirst);
    if (withAnger) order.push_back(AttrType::kAngerValue);
    std::vector<std::string> lines;
    for (const int attrId : order) {
        if (!attrs.contains(attrId)) continue;
        auto [name, value] = ::getAttrStr(attrId, attrs.at(attrId), true);
        // Counts characters, not bytes: a name of two characters gets two full-width spaces, so
        // the values line up.
        for (size_t i = Utf8::count(name); i < kWidest; ++i) name += "　";
        lines.push_back("<New1>" + name + "   <New9>" + value);
    }
    return lines;
}

std::string GameBeast::getCustomDescs() const {
    std::string text;
    // Ends at the first star without a row. At 2 stars, stars 1 and 2 use getCustomDesc1() and the
    // later ones getCustomDesc().
    for (int star = 1; const GameBeastStar* row = getStar(star); ++star)
        text += (star <= m_starLv ? row->getCustomDesc1() : row->getCustomDesc()) + "\n";
    return text;
}

int64_t GameBeast::getMaxExp() const {
    const auto row = MythicalAnimalsExpConfig::find(m_lv);
    // A coefficient of 1.5 and 101 experience give 151.5, rounded to 152.
    return row ? std::llround(m_config.exp_coefficient * row->exp) : 0;
}

bool GameBeast::isCanUpLv() const {
    // Without a row for the next level the answer is false. Otherwise the items must cover what is
    // missing: with 152 to fill and 52 gained, they need to be worth 100.
    const auto next = MythicalAnimalsExpConfig::find(m_lv + 1);
    return next && next->need_level <= GamePlayer::instance().getLevel() &&
           GodBeastManager::instance().getMyAllExp() >= getMaxExp() - m_exp;
}

bool GameBeast::isCanUpStar() const {
    const GameBeastStar* star = getStar();
    return star && m_starLv < getMaxStarLv() && star->isCanUp();
}
