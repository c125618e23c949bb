#pragma once

#include "Activity/ActivityHall.h"
#include "Depot/DepotManager.h"
#include "NewActivity/ActivityPrizeDraw.h"
#include "Player/GamePlayer.h"

class PrizeWheel;

// The page of a prize wheel: what draws take and how many are left, one draw or several, and the wheel, which can be
// skipped.
class ActivityPrizeDrawUI : public ActivityPage, public PrizeDrawObserver, public DepotObserver, public PlayerObserver {
public:
    explicit ActivityPrizeDrawUI(Args args);

    void onEnter() override;
    void onExit() override;
    void refresh() override;
    // False when it can't be: the player is told why.
    bool startPrizeDraw(bool isMulti);

    void onRefreshPrizeDraw(int activityId) override;
    void onActivityPrizeDraw(int activityId, const PrizeDraw* draw) override;
    void loadData() override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;
    void initTouchEvent() override;

private:
    static ActPrizeDrawType typeOf(bool isMulti) {
        return isMulti ? ActPrizeDrawType::kFiveTimes : ActPrizeDrawType::kOnce;
    }
    bool canDraw(bool isMulti) const;
    bool sendDraw(bool isMulti);
    void showPrizes(const RewardList& prizes);
    void rest();
    void refreshFacts(const ActivityPrizeDraw& model);
    void refreshButton(bool isMulti);

    enum class State {
        Resting,
        Asking,  // the server has still to tell
        Landing
    };
    State m_state = State::Resting;
    bool m_isMulti = false;  // the last request was for several
};
