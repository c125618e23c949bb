#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/Geometry.h"

class BattlePerformer;
using TroopsList = std::vector<std::shared_ptr<BattlePerformer>>;

// The words that float up from a troop.
enum class TroopsMark {
    kFantan,    // damage thrown back
    kFenTan,    // damage shared by a chain of souls
    kLianHuan,  // damage shared by an iron chain
    kFanji,     // a counter-attack
    kLianJi,    // a combo
    kFuHuo,     // back to life
    kImmune,
    kDodge,
    kPenetrate,  // a stratagem seen through
    kKeZhi       // its type is weak against the attacker's
};

// What a troop shows of itself; troop views are this. The base shows nothing and ends every step at once: so plays a
// troop that has no view, and a whole fight that is wound forward.
//
// Every handler is called exactly once, as the last thing of its step, since it may begin the next one. The troop
// itself sees to it that nothing hangs when it dies.
class TroopsDisplay {
public:
    using Done = std::function<void()>;
    virtual ~TroopsDisplay() = default;

    virtual void forward(Vec /*point*/, Done onEnd) { onEnd(); }
    virtual void back(Done onEnd) { onEnd(); }
    // The blow, or the landing of what was shot, calls onHit.
    virtual void attack(const TroopsList& /*targets*/, Done onHit, Done onEnd) {
        onHit();
        onEnd();
    }
    virtual void hitted() {}
    virtual void dead(Done onEnd) { onEnd(); }
    virtual void skillActived(Done onEnd) { onEnd(); }
    // Plays the effect's animation on this troop, which has `count` blows.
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
    virtual void refresh() {}  // hit points changed without a number
    virtual void refreshAnger() {}
};
