#pragma once

#include "Dialog.h"
#include "Recruit/RecruitManager.h"

inline constexpr Event<> recruit_panel_animate_end{"recruit_panel_animate_end"};

// The dialog for recruiting heroes (招贤馆).
class RecruitPanel : public Dialog, public RecruitObserver {
public:
    RecruitPanel();
    void setContentSize(Size size) override;

    void onGetRecruitInfo() override { refresh(); }
    void onRecruitCard(const std::vector<HeroCard>& heroes, ExtractType type) override;
    void onRecruitFavours(int) override { refresh(); }
    void onGetBoxReward() override { refresh(); }
    void onRecruitCDUpdate(int64_t) override { refresh(); }

protected:
    void initNode() override;
    void initListener() override;
    void onOpen() override;

private:
    void fitHall();
    void onRecruitBtnClick(ExtractType type);
    void chooseCountry();
    // If the fortune is full, lets the player choose a card pack.
    void checkFavours();
    void refresh();
    void refreshPrices();
};
