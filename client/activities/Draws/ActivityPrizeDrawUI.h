#pragma once

#include "Activity/ActivityHall.h"
#include "Bag/DepotManager.h"
#include "Draws/ActivityPrizeDraw.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"

class PrizeWheel;

// The page of a prize wheel, with buttons for one or several draws. The player can skip the animation. Pages of similar
// activities derive from this class. Their layouts must have the elements `wheel`, `purse`, `weigouxuan`, `button1`,
// `button2` and `help`.
class ActivityPrizeDrawUI : public ActivityPage, public PrizeDrawObserver, public DepotObserver, public PlayerObserver {
public:
    explicit ActivityPrizeDrawUI(Args args);

    void onEnter() override;
    void onExit() override;
    void refresh() override;
    // Requests a draw, or first asks the player whether he wants to pay. Returns false if the page refuses the draw,
    // for example because the player has too few keys.
    virtual bool startPrizeDraw(bool isMulti);

    void onActivityPrizeDraw(int activityId, const PrizeDraw* draw) override;
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;

    // The following functions differ between activities. They are only called while the activity's object exists.
    virtual void refreshFacts();
    // The question before a draw that costs something. No question is asked if its `desc` is empty.
    virtual CostConfirmPanel::Args getQuestion(bool isMulti) const;
    virtual std::string buttonText(int draws, bool isFree) const;
    virtual std::string againText(int draws) const;
    virtual int getMoney() const { return activity<ActivityPrizeDraw>()->getInfo().keyItemId; }

    ActPrizeDrawType typeOf(bool isMulti) const {
        return isMulti ? activity<WheelActivity>()->getMultiType() : ActPrizeDrawType::kOnce;
    }
    bool isResting() const { return m_state == State::Resting; }  // no draw is in progress
    RewardItem getCost(bool isMulti) const { return activity<WheelActivity>()->getCost(typeOf(isMulti)); }

private:
    bool canDraw(bool isMulti) const;
    bool sendDraw(bool isMulti);
    void showPrizes(const RewardList& prizes);
    void rest();
    void refreshButton(bool isMulti);

    enum class State {
        Resting,
        Asking,  // waits for the server's reply
        Landing
    };
    State m_state = State::Resting;
    bool m_isMulti = false;  // the last request was for several draws
};
