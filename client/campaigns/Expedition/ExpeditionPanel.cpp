/*
 * Draws the expedition map from the state that ExpeditionManager holds and redraws parts of it
 * when the manager, the depot or the activity reports a change. Opening the dialog first shows
 * what is already known and then asks the server for the state, whose arrival runs the same
 * refresh again. Stones of guards are kept between refreshes so that a finished animation isn't
 * undone, while the event views are rebuilt each time. Taps on guards and items are checked
 * against the manager's current state before they open a further dialog.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "Activity/NewActivityManager.h"
#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Expedition/ExpeditionEventView.h"
#include "Expedition/ExpeditionHeroSlotView.h"
#include "Expedition/ExpeditionManager.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

ExpeditionManager& manager() { return ExpeditionManager::instance(); }

// The stone of a guard on the map. The clouds above it move apart when the guard is defeated.
class GuardView : public NodeView {
public:
    GuardView(int levelId, std::function<void()> challenge) : m_levelId(levelId), m_challenge(std::move(challenge)) {
        fileName = "MenuScene/NodeUI/RuinsMainLevel";
    }
    // The clouds can't close again. If the guard is alive again after a reset, he needs a new view.
    bool isFor(const ExpeditionMonster& guard) const {
        // A view that hasn't played its fall fits the guard alive or dead, so it can go from one
        // state to the other. After fall() it fits only while the guard is dead.
        return guard.getId() == m_levelId && (guard.isDead() || !m_hasFallen);
    }
    void show(const ExpeditionMonster& guard);
    void fall();

protected:
    void initNode() override {
        need("boss").onTap([this] { m_challenge(); });
    }

private:
    void showClouds() {
        for (const char* cloud : {"veil", "zhezhao"}) need(cloud).setVisible(true);
    }
    const int m_levelId;
    const std::function<void()> m_challenge;
    bool m_hasFallen = false;
};

// For a dead guard this just hides the stone and leaves the clouds alone. The clouds are moved by
// fall(), which the panel calls separately when the animation is due.
void GuardView::show(const ExpeditionMonster& guard) {
    need("boss").setVisible(!guard.isDead());
    if (guard.isDead()) return;
    if (!guard.isBoss()) showClouds();
    const int quality = ItemUtil::getQuality(guard.getImageId());
    need<Art>("boss.stone").setTones("quality" + std::to_string(quality));
    showHeroPortrait(need<Sprite>("boss.face"), guard.getImageId(), quality);
    need<Label>("boss.name").setString(ItemUtil::getName(guard.getImageId()));
    showHpLeft(need<ProgressBar>("boss.hp"), guard.getHp());
}

// The clouds are made visible here too, because a view created for a guard who is already dead has
// skipped that step in show().
void GuardView::fall() {
    m_hasFallen = true;
    showClouds();
    Layout::play(*this, "fall");
}

}  // namespace

// The map of the expedition (遗迹), with the guards and events. At the bottom are the player's heroes, and the items
// that he can use.
class ExpeditionPanel : public Dialog, public ExpeditionObserver, public DepotObserver, public ActivityObserver {
public:
    struct Args {
        // The id of the activity if the dialog opens after a fight. If it is 0, the dialog also plays the animations of
        // guards whose defeat the player has already seen.
        int queue = 0;
        FIELDS(queue);
    };
    explicit ExpeditionPanel(Args args) : m_playsAgain(args.queue == 0) { fileName = "MenuScene/NodeUI/RuinsMain"; }

    void onGetExpeditionInfo() override { refresh(); }
    void onRemoveEvent() override { refreshMap(); }
    void onPickupAchieveReward() override { refreshRedDot(need("achieve"), manager().canAchievePickup()); }
    void onJumpNextChapter() override;
    void onSyncSlotInfo() override { refreshHeroes(); }
    void itemUpdate(const RewardList&) override { refreshItems(); }
    void onUpdateActivity(int) override { refreshTime(); }
    void onActivityEnded(int) override;

protected:
    void initNode() override;

private:
    static constexpr size_t kPlaces = 4;  // number of places for guards
    // Can return null, so callers check the result. It is looked up anew on each call instead of
    // being stored.
    static ActivityBase* getActivity() {
        return NewActivityManager::instance().getActivity(NewActivityType::kExpedition);
    }
    void refresh();
    void refreshTime();
    void refreshItems();
    void refreshHeroes();
    void refreshMap();
    GuardView& showGuard(const std::string& place, const ExpeditionMonster& guard);
    void showFallen(GuardView& view, const ExpeditionMonster& guard);
    void addEvents(Node& place, const ExpeditionMonster& guard);
    void openItem(size_t index);
    void challenge(int levelId);

    // True until the map has been drawn once with a chapter, if the dialog was opened with queue
    // 0.
    bool m_playsAgain;
    std::set<int> m_fallen;  // guards whose events are shown as new
    // Not owned: the nodes belong to the event places on the map. Whoever removes them from there
    // must also clear this list, or the next refresh would use dangling pointers.
    std::vector<Node*> m_events;
};
REGISTER_DIALOG(ExpeditionPanel, "Expedition.ExpeditionPanel");

void ExpeditionPanel::initNode() {
    const auto& items = manager().getItemUseInfo();
    for (size_t i = 0; i < items.size(); ++i) {
        auto& icon = need<ItemNode>("item" + std::to_string(i + 1) + ".icon");
        icon.initItem(items[i].id);
        icon.setTouchEnable(false);
        icon.onTap([this, i] { openItem(i); });
        need<Label>("item" + std::to_string(i + 1) + ".name").setString(ItemUtil::getName(items[i].id));
    }
    need("achieve").onTap([this] { openDialog("Expedition.ExpeditionAchievePanel"); });
    need("shop").onTap([this] { openDialog("Expedition.ExpeditionStorePanel"); });
    need("buttonnext").onTap([this] {
        openDialog<ConfirmPanel>({.text = Serialize::text("Expedition_leaveChapter"),
                                  .okHandler = [] { manager().onJumpNextChapterRequest(); }});
    });

    // Observing starts before the request below, so that the reply finds the panel registered.
    observe(manager());
    observe(DepotManager::instance());
    if (ActivityBase* activity = getActivity()) observe(*activity);
    refresh();
    manager().onGetExpeditionInfoRequest();
}

void ExpeditionPanel::refresh() {
    const ExpeditionChapter* chapter = manager().getCurChapter();
    need<Label>("textzj").setString(chapter ? Serialize::format("Expedition_chapter", chapter->getId()) : "");
    refreshTime();
    refreshHeroes();
    refreshMap();
    // Called directly as a plain refresh of the red dot; no reward needs to have been taken.
    onPickupAchieveReward();
}

void ExpeditionPanel::refreshTime() {
    const ActivityBase* activity = getActivity();
    need<Label>("time").setString(
        activity ? Serialize::format("Expedition_reset",
                                     formatDTime(Serialize::text("Expedition_timeLeft_c"), activity->getLeftTime()))
                 : "");
}

void ExpeditionPanel::onActivityEnded(int) {
    g_scene->showTipByKey("Expedition_over");
    close();
}

// ---------------------------------------------------------------- heroes and items

void ExpeditionPanel::refreshItems() {
    const auto& items = manager().getItemUseInfo();
    for (size_t i = 0; i < items.size(); ++i) {
        Node& item = need("item" + std::to_string(i + 1));
        const int64_t count = DepotManager::instance().getItemCount(items[i].id);
        item.need<Label>("num").setString(ItemUtil::formatItemCount(count));
        item.need<Label>("num").setColorId(count > 0 ? "A0" : "New11");
        item.need("helps").setVisible(items[i].isHelpful());
    }
}

void ExpeditionPanel::openItem(size_t index) {
    if (!manager().getCurChapter()) return;
    const std::string refusal = manager().getItemUseInfo()[index].getRefusal();
    if (!refusal.empty()) return void(g_scene->showTips(refusal));
    // The dialog counts items from 1, like the node names: index 0 is the node item1 and is passed
    // as 1.
    openDialog("Expedition.UseExpeditionItemPanel", {{"item", index + 1}});
}

// New losses are highlighted for a moment. Heroes who have fallen keep their place in the list during this time.
void ExpeditionPanel::refreshHeroes() {
    constexpr float kBright = 1.5f;
    bool hasLost = false;
    std::vector<ExpeditionTarget> heroes;
    // Sorting by the seen shares keeps a hero in place who had 0.3 when last seen and has 0 now.
    // He moves once seeHp() has run.
    for (const ExpeditionHeroSlot& slot : manager().getSlotList(true)) {
        heroes.emplace_back(slot).seenHp = manager().getSeenHp(slot.getHeroUid());
        // Only losses count: seen 0.8 and now 0.5 starts the timer below, seen 0.5 and now 0.8
        // doesn't.
        hasLost |= heroes.back().seenHp > slot.getHp();
    }
    showRows<ExpeditionHeroSlotView>(need("scrollview"), std::move(heroes));
    refreshItems();  // other items may be helpful now
    if (!hasLost) return;
    setTimer(
        kBright,
        [this] {
            // This must come before the refresh. It makes seen and current shares equal, so the
            // next pass finds no loss and sets no timer; otherwise the same loss would be
            // highlighted again and again.
            manager().seeHp();
            refreshHeroes();
        },
        "losses");
}

// ---------------------------------------------------------------- the map

void ExpeditionPanel::onJumpNextChapter() {
    for (Node* event : m_events) event->removeFromParent();
    m_events.clear();
    // The set holds level ids without their chapter, so an id left over from the old chapter could
    // mark events of the new one as new.
    m_fallen.clear();
}

// Old events are removed before the chapter is checked, so none stay on the map when there is no
// chapter.
void ExpeditionPanel::refreshMap() {
    for (Node* event : m_events) event->removeFromParent();
    m_events.clear();
    const ExpeditionChapter* chapter = manager().getCurChapter();
    const bool isFinished = chapter && chapter->isFinish();
    need("buttonnext").setVisible(isFinished && chapter->hasNext());
    need("last").setVisible(isFinished && !chapter->hasNext());
    if (!chapter) return;
    const auto& levels = chapter->getAllLevels();
    for (size_t i = 0; i < kPlaces; ++i) {
        const std::string place = std::to_string(i + 1);
        // Places without a guard are emptied, as they may still hold a view from an earlier
        // chapter. With three guards, i = 3 clears boss4.
        if (i >= levels.size()) {
            need("boss" + place).removeAllChildren();
            continue;
        }
        GuardView& view = showGuard("boss" + place, levels[i]);
        if (!levels[i].isDead()) continue;
        // Has to run before addEvents(), which reads the ids that this call puts into m_fallen.
        showFallen(view, levels[i]);
        addEvents(need("events" + place), levels[i]);
    }
    // Not reached while the chapter is null, so the animations still play when the state arrives
    // later. After that, the refresh caused by the server's reply doesn't repeat them.
    m_playsAgain = false;
    // The boss appears once all other guards are dead and disappears when he is dead himself. He
    // doesn't pass through showFallen() or addEvents().
    const bool isBossNext = std::ranges::all_of(levels, &ExpeditionMonster::isDead) && !chapter->getBoss().isDead();
    need("boss").setVisible(isBossNext);
    if (isBossNext) showGuard("boss.place", chapter->getBoss());
}

// Reuses the view in the holder if it still fits the guard, otherwise replaces it. The cast relies
// on the holder containing nothing but a single GuardView.
GuardView& ExpeditionPanel::showGuard(const std::string& place, const ExpeditionMonster& guard) {
    Node& holder = need(place);
    auto* view = holder.getChildren().empty() ? nullptr : static_cast<GuardView*>(holder.getChildren().front().get());
    if (!view || !view->isFor(guard)) {
        holder.removeAllChildren();
        // The id is copied because the tap comes long after this call, when the reference to the
        // guard may no longer be valid.
        view = &holder.add(create<GuardView>(guard.getId(), [this, id = guard.getId()] { challenge(id); }));
    }
    view->show(guard);
    return *view;
}

void ExpeditionPanel::showFallen(GuardView& view, const ExpeditionMonster& guard) {
    // Must be read before recordFin() below, after which the guard counts as seen. m_fallen keeps
    // the id, so his events are still shown as new on later refreshes of this panel.
    const bool isNew = !manager().hasFinRecord(guard.getId());
    if (isNew) m_fallen.insert(guard.getId());
    if (isNew || m_playsAgain) view.fall();
    manager().recordFin(guard.getId());
}

void ExpeditionPanel::addEvents(Node& place, const ExpeditionMonster& guard) {
    constexpr Vec kStep{40, -20};
    int count = 0;
    for (const auto& [index, event] : guard.getEventList()) {
        auto& view = place.add(create<ExpeditionEventView>(event, m_fallen.contains(guard.getId())));
        // Events are staggered so that they don't lie exactly on each other: the first is at (40,
        // -20), the second at (80, -40).
        view.setPosition(kStep * static_cast<float>(++count));
        m_events.push_back(&view);
    }
}

void ExpeditionPanel::challenge(int levelId) {
    // The guard is looked up again at the moment of the tap, because he may have been defeated
    // since his view was drawn.
    const ExpeditionMonster* guard = manager().getCurChapter()->getLevel(levelId);
    if (!guard || guard->isDead()) return g_scene->showTipByKey("Expedition_beaten");
    openDialog("Expedition.ExpeditionChallengePanel", {{"level", levelId}});
}
