/*
 * Turns a server report into sides, heroes and rounds, lets m_player play them, and moves on to
 * the next report if a fight has several. The order is loadReport(), prepareBattle(),
 * startBattle(), then nextBattle() or exitBattle(). Between two reports a loading view is open and
 * update() runs in each frame, until it hands a queued report to the view or gives up; the view's
 * handler then leads to continueBattle(). exitBattle() tells the observers the result and resets
 * everything with clear().
 */
#include "Battle/BattleDataManager.h"

#include <algorithm>

#include "Battle/BattleLoadingView.h"
#include "Figures/Moment.h"
#include "Hero/HeroManager.h"
#include "Pictures/ThemePeople.h"
#include "Player/GamePlayer.h"
#include "World/WorldMapManager.h"
#include "proto/type.pb.h"
#include "shared/heroes/HeroTables.h"

namespace {

// The messages of a fight store even small numbers as int64.
int toInt(int64_t value) { return static_cast<int>(value); }
ActionResult resultOf(int64_t value) { return static_cast<ActionResult>(value); }

// Heroes are keyed by their starting position, and the separate attribute records find their hero
// by the same number. Records for a position without a hero are skipped.
BattleHeroes heroesOf(const msg::msgfightplayer& side, bool isEnemy, const BattleDataManager::Attributes& attributes) {
    BattleHeroes heroes;
    for (const auto& card : side.card_list()) {
        heroes[toInt(card.init_pos())] = {.heroId = toInt(card.card_type()),
                                          .isEnemy = isEnemy,
                                          .pos = toInt(card.init_pos()),
                                          .level = toInt(card.level()),
                                          .star = toInt(card.star_level()),
                                          .quality = toInt(card.quality()),
                                          .ownerId = card.owner_id(),
                                          .hp = card.force_num(),
                                          .anger = toInt(card.init_anger()),
                                          .forceType = toInt(card.force_type()),
                                          .forceLv = toInt(card.force_type_level()),
                                          .isMonster = card.fight_card_type() == 1};
    }
    for (const auto& record : attributes) {
        const auto hero = heroes.find(toInt(record.pos()));
        if (hero == heroes.end()) continue;
        // Ids and values are parallel lists, so the shorter one sets the limit: 3 ids with 2
        // values give 2 attributes.
        const int count = std::min(record.index_list_size(), record.value_list_size());
        hero->second.attrList.clear();
        for (int i = 0; i < count; ++i)
            hero->second.attrList[toInt(record.index_list(i))] = static_cast<double>(record.value_list(i));
    }
    return heroes;
}

// The constant exists so that its initializer installs the function when the program starts; its
// value carries no information.
const bool tellsMoments = [] {
    Moment::fighters = [](bool isFoe) {
        const BattleDataManager& battle = BattleDataManager::instance();
        const bool defends = battle.getDefenderInfo().id == GamePlayer::instance().getPlayerID();
        // If the player defends, his foes are the attackers (true == true) and his own side the
        // defenders. If he isn't the defender, his own side is taken to be the attackers (false ==
        // false), also when he only watches.
        const bool attacks = defends == isFoe;
        std::vector<int> heroes;
        for (const auto& [pos, hero] : attacks ? battle.getAttackerHero() : battle.getDefenderHero())
            heroes.push_back(hero.heroId);
        // A hero who has the same name as his side, for example a boss, comes first in the list.
        const BattleSide& side = attacks ? battle.getAttackerInfo() : battle.getDefenderInfo();
        // The stable version keeps the order of the remaining heroes.
        std::ranges::stable_partition(heroes, [&side](int heroId) {
            const auto row = HeroConfig::find(heroId);
            return row && row->name == side.name;
        });
        // This comes before the check for an empty list, so a side whose heroes all lack a picture
        // counts as empty too. The player's side then falls back to his strongest group, while the
        // list of foes may stay empty.
        std::erase_if(heroes, [](int heroId) { return faceOfHero(heroId).art.empty(); });
        if (heroes.empty() && !isFoe) {
            for (const Hero* hero : HeroManager::instance().getSaintInfo().getStrongestGroup())
                heroes.push_back(hero->getId());
        }
        return heroes;
    };
    return true;
}();

// Reads the actions of a report. Heroes that don't belong to the attacker belong to the defender.
class ActionReader {
public:
    explicit ActionReader(int64_t attackerId) : m_attackerId(attackerId) {}

    std::vector<ActionPtr> read(const msg::MSGFightRound& round) {
        constexpr int64_t kMaxOfRound = 1'000'000;
        // Gives the values of a later round higher numbers, whatever order the rounds are read in.
        // Round 2 starts at 2,000,000, so its first value gets 2,000,001. This holds as long as a
        // round has no more than a million values.
        m_order = int64_t{toInt(round.round())} * kMaxOfRound;
        std::vector<ActionPtr> actions;
        for (const auto& action : round.action_list())
            actions.push_back(std::make_shared<const BattleAction>(read(action)));
        return actions;
    }

private:
    // "Enemy" means the defending side here, even if the player himself defends.
    bool isEnemy(int64_t ownerId) const { return ownerId != m_attackerId; }

    BattleAction read(const msg::MSGFightAction& action) {
        BattleAction entry{.heroId = toInt(action.card_type()),
                           .isEnemy = isEnemy(action.owner_id()),
                           .id = action.card_id(),
                           .ownerId = action.owner_id(),
                           .skillId = toInt(action.skill_id()),
                           .buffId = toInt(action.buff_id()),
                           .actionResult = resultOf(action.action_result()),
                           .startTime = action.time()};
        for (const auto& effect : action.effect_list()) {
            BattleEffect& added = entry.effect.emplace_back();
            added.effectId = toInt(effect.effect_id());
            added.effectResult = resultOf(effect.effect_result());
            for (const auto& target : effect.target()) added.target.push_back(read(target, added.effectId));
        }
        return entry;
    }

    // The target takes its order number before its `anti` entries do. As the first target of round
    // 2 it gets 2,000,001, and two entries after it get 2,000,002 and 2,000,003, so their soldier
    // counts rank as later.
    BattleTarget read(const msg::MSGActionTarget& target, int effectId) {
        BattleTarget entry{.heroId = toInt(target.target_card_type()),
                           .isEnemy = isEnemy(target.target_owner_id()),
                           .effectId = effectId,
                           .effectResult = resultOf(target.effect_result()),
                           .effectValue = target.effect_value(),
                           .additionalValue = target.additional_effect_value(),
                           .effectFinalValue = {target.effect_value_final(), ++m_order},
                           .hp = target.target_card_force_num()};
        for (const auto& anti : target.anti()) {
            entry.behavior.push_back({.heroId = toInt(anti.target_card_type()),
                                      .isEnemy = isEnemy(anti.target_owner_id()),
                                      .sourceHeroId = toInt(anti.source_card_type()),
                                      .sourceIsEnemy = isEnemy(anti.source_owner_id()),
                                      .effectId = toInt(anti.effect_id()),
                                      .effectResult = resultOf(anti.effect_result()),
                                      .effectValue = anti.effect_value(),
                                      .additionalValue = anti.additional_effect_value(),
                                      .hp = {anti.target_card_force_num(), ++m_order}});
        }
        return entry;
    }

    const int64_t m_attackerId;
    int64_t m_order = 0;
};

}  // namespace

// `armyId` falls back to the side's id if there is no object id; waitingOf() compares it with the
// queued armies. Only the first drum record counts, and without one the level is 0.
BattleSide BattleSide::of(const msg::msgfightplayer& side) {
    return {.id = side.id(),
            .level = toInt(side.level()),
            .name = side.name(),
            .icon = toInt(side.icon()),
            .speed = side.speed(),
            .initHp = side.force_num_init(),
            .leftHp = side.force_num_result(),
            .reward = rewardsOf(side.reward_list()),
            .armyId = side.object_id() > 0 ? side.object_id() : side.id(),
            .drumLevel = side.drum_data_size() > 0 ? toInt(side.drum_data(0).level()) : 0};
}

// The update list must not keep an object that no longer exists, for example if it is destroyed
// while waiting for a report.
BattleDataManager::~BattleDataManager() { Application::instance().removeFromUpdateList(*this); }

// Waiting ends first, so that update() no longer runs on the emptied state. The city id must
// return to 0, because addBattleForWarfare() refuses battles otherwise.
void BattleDataManager::clear() {
    endWaiting();
    m_attackQueue.clear();
    m_defenceQueue.clear();
    m_newReportIdList.clear();
    m_battleId = 0;
    m_battleResult = BattleResult::kNone;
    m_cityId = 0;
    m_attackerInfo = m_defenderInfo = {};
    m_startTime = m_endTime = 0;
    m_battleRound = nullptr;
    m_attackerHeros.clear();
    m_defenderHeros.clear();
    m_isInBattle = m_isSkipping = false;
    m_player.clear();
}

// --- loading

void BattleDataManager::loadReport(const msg::MSGReport& report) { loadReport(report, {}, {}); }

// Replaces the data of the current fight but leaves the queues, the pending reports and the player
// alone, so battles collected earlier survive it.
void BattleDataManager::loadReport(const msg::MSGReport& report, const Attributes& attackers,
                                   const Attributes& defenders) {
    m_battleId = report.id();
    m_battleResult = static_cast<BattleResult>(report.state());
    m_cityId = toInt(report.city_id());
    m_startTime = report.start_time();
    m_endTime = report.end_time();
    m_attackerInfo = BattleSide::of(report.attack());
    m_defenderInfo = BattleSide::of(report.defence());
    m_attackerHeros = heroesOf(report.attack(), false, attackers);
    m_defenderHeros = heroesOf(report.defence(), true, defenders);
    constexpr int kMaxRound = 10'000;  // far more than a fight can have
    // The reader tells the sides apart by the attacker's id, so m_attackerInfo must already be
    // filled from this report.
    ActionReader reader(m_attackerInfo.id);
    auto rounds = std::make_shared<BattleRounds>();
    // If a preparation has the same number as a round, it replaces this round.
    for (const auto* list : {&report.fight(), &report.prepare()}) {
        for (const auto& round : *list) {
            // The range is checked on the 64-bit number, before toInt() could cut a huge one down
            // to a valid round.
            if (round.round() >= 0 && round.round() <= kMaxRound) (*rounds)[toInt(round.round())] = reader.read(round);
        }
    }
    // Puts a new map in place of the old one instead of changing it, so whoever still shares the
    // old rounds isn't disturbed.
    m_battleRound = std::move(rounds);
}

// Needs a loaded report, since it passes the sides, times, rounds and heroes on to the player. A
// map id of 0 or less becomes 1.
void BattleDataManager::prepareBattle(bool isImmediate, PlayMode playMode, int mapInfoId) {
    m_player.prepare(playMode, std::max(mapInfoId, 1));
    m_player.setSides(m_attackerInfo, m_defenderInfo);
    m_player.setBattleTime(m_startTime, m_endTime);
    m_player.deducteBattle(m_battleRound, m_attackerHeros, m_defenderHeros, isImmediate);
}

void BattleDataManager::startBattle() {
    m_player.startPlay(m_startTime, m_endTime);
    // From here on exitBattle() has an effect and addBattle() can accept reports.
    m_isInBattle = true;
}

// --- the end

void BattleDataManager::exitBattle(bool isSkip) {
    // A skip only pauses the fight and tells the observers the result. Until resumeBattle() or
    // clear() resets m_isSkipping, further calls return here.
    if (!m_isInBattle || m_isSkipping) return;
    if (isSkip) {
        m_isSkipping = true;
        m_player.pauseBattle();
        notifyObservers(&BattleObserver::onBattleSkip, m_battleResult);
        return;
    }
    m_player.exitBattle();
    // Reset before the observers are told, so that a nested call of exitBattle() returns at once.
    m_isInBattle = false;
    notifyObservers(m_battleResult == BattleResult::kAttackerVictory ? &BattleObserver::onBattleVictory
                                                                     : &BattleObserver::onBattleFailed);
    // Comes last, because observers may still read the result and the sides while they are
    // notified.
    clear();
}

void BattleDataManager::resumeBattle() {
    // The flag is cleared in any case, but play goes on only if no loading view exists. Otherwise
    // continueBattle() starts the next fight, and without the flag it doesn't pause it.
    if (std::exchange(m_isSkipping, false) && m_loadingView.expired()) m_player.resumeBattle();
}

// --- fights with several reports

namespace {

BattleQueue ownedOf(BattleQueue armies) {
    std::erase_if(armies, [](const BattleArmy& army) { return army.ownerId <= 0; });
    return armies;
}

// The army that is fighting is left out when the queue is read, not when it is stored. With armies
// 7, 8 and 9 and army 7 in the fight, the result is 8 and 9; once army 8 fights, the same queue
// gives 7 and 9.
BattleQueue waitingOf(BattleQueue armies, const BattleSide& side) {
    std::erase_if(armies, [&side](const BattleArmy& army) { return army.id == side.armyId; });
    return armies;
}

}  // namespace

void BattleDataManager::setAttackQueue(const BattleQueue& armies) { m_attackQueue = ownedOf(armies); }
void BattleDataManager::setDefenceQueue(const BattleQueue& armies) { m_defenceQueue = ownedOf(armies); }
BattleQueue BattleDataManager::getAttackQueue() const { return waitingOf(m_attackQueue, m_attackerInfo); }
BattleQueue BattleDataManager::getDefenceQueue() const { return waitingOf(m_defenceQueue, m_defenderInfo); }

// Accepts a battle only during a fight on the world map and only for the same city; others are
// dropped.
void BattleDataManager::addBattle(PendingBattle battle) {
    if (m_player.getPlayMode() == PlayMode::kWorld && m_isInBattle && battle.cityId == m_cityId)
        queueBattle(std::move(battle));
}

// Collects battles before startBattle(), also while no mode is set yet. City 0 marks them as
// belonging to no city, so getBesieged() returns null for them and nobody waits for further
// reports.
void BattleDataManager::addBattleForWarfare(PendingBattle battle) {
    const PlayMode mode = m_player.getPlayMode();
    const bool isOpen = mode == PlayMode::kNone || mode == PlayMode::kWarfare || mode == PlayMode::kWarSingleMultiQueue;
    if (!isOpen || m_isInBattle || m_cityId != 0) return;
    battle.cityId = 0;
    queueBattle(std::move(battle));
}

// A report is queued once. If 10 is playing and 11 is pending, another 10 updates the current
// queues, another 11 updates its entry, and 12 is appended. An id of 0 or less is never appended,
// but the observers are notified all the same.
void BattleDataManager::queueBattle(PendingBattle battle) {
    const auto pending = std::ranges::find(m_newReportIdList, battle.reportId, &PendingBattle::reportId);
    if (battle.reportId == m_battleId) {
        m_attackQueue = std::move(battle.attackQueue);
        m_defenceQueue = std::move(battle.defenceQueue);
    } else if (pending != m_newReportIdList.end()) {
        pending->attackQueue = std::move(battle.attackQueue);
        pending->defenceQueue = std::move(battle.defenceQueue);
    } else if (battle.reportId > 0) {
        m_newReportIdList.push_back(std::move(battle));
    }
    notifyObservers(&BattleObserver::onBattleQueueChanged);
}

// A city that is still fighting may bring another report, which is why nextBattle() and update()
// wait even if the list is empty.
const WorldCity* BattleDataManager::getBesieged() const {
    const WorldCity* city = m_cityId > 0 ? WorldMapManager::instance().getCity(m_cityId) : nullptr;
    return city && city->isFighting() ? city : nullptr;
}

void BattleDataManager::nextBattle() {
    if (!BattlePlayMultiReport(m_player.getPlayMode()) || (m_newReportIdList.empty() && !getBesieged()))
        return exitBattle();
    m_player.pauseBattle();
    // If the next report can't be loaded, its fight is skipped.
    auto& view = g_scene->openDialog<BattleLoadingView>({.finishHandler = [this](const msg::MSGReport* report) {
        // Forget the finished view first, because nextBattle() may open a new one and store it
        // here.
        m_loadingView.reset();
        if (report)
            continueBattle(*report);
        else
            nextBattle();
    }});
    // Only a weak reference is kept, so update() notices when the view is gone and ends the
    // battle.
    m_loadingView = std::static_pointer_cast<BattleLoadingView>(view.shared_from_this());
    Application::instance().addToUpdateList(*this);
}

// Called in each frame while the loading view waits for the next fight. If the city's current fight isn't in the list
// yet, for example because it began before the battle scene was open, it is added here.
void BattleDataManager::update(float) {
    const auto view = m_loadingView.lock();
    const WorldCity* town = getBesieged();
    if (m_newReportIdList.empty() && town && town->getReportId() > 0 && town->getReportId() != m_battleId)
        WorldMapManager::instance().joinBattle(*town);
    // Keep waiting only while the view is open, the list is empty and the city still fights. Past
    // this line the wait is over, with a report or without.
    if (view && m_newReportIdList.empty() && town) return;
    Application::instance().removeFromUpdateList(*this);
    if (!view || m_newReportIdList.empty()) return exitBattle();
    // Copied, because the entry is erased before its values are used.
    const PendingBattle next = m_newReportIdList.front();
    m_newReportIdList.erase(m_newReportIdList.begin());
    m_cityId = next.cityId;
    // Set before the report is loaded, so that news about the same report updates the current
    // queues in queueBattle() instead of adding it again.
    m_battleId = next.reportId;
    m_attackQueue = next.attackQueue;
    m_defenceQueue = next.defenceQueue;
    view->load(next.reportId, next.report);
}

void BattleDataManager::endWaiting() {
    Application::instance().removeFromUpdateList(*this);
    if (const auto view = m_loadingView.lock()) view->cancel();
    m_loadingView.reset();
}

void BattleDataManager::continueBattle(const msg::MSGReport& report) {
    // Saved here because loadReport() overwrites it. If the enemy began with 1000 soldiers and the
    // second report starts with 600, `initHp` stays 1000.
    const int64_t defenders = m_defenderInfo.initHp;
    loadReport(report);
    // The members of a room fight the same enemy one after another. `initHp` remains the number of soldiers that he had
    // before the first of these fights.
    if (m_player.getPlayMode() == PlayMode::kWarfare) m_defenderInfo.initHp = defenders;
    // The player isn't prepared again, so the mode and the map of the first fight stay in use.
    m_player.setSides(m_attackerInfo, m_defenderInfo);
    m_player.deducteBattle(m_battleRound, m_attackerHeros, m_defenderHeros, false);
    m_player.continuePlay(m_startTime, m_endTime);
    // The player may have asked to skip while the report was loading; the new fight then waits for
    // resumeBattle().
    if (m_isSkipping) m_player.pauseBattle();
    notifyObservers(&BattleObserver::onLoadBattleFinish, m_battleId);
}
