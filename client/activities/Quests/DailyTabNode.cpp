/*
 * Draws the daily quests under a header with the day's count, the time to the next free refresh
 * and its price. A change of the list redraws header and rows, while the tick of every second
 * redraws the header alone. The refresh button either sends the request at once or first asks the
 * player to confirm the cost.
 */
#include "NodeUI.h"
#include "Questions/CostConfirmPanel.h"
#include "Quests/DailyAchieveManager.h"
#include "Quests/DailyAchieveView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// The tab "日常" of the missions. It shows the daily quests (内政) and a button for new ones.
class DailyTabNode : public NodeUI, public DailyAchieveObserver {
public:
    DailyTabNode() { fileName = "MenuScene/NodeUI/DailyQuest"; }
    void onEnter() override;
    void onDailyAchieveRefresh() override;
    void onAchieveUpdate() override { refreshHeader(); }

private:
    void refreshHeader();
    void refreshQuests();
};
REGISTER_VIEW(DailyTabNode, "Achieve.DailyTabNode");

// Returns why the player can't get new quests now, or an empty text.
static std::string whyNoOtherQuests() {
    // Serves both the button and the open dialog, because a quest can start or finish while the
    // dialog waits for an answer.
    const DailyAchieveManager& quests = DailyAchieveManager::instance();
    if (!quests.isCanStartAchieve()) return Serialize::text("achieve_busy");
    return quests.areQuestsDone() ? Serialize::text("achieve_claimFirst") : "";
}

void DailyTabNode::onEnter() {
    NodeUI::onEnter();
    observe(DailyAchieveManager::instance());
    // Draws what the manager already has, without waiting for its next notification.
    onDailyAchieveRefresh();
}

void DailyTabNode::onDailyAchieveRefresh() {
    refreshHeader();
    showRows<DailyAchieveView>(need("scrollView"), DailyAchieveManager::instance().getAllAchieves());
}

void DailyTabNode::refreshHeader() {
    const DailyAchieveManager& quests = DailyAchieveManager::instance();
    const int done = quests.getFinishCount(), max = quests.getMaxFinishCount();
    // Exactly one of the two nodes is visible. Before the server has sent the list, 0 < 0 is
    // false, so the note appears.
    need("rest").setVisible(done < max);
    need("emptyNote").setVisible(done >= max);
    need<Label>("rest.refreshCount").setRichText("<A2>" + std::to_string(done) + "<A0>/" + std::to_string(max));
    const int64_t left = quests.getLeftRefreshTime();
    need("rest.timecount").setVisible(left > 0);
    need<Label>("rest.timecount.time").setString(formatTime("H:M:S", left));
    // The price falls with the waiting time: 3600 seconds cost 11, 60 seconds cost 1, and 0
    // seconds cost nothing, which also removes the ingot.
    const int price = questPrice(left);
    auto& refresh = need<Button>("rest.refresh");
    refresh.setPrice(price > 0 ? Theme::drawing("ingot") : nullptr, std::to_string(price));
    onTapIf(refresh, whyNoOtherQuests, [this] { refreshQuests(); });
}

void DailyTabNode::refreshQuests() {
    DailyAchieveManager& quests = DailyAchieveManager::instance();
    // Read again at the tap, so a wait that has just ended leads to the free request without a
    // dialog. Both ways send the same request, which carries no price.
    const int64_t left = quests.getLeftRefreshTime();
    if (left <= 0) return quests.onRefreshDailyAchieveRequest();
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>(
        {.cost = questPrice(left),
         .desc = Serialize::text("achieve_refreshNow"),
         .note = Serialize::format("achieve_leftTime", formatTime("H:M:S", left)),
         .notips = "DailyQuest",
         .okHandler = [&quests] { quests.onRefreshDailyAchieveRequest(); },
         .check = [] { return whyNoOtherQuests().empty(); }});
}
