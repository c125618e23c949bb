#pragma once

#include "Activity/ActivityHall.h"
#include "Bag/DepotManager.h"
#include "Draws/ActivityPrizeDraw.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"

class PrizeWheel;

// The page of a prize wheel: what draws take and how many are left, one draw or several, and the wheel, which can be
// skipped. Activities that show more beside it derive from this; their layouts have the same `wheel`, `weigouxuan`,
// `button1`, `button2` and `help`.
class ActivityPrizeDrawUI : public ActivityPage, public PrizeDrawObserver, public DepotObserver, public PlayerObserver {
public:
    explicit ActivityPrizeDrawUI(Args args);

    void onEnter() override;
    void onExit() override;
    void refresh() override;
    // False when it can't be: the player is told why.
    virtual bool startPrizeDraw(bool isMulti);

    void onActivityPrizeDraw(int activityId, const PrizeDraw* draw) override;
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;
    void initTouchEvent() override;

    // What differs from one activity to another; called only while it runs.
    virtual void refreshFacts();
    // The question before a paid draw; one without a text isn't asked.
    virtual CostConfirmPanel::Args getQuestion(bool isMulti) const;
    virtual std::string buttonText(int draws, bool isFree) const;
    virtual std::string againText(int draws) const;
    virtual int getMoney() const { return activity<ActivityPrizeDraw>()->getInfo().keyItemId; }

    ActPrizeDrawType typeOf(bool isMulti) const {
        return isMulti ? activity<WheelActivity>()->getMultiType() : ActPrizeDrawType::kOnce;
    }
    bool isResting() const { return m_state == State::Resting; }  // no draw is under way
    RewardItem getCost(bool isMulti) const { return activity<WheelActivity>()->getCost(typeOf(isMulti)); }

private:
    bool canDraw(bool isMulti) const;
    bool sendDraw(bool isMulti);
    void showPrizes(const RewardList& prizes);
    void rest();
    void refreshButton(bool isMulti);

    enum class State {
        Resting,
        Asking,  // the server has still to tell
        Landing
    };
    State m_state = State::Resting;
    bool m_isMulti = false;  // the last request was for several
};
