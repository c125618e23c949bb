#pragma once

#include <optional>

#include "Hero/HeroManager.h"
#include "Home/MenuButton.h"
#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Recharge/SystemManager.h"
#include "Vip/VipManager.h"
#include "World/WorldMapManager.h"

class ActivityButtons;
class HomeTaskView;

// True: the drawer of activity buttons is open.
inline constexpr Event<bool> huodong_switch_changed{"huodong_switch_changed"};
// The same for the drawer of the shelf below.
inline constexpr Event<bool> panel_switch_changed{"panel_switch_changed"};

// What lies over the player's map: who he is, what he has, and the way to every feature. The maps of the wars have
// overlays of their own that derive from it; elements that a layout lacks are left out.
class HomeUI : public View,
               public PlayerObserver,
               public VipObserver,
               public MatchObserver,
               public HeroObserver,
               public SystemObserver,
               public WorldMapObserver,
               public GuideObserver {
public:
    HomeUI();
    ~HomeUI() override;
    void init() override;
    void onEnter() override;

    Rect getFreeArea() const;  // of the screen: nothing stands there, whatever is open

    void refreshBtnHelp();
    void showPanelBtns(bool isShow);
    void showActivityBtns(bool isShow);

    void onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) override;
    void onVipActivated(int) override { refreshVipState(); }
    void onGetVipInfo() override { refreshVipState(); }
    void onGetMatchInfo() override { refreshPlayer(); }
    void onMatchRankLvChanged(int, int) override { refreshPlayer(); }
    void onSaintStrongPowerChange(int64_t old, int64_t power) override;
    void onUpgradeSaintLev() override;
    void onBuyShopItem(int) override { refreshRechargeReward(); }
    void onExitWorldMap() override { refreshPaiWeiBtnEffect(); }
    void onFightTimeStart() override;
    void showBottomButton() override { showPanelBtns(true); }
    void showTopButton() override { showActivityBtns(true); }
    void onAddMarchArmy(const MarchArmy& march) override;
    void showRecommend() override;

protected:
    virtual const char* getLayoutFile() const { return "GameScene/NodeUI/HomeUI"; }
    virtual void refresh();
    virtual void initDangerous();  // warns of enemies
    virtual void refreshMoney();

private:
    void initTouchEvent();
    void initBuildQueues();
    void fitNarrowScreen();
    void initActivities();
    void showSwitch();
    void fitDrawer();
    void initOrnaments();
    void refreshPlayer();
    void refreshVipState();
    void refreshRechargeReward();
    void refreshPaiWeiBtnEffect();

    std::optional<MenuBtnHelper> m_btnHelper;
    HomeTaskView* m_tasks = nullptr;
    ActivityButtons* m_activities = nullptr;
    Node* m_outside = nullptr;  // of their open drawer
    bool m_isNarrow = false;
};
