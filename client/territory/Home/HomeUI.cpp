#include "Home/HomeUI.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildQueueView.h"
#include "Dialog.h"
#include "Figures/PlayerPictures.h"
#include "Home/ActivityButtons.h"
#include "Home/HomeChatView.h"
#include "Home/HomeDangerView.h"
#include "Home/HomeTaskView.h"
#include "Home/HomeTeamView.h"
#include "Item/ItemUtil.h"
#include "Metadatas/Table.h"
#include "Player/PlayerTables.h"
#include "RedDot/RedDotManager.h"
#include "Saint/SaintUpgradePanel.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Random.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_VIEW(HomeUI, "Home.HomeUI");
REGISTER_TABLE(RoleLevelConfig);

namespace {

void buyPower() {
    const SystemManager& system = SystemManager::instance();
    if (system.getPowerIsFull())
        g_scene->showTips(Serialize::text("System_SystemManager_1"));
    else if (system.canBuyPower())
        g_scene->openDialog("BuyPowerMain");
    else
        g_scene->showTips(Serialize::text("power_buy_times_limit"));
}

void playOnce(Node& parent, const std::string& name, Vec place, int order = 0) {
    Skeleton& effect = parent.add(createEffect(name), order);
    effect.setPosition(place);
    effect.runAction(sequence(delay(effect.getDuration("animation")), removeSelf()));
}

}  // namespace

HomeUI::HomeUI() = default;
HomeUI::~HomeUI() = default;

void HomeUI::init() {
    setName("sceneUI");
    Node& layout = loadLayout(getLayoutFile());
    m_btnHelper.emplace(layout);
    m_tasks = &layout.add(create<HomeTaskView>(layout));
    if (Node* strip = layout.find("Recommend.fuben")) layout.addChild(create<HomeTeamView>(*strip));
    fitNarrowScreen();
    initActivities();
    if (Node* chat = layout.find("chat_node"))
        chat->need("chatbg").addChild(create<HomeChatView>(m_isNarrow ? chat : nullptr, layout.find("chat_door")));
    initDangerous();
    initBuildQueues();
    initTouchEvent();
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

constexpr float kLower = 41;  // on a tablet, the second line of what stands at the top

// A tablet has no room for everything in one line, but above and below it.
void HomeUI::fitNarrowScreen() {
    constexpr float kOneLine = 930;
    Node *system = find("res_info.help"), *chat = find("chat_node");
    m_isNarrow = system && chat && find("huodong_button") && Application::instance().visibleRect().width < kOneLine;
    if (!m_isNarrow) return;
    system->getParent()->setPlacement({.right = 76, .top = kLower});
    need("huodong_button").setPlacement({.right = 17, .top = 11 + kLower});
    need("huodong").setPlacement({.right = 8, .top = 55 + kLower});
    need("people").getParent()->setPlacement({.left = 8, .top = 244});
    need("Dangerous").setPlacement({.left = 8, .top = 240});
    // Between the wars and the altar, and beside the main hall: none covers the name of a building.
    constexpr float kBelowWars = 292;
    constexpr Size kQueues{140, 84}, kChat{218, 50};
    if (Node* queues = find("build_queue")) {
        queues->setContentSize(kQueues);
        queues->setPlacement({.right = 8, .top = kBelowWars});
    }
    chat->setContentSize(kChat);
    chat->need("ground").setVisible(true);
    placeChat();
}

Rect HomeUI::getFreeArea() const {
    constexpr float kLeft = 20, kRight = 235;
    const float top = m_isNarrow ? 295 : 180, bottom = m_isNarrow ? 140 : 95;
    const Rect screen = Application::instance().visibleRect();
    return {screen.x + kLeft, screen.y + bottom, screen.width - kLeft - kRight, screen.height - top - bottom};
}

// The saint's buttons beside the activities; on a tablet below them, beside those of their second line. The switch
// counts the calls that the drawer hides.
void HomeUI::placeGroups() {
    Node* saint = find("saint_btns");
    if (!saint || !m_activities) return;
    constexpr float kEdge = 13, kTop = 55;
    const size_t shown = m_activities->getShown();
    const size_t beside = m_isNarrow ? shown - std::min(shown, ActivityButtons::kColumns) : shown;
    saint->getParent()->setPlacement({.right = kEdge + static_cast<float>(beside) * ActivityButtons::kStep,
                                      .top = kTop + (m_isNarrow ? ActivityButtons::kLine + kLower : 0)});

    const bool isOpen = m_activities->isOpen();
    Node& change = need("huodong_button");
    change.setVisible(m_activities->getHidden() > 0);
    change.need("arrow").setRotation(isOpen ? -90 : 90);
    change.need("calls").setVisible(!isOpen && m_activities->getCalls() > 0);
    change.need<Label>("calls.number").setString(std::to_string(m_activities->getCalls()));
    m_outside->setVisible(isOpen);
}

// Above the shelf, and above its drawer while that is open.
void HomeUI::placeChat() {
    if (!m_isNarrow) return;
    constexpr float kAboveShelf = 85, kDrawer = 76;
    const bool isOpen = need("panel_btns.bg2").getParent()->isVisible();
    need("chat_node").setPlacement({.left = 8, .bottom = kAboveShelf + (isOpen ? kDrawer : 0)});
}

void HomeUI::initActivities() {
    const Node* group = find("huodong");
    if (!group) return;
    m_activities = dynamic_cast<ActivityButtons*>(group->getChildren().front().get());
    constexpr float kWars = 75;
    group->getChildren().back()->setPlacement({.right = 0, .top = kWars + (m_isNarrow ? ActivityButtons::kLine : 0)});
    m_outside = &m_csNode->add(std::make_shared<Node>(), -1);
    m_outside->setContentSize(m_csNode->getContentSize());
    m_outside->setTouch({.onEnded = [this](const Touch&) { showActivityBtns(false); }, .isScale = false});
    m_activities->setNarrow(m_isNarrow);
    m_activities->setPlacedHandler([this] { placeGroups(); });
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
        listen(red_dot_changed, [this] { m_activities->refresh(); });
    }
    HeroManager::instance().calcSaintFightPower();
    refresh();
    placeGroups();
}

void HomeUI::initDangerous() {
    Node* column = find("Dangerous");
    if (!column) return;
    std::vector<Node*> giveWay;
    if (Node* girl = find("people")) giveWay.push_back(girl->getParent());
    if (m_isNarrow) giveWay.push_back(need("function").getParent());
    m_csNode->addChild(create<HomeDangerView>(*column, std::move(giveWay)));
}

void HomeUI::initBuildQueues() {
    Node* place = find("build_queue");
    if (!place) return;
    Node& strips = place->add(std::make_shared<TerrBuildQueueStrips>(m_isNarrow));
    for (const auto& [id, queue] : TerrBuildManager::instance().getAllBuildQueues())
        strips.addChild(create<TerrBuildQueueView>(TerrBuildQueueView::Args{.queueId = id}));
}

// ---------------------------------------------------------------- taps

void HomeUI::initTouchEvent() {
    const auto onTap = [this](const char* element, std::function<void()> handler) {
        if (Node* node = find(element)) node->onTap(std::move(handler));
    };
    onTap("player_info.touxiangbg", [] {
        g_scene->openDialog("RoleInfoPanel", {{"id", GamePlayer::instance().getPlayerID()}});
    });
    onTap("res_info.vigor", buyPower);
    onTap("res_info.gold", [] { GamePlayer::instance().checkGold({.nocheck = true, .nowarming = true}); });
    onTap("saint_btns.saint", openSaint);
    onTap("close_bg", [this] { showPanelBtns(!need("panel_btns.bg2").getParent()->isVisible()); });
    onTap("huodong_button", [this] { showActivityBtns(!m_activities->isOpen()); });
}

void HomeUI::refreshBtnHelp() {
    m_btnHelper->refresh();
    fitDrawer();
    placeGroups();
}

// The drawer is as wide as the buttons in it.
void HomeUI::fitDrawer() {
    const Node* first = find("panel_btns.friend");
    if (!first) return;
    constexpr float kMargin = 6, kHeight = 78;
    const Node& buttons = *first->getParent();
    Node& drawer = *buttons.getParent();
    drawer.setContentSize({buttons.getContentSize().width + 2 * kMargin, kHeight});
    drawer.setPlacement({.right = 247, .bottom = 80});
}

void HomeUI::showPanelBtns(bool isShow) {
    Node* ground = find("panel_btns.bg2");
    if (!ground || ground->getParent()->isVisible() == isShow) return;
    ground->getParent()->setVisible(isShow);
    need("close_bg.close_title").runAction(rotateTo(0.1f, isShow ? 90 : 0).eased(Ease::SineInOut));
    placeChat();
    EventDispatcher::instance().dispatcher(panel_switch_changed, isShow);
}

void HomeUI::showActivityBtns(bool isShow) {
    if (!m_activities || m_activities->isOpen() == isShow) return;
    m_activities->setOpen(isShow);
    m_activities->getParent()->setLocalZOrder(isShow ? 1 : 0);  // on a tablet the drawer reaches down to the queues
    EventDispatcher::instance().dispatcher(huodong_switch_changed, m_activities->isOpen());
}

// Nothing covers the warning.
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
    const RoleLevelConfig* next = RoleLevelConfig::find(player.getLevel() + 1);
    const bool isHighest = player.getLevel() >= GamePlayer::kMaxLevel || !next || next->exp <= 0;
    const float share = isHighest ? 1 : static_cast<float>(player.getExp()) / static_cast<float>(next->exp);
    info.need<ProgressBar>("exp").setPercent(std::clamp(share, 0.f, 1.f) * 100);
}

void HomeUI::refreshMoney() {
    Node* money = find("res_info");
    if (!money) return;
    const GamePlayer& player = GamePlayer::instance();
    money->need<Label>("money").setString(ItemUtil::formatItemCount(player.getGold()));
    money->need<Label>("diamond").setString(std::to_string(player.getDiamond()));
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
    playOnce(*m_csNode, "ZhengBaKaiZhan", m_csNode->convertToNodeSpace(Application::instance().visibleCenter()),
             m_csNode->getMaxLocalZOrder() + 1);
    constexpr float kUntilSound = 1;
    setTimer(kUntilSound, [] { Audio::playEffect("Open_Fight.mp3"); });
}

void HomeUI::onSaintStrongPowerChange(int64_t old, int64_t power) {
    auto* label = find<Label>("player_info.zhanli.number_zl");
    if (!label) return;
    label->setString(std::to_string(power));
    // Its dot lies beside the number.
    constexpr float kDot = 8;
    Node& group = *label->getParent();
    const float left = group.getBoundingBox().x, bottom = group.getBoundingBox().y;
    group.setContentSize({label->getBoundingBox().getMaxX() + kDot, group.getContentSize().height});
    group.setPlacement({.left = left, .bottom = bottom});
    if (old >= 0) ViewUtil::startCountUp(*label, {.startNum = old, .endNum = power, .interval = 1});
}

void HomeUI::onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) {
    refreshPlayer();
    refreshMoney();
    if (attrId == PlayerAttr::level && value != old) {
        showLevelUpEffect();
        refreshBtnHelp();
        m_tasks->refreshFunctionNotice();
        m_tasks->refreshGirlGuide();
    }
    if (attrId == PlayerAttr::diamond && value != old && g_setting.isVerbose) {
        const bool isGain = value > old;
        g_scene->showMoneyTips(Serialize::format("Home_diamondChange", value - old), isGain ? "A2" : "R0", 1.5f);
    }
}

void HomeUI::showLevelUpEffect() {
    playOnce(need("player_info"), "Level", need("player_info.icon").getPosition());
    Audio::playEffect("lvup.mp3");
}
