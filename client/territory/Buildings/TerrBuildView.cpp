/*
 * Draws the map elements of one building and turns taps on them into requests to that building.
 * init() connects the buttons, and onEnter() starts to observe the building, the manager and the
 * player before the first refresh. After that, their events lead either to a full refresh() or to
 * one of its parts: title, upgrade marks or bubbles. The texts are read from the building each
 * time; the view itself stores only the select handler and three flags, which let it skip work
 * when nothing has changed.
 */
#include "Buildings/TerrBuildView.h"

#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Pictures/ThemePeople.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Audio.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_VIEW(TerrBuildView, "Territory.TerrBuildView");

namespace {
constexpr int kTerrBuildMaxZOrder = 100;  // the selected building is drawn above the others

// The view holds its building as a reference, which can't be null, so an unknown id has to end the
// construction here.
TerrBuild& buildOf(int buildId) {
    TerrBuild* build = TerrBuildManager::instance().getBuildBy(buildId);
    if (!build) throw std::runtime_error("no building has the id " + std::to_string(buildId));
    return *build;
}
}  // namespace

std::shared_ptr<TerrBuildView> TerrBuild::createView() const {
    return create<TerrBuildView>(TerrBuildView::Args{.buildId = getConfigId()});
}

TerrBuildView::TerrBuildView(Args args) : m_build(buildOf(args.buildId)) {}

void TerrBuildView::init() {
    View::init();
    loadLayout("MenuScene/NodeUI/Building1");
    setScale(0.85f);
    for (const char* name : {"title.name", "JinDu.name"}) need<Label>(name).setString(m_build.getName());
    // Without a text for this type, the button keeps the one from the layout.
    if (const std::string* feature = Serialize::find("Territory_enter_" + m_build.getTypeName()))
        need<Button>("GongNeng.bg2").setString(*feature);
    // The icon is set only here; refreshBubbles() later changes just the amount beside it.
    if (m_build.hasProduction()) showItemIcon(need<Sprite>("roll.reward.icon"), m_build.getProduction().itemId);

    // An unbuilt building has no menu, so the tap leads straight to the upgrade request and ends
    // any selection. Otherwise the handler receives this view and decides about the selection;
    // without a handler, nothing happens.
    need("title.bg").setTouch({.onEnded = [this](const Touch&) {
        if (isUnbuilt()) {
            m_build.request(TerrBuildRequestMode::kUpgrade);
            if (m_selectHandler) m_selectHandler(nullptr);
        } else if (m_selectHandler) {
            m_selectHandler(this);
        }
    }});
    // One request serves all three texts that refresh() can give this button: speed up, look and
    // upgrade.
    need("GongNeng.bg1").onTap([this] {
        m_build.request(TerrBuildRequestMode::kUpgrade);
        if (m_selectHandler) m_selectHandler(nullptr);
    });
    need("GongNeng.bg2").onTap([this] { m_build.request(); });
    for (const char* button : {"GongNeng.bg1", "GongNeng.bg2"}) need(button).setCareful(false);
    need("roll.mianfei").onTap([this] { m_build.requestAccerlate(TerrAccelerateSkipMode::kInFreeTime); });
    need("roll.reward").onTap([this] { m_build.requestonGetReward(true); });
    need("roll.help").onTap([this] { m_build.onHelpFuncionEvent(); });
    // The item is fetched at the time of the tap, because it can be gone since the bubble was
    // drawn.
    need("roll.func").onTap([this] {
        if (const auto item = m_build.getFuncQueueItem()) m_build.onFunctionEvent(item->queueId);
    });
}

void TerrBuildView::onEnter() {
    observe(m_build);
    observe(TerrBuildManager::instance());
    observe(GamePlayer::instance());
    // On the first entry this does nothing, since m_pulses is still false. On a later one it stops
    // the old animation and clears the flag, so that refresh() can start the animation again.
    pulse(false);
    // The state is recalculated before refresh() reads it.
    m_build.updateState();
    refresh();
}

void TerrBuildView::setPositionBy(const Node& picture, const Node* bubble) {
    const Rect box = picture.getBoundingBox();
    // The view has to be moved first, because the offset of the bubble below is measured from its
    // new position.
    setPosition(box.getCenterXY().x, box.y);
    // The roll is a child of the scaled view, so the distance is divided by the scale: at 0.85, a
    // bubble 85 units to the right of the view gets x = 100. Both positions must use the same
    // coordinate system.
    if (bubble) return need("roll").setPosition((bubble->getPosition() - getPosition()) * (1 / getScale()));
    // The bubble begins at three quarters of the picture's height, so it covers only the upper part of the building.
    const float halfBubble = need("roll.reward").getContentSize().height / 2;
    // For a picture 170 high and the scale 0.85, three quarters are 127.5, which is 150 in the
    // view's own units. Half of the bubble's height is then added.
    need("roll").setPositionY(box.height * 0.75f / getScale() + halfBubble);
}

// ---------------------------------------------------------------- display

void TerrBuildView::refresh() {
    const bool upgrading = m_build.isUpgrading();
    // A full refresh closes an open menu, since its buttons may no longer fit the building. The
    // handler gets null so that its owner also forgets the selection.
    if (need("GongNeng").isVisible()) {
        setSelect(false);
        if (m_selectHandler) m_selectHandler(nullptr);
    }
    refreshTitle();
    need("JinDu").setVisible(upgrading);
    need<Label>("title.level").setString(std::to_string(m_build.getLevel()));
    need<Button>("GongNeng.bg1")
        .setString(Serialize::text(upgrading              ? "Territory_speedUp"
                                   : m_build.isMaxLevel() ? "Territory_look"
                                                          : "Territory_upgrade"));

    showOrnament(upgrading, need("JinDu.jiantou"), "Building");
    // For up to a second after the end of an upgrade, isUpgrading() is still true although no time is left.
    if (m_build.getLeftTime() > 0) return updateTime(m_build.getLeftTime());
    refreshBubbles();
}

void TerrBuildView::refreshTitle() {
    // During an upgrade, the progress bar replaces the sign, so name, disc and level are hidden
    // then. The padlock depends only on isUnbuilt().
    const bool unbuilt = isUnbuilt(), upgrading = m_build.isUpgrading();
    const auto show = [this](const char* child, bool visible) { need(child).setVisible(visible); };
    show("title.lock", unbuilt);
    show("title.bg", !upgrading && m_hasName);
    show("title.name", !upgrading && m_hasName);
    show("title.levelbg", !upgrading && (unbuilt || hasLevel()));
    show("title.level", !upgrading && hasLevel());
    // The sign is as wide as the name. A disc for the level or the padlock needs extra space at the left.
    // Without the name, the disc stands in the middle.
    constexpr float kMargins = 24, kDisc = 22, kDiscOnly = 10;
    const bool hasDisc = unbuilt || hasLevel();
    Node &title = need("title"), &name = need("title.name"), &progress = need("JinDu");
    const float width = name.getContentSize().width + kMargins;
    // With a name 60 wide, width is 84: the sign becomes 106 wide with a disc and 84 without, and
    // the progress bar stays at 84. If the name is hidden, the sign shrinks to 10.
    title.setContentSize({m_hasName ? width + (hasDisc ? kDisc : 0) : kDiscOnly, title.getContentSize().height});
    name.setPlacement({.shift = {hasDisc ? 6.f : 0, 0}});
    progress.setContentSize({width, progress.getContentSize().height});
    refreshUp();
}

void TerrBuildView::setNameVisible(bool visible) {
    // The new value is stored even if it is the same, but the title is laid out again only after a
    // real change.
    if (std::exchange(m_hasName, visible) != visible) refreshTitle();
}

// Updates the upgrade marks in the next frame, because they depend on the other buildings, which may be changing, too.
void TerrBuildView::refreshUp() {
    setTimer(0, [this] { showUp(); }, "up");
}

// Marks the building if its upgrade could begin now. The recommended building also gets the text 推荐.
void TerrBuildView::showUp() {
    TerrBuildManager& manager = TerrBuildManager::instance();
    // An unbuilt building and a mere entry fail at hasLevel(). Hiding the names also hides the
    // mark, which is why refreshTitle() ends with refreshUp().
    const bool canRise = m_hasName && hasLevel() && m_build.canUpgrade() && manager.hasEmptyBuildQueue().isFound() &&
                         !m_build.isInNoDisturbMode(TerrBuildRequestMode::kUpgrade);
    need("title.up").setVisible(canRise);
    need("title.advice").setVisible(canRise && manager.getRecommendUpgradeBuild() == &m_build);
}

// Shows at most one bubble. Things that can be collected are more important than a sign such as 求援.
void TerrBuildView::refreshBubbles() {
    // The check of the remaining time excludes the last moment of an upgrade, when isUpgrading()
    // can still be true with nothing left to skip.
    const bool isFree = m_build.isUpgrading() && m_build.getLeftTime() > 0 && m_build.isInFreeTime();
    const int64_t waiting = m_build.getCurProduction().count;
    const int calls = m_build.getHelpListCount();
    const auto func = m_build.getFuncQueueItem();
    const bool isDone = func && func->endTime <= serverTime();
    // The first match wins. The free speed-up comes before the level check, so it also appears
    // while level 1 is being built. A function counts twice: finished, it precedes the calls for
    // help; still running, it follows them. With 500 items waiting, 2 calls and a running
    // function, the reward is shown, after its collection the help, and without calls the
    // countdown.
    const std::string_view shown = isFree                    ? "mianfei"
                                   : m_build.getLevel() <= 0 ? ""
                                   : waiting > 0             ? "reward"
                                   : isDone                  ? "func"
                                   : calls > 0               ? "help"
                                   : func                    ? "func"
                                                             : "";
    Node& roll = need("roll");
    for (const char* bubble : {"mianfei", "help", "reward", "func"}) roll.need(bubble).setVisible(bubble == shown);
    roll.need<Label>("reward.text").setString(ItemUtil::formatItemCount(waiting));
    if (shown == "help") roll.need<Label>("help.text").setString(m_build.getHelpListText());
    // The item exists here, because "func" is chosen only in the two cases that test it.
    if (shown == "func") showFunction(*func);
    pulse(!shown.empty());
    showOrnament(m_build.getLevel() > 0 && m_build.hasEmptyFuncQueue(), *m_csNode, "KongXian2");
    // This function runs at each time update, so the events are sent only when the free state
    // changes.
    if (std::exchange(m_isFree, isFree) != isFree)
        EventDispatcher::instance().dispatcher(isFree ? roll_appear : roll_disappear);
    // Unlike the events above, this is repeated at each call while the rest is free, so observers
    // must cope with repetition.
    if (isFree) {
        if (TerrQueue* queue = m_build.getQueue()) queue->notifyObservers(&TerrQueueObserver::onQueueUpgradeFree);
    }
    if (m_build.getLevel() <= 0 || !m_build.hasProduction()) return;
    // The amount grows in steps, so the bubble is updated at the next step.
    const int64_t passed = m_build.getProductTime() % kTerrBuildProductIntervalInView;
    // If the interval were 60 and the production time 130, 10 would have passed and the timer
    // would wait 50. The remainder is smaller than the interval, so the delay is above zero.
    setTimer(float(kTerrBuildProductIntervalInView - passed), [this] { refreshBubbles(); }, "production");
}

void TerrBuildView::pulse(bool on) {
    // Without this check, each refresh would restart the animation from its beginning.
    if (std::exchange(m_pulses, on) == on) return;
    Node& roll = need("roll");
    roll.stopAllActions();
    // Stopping can leave the roll at any scale between 1 and 1.08, so it is reset.
    roll.setScale(1);
    if (on) roll.runAction(repeatForever(sequence(scaleTo(0.8f, 1.08f), scaleTo(0.8f, 1))));
    showOrnament(on, roll, "Build1");
}

void TerrBuildView::showFunction(const TerrBuild::FuncItem& item) {
    Node& bubble = need("roll.func");
    const int64_t left = item.endTime - serverTime();
    auto& icon = bubble.need<Sprite>("icon");
    // The id is first looked up as a hero and only then treated as an item, so a hero wins if both
    // have the same id. An id of zero or less uses the image of the entry.
    if (const auto hero = HeroConfig::find(item.itemId)) {
        constexpr float kPortrait = 30;
        icon.setImage(getHeroIcon(hero->id), Theme::portrait(personOf(*hero), kPortrait));
    } else if (item.itemId > 0) {
        showItemIcon(icon, item.itemId);
    } else {
        icon.setImage(item.image);
    }
    bubble.need<Label>("text").setString(left > 0         ? formatTime("H:M:S", left)
                                         : item.count > 0 ? ItemUtil::formatItemCount(item.count)
                                                          : "");
    // Only a running countdown needs the timer. refreshBubbles() chooses the bubble anew, so a
    // function that has ended can rise above the help bubble.
    if (left > 0) {
        setTimer(1, [this] { refreshBubbles(); }, "function");
    }
}

void TerrBuildView::updateTime(int64_t leftTime) {
    // The end of the countdown changes the title and the menu too, so everything is redrawn. The
    // two functions don't call each other endlessly, because refresh() comes back here only while
    // time is left.
    if (leftTime <= 0) return refresh();
    // The progress is subtracted, so a value of 0.25 fills the bar to 75 percent.
    need<ProgressBar>("JinDu.jindu2").setPercent(100 - 100 * m_build.getProgress());
    refreshBubbles();
}

void TerrBuildView::showTitle(bool visible) {
    constexpr float kDelay = 0.2f;
    setTimer(kDelay, [this, visible] { need("title").setVisible(visible); }, "title");
}

bool TerrBuildView::setSelect(bool selected) {
    const bool hasMenu = !isUnbuilt() && m_build.getSelfFuc(), opens = selected && hasMenu;
    need("GongNeng").setVisible(opens);
    need("roll").setVisible(!opens);  // the menu is shown instead of the bubble
    setLocalZOrder(opens ? kTerrBuildMaxZOrder : 0);
    // Deselecting sends no request, so refresh() can call setSelect(false) without opening a
    // dialog.
    if (selected && !hasMenu)
        m_build.request(isUnbuilt() ? TerrBuildRequestMode::kUpgrade : TerrBuildRequestMode::kOther);
    return opens;
}

// ---------------------------------------------------------------- events

void TerrBuildView::updateBuild(const TerrBuild& build) {
    // Another building can affect only the upgrade marks here, so the rest isn't redrawn.
    if (&build == &m_build)
        refresh();
    else
        refreshUp();
}

void TerrBuildView::onBuildUpFinish(int buildId) {
    // A new level of the main hall can unlock other buildings.
    if (buildId != getBuildId() && buildId != static_cast<int>(TerrBuildType::kGuanfu)) return;
    refresh();
    // Views that were refreshed only because of the main hall stop here; the effect and the sound
    // belong to the finished building.
    if (buildId != getBuildId()) return;
    const auto effect = createEffect("BuildUp");
    effect->setPosition(0, 60);
    m_csNode->addChild(effect);
    // The effect removes itself after 1.5 seconds; otherwise one more node would remain after each
    // upgrade.
    effect->runAction(sequence(delay(1.5f), removeSelf()));
    Audio::playEffect("building.mp3");
}

void TerrBuildView::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    // A new level of the player matters only if updateState() returns true; otherwise nothing is
    // redrawn.
    if (attrId == PlayerAttr::level && m_build.updateState()) return refresh();
    if (attrId == PlayerAttr::gold) refreshUp();  // the player may now be able to pay for the next level, or no longer
}
