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

// An army in the queue of one side. The armies of a queue fight one after another.
struct BattleArmy {
    int64_t id = 0, ownerId = 0;
    bool isOur = false;  // belongs to the player, to his side on the world map, or to a member of his room
    std::string name;
    int64_t totalHp = 0;
    friend bool operator==(const BattleArmy&, const BattleArmy&) = default;
};
using BattleQueue = std::vector<BattleArmy>;

// A fight that is shown after the current one.
struct PendingBattle {
    int cityId = 0;
    int64_t reportId = 0;
    BattleQueue defenceQueue, attackQueue;
    std::shared_ptr<const msg::MSGReport> report;  // null: requested from the server before the fight is shown
};

// Informs about the fight that is being shown. Features use StageFight, which implements this.
struct BattleObserver {
    // The fight has ended. "Victory" means that the attacker has won. The fight's data is deleted after all observers
    // have been called.
    virtual void onBattleVictory() {}
    virtual void onBattleFailed() {}
    // The player wants to skip or quit the fight, which is paused now. If the server refuses, resumeBattle() continues
    // it.
    virtual void onBattleSkip(BattleResult) {}
    virtual void onBattleQueueChanged() {}
    virtual void onLoadBattleFinish(int64_t /*reportId*/) {}  // the next of several fights begins

protected:
    ~BattleObserver() = default;
};

// Stores the fight that is being shown. BattleLoadingScene fills it from a report, BattlePlayer replays it, and the
// observers are informed when it ends.
class BattleDataManager : public BaseModel<BattleObserver>, public Singleton<BattleDataManager>, public Updatable {
public:
    ~BattleDataManager() override;
    BattlePlayer& getPlayer() { return m_player; }
    void clear();

    // --- loading
    // Call these functions only after the previous battle scene has been left. When that scene is left, it clears this
    // manager.
    using Attributes = google::protobuf::RepeatedPtrField<msg::msgreportcard>;
    void loadReport(const msg::MSGReport& report);
    void loadReport(const msg::MSGReport& report, const Attributes& attackers, const Attributes& defenders);
    // If isImmediate is true, the replay skips what happened before the current server time. Otherwise it shows the
    // fight from its first action. If mapInfoId is 0, the fight uses the first battlefield.
    void prepareBattle(bool isImmediate, PlayMode playMode, int mapInfoId = 1);
    void startBattle();  // called when the battle scene has been created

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
    void resumeBattle();  // called if the server refuses to skip the fight

    // --- fights with several reports
    void setAttackQueue(const BattleQueue& armies);
    void setDefenceQueue(const BattleQueue& armies);
    BattleQueue getAttackQueue() const;  // without the army that is fighting now
    BattleQueue getDefenceQueue() const;
    // Adds a fight for a city on the world map. It is ignored unless the player is watching the battle for this city.
    void addBattle(PendingBattle battle);
    // Adds a fight that follows the one that is being loaded, for example the next fight of the same room.
    void addBattleForWarfare(PendingBattle battle);

    void update(float dt) override;

private:
    void nextBattle();
    void continueBattle(const msg::MSGReport& report);
    void queueBattle(PendingBattle battle);
    const WorldCity* getBesieged() const;  // the city of this fight if it is still being attacked, else null
    void endWaiting();

    BattlePlayer m_player{[this] { nextBattle(); }};
    int64_t m_battleId = 0;
    BattleResult m_battleResult = BattleResult::kNone;
    int m_cityId = 0;
    BattleSide m_attackerInfo, m_defenderInfo;
    int64_t m_startTime = 0, m_endTime = 0;  // server time in seconds
    std::shared_ptr<const BattleRounds> m_battleRound;
    BattleHeroes m_attackerHeros, m_defenderHeros;
    bool m_isInBattle = false, m_isSkipping = false;
    BattleQueue m_attackQueue, m_defenceQueue;
    std::vector<PendingBattle> m_newReportIdList;
    std::weak_ptr<BattleLoadingView> m_loadingView;  // open between two fights
};
