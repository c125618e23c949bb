#pragma once

#include <optional>

#include "Hero/HeroManager.h"
#include "Home/MenuButton.h"
#include "Match/MatchManager.h"
#include "Player/GamePlayer.h"
#include "Recharge/SystemManager.h"
#include "Vip/VipManager.h"
#include "World/WorldMapManager.h"
#include "platform/Application.h"

class ActivityButtons;
class HomeTaskView;

// Sent when the interface has been created again, because the screen has become narrow or wide.
inline constexpr Event<> home_ui_renewed{"home_ui_renewed"};
// Sent when the drawer of activity buttons opens (true) or closes (false).
inline constexpr Event<bool> huodong_switch_changed{"huodong_switch_changed"};
// Sent when the drawer at the bottom opens (true) or closes (false).
inline constexpr Event<bool> panel_switch_changed{"panel_switch_changed"};

// The interface above the map of the home screen: the lord, his resources, and the menu buttons. The interfaces of the
// world map and of the war maps derive from this class. Elements that a layout doesn't contain are left out.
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
    void setContentSize(Size size) override;

    // The interface has two arrangements. When the screen becomes narrow or wide, the scene creates the interface again
    // and sends home_ui_renewed.
    static bool isNarrow(Size screen);
    static bool isNarrow() { return isNarrow(Application::instance().visibleSize()); }

    // The middle of the screen, which the menu buttons don't cover while the drawers are closed.
    Rect getFreeArea() const;

    void refreshBtnHelp();
    void showPanelBtns(bool isShow);
    void showActivityBtns(bool isShow);
    bool showsActivityBtns() const;  // true if the drawer of activities is open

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
    virtual void initDangerous();  // adds the warnings about enemies
    virtual void refreshMoney();

private:
    void initTaps();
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
    Node* m_outside = nullptr;  // covers the map while a drawer is open; a tap on it closes the drawers
    bool m_isNarrow = false;
};
