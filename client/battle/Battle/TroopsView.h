#pragma once

#include <map>

#include "Battle/BattlePerformer.h"
#include "Battle/BattleSceneConfig.h"
#include "platform/Skeleton.h"

class TroopsInfo;
enum class FigureType;

// A troop on the field: a crowd of soldiers under the flag of its hero, who walk, strike, are hit and fall, with all
// that skills and buffs do to them. The battle scene puts it in its place.
//
// Steps end with its animations and flights. One that is cut short, by the next or because the view goes, ends there
// and then: no blow is ever lost.
class TroopsView : public Node, public TroopsDisplay {
public:
    // Of the kind that the troop fights as.
    static std::shared_ptr<TroopsView> create(BattlePerformer& troops);

    explicit TroopsView(BattlePerformer& troops);
    ~TroopsView() override;
    void init() override;
    void onEnter() override;
    void onExit() override;

    BattlePerformer& getModel() const { return *m_model; }
    const BattleSoilderConfig& getConfig() const { return m_config; }
    virtual Vec getHittedPoint() const;  // where what is thrown bursts on it

    void forward(Vec point, Done onEnd) override;
    void back(Done onEnd) override;
    void attack(const TroopsList& targets, Done onHit, Done onEnd) override;
    void hitted() override;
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
    void setLeader(Skeleton& soilder);  // whose animation says when the troop strikes
    void placeSoilder(size_t index, const BattleSoilderConfig::Soilder& place);

    void beginAttack(Done onHit, Done onEnd);
    int getAttack() const { return m_attack; }  // its number: what comes late belongs to an older one
    virtual void onFire() { land(); }           // the moment of the blow; who shoots lets fly
    virtual void onAttackOver() { finishAttack(); }
    void land();          // the blow, once
    void finishAttack();  // and the end

    void playSound(const std::string& name) const;
    void playAttackSound() const;
    // Into the layer over all troops.
    void addToField(const std::shared_ptr<Node>& node) const;
    Vec onField(Vec offset) const { return getPosition() + offset * getScale(); }  // from the troop's middle
    size_t countSoilders() const { return m_soilders.size(); }

private:
    void playAnimation(const std::string& action, bool isLoop = false);
    void onAnimationComplete();
    void walk(Vec point, bool isLoop, Done onEnd);
    void finishWalk();
    // Whoever it stands before lowers his flag meanwhile, so that both can be read.
    void coverFlags(Vec point);
    void uncoverFlags();
    void showFigure(int64_t number, FigureType type, float x);
    int orderAt(float y) const;  // among the troops that stand at this height
    void setOrder(int order);
    // In the troop's middle, or where its row says. The handler is called at its end, or when the view goes before.
    Skeleton& addEffect(const std::string& name, bool isMirrored, std::function<void()> onEvent, Done onEnd);
    Skeleton& placeEffect(const std::shared_ptr<Skeleton>& effect, const std::string& name, bool isCentred);

    const std::shared_ptr<BattlePerformer> m_model;  // the fight may be forgotten before the field is gone
    const BattleSoilderConfig& m_config;
    const BattleSceneConfig::Troop m_slot;  // soldiers and texts are drawn in its scale, which keeps them crisp
    Node *m_below, *m_crowd, *m_above;
    TroopsInfo* m_info = nullptr;
    std::vector<Skeleton*> m_soilders;
    std::vector<std::weak_ptr<Node>> m_covered;
    std::string m_action;
    bool m_hasFired = false, m_isWalking = false;
    int m_attack = 0, m_figures = 0;
    Done m_onHit, m_onAttackEnd, m_onWalkEnd;
    std::map<const Skeleton*, Done> m_effects;  // that play once, and what waits for their end
    std::map<int, Skeleton*> m_buffEffects;     // that go on, by buff
};
