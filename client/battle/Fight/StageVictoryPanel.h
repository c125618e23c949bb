#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Dialog.h"

// Shows a victory (胜利), with stars and rewards. A tap leaves the battle and returns home, unless `leave` is set.
class StageVictoryPanel : public Dialog {
public:
    struct Args {
        std::optional<int> starLv;  // empty: this kind of fight has no stars
        RewardList dropInfo;
        std::function<void()> callback;  // called after the return home
        std::function<void()> leave;     // called instead of returning home
        std::string note = "";           // text for fights without rewards
        std::optional<int64_t> damage;   // shown in fights that count the damage
    };
    explicit StageVictoryPanel(Args args);
    void setContentSize(Size size) override;

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }

private:
    void fitRewards();
    void leave() const;
    const Args m_args;
};
