#pragma once

#include "Base/Singleton.h"
#include "Battle/BattlePlayer.h"
#include "proto/type.names.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}

class BattleLoadingView;
class WorldCity;

// An army that waits for its turn in a war.
struct BattleArmy {
    int64_t id = 0, ownerId = 0;
    bool isOur = false;  // of the player's side
    std::string name;
    int64_t totalHp = 0;
    friend bool operator==(const BattleArmy&, const BattleArmy&) = default;
};
using BattleQueue = std::vector<BattleArmy>;

// A fight that follows the one that is watched.
struct PendingBattle {
    int cityId = 0;
    int64_t reportId = 0;
    BattleQueue defenceQueue, attackQueue;
    std::shared_ptr<const msg::MSGReport> report;  // null: to be asked for
};

// What a feature that starts a fight hears of it. It observes the manager from its reply on and leaves it here.
struct BattleObserver {
    // The end; the manager still holds the whole fight and forgets it when all have been told.
    virtual void onBattleVictory() {}
    virtual void onBattleFailed() {}
    // The player wants to skip, or to quit. The fight stands still until the feature leaves the scene or calls clear();
    // if the server refuses, resumeBattle().
    virtual void onBattleSkip(BattleResult) {}
    virtual void onBattleQueueChanged() {}
    virtual void onLoadBattleFinish(int64_t /*reportId*/) {}  // the next fight of several begins

protected:
    ~BattleObserver() = default;
};

// The fight that is watched: a loader fills it from a report, the player plays it, and whoever started it is told how
// it ended.
class BattleDataManager : public BaseModel<BattleObserver>, public Singleton<BattleDataManager>, public Updatable {
public:
    ~BattleDataManager() override;
    BattlePlayer& getPlayer() { return m_player; }
    void clear();

    // --- loading, in a task: a scene that is left clears the manager
    using Attributes = google::protobuf::RepeatedPtrField<msg::msgreportcard>;
    void loadReport(const msg::MSGReport& report);
    void loadReport(const msg::MSGReport& report, const Attributes& attackers, const Attributes& defenders);
    // Immediate: the fight goes on from the present moment. A battlefield of 0 is the first.
    void prepareBattle(bool isImmediate, PlayMode playMode, int mapInfoId = 1);
    void startBattle();  // once the battle scene is there

    // --- the fight
    int64_t getBattleId() const { return m_battleId; }
    BattleResult getBattleResult() const { return m_battleResult; }
    int getCityId() const { return m_cityId; }
    bool isInBattle() const { return m_isInBattle; }
    const BattleSide& getAttackerInfo() const { return m_attackerInfo; }
    const BattleSide& getDefenderInfo() const { return m_defenderInfo; }
    const BattleHeroes& getAttackerHero() const { return m_attackerHeros; }
    const BattleHeroes& getDefenderHero() const { return m_defenderHeros; }

    void exitBattle(bool isSkip = false);
    void resumeBattle();  // the skip was refused

    // --- fights with several reports
    void setAttackQueue(const BattleQueue& armies);
    void setDefenceQueue(const BattleQueue& armies);
    BattleQueue getAttackQueue() const;  // without the army that fights now
    BattleQueue getDefenceQueue() const;
    // A fight for a city of the world that is being watched.
    void addBattle(PendingBattle battle);
    // One that came with the report which a loader is preparing.
    void addBattleForWarfare(PendingBattle battle);

    void update(float dt) override;

private:
    void nextBattle();
    void continueBattle(const msg::MSGReport& report);
    void queueBattle(PendingBattle battle);
    const WorldCity* getBesieged() const;  // the town that is watched, while more fights may follow
    void endWaiting();

    BattlePlayer m_player{[this] { nextBattle(); }};
    int64_t m_battleId = 0;
    BattleResult m_battleResult = BattleResult::kNone;
    int m_cityId = 0;
    BattleSide m_attackerInfo, m_defenderInfo;
    int64_t m_startTime = 0, m_endTime = 0;  // server seconds
    std::shared_ptr<const BattleRounds> m_battleRound;
    BattleHeroes m_attackerHeros, m_defenderHeros;
    bool m_isInBattle = false, m_isSkipping = false;
    BattleQueue m_attackQueue, m_defenceQueue;
    std::vector<PendingBattle> m_newReportIdList;
    std::weak_ptr<BattleLoadingView> m_loadingView;  // while the next report is awaited
};
