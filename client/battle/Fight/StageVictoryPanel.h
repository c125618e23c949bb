#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Dialog.h"

// A fight is won: stars and rewards. A touch leaves the battle, for home if nothing else is said.
class StageVictoryPanel : public Dialog {
public:
    struct Args {
        std::optional<int> starLv;  // nothing: this kind of fight has no stars
        RewardList dropInfo;
        std::function<void()> callback;  // runs at home
        std::function<void()> leave;     // in place of the way home
        std::string note = "";           // in place of rewards
        std::optional<int64_t> damage;   // where it counts
    };
    explicit StageVictoryPanel(Args args);

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { leave(); }

private:
    void leave() const;
    const Args m_args;
};
