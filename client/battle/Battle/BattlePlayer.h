#pragma once

#include "Base/BaseModel.h"
#include "Battle/BattlePerformer.h"

class Node;

// Implemented by the battle scene and the BattleUI, which follow the fight.
struct BattlePlayerObserver {
    virtual void onAddTroops(BattlePerformer&) {}  // also called for a revived troop
    virtual void onRemoveTroops(BattlePerformer&) {}
    virtual void onResurgenceTroops(BattlePerformer&) {}
    virtual void onStartPlayBattle(int /*round*/) {}
    virtual void onNextRound(int /*round*/) {}
    virtual void onTroopsForward(BattlePerformer&) {}
    virtual void onTroopsAttack(BattlePerformer&, SkillCommon&) {}
    virtual void onTroopsHitted(BattlePerformer&) {}
    virtual void onTroopsBack(BattlePerformer&) {}
    virtual void onTroopsDead(BattlePerformer&) {}
    virtual void onSkillActived(BattlePerformer&, SkillCommon&, const BattleAction&) {}
    virtual void onBuffActived(BattlePerformer&, AttrBuff&, const BattleAction&) {}
    virtual void onBuffActiveEnded(AttrBuff&) {}

protected:
    ~BattlePlayerObserver() = default;
};

// The place where a fight is shown. BattleSceneView implements it. The base class shows nothing and calls delayed
// functions immediately.
class BattleField {
public:
    virtual void after(float /*seconds*/, std::function<void()> listener) { listener(); }
    // The layer above all troops, for example for projectiles, numbers and beasts.
    virtual Node* getEffectLayer() { return nullptr; }
    virtual float getAccelerateFactor() const { return 1; }
    virtual void shake(float /*x*/, float /*y*/, float /*seconds*/) {}

protected:
    ~BattleField() = default;
};

// Replays a fight report. It passes each action to its troop when its time has come and all living troops are free. All
// durations are in seconds of the replay, which runs twice as fast at double speed.
class BattlePlayer : public BaseModel<BattlePlayerObserver> {
public:
    using TroopsPtr = std::shared_ptr<BattlePerformer>;

    explicit BattlePlayer(std::function<void()> onEnd) : m_onEnd(std::move(onEnd)) {}
    virtual ~BattlePlayer();
    void clear();

    // --- preparing
    void prepare(PlayMode playMode, int mapInfoId);
    void setSides(const BattleSide& attacker, const BattleSide& defender);
    void setBattleTime(int64_t startTime, int64_t endTime);  // server time in seconds
    // Creates the troops and removes those of the previous report. If isImmediate is true, all actions before the
    // current server time are applied without animations before this function returns.
    void deducteBattle(std::shared_ptr<const BattleRounds> rounds, const BattleHeroes& attackers,
                       const BattleHeroes& defenders, bool isImmediate);

    // --- playing
    void startPlay(int64_t startTime, int64_t endTime);
    void continuePlay(int64_t startTime, int64_t endTime);
    void exitBattle();
    void pauseBattle() { m_isPause = true; }
    void resumeBattle() { m_isPause = false; }
    virtual void update(double dt);  // called by the battle scene in each frame

    bool isPlaying() const { return m_isPlaying; }
    bool isInPrepare() const { return m_isInPrepare; }
    bool isPause() const { return m_isPause; }
    bool isFinish() const;  // no action is left, all troops are free, and all effects and deaths have been played
    PlayMode getPlayMode() const { return m_playMode; }
    int getMapInfoId() const { return m_mapInfoId; }
    int getRoundIndex() const { return m_roundIndex; }
    const BattleSide& getAttackerInfo() const { return m_attackerInfo; }
    const BattleSide& getDefenderInfo() const { return m_defenderInfo; }

    // --- the troops, including the dead; null if there is none
    TroopsPtr getTroops(int index, bool isEnemy) const;
    TroopsPtr getTroopsByHeroId(bool isEnemy, int heroId) const;
    template <class Entry>
    TroopsPtr getTroops(const Entry& entry) const {
        return getTroopsByHeroId(entry.isEnemy, entry.heroId);
    }
    bool isAllTroopsFree() const;
    // Sums of the living troops, without beasts.
    int64_t getTroopsLeftHp(bool isEnemy) const { return sumOf(isEnemy, AttrType::kHp); }
    int64_t getTroopsMaxHp(bool isEnemy) const { return sumOf(isEnemy, AttrType::kMaxHp); }
    int getTroopsCount(bool isEnemy) const;  // living troops, without the wall and beasts

    void addTroops(TroopsPtr troops);
    void removeTroops(BattlePerformer& troops);  // called when the death animation has ended
    void troopsResurgence(BattlePerformer& troops);

    // --- the place where the fight is shown
    void setField(BattleField* field) { m_field = field; }
    Node* getEffectLayer() const { return m_field ? m_field->getEffectLayer() : nullptr; }
    // The speed of the replay, for example 2 for double speed. Sounds depend on it. Animations don't need it, because
    // their layers already run at this speed.
    float getAccelerateFactor() const { return m_field ? m_field->getAccelerateFactor() : 1; }
    // Shakes the ground and everything on it.
    void shake(float x, float y, float seconds) {
        if (m_field) m_field->shake(x, y, seconds);
    }
    // Calls the listener after a delay that follows the speed of the replay. If the fight isn't shown, it calls the
    // listener immediately.
    void after(float seconds, std::function<void()> listener);
    // Calls the listener before the next action of the report: when both troops are free, or when one of them is dead.
    void whenFree(TroopsPtr one, TroopsPtr other, std::function<void()> listener);

    // --- calls the observers
    template <class... P, class... A>
    void tell(void (BattlePlayerObserver::*method)(P...), A&... arguments) {
        notifyObservers(method, std::ref(arguments)...);
    }

protected:
    void perform(const ActionPtr& action);
    void setInPrepare(bool isInPrepare) { m_isInPrepare = isInPrepare; }

private:
    using Side = std::map<int, TroopsPtr>;
    const Side& sideOf(bool isEnemy) const { return isEnemy ? m_enemyTroops : m_friendTroops; }
    int64_t sumOf(bool isEnemy, int attrId) const;
    void forgetTroops();
    void windForward(int64_t now);
    void playAction(int64_t time);
    void callWaiting();
    const std::vector<ActionPtr>* currentRound();  // null after the last round
    bool nextRound();

    std::function<void()> m_onEnd;
    BattleField* m_field = nullptr;
    Side m_friendTroops, m_enemyTroops;
    BattleSide m_attackerInfo, m_defenderInfo;
    std::shared_ptr<const BattleRounds> m_rounds;
    int m_roundIndex = 0;
    size_t m_actionIndex = 0;  // index of the next action in the round
    PlayMode m_playMode = PlayMode::kNone;
    int m_mapInfoId = 1;
    bool m_isInPrepare = false, m_isPlaying = false, m_isPause = false;
    double m_escape = 0;                    // seconds played
    double m_startTime = 0, m_endTime = 0;  // server time in seconds
    struct Waiting {
        TroopsPtr one, other;
        std::function<void()> listener;
    };
    std::vector<Waiting> m_waiting;
};
