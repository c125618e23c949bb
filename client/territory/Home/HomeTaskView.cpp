/*
 * Fills the strips for the main mission, the merit, the adviser and the next feature with data
 * from the managers. onEnter() connects the taps and draws everything once; after that the events
 * of AchieveManager redraw the parts they affect. Whether a strip is folded is stored only in the
 * visibility of its background node. fold() flips it, and the refresh methods read it to decide
 * what else to show.
 */
#include "Home/HomeTaskView.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "UI/ViewUtil.h"
#include "Unlocks/FunctionNotOpenPanel.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Unlocks/GuideManager.h"
#include "platform/Label.h"
#include "platform/Random.h"
#include "platform/Sprite.h"

static void openMainLine() {
    // Without a current main mission the tap does nothing.
    if (AchieveManager::instance().getCurMainAchieve()) g_scene->openDialog("MainLineAchievePanel");
}

void HomeTaskView::onEnter() {
    observe(AchieveManager::instance());
    if (Node* main = m_overlay.find("Recommend.main")) {
        main->need("bg").onTap(openMainLine);
        main->need("bg1").onTap([this, main] {
            // fold() has to come first, because the event reports the state after the tap: true if
            // the background is visible again.
            fold(*main, "bg", "text");
            EventDispatcher::instance().dispatcher(task_switch_click, main->need("bg").isVisible());
        });
    }
    if (Node* merit = m_overlay.find("Recommend.gongxun")) {
        merit->need("bg4").onTap([] {
            const AchieveManager& missions = AchieveManager::instance();
            // Only if the merit has reached its maximum and hasGongXunBoxReward() is true does a
            // tip replace the panel.
            if (missions.getGongXun() >= missions.getMaxGongXun() && missions.hasGongXunBoxReward())
                g_scene->showTipByKey("Home_meritDone");
            else
                g_scene->openDialog("GongXunAchievePanel");
        });
        merit->need("bg3").onTap([this, merit] { fold(*merit, "bg4", "text_0"); });
    }
    // The strip of the player's team. HomeTeamView shows it while he has a team.
    if (Node* team = m_overlay.find("Recommend.fuben")) team->setVisible(false);
    if (Node* girl = m_overlay.find("people")) {
        girl->need("content.fresh").onTap([this] { refreshGirlGuide(true); });
        // A tap on the text does the same as a tap on the strip of the main mission.
        girl->need("content").onTap(openMainLine);
        girl->need("icon").onTap([girl] {
            // Only the speech bubble is switched, not the adviser. refreshGirlGuide() leaves the
            // visibility of `content` alone, so a bubble that the player closed stays closed when
            // the text changes.
            Node& content = girl->need("content");
            content.setVisible(!content.isVisible());
        });
    }
    if (Node* notice = m_overlay.find("function.tubiaodi")) {
        notice->onTap([] {
            if (const auto* next = FunctionNoticeManager::instance().getFunctionNoticeForHomeUI())
                g_scene->openDialog<FunctionNotOpenPanel>({.id = next->id});
        });
    }
    refreshRecommendAchieve();
    refreshGongXunAchieve();
    refreshGirlGuide();
    refreshFunctionNotice();
}

void HomeTaskView::fold(Node& strip, const char* background, const char* text) {
    // The new state is the opposite of what the background shows now. Afterwards both strips are
    // redrawn, as this method doesn't know which one it got, and showState() then swaps the
    // progress for the `folded` node or back.
    const bool visible = !strip.need(background).isVisible();
    strip.need(background).setVisible(visible);
    strip.need(text).setVisible(visible);
    refreshRecommendAchieve();
    refreshGongXunAchieve();
}

// Writes the mission at the left and the progress at the right. If there isn't enough space, the left text gets
// smaller.
void HomeTaskView::showState(Node& strip, const char* text, const char* background, const std::string& what,
                             const std::string& state) {
    constexpr float kMargins = 16 + 14 + 8;
    auto& left = strip.need<Label>(text);
    auto& right = strip.need<Label>("state");
    left.setString(what);
    right.setRichText(state);
    const bool isUnfolded = strip.need(background).isVisible();
    right.setVisible(isUnfolded);
    strip.need("folded").setVisible(!isUnfolded);
    // Both texts must be set before this line, because the width of the right one decides how much
    // the left one gets. In a strip 300 wide with a progress text 60 wide, 300 - 60 - 38 = 202
    // remain.
    ViewUtil::shrinkToWidth(left, strip.getContentSize().width - right.getContentSize().width - kMargins);
}

void HomeTaskView::showRecommend() {
    Node* main = m_overlay.find("Recommend.main");
    // fold() is a toggle, so it may only be called if the strip is folded. Otherwise this would
    // close a strip that is already open.
    if (main && !main->need("bg").isVisible()) fold(*main, "bg", "text");
}

// ---------------------------------------------------------------- missions

void HomeTaskView::refreshRecommendAchieve() {
    Node* main = m_overlay.find("Recommend.main");
    if (!main) return;
    // The strip shows the current sub-mission, whereas a tap on it depends on getCurMainAchieve().
    // Without a sub-mission the whole strip disappears.
    const Achieve* achieve = AchieveManager::instance().getCurMainSubAchieve();
    main->setVisible(achieve != nullptr);
    if (!achieve) return;
    // An unfinished mission shows its count, such as 3/10, and a finished one the text that it is
    // done.
    showState(*main, "text", "bg", achieve->getConfig().des,
              achieve->isFinished()
                  ? "<New9>" + Serialize::text("Home_taskDone")
                  : std::to_string(achieve->getProgress()) + "/" + std::to_string(achieve->getMaxProgress()));
    // The mark also needs an unfolded strip. fold() runs this method again, so the mark comes and
    // goes with the background.
    main->need("ready").setVisible(achieve->isFinished() && main->need("bg").isVisible());
}

void HomeTaskView::refreshGongXunAchieve() {
    Node* merit = m_overlay.find("Recommend.gongxun");
    if (!merit) return;
    const AchieveManager& missions = AchieveManager::instance();
    const int now = missions.getGongXun(), max = missions.getMaxGongXun();
    // The two flags are independent. With a maximum of 100, a merit of 40 shows 40/100, even if a
    // reward is waiting. At 100 the right side shows the text about the boxes while a reward
    // waits; after that it is empty and the left side says that the merit is full.
    const bool isFull = now >= max, isWaiting = missions.canGongXunReward();
    showState(*merit, "text_0", "bg4", Serialize::text(isFull && !isWaiting ? "Home_meritFull" : "Home_merit"),
              !isFull      ? std::to_string(now) + "/" + std::to_string(max)
              : !isWaiting ? ""
                           : "<New9>" + Serialize::text("Home_meritBoxes"));
    merit->need("ready").setVisible(isWaiting && merit->need("bg4").isVisible());
}

void HomeTaskView::refreshGirlGuide(bool isRandom) {
    Node* girl = m_overlay.find("people");
    if (!girl) return;
    const Achieve* current = AchieveManager::instance().getCurMainAchieve();
    constexpr int kLastLevel = 20;  // the highest level at which the adviser appears
    // Without a current mission the adviser is hidden and the next line returns, so `current` can
    // be dereferenced below.
    girl->setVisible(current && GamePlayer::instance().getLevel() <= kLastLevel);
    if (!girl->isVisible()) return;
    auto missions = AchieveManager::instance().getMainSubAchieve(current->getId());
    // The main mission goes to the end of the list. The list is therefore not empty, and front()
    // is the first sub-mission or, if there is none, the main mission itself.
    missions.push_back(*current);
    // Returns a reference into the table row, so `lines` below doesn't copy the texts.
    const auto linesOf = [](const Achieve& mission) -> const auto& {
        return missionRow<RoleMissionConfig>(mission.getId()).guide;
    };
    const auto& lines = linesOf(missions.front());
    // Most missions of later chapters have no explanation. Then the adviser is usually hidden.
    const bool hasReward = std::ranges::any_of(missions, &Achieve::isFinished) &&
                           !std::ranges::all_of(missions, &std::vector<std::string>::empty, linesOf);
    // From here on, `lines` can only be empty if hasReward is true. The choice of the speech below
    // relies on this, because it takes a line from the list only if there is no reward.
    girl->setVisible(hasReward || !lines.empty());
    if (!girl->isVisible()) return;
    Node& fresh = girl->need("content.fresh");
    // The button asks for another line, so it needs at least two of them. It is also hidden while
    // the adviser speaks about a reward.
    fresh.setVisible(!hasReward && lines.size() > 1);
    auto& speech = girl->need<Label>("content.text");
    constexpr float kMargins = 10 + 6;
    // The text ends where the button begins, or at the edge of the bubble if the button is hidden.
    // With the button at x = 200 the text may be 200 - 16 = 184 wide.
    const float end = fresh.isVisible() ? fresh.getBoundingBox().x : girl->need("content").getContentSize().width;
    speech.setTextWidth(end - kMargins);
    // A waiting reward comes before the explanations. Without isRandom the first line is used, so
    // the choice of the line is repeatable.
    speech.setString(hasReward ? Serialize::text("Home_taskReward") : isRandom ? randomOf(lines) : lines.front());
}

void HomeTaskView::onRefreshAchieve(AchieveType type) {
    // Merit and main missions have separate strips, and other types of missions change nothing
    // here.
    if (type == AchieveType::kGongXun) refreshGongXunAchieve();
    if (type != AchieveType::kMainLine) return;
    refreshRecommendAchieve();
    refreshGirlGuide(true);
}

// Redraws everything without a look at the type, because a reward from either kind of mission can
// end the state that a strip or the adviser shows.
void HomeTaskView::onGetAchieveReward(AchieveType, int) {
    refreshGirlGuide();
    refreshRecommendAchieve();
    refreshGongXunAchieve();
}

void HomeTaskView::onChapterOpen(int head) {
    refreshGirlGuide();
    // During the guide only the dialog is left out. The adviser has been updated before this
    // check.
    if (GuideManager::instance().isInGuide()) return;
    PopDialogManager::instance().addPopDialog(
        {.name = "Achieve.ChapterOpenPanel",
         .func = [head] { return g_scene->openDialog("ChapterOpenPanel", {{"id", head}}); },
         .level = DialogLevel::kThrLevel,
         .bCheck = true});  // waits until the other dialogs are closed
}

// ---------------------------------------------------------------- the next feature

void HomeTaskView::refreshFunctionNotice() {
    Node* notice = m_overlay.find("function");
    if (!notice) return;
    constexpr int kFromLevel = 15;
    const bool isHome = g_scene->getType() == SceneType::kHomeScene;
    // On the maps and below level 15 there is no candidate, so the notice is hidden.
    const FunctionNoticeConfig* next = isHome && GamePlayer::instance().getLevel() >= kFromLevel
                                           ? FunctionNoticeManager::instance().getFunctionNoticeForHomeUI()
                                           : nullptr;
    notice->setVisible(next != nullptr);
    if (!next) return;
    showFunctionIcon(notice->need<Sprite>("tubiao"), *next);
    auto &name = notice->need<Label>("name"), &condition = notice->need<Label>("tiaojian");
    name.setString(next->name);
    condition.setString(FunctionNoticeManager::instance().getOpenTips(next->id));
    // The box is only as wide as its texts, because there are buildings next to it.
    constexpr float kMargin = 10;
    // The longer text decides, which is why both are set first. If the name ends at 90 and the
    // condition at 130, the box is 140 wide.
    const float width = std::max(name.getBoundingBox().getMaxX(), condition.getBoundingBox().getMaxX()) + kMargin;
    notice->setContentSize({width, notice->getContentSize().height});
    // Places the box at the top left again after its width has changed.
    notice->setPlacement({.left = 0, .top = 0});
}
