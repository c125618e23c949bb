/*
 * Creates and finds the player's heroes, spreads bonuses among them, and works out which features
 * are open and what resets cost. m_heroes owns the hero objects by hero id, including heroes the
 * player doesn't have, while m_byUid finds heroes by uid. A changed bonus source enters through
 * update, which passes it to the heroes and ends in calcSaintFightPower; there the observers hear
 * of changed values before the saint's power is calculated. Bonuses that one hero gives to others
 * go through share and handOut. The constructor loads the saved settings and registers the
 * listeners for server replies.
 */
#include "Hero/HeroManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Hero/GameFetter.h"
#include "LogError.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Record.h"
#include "Util/ServerDate.h"
#include "platform/Files.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/heroes/FightPower.h"
#include "shared/heroes/HeroTables.h"
#include "shared/lord/PlayerAttr.h"

namespace {
// The constructor reads this record and setFlag writes it. The keys in both places must match, or
// a saved setting falls back to false.
constexpr const char* kFile = "HeroData";
}

HeroManager::HeroManager() {
    const nlohmann::json stored = Files::loadRecord(kFile);
    // The values are assigned by position, so their order must follow the members of m_flags.
    m_flags = {Record::valueOr(stored, "isShowDeputy", false), Record::valueOr(stored, "isShowEquip", false),
               Record::valueOr(stored, "isMultiUpgrade", false)};

    listenToCards();
    listenToGrowth();
    listenToTroops();
    listenToStates();
    listenToSkills();
    listenToSaint();
    listenToAwakening();
    listenToRefinement();
    listenToTactics();
    listen(day_passed_withoutnet, &HeroManager::onDayPassNotify);
}

// --- heroes

Hero* HeroManager::getHero(int heroId) {
    // An id of 0 or less quietly means no hero, whereas a positive id without a config is logged
    // below.
    if (heroId <= 0) return nullptr;
    const auto known = m_heroes.find(heroId);
    if (known != m_heroes.end()) return known->second.get();
    const auto config = HeroConfig::find(heroId);
    if (!config) {
        logError("HeroConfig has no hero type " + std::to_string(heroId));
        return nullptr;
    }
    // Heroes are made on first request, whether owned or not, so a non-null result doesn't prove
    // ownership. The map holds them by unique_ptr, so pointers to them stay valid when it grows.
    Hero& hero = *(m_heroes[heroId] = std::make_unique<Hero>(*config, true));
    hero.init({.heroId = heroId});
    return &hero;
}

Hero* HeroManager::getHeroByUid(int64_t uid) const { return findIn(m_byUid, uid); }

bool HeroManager::isGotHero(int heroId) const {
    // The map is searched directly because getHero would create a missing hero just to answer the
    // question.
    const auto known = m_heroes.find(heroId);
    return known != m_heroes.end() && known->second->isGot();
}

bool HeroManager::isRedHero(int heroId) {
    const Hero* hero = getHero(heroId);
    return hero && hero->isGold();
}

std::vector<Hero*> HeroManager::getNotDeputyHeros() const {
    std::vector<Hero*> heroes;
    for (const auto& [uid, hero] : m_byUid) {
        if (!hero->isDeputy()) heroes.push_back(hero);
    }
    return heroes;
}

std::vector<Hero*> HeroManager::getAllHeroGotWithSort(const Selector& selector) const {
    std::vector<Hero*> heroes;
    for (const auto& [uid, hero] : m_byUid) {
        if (!selector || selector(*hero)) heroes.push_back(hero);
    }
    // The negative signs put high quality first, then high power; the id settles ties. Quality 5
    // with power 700 comes before quality 4 with power 2000.
    std::ranges::sort(heroes, {}, [](const Hero* hero) {
        return std::tuple(-hero->getQuality(), -hero->getFightPower(), hero->getId());
    });
    return heroes;
}

std::vector<int> HeroManager::getHeroList(bool showsDeputies) const {
    std::vector<int> heroIds;
    for (const Hero* hero : getAllHeroGotWithSort([](const Hero& each) { return !each.isDeputy(); })) {
        heroIds.push_back(hero->getId());
        // Deputies follow directly after their main hero: if hero 11 has deputies 31 and 32 and
        // hero 12 has none, the list is 11, 31, 32, 12.
        if (showsDeputies) std::ranges::copy(hero->getDeputyHeros(), std::back_inserter(heroIds));
    }
    return heroIds;
}

std::unique_ptr<GameFetter> HeroManager::createFetter(int heroId, int fetterId) {
    // An id that FetterConfig doesn't contain is taken for a red fetter without a further check.
    if (FetterConfig::find(fetterId)) return std::make_unique<GameFetter>(heroId, fetterId);
    return std::make_unique<GameRedFetter>(heroId, fetterId);
}

HeroPsvSkill* HeroManager::getPsvSkill(int skillId) {
    const auto config = PassiveSkillTakeConfig::find(skillId);
    if (!config) return nullptr;
    // The config is checked before this access, because the operator adds an entry for an unknown
    // key. The skill stays owned by m_psvSkills and is shared by all callers.
    auto& skill = m_psvSkills[skillId];
    if (!skill) skill = std::make_unique<HeroPsvSkill>(*config);
    return skill.get();
}

// --- bonuses that reach many heroes

void HeroManager::calcSaintFightPower(bool isGain) {
    notifyChanges();
    m_saintInfo.calcSaintFightPower(isGain);
}

void HeroManager::notifyChanges() {
    for (const auto& [id, hero] : m_heroes) {
        if (hero->takeChange()) notifyObservers(&HeroObserver::onValuesChanged, id);
    }
}

void HeroManager::update(const HeroSource& source, bool isGain) {
    for (const auto& [id, hero] : m_heroes) {
        // A personal source skips heroes the player doesn't have; other sources reach them too.
        if (hero->isGot() || !source.rule().isPersonal) hero->update(source);
    }
    // insert reports true only for a source not heard before. Its first values are therefore never
    // passed on as a gain, even if isGain is true; from the second update on, isGain decides.
    const bool isFirst = m_heard.insert(&source).second;
    calcSaintFightPower(isGain && !isFirst);
}

void HeroManager::share(const Hero& giver) {
    for (const HeroSource* source : HeroSource::all()) {
        const auto& gifts = source->rule().share;
        // The gifts are kept for each source and giver. Only sources for which update reports a
        // change are marked for handing out.
        if (gifts && m_shared[source].update(giver.getId(), gifts(giver))) m_sharedAnew.insert(source);
    }
    // While a list of heroes is being taken in, the marks just collect, so a source changed by
    // several heroes is handed out once.
    if (!m_isListing) handOut();
}

void HeroManager::handOut() {
    // The set is emptied before the loop, so a source marked again during these updates goes into
    // the new set and isn't lost.
    for (const HeroSource* source : std::exchange(m_sharedAnew, {})) {
        for (const auto& [uid, hero] : m_byUid) hero->update(*source);
    }
}

void HeroManager::updateFateAttr(int heroId) {
    Hero* hero = getHero(heroId);
    if (!hero || !hero->isGot()) return;
    hero->updatePersonal();
    notifyChanges();
    notifyObservers(&HeroObserver::onAddAttrPoint, heroId);
}

void HeroManager::updateSoilderAttr(int type) {
    for (const auto& [uid, hero] : m_byUid) {
        if (hero->getCurSoilder() && hero->getCurSoilder()->getId() == type) hero->updateAllSoilderAttr();
    }
    notifyChanges();
    notifyObservers(&HeroObserver::onUpdateSoilderAttr);
}

// Unlike updateSoilderAttr, this tells no observers, so the caller has to announce the changes.
void HeroManager::updateAllSoilderAttr() {
    for (const auto& [uid, hero] : m_byUid) hero->updateAllSoilderAttr();
}

double HeroManager::getAttrKeyFightPower(const AttributeMap& attrs) {
    return fightPowerOf([&attrs](int id) {
        const auto found = attrs.find(id);
        // The bonus and the reduction of critical damage (暴击伤害) don't count here.
        const bool isBurst = id == AttrType::kBurstBonus || id == AttrType::kBurstRelief;
        // An attribute missing from the map counts as 0. The end check comes first, so the
        // iterator is read only when it points to an entry.
        return found == attrs.end() || isBurst ? 0 : found->second;
    });
}

// --- settings of the player

void HeroManager::setFlag(bool& flag, bool isOn) {
    // The flag must be a reference to a member of m_flags, because the save below writes those
    // members and not the argument.
    flag = isOn;
    Files::saveRecord(kFile, {{"isShowDeputy", m_flags.isShowDeputy},
                              {"isShowEquip", m_flags.isShowEquip},
                              {"isMultiUpgrade", m_flags.isMultiUpgrade}});
}

// --- unlocked features

namespace {
bool isOpen(int day, int rank) {
    // Either condition is enough: with limits of day 7 and rank 10, a player on day 3 with rank 12
    // gets the feature. Refinement below needs both of its conditions.
    return GamePlayer::instance().getRoleCreateDays() >= day || MatchManager::instance().getRankLv() >= rank;
}
}  // namespace

bool HeroManager::isDeputyFuncOpen() const {
    return isOpen(HeroUtil::kDeputyFuncOpenDay, HeroUtil::kDeputyFuncOpenRank);
}
bool HeroManager::isSoilderFuncOpen() const {
    return isOpen(HeroUtil::kSoilderFuncOpenDay, HeroUtil::kSoilderFuncOpenRank);
}
bool HeroManager::isSkillFuncOpen() const { return isOpen(HeroUtil::kSkillFuncOpenDay, HeroUtil::kSkillFuncOpenRank); }
bool HeroManager::isFateFuncOpen() const { return GamePlayer::instance().getLevel() >= HeroUtil::kFateFuncOpenLevel; }
bool HeroManager::isRefineFuncOpen() const {
    const GamePlayer& player = GamePlayer::instance();
    return player.getLevel() >= getRefineOpenLevel() && player.getOpenServerDays() >= getRefineOpenServerDays();
}

int HeroManager::getRefineOpenServerDays() {
    return static_cast<int>(ArgConfig::getNumber("hero_refinementConfig_open_days"));
}
int HeroManager::getRefineOpenLevel() {
    return static_cast<int>(ArgConfig::getNumber("hero_refinementConfig_open_level"));
}
std::string HeroManager::getRefineLockTips() {
    return Serialize::format("Hero_refineLock", getRefineOpenServerDays(), getRefineOpenLevel());
}

std::string HeroManager::getResetLockTips() {
    const MatchManager& match = MatchManager::instance();
    const auto tier = MatchingConfig::find(match.getRankLv());
    // An empty text means that resetting is unlocked. A rank without a config row counts as
    // locked.
    if (tier && tier->reset > 0) return "";
    return Serialize::format("HeroMain_lockReset", MatchTier::nameOf(match.getHeroResetOpenRankLv()));
}

// --- counters and prices

int HeroManager::getHeroResetCost() const {
    if (isHeroResetFree()) return 0;
    // The row is that of the next paid reset: after 2 paid resets, row 3 is used. Beyond the table
    // the price stays at that of row kMaxHeroResetWithGold.
    auto row = ResetHeroConfig::find(m_paidResets + 1);
    if (!row) row = ResetHeroConfig::find(HeroUtil::kMaxHeroResetWithGold);
    return row ? row->price : 0;
}

// The limit at 0 matters because transfers go on after the free ones: with 3 free and 5 made, the
// difference would be -2.
int HeroManager::getLeftTransFreeTimes() const { return std::max(HeroUtil::kMaxPsvTransFreeTimes - m_transfers, 0); }

int HeroManager::getNextPsvSkillTransCost() const { return ChangeSkillConfig::priceAfter(m_transfers); }

void HeroManager::onDayPassNotify() {
    // Monday is 2 in this count of weekdays, not 1 as in the C library's tm_wday.
    constexpr int kMonday = 2;
    if (ServerDate(serverTime()).wday != kMonday) return;
    // The free resets and the transfer count start anew once a week, as other days have already
    // returned above.
    m_freeResets = HeroUtil::kMaxHeroResetFreeTimes;
    m_transfers = 0;
    notifyObservers(&HeroObserver::onClearHeroResetTime);
}

void HeroManager::onRefreshAfterLevelUp(const PlayerAttrChange& change) {
    if (change.attrId != PlayerAttr::level || change.old == change.value) return;
    // The bonuses for all equipment together open at the lord level MasterOpenLevel.
    for (const auto& [uid, hero] : m_byUid) hero->updateEquipClear();
    // The saint's state is asked for again after the level change. If a question is still
    // unanswered, this call sends nothing.
    onGetSaintHeroInfoRequest();
}
