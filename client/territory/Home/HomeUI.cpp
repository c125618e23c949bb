/*
 * Builds the main interface over the home screen and the maps from a layout file and keeps it up
 * to date. init() loads the layout, adds the views for missions, team, chat, dangers and build
 * queues and connects the taps; onEnter() then registers the observers and fills in the values.
 * The layouts differ, so optional parts are looked up with find() and skipped if they are missing.
 * Two drawers, for activities and for panel buttons, share showSwitch(), which has to run after
 * either of them changes.
 */
#include "Home/HomeUI.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildQueueView.h"
#include "Dialog.h"
#include "Home/ActivityButtons.h"
#include "Home/HomeChatView.h"
#include "Home/HomeDangerView.h"
#include "Home/HomeTaskView.h"
#include "Home/HomeTeamView.h"
#include "Home/Turn.h"
#include "Item/Balance.h"
#include "Looks/PlayerPictures.h"
#include "Metadatas/Table.h"
#include "RedDot/RedDotManager.h"
#include "Saint/SaintUpgradePanel.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Flow.h"
#include "platform/Random.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/lord/PlayerTables.h"

REGISTER_VIEW(HomeUI, "Home.HomeUI");
REGISTER_TABLE(RoleLevelConfig);

namespace {

void buyPower() {
    const SystemManager& system = SystemManager::instance();
    // Full power is checked first, so a player with full power gets that tip even if he could
    // still buy some.
    if (system.getPowerIsFull())
        g_scene->showTipByKey("System_SystemManager_1");
    else if (system.canBuyPower())
        g_scene->openDialog("BuyPowerMain");
    else
        g_scene->showTipByKey("power_buy_times_limit");
}

}  // namespace

HomeUI::HomeUI() = default;
HomeUI::~HomeUI() = default;

void HomeUI::init() {
    setName("sceneUI");
    fillScreen();
    Node& layout = loadLayout(getLayoutFile());
    m_btnHelper.emplace(layout);
    m_tasks = &layout.add(create<HomeTaskView>(layout));
    if (Node* strip = layout.find("Recommend.fuben")) layout.addChild(create<HomeTeamView>(*strip));
    // Must run before initActivities() and fitDrawer(), because both read m_isNarrow, which is set
    // here.
    fitNarrowScreen();
    initActivities();
    if (Node* chat = layout.find("chat_node"))
        chat->need("chatbg").add(create<HomeChatView>(layout.find("chat_door"))).setPlacement({0, 0, 0, 0, {}});
    initDangerous();
    initBuildQueues();
    initTaps();
    fitDrawer();
    initOrnaments();
}

void HomeUI::initOrnaments() {
    const auto add = [this](const char* element, const std::string& effect) {
        if (Node* node = find(element)) showOrnament(true, *node, effect);
    };
    constexpr const char* kWeather[] = {"YangGuang", "Xue", "Yu", ""};  // sun, snow, rain, or none
    add("uieffect", randomOf(kWeather));
    if (Node* sun = find("uieffect.YangGuang")) sun->setRotation(90);
    add("player_info.vip", "Huiyuan");
}

// On a narrow screen, such as a tablet, the buttons at the top need one more line, so the activity buttons move down.
// Some other buttons move to the drawers.
void HomeUI::fitNarrowScreen() {
    constexpr float kLower = 41;
    // A layout without `huodong` never counts as narrow, however small the screen is. The need()
    // calls below rely on the nodes that come with it.
    m_isNarrow = find("huodong") && isNarrow();
    if (!m_isNarrow) return;
    const auto moveTo = [](Node& group, Node& button) {
        // Passes on the button's own shared pointer, so the same node with its handlers moves to
        // the new group, and its z-order stays as it was.
        group.addChild(button.shared_from_this(), button.getLocalZOrder());
    };
    Node &calls = need("huodong"), &saint = *need("saint_btns").getParent();
    need("res_info.email").getParent()->setPlacement({.right = 76, .top = kLower});
    need("huodong_button").setPlacement({.right = 17, .top = 11 + kLower});
    calls.setPlacement({.left = 272, .right = 8, .top = 57 + kLower});
    need("broadcast").setPlacement({.left = 272, .right = 8, .top = 126 + kLower});
    calls.getChildren().back()->setPlacement({.left = 0, .top = -50});
    saint.setPlacement({.right = 13, .top = 57 + kLower});
    Node& system = need("res_info").add(std::make_shared<Node>());
    // The open activity drawer contains the buttons `setting` and `help`, so they must be drawn above its background.
    need("res_info").setLocalZOrder(1);
    system.setContentSize(saint.getContentSize());
    system.setPlacement({.right = 13, .top = 46 + kLower});
    for (const char* name : {"setting", "help"}) {
        Node& button = need("res_info").need(name);
        button.need<Label>("caption").setString(Serialize::text("Home_" + std::string(name)));
        moveTo(system, button);
    }

    // The cast to a reference throws if the parent of the button isn't a Flow, so the layout must
    // keep this type.
    auto& drawer = dynamic_cast<Flow&>(*need("panel_btns.friend").getParent());
    drawer.setColumns(5);
    for (const char* name : {"jice", "paihang"}) moveTo(drawer, need("panel_btns").need(name));
}

bool HomeUI::isNarrow(Size screen) {
    constexpr float kOneLine = 930;
    // A width of exactly 930 still counts as wide.
    return screen.width < kOneLine;
}

void HomeUI::setContentSize(Size size) {
    View::setContentSize(size);
    // Before the view runs, the positions of the buttons aren't known yet. onEnter() calls
    // fitDrawer() for that case.
    if (isRunning()) fitDrawer();
}

Rect HomeUI::getFreeArea() const {
    constexpr float kLeft = 144, kRight = 96, kTop = 228, kBottom = 90;
    const Rect screen = Application::instance().visibleRect();
    // The margins keep clear of the interface at the edges. y counts from the bottom, so only
    // kBottom is added to it. A screen of 1000 x 700 at the origin gives x = 144, y = 90, a width
    // of 760 and a height of 382.
    return {screen.x + kLeft, screen.y + kBottom, screen.width - kLeft - kRight, screen.height - kTop - kBottom};
}

// Updates the switch of the activity drawer. Its number says how many buttons in the closed drawer have a red dot. Also
// updates what covers the map while a drawer is open.
void HomeUI::showSwitch() {
    // Also guards m_outside, which is created together with the activity drawer.
    if (!m_activities) return;
    const bool isOpen = m_activities->isOpen();
    Node& change = need("huodong_button");
    change.setVisible(m_activities->getHidden() > 0);
    change.need("arrow").setRotation(isOpen ? -90 : 90);
    change.need("calls").setVisible(!isOpen && m_activities->getCalls() > 0);
    change.need<Label>("calls.number").setString(std::to_string(m_activities->getCalls()));
    // One node serves both drawers, so it may only disappear when both are closed.
    m_outside->setVisible(isOpen || need("panel_btns.bg2").getParent()->isVisible());
    if (m_isNarrow) need("paiwei").setVisible(!isOpen);  // the open drawer can cover this button
}

void HomeUI::initActivities() {
    const Node* group = find("huodong");
    if (!group) return;
    m_activities = dynamic_cast<ActivityButtons*>(group->getChildren().front().get());
    // The order -1 puts the node below its siblings, so buttons and drawers get their taps first,
    // and what is left over closes the drawers.
    m_outside = &m_csNode->add(std::make_shared<Node>(), -1);
    m_outside->setName("outside");
    m_outside->fillScreen();
    m_outside->setTouch({
        .onEnded =
            [this](const Touch&) {
                // Both calls are harmless for a drawer that is already closed, since they return
                // early.
                showActivityBtns(false);
                showPanelBtns(false);
            },
        .isScale = false,
    });
    std::vector<Node*> saint, system;
    for (const auto& button : need("saint_btns").getChildren()) saint.push_back(button.get());
    saint.push_back(&need("wordvipbg"));
    // Only a narrow screen has these two in the activity drawer, because fitNarrowScreen() has
    // moved them away from their usual place.
    if (m_isNarrow) system = {&need("res_info.setting"), &need("res_info.help")};
    m_activities->setOthers(std::move(saint), std::move(system));
    // showSwitch() uses m_outside, so the handler is set only after that node exists.
    m_activities->setPlacedHandler([this] { showSwitch(); });
}

void HomeUI::onEnter() {
    observe(GamePlayer::instance());
    observe(VipManager::instance());
    observe(MatchManager::instance());
    observe(HeroManager::instance());
    observe(SystemManager::instance());
    observe(WorldMapManager::instance());
    observe(GuideManager::instance());
    if (m_activities) {
        // The number on the switch counts red dots in the closed drawer, so the buttons are
        // evaluated again with each change of a dot.
        listen(red_dot_changed, [this] { m_activities->refresh(); });
    }
    // Has to come before refresh(), which shows the strongest power.
    HeroManager::instance().calcSaintFightPower();
    fitDrawer();  // now the positions of all buttons are known
    refresh();
    showSwitch();
}

void HomeUI::initDangerous() {
    Node* column = find("Dangerous");
    if (!column) return;
    // The view itself belongs to the layout's root, but its warnings are added to `column`.
    m_csNode->addChild(create<HomeDangerView>(*column));
    std::vector<Turn*> turns;
    for (const char* name : {"Dangerous", "Recommend.fuben", "people", "function"})
        turns.push_back(dynamic_cast<Turn*>(need(name).getParent()));
    Turn::take(turns);
}

void HomeUI::initBuildQueues() {
    Node* place = find("build_queue");
    if (!place) return;
    Node& strips = place->add(std::make_shared<TerrBuildQueueStrips>());
    for (const auto& [id, queue] : TerrBuildManager::instance().getAllBuildQueues())
        strips.addChild(create<TerrBuildQueueView>(TerrBuildQueueView::Args{.queueId = id}));
}

// ---------------------------------------------------------------- taps

void HomeUI::initTaps() {
    const auto onTap = [this](const char* element, std::function<void()> handler) {
        // Names that the current layout lacks are skipped, so one list of taps serves the home
        // screen and the maps. A handler can therefore rely on its own node.
        if (Node* node = find(element)) node->onTap(std::move(handler));
    };
    for (const char* ground : {"player_info", "shelf", "panel_btns.bg2"}) {
        if (Node* node = find(ground)) node->setTouch({.isScale = false});  // blocks taps on the buildings below
    }
    onTap("player_info.touxiangbg",
          [] { g_scene->openDialog("RoleInfoPanel", {{"id", GamePlayer::instance().getPlayerID()}}); });
    onTap("res_info.vigor", buyPower);
    onTap("res_info.gold", [] { GamePlayer::instance().checkGold({.nocheck = true, .nowarming = true}); });
    onTap("saint_btns.saint", openSaint);
    // Passes the opposite of the current state, so the same button opens and closes the drawer.
    onTap("close_bg", [this] { showPanelBtns(!need("panel_btns.bg2").getParent()->isVisible()); });
    onTap("huodong_button", [this] { showActivityBtns(!m_activities->isOpen()); });
}

// The order counts: the helper may change which buttons are visible, fitDrawer() measures the
// result, and showSwitch() updates what depends on it.
void HomeUI::refreshBtnHelp() {
    m_btnHelper->refresh();
    fitDrawer();
    showSwitch();
}

// The drawer is as wide as its buttons, and the chat uses the space at the left of the button row. The maps don't have
// this drawer.
void HomeUI::fitDrawer() {
    // The button `friend` serves only as a way to the nodes around it: its parent holds the
    // buttons, and the parent of that is the drawer.
    const Node* first = find("panel_btns.friend");
    Node* toggle = find("close_bg");
    if (!first || !toggle) return;
    constexpr float kMargin = 6, kCaption = 28;
    const Size buttons = first->getParent()->getContentSize();
    Node& drawer = *first->getParent()->getParent();
    // Buttons of 300 x 60 give a drawer of 312 x 88: a margin on both sides, and the caption's
    // height on top.
    drawer.setContentSize({buttons.width + 2 * kMargin, buttons.height + kCaption});
    drawer.setPlacement({.right = m_isNarrow ? 123.f : 185.f, .bottom = 80});
    // A new lord has no buttons in the drawer yet. Its switch is hidden, and the button row moves to the place of the
    // switch.
    const bool isUsed = buttons.width > 0;
    toggle->setVisible(isUsed);
    Node &row = *need("panel_btns.hero").getParent(), &chat = need("chat_node");
    row.setPlacement({.right = isUsed ? 67.f : 16.f, .bottom = 27});
    constexpr float kLeft = 4, kGap = 12;
    // The row must be placed first, because its left edge limits the chat. With the row at x = 500
    // the chat is 500 - 12 - 4 = 484 wide; it begins at 4 and ends at 488, which leaves the gap of
    // 12.
    chat.setContentSize({row.getBoundingBox().x - kGap - kLeft, chat.getContentSize().height});
    chat.setPlacement({.left = kLeft, .bottom = 2});
}

void HomeUI::showPanelBtns(bool isShow) {
    Node* ground = find("panel_btns.bg2");
    // Stops here if nothing would change, so no second event is sent.
    if (!ground || ground->getParent()->isVisible() == isShow) return;
    ground->getParent()->setVisible(isShow);
    // The two methods call each other, but only an opening drawer closes the other one, so the
    // calls end after one step.
    if (isShow && m_isNarrow) showActivityBtns(false);  // the two drawers would overlap
    need("close_bg.close_title").runAction(rotateTo(0.1f, isShow ? 90 : 0).eased(Ease::SineInOut));
    showSwitch();
    // Sent last, so that listeners see the final state. The red dot of the switch, for example,
    // checks whether the drawer is visible.
    EventDispatcher::instance().dispatcher(panel_switch_changed, isShow);
}

bool HomeUI::showsActivityBtns() const { return m_activities && m_activities->isOpen(); }

void HomeUI::showActivityBtns(bool isShow) {
    if (!m_activities || m_activities->isOpen() == isShow) return;
    m_activities->setOpen(isShow);
    if (isShow && m_isNarrow) showPanelBtns(false);
    // Reports the state that the drawer has after setOpen(), not the one that was asked for.
    EventDispatcher::instance().dispatcher(huodong_switch_changed, m_activities->isOpen());
}

// Closes the drawer of activity buttons when enemies march to one of the player's cities.
void HomeUI::onAddMarchArmy(const MarchArmy& march) {
    if (march.isEnemyToMyCity()) showActivityBtns(false);
}

void HomeUI::onUpgradeSaintLev() { g_scene->openDialog("SaintUpgradePanel"); }

void HomeUI::showRecommend() { m_tasks->showRecommend(); }

// ---------------------------------------------------------------- the player

void HomeUI::refresh() {
    refreshPlayer();
    refreshMoney();
    refreshVipState();
    refreshRechargeReward();
    refreshPaiWeiBtnEffect();
    // The old value -1 means that the number is set at once, without counting up.
    onSaintStrongPowerChange(-1, HeroManager::instance().getStrongestPower());
}

void HomeUI::refreshPlayer() {
    const GamePlayer& player = GamePlayer::instance();
    Node& info = need("player_info");
    info.need<Label>("level").setString(std::to_string(player.getLevel()));
    info.need<Label>("name").setString(player.getRoleName());
    info.need<Label>("office").setString(MatchManager::instance().getRankName());
    setPlayerIconNodeImage(info.need<Sprite>("icon"), player.getIcon(), player.getRoleName());
    setPlayerEffectNodeTo(info.need("icon"), player.getEffect());
    const auto next = RoleLevelConfig::find(player.getLevel() + 1);
    // There is no next step at the highest level, without a table row or with a row that needs no
    // experience. The bar is then full, and the last check also prevents a division by zero.
    // Otherwise 50 of 200 points give a share of 0.25, which is 25 percent.
    const bool isHighest = player.getLevel() >= GamePlayer::kMaxLevel || !next || next->exp <= 0;
    const float share = isHighest ? 1 : static_cast<float>(player.getExp()) / static_cast<float>(next->exp);
    info.need<ProgressBar>("exp").setPercent(std::clamp(share, 0.f, 1.f) * 100);
}

void HomeUI::refreshMoney() {
    Node* money = find("res_info");
    if (!money) return;
    const GamePlayer& player = GamePlayer::instance();
    money->need<Label>("money").setString(Purse::textOf(player.getGold()));
    money->need<Label>("diamond").setString(Purse::textOf(player.getDiamond()));
    // Some layouts show money but no power, so this label is optional.
    if (auto* power = money->find<Label>("vigor1"))
        power->setString(std::to_string(player.getPower()) + "/" + std::to_string(GamePlayer::kMaxPower));
}

void HomeUI::refreshVipState() {
    Node* vip = find("player_info.vip");
    if (!vip || !vip->find("vipbg")) return;
    const int level = VipManager::instance().getMaxMemberLevel();
    vip->need("vipbg").setVisible(level > 0);
    vip->need("novip").setVisible(level <= 0);
    vip->need<Label>("vipbg.vip").setString("VIP " + std::to_string(level));
}

void HomeUI::refreshRechargeReward() {
    if (Node* recharge = find("res_info.recharge"))
        refreshEffect(*recharge, "ChongZhiJia", SystemManager::instance().hasBuyReward());
}

void HomeUI::refreshPaiWeiBtnEffect() {
    if (Node* match = find("paiwei"))
        refreshEffect(*match, "ZhengBa",
                      GamePlayer::instance().isInMatchMap() && !WorldMapManager::instance().isInProtected());
}

void HomeUI::onFightTimeStart() {
    refreshPaiWeiBtnEffect();
    // Converts the centre of the screen to the coordinates of m_csNode, whose child the effect
    // becomes. One more than the highest z-order puts it above all its siblings.
    playEffect(*m_csNode, "ZhengBaKaiZhan", m_csNode->convertToNodeSpace(Application::instance().visibleCenter()), {},
               m_csNode->getMaxLocalZOrder() + 1);
    constexpr float kUntilSound = 1;
    setTimer(kUntilSound, [] { Audio::playEffect("Open_Fight.mp3"); });
}

void HomeUI::onSaintStrongPowerChange(int64_t old, int64_t power) {
    auto* label = find<Label>("player_info.zhanli.number_zl");
    if (!label) return;
    label->setString(std::to_string(power));
    // Leaves space for the red dot next to the number.
    constexpr float kDot = 8;
    Node& group = *label->getParent();
    // The corner is remembered before the size changes and then used for the new placement, so the
    // group grows to the right only.
    const float left = group.getBoundingBox().x, bottom = group.getBoundingBox().y;
    // Measured with the final number, so the group has its full width before the count begins. If
    // the label ends at 82, the group is 90 wide.
    group.setContentSize({label->getBoundingBox().getMaxX() + kDot, group.getContentSize().height});
    group.setPlacement({.left = left, .bottom = bottom});
    // A negative old value skips the animation. Otherwise the label runs from the old number to
    // the new one.
    if (old >= 0) ViewUtil::startCountUp(*label, {.startNum = old, .endNum = power, .interval = 1});
}

void HomeUI::onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) {
    refreshPlayer();
    refreshMoney();
    // A new level can change the set of buttons, the next feature and whether the adviser still
    // appears, so these are refreshed as well. An event that repeats the old level doesn't trigger
    // this.
    if (attrId == PlayerAttr::level && value != old) {
        refreshBtnHelp();
        m_tasks->refreshFunctionNotice();
        m_tasks->refreshGirlGuide();
    }
    if (attrId == PlayerAttr::diamond && value != old && g_setting.isVerbose) {
        const bool isGain = value > old;
        // The difference keeps its sign: from 500 to 420 the tip gets -80 and the style for a
        // loss.
        g_scene->showMoneyTips(Serialize::format("Home_diamondChange", value - old), isGain ? "A2" : "R0", 1.5f);
    }
}
