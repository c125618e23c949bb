#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/Geometry.h"

class BattlePerformer;
using TroopsList = std::vector<std::shared_ptr<BattlePerformer>>;

// Words that a troop shows for a moment.
enum class TroopsMark {
    kFantan,    // 反弹: damage is returned to the attacker
    kFenTan,    // 分摊: damage is divided among the troops in a spirit chain
    kLianHuan,  // 连环: damage also hits the other troops in an iron chain
    kFanji,     // 反击: counter-attack
    kLianJi,    // 连击: combo
    kFuHuo,     // 复活: the troop is revived
    kImmune,
    kDodge,
    kPenetrate,  // 识破: the troop avoids a stratagem
    kKeZhi       // 克制: the attacker's troop type is strong against this one
};

// Shows the steps of a troop (BattlePerformer). TroopsView implements this on the battlefield. The base class shows
// nothing and ends each step immediately. It is used for troops without a view, and to skip the part of a fight that
// has already happened.
//
// Each function must call its handlers exactly once; only addSkillEffect() can call onHit several times. A handler can
// start the next step immediately. If a troop dies during a step, BattlePerformer calls the remaining handlers itself.
class TroopsDisplay {
public:
    using Done = std::function<void()>;
    virtual ~TroopsDisplay() = default;

    virtual void forward(Vec /*point*/, Done onEnd) { onEnd(); }
    virtual void back(Done onEnd) { onEnd(); }
    // Calls onHit when the weapon or the projectile hits the targets.
    virtual void attack(const TroopsList& /*targets*/, Done onHit, Done onEnd) {
        onHit();
        onEnd();
    }
    virtual void hitted(bool /*isHurt*/) {}  // isHurt is false if the troop avoids the hit or is immune
    virtual void dead(Done onEnd) { onEnd(); }
    virtual void skillActived(Done onEnd) { onEnd(); }
    // Plays the animation of an effect on this troop and calls onHit for each hit in it. `index` counts from 1 to
    // `count`.
    virtual void addSkillEffect(int /*effectId*/, std::function<void(int count, int index)> onHit, Done onEnd) {
        onHit(1, 1);
        onEnd();
    }
    virtual void addBuffEffect(int /*buffId*/, const std::string& /*name*/, bool /*isLoop*/) {}
    virtual void removeBuffEffect(int /*buffId*/) {}
    virtual void playBuffSound(bool /*isHelpful*/) const {}

    virtual void showAddHp(int64_t /*value*/) {}
    virtual void showReduceHp(int64_t /*damage*/, bool /*isCrit*/) {}
    virtual void showMark(TroopsMark) {}
    virtual void refresh() {}  // shows the current hit points, but not the change
    virtual void refreshAnger() {}
};
