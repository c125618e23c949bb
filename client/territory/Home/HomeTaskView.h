#pragma once

#include "Missions/AchieveManager.h"
#include "View.h"

// Sent when the player folds away the strip of the main mission (false) or unfolds it (true).
inline constexpr Event<bool> task_switch_click{"task_switch_click"};

// The strips on the home screen and the world map that suggest what to do next, such as the main mission. The class
// uses the nodes of the screen's layout. Strips that the layout doesn't contain are left out.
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
