#pragma once

#include <map>

#include "Battle/BattlePerformer.h"
#include "Battle/BattleSceneConfig.h"
#include "platform/Skeleton.h"

class TroopsInfo;
enum class FigureType;

// A troop on the battlefield: a group of soldiers under the flag of their hero, with the effects of skills and buffs.
// The battle scene creates and places it.
//
// A walk or an attack ends with its animations and projectiles. If the next step begins earlier, or the view is removed
// during the fight, the handlers of the walk or the attack are still called. So no hit is lost.
class TroopsView : public Node, public TroopsDisplay {
public:
    // Creates the view for the troop type: archers, siege cars and the wall have classes of their own.
    static std::shared_ptr<TroopsView> create(BattlePerformer& troops);

    explicit TroopsView(BattlePerformer& troops);
    ~TroopsView() override;
    void init() override;
    void onEnter() override;
    void onExit() override;

    BattlePerformer& getModel() const { return *m_model; }
    const BattleSoilderConfig& getConfig() const { return m_config; }
    virtual Vec getHittedPoint() const;  // where the stones of siege cars explode
    void setWinner(bool hasWon);         // the soldiers of a winner cheer instead of standing

    void forward(Vec point, Done onEnd) override;
    void back(Done onEnd) override;
    void attack(const TroopsList& targets, Done onHit, Done onEnd) override;
    void hitted(bool isHurt) override;
    void dead(Done onEnd) override;
    void skillActived(Done onEnd) override;
    void addSkillEffect(int effectId, std::function<void(int count, int index)> onHit, Done onEnd) override;
    void addBuffEffect(int buffId, const std::string& name, bool isLoop) override;
    void playBuffSound(bool isHelpful) const override;
    void removeBuffEffect(int buffId) override;
    void showAddHp(int64_t value) override;
    void showReduceHp(int64_t damage, bool isCrit) override;
    void showMark(TroopsMark mark) override;
    void refresh() override;
    void refreshAnger() override;

protected:
    virtual void initCharactor();
    Skeleton& addSoilder(const std::string& model, const BattleSoilderConfig::Soilder& place);
    void setLeader(Skeleton& soilder);  // the soldier whose animation determines when onFire() is called
    void placeSoilder(size_t index, const BattleSoilderConfig::Soilder& place);
    Skeleton* getRider() const { return m_rider; }

    void beginAttack(Done onHit, Done onEnd);
    // The number of the current attack. Projectiles of earlier attacks have another number, so they don't count as hits
    // of this one.
    int getAttack() const { return m_attack; }
    virtual void onFire() { land(); }  // called at the moment of the hit; subclasses launch projectiles instead
    virtual void onAttackOver() { finishAttack(); }
    void land();          // calls onHit if it hasn't been called yet
    void finishAttack();  // calls onHit if necessary, then onEnd

    void playSound(const std::string& name) const;
    void playAttackSound() const;
    // Adds a node to the layer above all troops.
    void addToField(const std::shared_ptr<Node>& node) const;
    // Converts an offset from the troop's middle to a position in the effect layer.
    Vec toFieldPosition(Vec offset) const { return getPosition() + offset * getScale(); }
    size_t countSoilders() const { return m_soilders.size(); }

private:
    void playAnimation(const std::string& action, bool isLoop = false);
    void onAnimationComplete();
    void stand();
    void walk(Vec point, Done onEnd);
    void finishWalk();
    void turn(bool isGoingHome);
    void leaveRemains() const;
    // Hides the flags of other troops near `point` until this troop leaves, so that the flags don't overlap.
    void coverFlags(Vec point);
    void uncoverFlags();
    void showFigure(int64_t number, FigureType type, float x);
    int orderAt(float y) const;  // drawing order of the troops whose place is nearest to this height
    void setOrder(int order);
    // Plays an effect once, at the offset in EffectConfig. Calls onEvent for each event of the animation, and onEnd at
    // its end or when the view is removed earlier.
    Skeleton& addEffect(const std::string& name, bool isMirrored, std::function<void()> onEvent, Done onEnd);
    Skeleton& placeEffect(const std::shared_ptr<Skeleton>& effect, const std::string& name, bool isCentred);

    const std::shared_ptr<BattlePerformer> m_model;  // shared, because the fight can be deleted before the view
    const BattleSoilderConfig& m_config;
    // The troop's place on the battlefield. Soldiers and texts are drawn in the size that its scale requires, instead
    // of being scaled afterwards. This keeps them sharp.
    const BattleSceneConfig::Troop m_slot;
    Node *m_below, *m_crowd, *m_above;
    TroopsInfo* m_info = nullptr;
    std::vector<Skeleton*> m_soilders;
    Skeleton* m_rider = nullptr;  // the hero among his soldiers; null if he isn't drawn
    std::vector<std::weak_ptr<Node>> m_covered;
    std::string m_action;
    bool m_hasFired = false, m_isWalking = false, m_hasWon = false;
    int m_attack = 0, m_figures = 0;
    Done m_onHit, m_onAttackEnd, m_onWalkEnd;
    std::map<const Skeleton*, Done> m_effects;  // effects that play once, with their onEnd
    std::map<int, Skeleton*> m_buffEffects;     // looping effects, by buff id
};
