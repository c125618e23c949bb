/*
 * Shows the crusades with their cards and timers, and turns taps into requests or dialogs. The
 * page draws what the DailyAchieveManager holds and is told of changes as its observer: a new list
 * redraws everything, the update each second only the header. Conditions are written as functions
 * that return the reason for a refusal, or an empty text if the action is allowed. Actions that
 * cost money go through a CostConfirmPanel with a check of its own.
 */
#include "Metadatas/ArgConfig.h"
#include "NodeUI.h"
#include "Quests/CrusadeFinish.h"
#include "Quests/CrusadeHeroPanel.h"
#include "Quests/DailyAchieveView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// A crusade in the list. Unlike a daily quest, a crusade begins with the choice of its heroes.
class CrusadeAchieveView : public DailyAchieveView {
public:
    CrusadeAchieveView() : DailyAchieveView("MenuScene/NodeUI/TaskCrusadeItem") {}
    void setModel(const DailyAchieve& crusade);

protected:
    std::string getRefusal() const override;
    void begin() override;
    void finish() override;
    void accelerate() override;
};

// The tab "讨伐" of the missions. It shows the crusades and the number of cards (出征令). Each crusade uses a card, and
// used cards are restored one after another.
class CrusadeTabNode : public NodeUI, public DailyAchieveObserver {
public:
    CrusadeTabNode() { fileName = "MenuScene/NodeUI/TaskCrusade"; }
    void onEnter() override;
    void onGetCrusadeInfo() override;
    // Leaves the rows alone, because rebuilding the whole list each second isn't needed for the
    // header's countdowns.
    void onAchieveUpdate() override { refreshHeader(); }

private:
    void refreshHeader();
    void refreshOffer();
    void finishAll();
};
REGISTER_VIEW(CrusadeTabNode, "Achieve.CrusadeTabNode");

namespace {

// Returns a text if the player has no card (出征令) for a crusade, otherwise an empty text.
std::string whyNoCrusade() {
    return DailyAchieveManager::instance().getCrusadeNum() > 0 ? "" : Serialize::text("achieve_CrusadeAchieve_1_c");
}
std::string whyNotAllCrusades() {
    // The privilege comes first, so a player without it isn't told about missing cards.
    const std::string lack = PrivilegeManager::instance().getRefusal(Privilege::kCrusadeUnlock);
    return lack.empty() ? whyNoCrusade() : lack;
}
std::string whyNoOtherCrusades() {
    const DailyAchieveManager& crusades = DailyAchieveManager::instance();
    // A running crusade blocks a new offer, and so does a full set of finished ones whose rewards
    // haven't been taken.
    if (!crusades.isCanRefreshCrusades()) return Serialize::text("achieve_CrusadeTab_1");
    return crusades.areCrusadesDone() ? Serialize::text("10507") : "";
}

}  // namespace

// ---------------------------------------------------------------- posters

void CrusadeAchieveView::setModel(const DailyAchieve& crusade) {
    DailyAchieveView::setModel(crusade);
    need<Art>("poster").setArt({"poster", "quality" + std::to_string(crusade.config->quality)});
    need<Label>("banner").setString(Text::getChar(crusade.config->title, 1));
}

std::string CrusadeAchieveView::getRefusal() const { return whyNoCrusade(); }
// Sends nothing yet: the request goes out from CrusadeHeroPanel once the heroes are chosen.
void CrusadeAchieveView::begin() { dialogOwnerOf(*this).openDialog<CrusadeHeroPanel>({.crusadeId = achieve().id}); }
void CrusadeAchieveView::finish() { DailyAchieveManager::instance().onGetCrusadeRewardRequest(achieve().id); }
void CrusadeAchieveView::accelerate() { dialogOwnerOf(*this).openDialog<CrusadeFinish>({.crusadeId = achieve().id}); }

// ---------------------------------------------------------------- the page

void CrusadeTabNode::onEnter() {
    NodeUI::onEnter();
    observe(DailyAchieveManager::instance());
    DailyAchieveManager::instance().onGetCrusadeInfoRequest();
    // Draws the known crusades at once instead of waiting for the reply. Below the level for
    // crusades no request is sent, so this may be the only drawing.
    onGetCrusadeInfo();
}

void CrusadeTabNode::onGetCrusadeInfo() {
    refreshHeader();
    showRows<CrusadeAchieveView>(need("scrollView"), DailyAchieveManager::instance().getCrusades());
}

void CrusadeTabNode::refreshHeader() {
    const DailyAchieveManager& crusades = DailyAchieveManager::instance();
    const int max = static_cast<int>(ArgConfig::getNumber("complete_num"));
    need<Label>("num").setString(Serialize::format("achieve_crusade_cards", crusades.getCrusadeNum(), max));
    const int64_t nextCard = crusades.getNextCardTime(), nextOffer = crusades.getCrusadeRefreshTime();
    // With the maximum number of cards nothing is left to restore, so the timer is hidden even if
    // a time is still set.
    need("time_node").setVisible(nextCard > 0 && crusades.getCrusadeNum() < max);
    need<Label>("time_node.time").setString(formatTime("H:M:S", nextCard));
    need("refreshtime").setVisible(nextOffer > 0);
    need<Label>("refreshtime.time").setString(formatTime("H:M:S", nextOffer));
    // Takes the place of the countdown: exactly one of the two is visible, matching the choice in
    // refreshOffer() between a free and a paid request.
    need("text_free").setVisible(nextOffer <= 0);
    onTapIf(need<Button>("refresh"), whyNoOtherCrusades, [this] { refreshOffer(); });
    onTapIf(need<Button>("yijian"), whyNotAllCrusades, [this] { finishAll(); });
}

void CrusadeTabNode::refreshOffer() {
    DailyAchieveManager& crusades = DailyAchieveManager::instance();
    // A free refresh needs no question, so the request is sent directly.
    if (crusades.getCrusadeRefreshTime() <= 0) return crusades.onGetCrusadeRefreshRequest();
    // The time in the note is fixed when the dialog opens. The check looks at the current state,
    // since a crusade can start or finish in the meantime. Capturing `crusades` by reference is
    // fine here because it refers to the singleton and not to a local object.
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>(
        {.cost = static_cast<int64_t>(ArgConfig::getNumber("refresh_money")),
         .desc = Serialize::text("achieve_refreshNow"),
         .note = Serialize::format("achieve_leftTime", formatTime("H:M:S", crusades.getCrusadeRefreshTime())),
         .okHandler = [&crusades] { crusades.onGetCrusadeRefreshRequest(); },
         .check = [] { return whyNoOtherCrusades().empty(); }});
}

void CrusadeTabNode::finishAll() {
    DailyAchieveManager& crusades = DailyAchieveManager::instance();
    const int cards = crusades.getCrusadeNum();
    // The price covers the cards held now: at 20 for each, 3 cards cost 60. If a fourth is
    // restored while the dialog is open, the check fails, because the price and the text no longer
    // fit.
    dialogOwnerOf(*this).openDialog<CostConfirmPanel>(
        {.cost = static_cast<int64_t>(ArgConfig::getNumber("complete_money")) * cards,
         .desc = Serialize::format("achieve_crusade_all", cards),
         .okHandler = [&crusades] { crusades.onGetCrusadeSSvipRequest(); },
         .check = [&crusades, cards] { return crusades.getCrusadeNum() == cards; }});
}
