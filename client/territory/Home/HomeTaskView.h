#pragma once

#include "Missions/AchieveManager.h"
#include "View.h"

// task_switch_click: the strip of the main line was folded away (false) or is back.
inline constexpr Event<bool> task_switch_click{"task_switch_click"};

// The strips of an overlay that say what to do next. It works on the overlay's own nodes: those that a layout lacks
// are left out.
class HomeTaskView : public View, public AchieveObserver {
public:
    explicit HomeTaskView(Node& overlay) : m_overlay(overlay) {}
    void onEnter() override;
    void showRecommend();
    void refreshFunctionNotice();
    void refreshGirlGuide(bool isRandom = false);

    void onRefreshAchieve(AchieveType type) override;
    void onAchieveChanged(AchieveType type, const std::vector<int>&) override { onRefreshAchieve(type); }
    void onGetAchieveReward(AchieveType, int) override;
    void onGetGongXunBoxReward(int) override { refreshGongXunAchieve(); }
    void onChapterOpen(int head) override;

private:
    void refreshRecommendAchieve();
    void refreshGongXunAchieve();
    void fold(Node& strip, const char* background, const char* text);
    void showState(Node& strip, const char* text, const char* background, const std::string& what,
                   const std::string& state);

    Node& m_overlay;
};
