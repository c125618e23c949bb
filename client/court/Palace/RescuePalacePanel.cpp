/*
 * Shows the three leaders of the hall and, in a dialog, the boxes of one of them. Both views keep
 * nothing but the ranking and read the leader from RescuePalaceManager whenever they draw, so they
 * hold no pointer that a new info reply could invalidate. A tap on a heart or a box only sends a
 * request; the picture changes when the manager has handled the reply and calls the observer
 * methods. The dialog gets its ranking as a number in the arguments of openDialog.
 */
#include <algorithm>
#include <iterator>

#include "Elements/Marks.h"
#include "NodeUI.h"
#include "Offices/Courtier.h"
#include "Palace/RescuePalaceManager.h"
#include "Palace/WinnerCard.h"
#include "Registry.h"
#include "Rewards/RewardBoxesPanel.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "WarWeek/CompetitionArea.h"
#include "platform/Label.h"
#include "shared/court/PalaceTables.h"

namespace {

// The rankings of the leaders, from left to right.
constexpr RescueRankType kSlots[] = {RescueRankType::kTuLu, RescueRankType::kShaDi, RescueRankType::kLianZhan};

}  // namespace

// The hall of the rescue war (勤王殿): the leaders of the three rankings. Players can like the leaders of their own
// server, and these likes open boxes.
class RescuePalacePanel : public NodeUI, public RescuePalaceObserver {
public:
    RescuePalacePanel() { fileName = "MenuScene/NodeUI/KingPalaceRescue"; }
    void onEnter() override {
        NodeUI::onEnter();
        observe(RescuePalaceManager::instance());
        // Draws what the manager already has; replies that come later redraw the slots through the
        // observer methods.
        refresh();
    }

protected:
    void initNode() override {
        HelpTips::explainOnTap(need("wenhao"), Serialize::text("rescue_palace_tips"));
        // The taps are set once and stay for the life of the panel, while refreshSlot decides
        // which buttons can be seen. Each handler copies its ranking, because the loop counter is
        // gone by the time of the tap.
        for (size_t i = 0; i < std::size(kSlots); ++i) {
            winner(i).need("xin").onTap([type = kSlots[i]] { like(type); });
            box(i).onTap([type = kSlots[i]] {
                g_scene->openDialog("Palace.RescuePalaceBoxPanel", {{"type", static_cast<int>(type)}});
            });
        }
    }

private:
    // The nodes of the layout count from 1, so slot 0 is "winer1" with "box1" and slot 2 is
    // "winer3" with "box3".
    Node& winner(size_t slot) const { return need("winer" + std::to_string(slot + 1)); }
    Node& box(size_t slot) const { return need("box" + std::to_string(slot + 1)); }

    // Ignores a ranking without a leader and a leader from another server, and shows a tip when no
    // likes are left. Nothing is counted here: the numbers change with the reply, in addLike.
    static void like(RescueRankType type) {
        const RescuePalaceItemData* rank = RescuePalaceManager::instance().getRank(type);
        if (!rank || !rank->isMyServer()) return;
        if (rank->getRemainLikes() > 0) return RescuePalaceManager::instance().onRescuePalaceLikesRequest(type);
        g_scene->showTipByKey("Palace_noLikes");
    }

    void refresh() {
        need<Label>("qufu").setString(CompetitionArea::getMyAreaLine());
        for (size_t i = 0; i < std::size(kSlots); ++i) refreshSlot(i);
    }
    // Draws one ranking in two stages. What also matters without a leader, such as the title and
    // the visibility of all parts, is set first; what needs his data follows after the early
    // return.
    void refreshSlot(size_t slot) {
        const RescuePalaceItemData* rank = RescuePalaceManager::instance().getRank(kSlots[slot]);
        // isOwn includes the null check, which the choice of the heart below relies on: it reads
        // the remaining likes only if isOwn is true.
        const bool isOwn = rank && rank->isMyServer();
        Node& card = winner(slot);
        const auto honour = CompetitionMailConfig::find(static_cast<int>(kSlots[slot]));
        card.need<Label>("chenghao").setString(honour ? honour->title : "");
        constexpr float kPlate = 190;
        // The name is hidden through its parent, so that everything else in that group disappears
        // with it.
        Node& words = *card.need("name").getParent();
        for (Node* part : {&card.need("icon"), &card.need("plate"), &words}) part->setVisible(rank);
        card.need("noone").setVisible(!rank);
        box(slot).setVisible(isOwn);
        WinnerCard::showHeart(card, !isOwn                       ? WinnerCard::Heart::kHidden
                                    : rank->getRemainLikes() > 0 ? WinnerCard::Heart::kFree
                                                                 : WinnerCard::Heart::kGiven);
        // Texts of an earlier leader may remain in the card from here on, but the nodes around
        // them have been hidden above.
        if (!rank) return;
        WinnerCard::show(card, rank->getRoleId(), rank->getRoleName(), rank->getRoleIcon());
        card.need<Label>("qufu").setString(rank->getServerText());
        fitPlate(card, kPlate);
        box(slot).need<Label>("num").setString(std::to_string(rank->getLikes()));
        // The order matters: one box that can be opened makes the chest Ready even if others have
        // been taken. With one box taken, one open and one still out of reach it is Ready; after
        // the second is taken it becomes Closed, and only when the third is taken too does it
        // become Taken.
        box(slot).need<Chest>("box").setState(rank->isLingQuEnabled()  ? Chest::State::Ready
                                              : rank->isLingQuFinish() ? Chest::State::Taken
                                                                       : Chest::State::Closed);
        box(slot).need("hongdian").setVisible(rank->isLingQuEnabled());
    }

    void onRescuePalaceInfoReply() override { refresh(); }
    // The reply has already raised the total in the manager, so the redraw shows the new number
    // and heart before the small hearts start.
    void onRescuePalaceLikesReply(RescueRankType type) override {
        refresh();
        const auto* slot = std::ranges::find(kSlots, type);
        // The distance from the start of the array is the slot: kShaDi gives 1 and therefore
        // "winer2". A ranking that has no slot here gets no hearts.
        if (slot != std::end(kSlots)) WinnerCard::thank(winner(static_cast<size_t>(slot - kSlots)));
    }
    void onRescuePalaceRewardReply(RescueRankType) override { refresh(); }
};

REGISTER_VIEW(RescuePalacePanel, "Palace.RescuePalacePanel");

// A box that can be opened after a number of likes.
class RescuePalaceBoxItemView : public RewardBoxView {
public:
    // The box itself doesn't say which ranking it belongs to, but the request needs both, so the
    // view carries the ranking along.
    RescuePalaceBoxItemView(const RewardBox& box, RescueRankType type) : RewardBoxView(Args{.box = box}), m_type(type) {
        fileName = "MenuScene/NodeUI/KingPalaceBoxItem";
    }

protected:
    std::string captionText() const override { return Serialize::text("Palace_likes"); }
    std::string needText() const override { return Serialize::format("Palace_times", getBox().times); }
    void onPickUpBtnClick() override {
        RescuePalaceManager::instance().onRescuePalaceRewardRequest(m_type, getBox().id);
    }

private:
    const RescueRankType m_type;
};

// The dialog with the boxes of a leader, for example 纵横天下礼包.
class RescuePalaceBoxPanel : public RewardBoxesPanel, public RescuePalaceObserver {
public:
    // The name of the field matches the key "type" that RescuePalacePanel passes to openDialog.
    struct Args {
        RescueRankType type = RescueRankType::kShaDi;
        FIELDS(type);
    };
    explicit RescuePalaceBoxPanel(Args args) : m_type(args.type) { fileName = "MenuScene/NodeUI/KingPalaceBox"; }

protected:
    void initNode() override {
        need<Label>("title").setString(RescuePalaceManager::getGiftBagName(m_type));
        RewardBoxesPanel::initNode();
    }
    void addManager() override { observe(RescuePalaceManager::instance()); }
    // Without a leader the list is empty, so the dialog can be opened before the leaders are
    // loaded. The boxes are returned by value and outlive a later change of the leaders.
    std::vector<RewardBox> getBoxes() const override {
        const RescuePalaceItemData* rank = RescuePalaceManager::instance().getRank(m_type);
        return rank ? rank->getBoxs() : std::vector<RewardBox>();
    }
    std::shared_ptr<RewardBoxView> createItemView(const RewardBox& box) override {
        return create<RescuePalaceBoxItemView>(box, m_type);
    }

private:
    // Both replies lead to the same rebuild whatever ranking they concern, since getBoxes reads
    // the leader of m_type again.
    void onRescuePalaceInfoReply() override { onGetTurnBox(); }
    void onRescuePalaceRewardReply(RescueRankType) override { onGetTurnBox(); }

    const RescueRankType m_type;
};

REGISTER_DIALOG(RescuePalaceBoxPanel, "Palace.RescuePalaceBoxPanel");
