/*
 * Builds the home map from queued loading tasks and then handles selection, zooming and movement
 * of that map. The map task comes first, since the later tasks hang bandits, building views and
 * the interface on it or above it. A tap reaches a building through its click area, which selects
 * its view, hides the others and may shift the map to free the menu. The focus methods all end in
 * focuseNode(), which locks the map, and endFocuse(), which unlocks it and calls the stored
 * handler. Dialogs open one after another, each time no other is open.
 */
#include "Home/MenuScene.h"

#include <algorithm>
#include <array>

#include "Bandits/TerrRobberView.h"
#include "Buildings/TerrRollView.h"
#include "Dialog.h"
#include "Home/HomeUI.h"
#include "Missions/AchieveManager.h"
#include "Offices/OfficialManager.h"
#include "Serialize.h"
#include "Setting.h"
#include "Tournament/CompetitionManager.h"
#include "Unlocks/GuideManager.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/LayoutCheck.h"
#include "proto/Achievement.pb.h"

REGISTER_SCENE(MenuScene, "Home.MenuScene");

namespace {
constexpr float kViewScale = 0.85f;  // scale of the names and signs of the buildings; the same for each size of the map
constexpr float kNamesFit = 0.65f;   // on a smaller map, the names of the buildings would overlap
constexpr int kShieldOrder = 200;    // above the selected building
}  // namespace

void MenuScene::init() {
    LoadingScene::init();
    setType(SceneType::kHomeScene);
    addTask([this] { buildMap(); });
    auto missions = std::make_unique<AsynchEvent>(
        [] { AchieveManager::instance().onGetAchieveInfoRequest(AchieveType::kTianXiaDaShi); });
    missions->waitFor<msg::msgs11900>();
    addTask(std::move(missions));
    addTask([this] { showTerrRobbers(); });
    // Each task captures the building itself and not the loop variable, which is gone by the time
    // the task runs.
    for (const auto& build : TerrBuildManager::instance().getAllBuildings())
        addTask([this, &build = *build] { placeBuild(build); });
    addTask([this] { m_ui = &add(create<HomeUI>()); });
    addTask([] { TerrBuildManager::instance().showOfflineReward(); });
    // This task comes after the map and the interface because it fills nodes of the layout and
    // starts the observers, whose callbacks change those nodes.
    addTask([this] {
        const auto showCountry = [this] {
            const std::string country = OfficialManager::instance().getCountryName();
            need("qizhi").setVisible(!country.empty());
            need<Label>("qizhi.name").setString(country);
        };
        showCountry();
        listen(official_change, showCountry);
        MatchManager::instance().showBattleEndReward();
        updateFirstGroup();
        observe(PeakContestManager::instance());
        observe(TerritoryManager::instance());
    });
    addTask([] {
        constexpr int kTournamentLevel = 50;
        if (GamePlayer::instance().getLevel() >= kTournamentLevel) CompetitionManager::instance().showInvite();
    });
}

void MenuScene::loadFinish() {
    LoadingScene::loadFinish();
    if (g_setting.isDebug) Application::instance().addListener(*this);
    // The handler is moved out of the member before the call, so it can't run a second time.
    if (const auto handler = std::exchange(m_initHandler, nullptr)) handler();
    // Opens the first dialog that is waiting. This must happen after the handler, which can add dialogs to the queue.
    setTimer(0.2f, [this] { openNextDialog(); }, "init_delay_dialog");
    Audio::playMusic("Bg_Fengdi.mp3");
    EventDispatcher::instance().dispatcher(menu_scene_enter);
    // Set last: until here the static focuse() calls its handler at once and update() doesn't
    // advance the map.
    m_isInit = true;
}

void MenuScene::onExit() {
    // A scene that is left before loading has finished never sent menu_scene_enter, so it doesn't
    // send menu_scene_exit either.
    const bool wasInit = std::exchange(m_isInit, false);
    Application::instance().removeListener(*this);
    LoadingScene::onExit();
    if (!wasInit) return;
    EventDispatcher::instance().dispatcher(menu_scene_exit);
    GuideManager::instance().cancelAncGuider();
}

void MenuScene::setContentSize(Size size) {
    const Size before = getContentSize();
    LoadingScene::setContentSize(size);
    if (m_slideScale) {
        // Must be read before fitScreen(), which can change the position or the scale. Both are
        // compared exactly with the values that showStart() stored, so any drag or zoom by the
        // player counts as moved and is kept.
        const bool isUnmoved = m_csNode->getPosition() == m_startPlace && m_csNode->getScale() == m_startScale;
        m_slideScale->fitScreen(before);
        endFocuse();
        if (isUnmoved) showStart();
    }
    // The interface is built anew only when the new size crosses the border between narrow and not
    // narrow. The state of the activity buttons is read before the old interface is removed and
    // then passed to the new one.
    if (!m_ui || HomeUI::isNarrow(before) == HomeUI::isNarrow(size)) return;
    const bool showsActivities = m_ui->showsActivityBtns();
    m_ui->removeFromParent();
    m_ui = &add(create<HomeUI>());
    m_ui->showActivityBtns(showsActivities);
    EventDispatcher::instance().dispatcher(home_ui_renewed);
}

void MenuScene::update(float dt) {
    LoadingScene::update(dt);
    if (m_isInit && m_slideScale) m_slideScale->update(dt);
}

bool MenuScene::removerDialog(Dialog& dialog) {
    // The base class goes first, because openNextDialog() looks at the dialogs that are still
    // open.
    const bool wasOpen = Scene::removerDialog(dialog);
    openNextDialog();
    return wasOpen;
}

// Opens the next dialog of the queue, but only if no other dialog is open.
void MenuScene::openNextDialog() {
    if (getAllDialogs().empty()) checkDelayDialog();
    if (!m_hasNews) return;
    // The news of the court also waits until no dialog is open.
    constexpr float kQuiet = 0.2f;
    // The check is repeated when the timer fires, since a dialog may have opened in the meantime.
    // In that case the exchange is not evaluated, m_hasNews stays true, and closing that dialog
    // tries again. Once the panel has been requested, the flag stays false for the rest of this
    // scene.
    setTimer(
        kQuiet,
        [this] {
            if (getAllDialogs().empty() && std::exchange(m_hasNews, false)) OfficialManager::instance().showEditPanel();
        },
        "court_news");
}

void MenuScene::updateFirstGroup() {
    const std::string name = PeakContestManager::instance().getFirstGroupName();
    need<Label>("firstGroud.text").setString(name.empty() ? Serialize::text("Home_noFirstGroup") : name);
}

void MenuScene::onGetRobbersInfo(bool hasNew) {
    showTerrRobbers();
    if (hasNew) showMoneyTips(Serialize::text("Home_robbers"));
}

void MenuScene::onKeyDown(const std::string& key) {
    constexpr int kHero = 10013;  // row of HeroConfig
    // Both keys show the same card; they differ only in isGot, which is true for F2 and false for
    // F3.
    if (key == "F2" || key == "F3") showCard({{.heroId = kHero, .isGot = key == "F2"}});
    if (key == "F4") openDialog("ActivityPlayerPanel");
    if (key == "F6" && m_curBuild) m_curBuild->getBuild().requestUpgrade(TerrUpType::kNormal, *this);
}

// ---------------------------------------------------------------- map

void MenuScene::buildMap() {
    // The lord may have reached a new level on another screen.
    for (const auto& build : TerrBuildManager::instance().getAllBuildings()) build->updateState();
    Node& map = loadLayout("GameScene/NodeUI/MainBg");
    // With the anchor at the lower left corner, the position of the map is the place of that
    // corner, which the calculation in showStart() relies on.
    map.setAnchorPoint({0, 0});
    m_slideScale.emplace(map);
    showStart();
    // A tap next to the buildings ends the selection. So does a drag, which cancels the touch.
    const auto leave = [this](const Touch&) {
        if (!std::exchange(m_isTouchOnView, false)) clearSelection();
    };
    map.setTouch({.onEnded = leave, .onCancelled = leave, .isSwallow = false, .isScale = false});
    const Node& first = map.need("arenaMenu").add(create<TerrRollView>());
    // Building 13 can also be tapped on this picture of the roll view, because it becomes a part
    // of the area that placeBuild() looks up as "click13".
    map.need("click13").addTouchArea(first.need("Image_1"));
    m_shield = &map.add(std::make_shared<Node>(), kShieldOrder);
    m_shield->setContentSize(map.getContentSize());
    // The empty handler is what makes the shield take taps. It covers the whole map but stays
    // hidden until setMapTouch(false) shows it.
    m_shield->onTap([] {});
    m_shield->setVisible(false);
    m_slideScale->setScaleHandler([this](float) { fitViews(); });
}

// Gives the map the scale and position that it has at first. The point (`left`, `kFoot`) of the map is just above the
// lower buttons. It is at the left edge of the screen, or further right on a wide screen.
void MenuScene::showStart() {
    constexpr float kShelf = 97, kFoot = 764;
    // Example: on a screen 100 wider than the design, spare is 100, so the scale is 0.82 and the
    // map goes to x = 50 - 289 * 0.82 = -186.98 and y = 97 - 764 * 0.82 = -529.48. On one 50
    // narrower, the scale is 0.7 and x = 0 - 350 * 0.7 = -245. coverScreen() may still correct the
    // result.
    const float spare = Application::instance().visibleSize().width - AppCofing::designSize.width;
    const auto [size, left] = spare < -30 ? std::pair(0.7f, 350.f) : std::pair(0.82f, 289.f);
    const DragScale scaled(*m_csNode, size);
    m_csNode->setPosition(coverScreen(*m_csNode, {std::max(0.f, spare) / 2 - left * size, kShelf - kFoot * size}));
    // Read back from the node, because coverScreen() may have changed the place. setContentSize()
    // compares against exactly these values.
    m_startPlace = m_csNode->getPosition();
    m_startScale = m_csNode->getScale();
    fitViews();
}

// The signs and bubbles of the buildings keep their size when the map is zoomed.
void MenuScene::fitViews() {
    const float scale = m_csNode->getScale();
    for (TerrBuildView* view : m_views) {
        // The views are children of the map, so the two scales multiply. At a map scale of 0.7 a
        // view gets 0.85 / 0.7 = 1.21 and appears at 0.85. Its name is visible at 0.7, but would
        // be hidden at 0.6.
        view->setScale(kViewScale / scale);
        view->setNameVisible(scale >= kNamesFit);
        const std::string number = std::to_string(view->getBuild().getConfigId());
        if (const Node* picture = find("building" + number)) view->setPositionBy(*picture, find("bubble" + number));
    }
}

// The id of the building links the view to the nodes of the layout: "building" is the picture,
// "bubble" the place of the bubble and "click" the area for taps. A building without a picture or
// click area in the layout still gets its view.
void MenuScene::placeBuild(const TerrBuild& build) {
    const std::string number = std::to_string(build.getConfigId());
    TerrBuildView& view = m_csNode->add(build.createView());
    view.setName("menuView" + number);
    view.setScale(kViewScale / m_csNode->getScale());
    view.setSelectHandler([this](TerrBuildView* selected) { onTouchView(selected); });
    m_views.push_back(&view);
    if (const Node* picture = find("building" + number)) view.setPositionBy(*picture, find("bubble" + number));
    if (Node* area = find("click" + number)) {
        // The touch isn't swallowed, so the map can still be dragged from here and its own handler
        // runs too. That handler resets m_isTouchOnView instead of ending the new selection.
        area->setTouch({
            .onEnded =
                [this, &view](const Touch&) {
                    m_isTouchOnView = true;  // the map receives the same tap next
                    onTouchView(&view);
                },
            .isSwallow = false,
            .isScale = false,
            .name = "clickview",
        });
    }
}

// Removes the views of bandits who have left, and adds those of new ones.
void MenuScene::showTerrRobbers() {
    const TerritoryManager& manager = TerritoryManager::instance();
    // Outdated views must go before new ones are placed: a holder that still has a child is
    // skipped below, so a new bandit at the same position would get no view.
    std::erase_if(m_robberViews, [](TerrRobberView* view) {
        if (view->isUpToDate()) return false;
        view->removeFromParent();
        return true;
    });
    const auto place = [this](const std::string& holder, const TerritoryManager::Robbers& robbers) {
        for (const auto& [posId, robber] : robbers) {
            Node* node = find(holder + std::to_string(posId));
            // A holder with a child already shows its bandit. This makes it possible to call the
            // method repeatedly without adding views twice.
            if (!node || !node->getChildren().empty()) continue;
            m_robberViews.push_back(&node->add(create<TerrRobberView>(TerrRobberView::Args{posId, robber->isBoss()})));
        }
    };
    place("zeikou", manager.getAllRobbers());
    place("kingboss.", manager.getAllBossRobbers());
}

void MenuScene::onTouchView(TerrBuildView* view) {
    // The old selection always ends first, which also shows the other views again. With nullptr,
    // as from pauseGame(), nothing more happens; the same is true if the view refuses the
    // selection.
    clearSelection();
    if (!view || !view->setSelect(true)) return;
    m_curBuild = view;
    for (TerrBuildView* other : m_views) {
        if (other != view) other->hide();
    }
    freeMenu(view->need("GongNeng"));
}

// If the menu of a building is covered by buttons or partly outside of the screen, moves the map to make the menu
// visible, as far as the edges of the map allow this.
void MenuScene::freeMenu(const Node& menu) {
    // Five points on the horizontal middle line of the menu are tested. For a menu from x = 100 to
    // 300 these are 104, 150, 200, 250 and 296. One covered point is enough to move the map.
    const Rect box = menu.worldBox();
    const auto isCovered = [&](float share) {
        const Vec point{box.x + share * box.width, box.getCenterXY().y};
        return !Application::instance().visibleRect().isContainsPoint(point) || findTouched(*m_ui, point, menu);
    };
    if (!m_ui || std::ranges::none_of(std::array{0.02f, 0.25f, 0.5f, 0.75f, 0.98f}, isCovered)) return;
    constexpr float kTime = 0.2f;
    const Rect free = m_ui->getFreeArea();
    // Gives the shortest way into the free area, or 0 in a direction that already fits. If the
    // area reaches from 50 to 600, a menu from 20 to 220 moves by 30 and one from 500 to 700 by
    // -100. std::clamp needs ordered limits, so the menu must not be larger than the area.
    const Vec way{std::clamp(0.f, free.x - box.x, free.getMaxX() - box.getMaxX()),
                  std::clamp(0.f, free.y - box.y, free.getMaxY() - box.getMaxY())};
    m_csNode->runAction(moveTo(kTime, coverScreen(*m_csNode, m_csNode->getPosition() + way)).eased(Ease::SineOut));
}

void MenuScene::clearSelection() {
    if (!m_curBuild) return;
    // The member is emptied before the view is told, so a nested call would find no selection and
    // return.
    std::exchange(m_curBuild, nullptr)->setSelect(false);
    for (TerrBuildView* view : m_views) view->show();
}

void MenuScene::setUIVisible(bool visible) {
    if (m_ui) m_ui->setVisible(visible);
}
void MenuScene::refreshBtnHelp() {
    if (m_ui) m_ui->refreshBtnHelp();
}

Node* MenuScene::getBuildNode(TerrBuildType type, int index) const {
    const TerrBuildTypeConfig* row = TerrBuildTypeConfig::findBy(type, index);
    return row && m_csNode ? find("click" + std::to_string(row->id)) : nullptr;
}

// ---------------------------------------------------------------- moving the map

void MenuScene::focuse(int buildId, std::function<void()> handler) {
    // The cast gives null on other scenes. The handler is called in either case, so callers can
    // rely on it to continue.
    if (auto* home = dynamic_cast<MenuScene*>(g_scene); home && home->isInit())
        home->focuseBuild(buildId, true, std::move(handler));
    else if (handler)
        handler();
}

void MenuScene::focuse(int buildId, Dialog* hidden, std::function<void()> handler) {
    // The dialog may be closed while the map moves, so only a weak pointer is kept. The caller has
    // to hide the dialog; this method only shows it again, before the handler runs.
    const std::weak_ptr<Node> dialog = hidden ? hidden->weak_from_this() : std::weak_ptr<Node>();
    focuse(buildId, [dialog, handler = std::move(handler)] {
        if (const auto shown = dialog.lock()) shown->setVisible(true);
        if (handler) handler();
    });
}

void MenuScene::focuseBuild(int buildId, bool isAnimated, std::function<void()> handler) {
    focuseNode("building" + std::to_string(buildId), buildId, isAnimated, std::move(handler));
}

void MenuScene::focuseRobber(int posId, bool isAnimated) {
    focuseNode("zeikou" + std::to_string(posId), 0, isAnimated, nullptr);
}

void MenuScene::focuseNode(const std::string& name, int buildId, bool isAnimated, std::function<void()> handler) {
    // Without this, the last step of the earlier movement would still run and end the new one too
    // soon.
    m_csNode->stopAllActions();
    endFocuse();  // ends an earlier movement and calls its handler
    setMapTouch(false);
    // Stored only after endFocuse() above, which would otherwise call this handler at once instead
    // of the earlier one.
    m_arrive = [buildId, handler = std::move(handler)] {
        if (handler) handler();
        EventDispatcher::instance().dispatcher(menu_scene_focuse, buildId);
    };
    constexpr float kNear = 14, kTime = 0.5f, kRest = 0.3f;
    const Node* target = find(name);
    // Each way out passes through endFocuse(), so the map is unlocked and the handler called even
    // if there is no such node.
    if (!target) return endFocuse();
    // Moves the map by the distance from the target to the middle of the screen. With the middle
    // at (480, 320) and the target at (700, 500) this is (-220, -180), as far as coverScreen()
    // allows it.
    const Vec way = Application::instance().visibleCenter() - target->worldBox().getCenterXY();
    const Vec place = coverScreen(*m_csNode, m_csNode->getPosition() + way);
    const bool isNear = Vec::getDistance(place, m_csNode->getPosition()) < kNear;
    if (!isNear && !isAnimated) m_csNode->setPosition(place);
    if (isNear || !isAnimated) return endFocuse();
    // The map stays locked for 0.5 + 0.3 = 0.8 seconds, because the handler runs only after the
    // rest.
    m_csNode->runAction(
        sequence(moveTo(kTime, place).eased(Ease::SineIn), delay(kRest), call([this] { endFocuse(); })));
}

void MenuScene::focuseBuildByType(TerrBuildType type, int index, std::function<void()> handler, bool isAnimated) {
    const TerrBuildTypeConfig* row = TerrBuildTypeConfig::findBy(type, index);
    // An unknown type gives the id 0. If the layout has no node for it, the map stays where it is
    // and the handler is still called.
    focuseBuild(row ? row->id : 0, isAnimated, std::move(handler));
}

void MenuScene::setMapTouch(bool enabled) {
    m_slideScale->setTouchEnable(enabled);
    m_shield->setVisible(!enabled);
}

void MenuScene::endFocuse() {
    // The map is unlocked before the handler runs, because the handler may start another movement
    // that locks it again. m_arrive is emptied first for the same reason: the new handler must not
    // be lost, nor the old one called twice. Without a pending movement this only unlocks the map.
    setMapTouch(true);
    if (const auto arrive = std::exchange(m_arrive, nullptr)) arrive();
}
