#pragma once

#include "Base/BaseModel.h"
#include "Battle/BattlePerformer.h"

class Node;

// The battle scene and the HUD follow these.
struct BattlePlayerObserver {
    virtual void onAddTroops(BattlePerformer&) {}  // also one that is back from the dead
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

// Where a fight is shown. The base has no screen: there no time passes between two steps. The battle scene is one.
class BattleField {
public:
    virtual void after(float /*seconds*/, std::function<void()> listener) { listener(); }
    // Over all troops, for what belongs to none of them.
    virtual Node* getEffectLayer() { return nullptr; }
    virtual float getAccelerateFactor() const { return 1; }
    virtual void shake(float /*x*/, float /*y*/, float /*seconds*/) {}

protected:
    ~BattleField() = default;
};

// Plays a report: it gives every action to its troop when its moment has come and all living troops are free. Seconds
// are those of the replay, which runs faster than the screen at double speed.
class BattlePlayer : public BaseModel<BattlePlayerObserver> {
public:
    using TroopsPtr = std::shared_ptr<BattlePerformer>;

    explicit BattlePlayer(std::function<void()> onEnd) : m_onEnd(std::move(onEnd)) {}
    virtual ~BattlePlayer();
    void clear();

    // --- preparing
    void prepare(PlayMode playMode, int mapInfoId);
    void setSides(const BattleSide& attacker, const BattleSide& defender);
    void setBattleTime(int64_t startTime, int64_t endTime);  // server seconds
    // Builds the troops, in place of those of an earlier report. In immediate mode what lies before the present moment
    // has happened when it returns.
    void deducteBattle(std::shared_ptr<const BattleRounds> rounds, const BattleHeroes& attackers,
                       const BattleHeroes& defenders, bool isImmediate);

    // --- playing
    void startPlay(int64_t startTime, int64_t endTime);
    void continuePlay(int64_t startTime, int64_t endTime);
    void exitBattle();
    void pauseBattle() { m_isPause = true; }
    void resumeBattle() { m_isPause = false; }
    virtual void update(double dt);  // called by the battle scene

    bool isPlaying() const { return m_isPlaying; }
    bool isInPrepare() const { return m_isInPrepare; }
    bool isPause() const { return m_isPause; }
    bool isFinish() const;  // no action is left, nobody is busy, and all effects and deaths have been seen
    PlayMode getPlayMode() const { return m_playMode; }
    int getMapInfoId() const { return m_mapInfoId; }
    int getRoundIndex() const { return m_roundIndex; }
    const BattleSide& getAttackerInfo() const { return m_attackerInfo; }
    const BattleSide& getDefenderInfo() const { return m_defenderInfo; }

    // --- the troops; null for one that isn't there. The dead are found like the living.
    TroopsPtr getTroops(int index, bool isEnemy) const;
    TroopsPtr getTroopsByHeroId(bool isEnemy, int heroId) const;
    template <class Entry>
    TroopsPtr getTroops(const Entry& entry) const {
        return getTroopsByHeroId(entry.isEnemy, entry.heroId);
    }
    bool isAllTroopsFree() const;
    // Of the living, without beasts.
    int64_t getTroopsLeftHp(bool isEnemy) const { return sumOf(isEnemy, AttrType::kHp); }
    int64_t getTroopsMaxHp(bool isEnemy) const { return sumOf(isEnemy, AttrType::kMaxHp); }
    int getTroopsCount(bool isEnemy) const;  // without the wall

    void addTroops(TroopsPtr troops);
    void removeTroops(BattlePerformer& troops);  // its death has been seen
    void troopsResurgence(BattlePerformer& troops);

    // --- where it is shown
    void setField(BattleField* field) { m_field = field; }
    Node* getEffectLayer() const { return m_field ? m_field->getEffectLayer() : nullptr; }
    // Of sounds: whatever moves lives on the field's clock already.
    float getAccelerateFactor() const { return m_field ? m_field->getAccelerateFactor() : 1; }
    // The ground with all that stands on it.
    void shake(float x, float y, float seconds) {
        if (m_field) m_field->shake(x, y, seconds);
    }
    // Every delay of skills and effects is one of these.
    void after(float seconds, std::function<void()> listener);
    // As soon as both stand in their places, before the next action of the report; or when one of them is dead.
    void whenFree(TroopsPtr one, TroopsPtr other, std::function<void()> listener);

    // --- what troops, skills and buffs tell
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
    const std::vector<ActionPtr>* currentRound();  // null after the last one
    bool nextRound();

    std::function<void()> m_onEnd;
    BattleField* m_field = nullptr;
    Side m_friendTroops, m_enemyTroops;
    BattleSide m_attackerInfo, m_defenderInfo;
    std::shared_ptr<const BattleRounds> m_rounds;
    int m_roundIndex = 0;
    size_t m_actionIndex = 0;  // the next action
    PlayMode m_playMode = PlayMode::kNone;
    int m_mapInfoId = 1;
    bool m_isInPrepare = false, m_isPlaying = false, m_isPause = false;
    double m_escape = 0;                    // seconds played
    double m_startTime = 0, m_endTime = 0;  // server seconds
    struct Waiting {
        TroopsPtr one, other;
        std::function<void()> listener;
    };
    std::vector<Waiting> m_waiting;
};
