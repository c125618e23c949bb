/*
 * Lets a legion pick one of up to three pledges for a war and follow its progress. The dialog
 * takes the pledges' ids from ratings(), makes a card for each and refreshes the cards when
 * ratings() reports a change. The button of a card leads through canChoose to a confirmation,
 * which sends the request. The card itself isn't altered by that: it changes when onSetCast
 * arrives. The box of a card opens the reward, which is claimed there once the pledge is
 * fulfilled.
 */
#include <array>

#include "Elements/Backgrounds.h"
#include "Elements/Marks.h"
#include "Grades/FamilyRatingManager.h"
#include "Legion/FamilyDialog.h"
#include "LegionWar/LegionWarData.h"
#include "NodeView.h"
#include "Rewards/FamilyRatingWeeklyRewardPanel.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "WarWeek/EntrantManager.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "shared/legion/RatingTables.h"

namespace {

using PledgeState = FamilyRatingWarlordRewardState;

FamilyRatingManager& ratings() { return FamilyRatingManager::instance(); }

// Returns the text key of the reason why the player's post or the state of the legion war forbids the choice of a
// pledge, or "" if neither does.
std::string whyNoChoice() {
    const FamilyTitle post = FamilyManager::instance().getMySelfTitle();
    if (post != FamilyTitle::kMengZhu && post != FamilyTitle::kFuMengZhu) return "Pledge_post";
    const LegionWarData& war = EntrantManager::instance().getLegionWarData();
    // The comparisons rely on the order of the states: up to kSignUp it is too early, from kFight
    // on too late. In the states between, the fight flag decides.
    if (war.getState() <= KingWarBtnState::kSignUp) return "Pledge_early";
    if (war.getState() >= KingWarBtnState::kFight) return "Pledge_late";
    return war.getFightFlag() ? "" : "Pledge_notSignedUp";
}
// Has a side effect: a refusal is explained to the player at once, so callers need no message of
// their own.
bool canChoose() {
    const std::string why = whyNoChoice();
    if (!why.empty()) g_scene->showTipByKey(why);
    return why.empty();
}

// Returns the three pictures that illustrate a pledge.
std::array<const char*, 3> sceneOf(const LegionAdvancedTaskConfig& row) {
    switch (row.progress_type) {
        case ProgressType::kCitiesHeld: return {"city-store", "city-main", "city-tower"};
        case ProgressType::kBuildingsHeld: return {"city-barracks", "city-barracks", "city-barracks"};
        case ProgressType::kOreBrought: return {"mine", "cart", "cart"};
        // Goals of other types show soldiers, so a new type gets pictures without a case of its
        // own.
        default: return {"soldier-foot", "soldier-horse", "soldier-bow"};
    }
}

}  // namespace

// Asks for confirmation before a pledge is chosen.
class FamilWarlordConfirm : public ConfirmPanel {
public:
    struct Args {
        std::string text;  // name of the pledge's difficulty
        int id = 0;
        FIELDS(text, id);
    };
    explicit FamilWarlordConfirm(const Args& args)
        : ConfirmPanel({
              .text = Serialize::format("family_Warlord_2", args.text),
              .okHandler =
                  [id = args.id] {
                      // Checked again because the war may have moved on, or the player lost his
                      // post, while the confirmation was open. The id is copied into the handler,
                      // which runs long after args is gone.
                      if (canChoose()) ratings().onSetCastRequest(id);
                  },
          }) {}
};
REGISTER_DIALOG(FamilWarlordConfirm, "FamilyRating.FamilWarlordConfirm");

// ---------------------------------------------------------------- a pledge

class FamilWarlordItemView : public NodeView {
public:
    FamilWarlordItemView(const LegionAdvancedTaskConfig& row, GameMapType war) : m_row(row), m_war(war) {
        fileName = "MenuScene/NodeUI/FamilyWarlordItem";
    }
    void refresh();

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    // Shifts the difficulty onto the scale of qualities: a factor of 1 gives quality 3. The
    // colours, the ground, the box and the reward dialog all use this value.
    int getQuality() const { return m_row.factor + 2; }
    PledgeState getState() const;
    void showReward() const;

    // Refers to the row in the table instead of copying it, so the table must outlive the card.
    const LegionAdvancedTaskConfig& m_row;
    const GameMapType m_war;
};

void FamilWarlordItemView::initNode() {
    const auto colors = Theme::quality(getQuality());
    need("slip").setColor(mix(colors.frame, colors.deep, 0.4f));
    need<Label>("name").setString(m_row.factor_text);
    need<Label>("task").setString(m_row.task_text);
    const auto scene = sceneOf(m_row);
    // The layout numbers its pictures from 1, so index 0 goes to scene1.
    for (size_t i = 0; i < scene.size(); ++i)
        need<Art>("scene" + std::to_string(i + 1)).setArt({.name = scene[i], .tones = "legion1"});
    need("box").onTap([this] { showReward(); });
    need("choose").onTap([this] {
        if (canChoose()) g_scene->openDialog<FamilWarlordConfirm>({.text = m_row.factor_text, .id = m_row.id});
    });
}

// Returns kLocked for pledges that the legion hasn't chosen.
PledgeState FamilWarlordItemView::getState() const {
    const GameRatingData* rating = ratings().getRatingData();
    return rating && rating->getCastId() == m_row.id ? rating->getCastRewardState() : PledgeState::kLocked;
}

void FamilWarlordItemView::refresh() {
    const GameRatingData* rating = ratings().getRatingData();
    // 0 stands for no choice, also while the rating hasn't arrived. All cards then offer the
    // button. If pledge 7 is chosen, its card shows the progress and the others are masked.
    const int chosen = rating ? rating->getCastId() : 0;
    need("choose").setVisible(chosen == 0);
    need("mask").setVisible(chosen > 0 && chosen != m_row.id);
    need("progress").setVisible(chosen == m_row.id);
    const PledgeState state = getState();
    // Once the reward is earned, the progress is shown as full.
    const int done = state == PledgeState::kLocked ? ratings().getCastNameProgress() : m_row.progress;
    // With a goal of 10 and 4 reached, this reads 4/10 and the bar stands at 40 percent. On cards
    // that aren't chosen the number belongs to another pledge or to none, but their progress is
    // hidden. The goal must not be 0, as the bar divides by it.
    need<Label>("progress.num").setString(std::to_string(done) + "/" + std::to_string(m_row.progress));
    need<ProgressBar>("progress.bar").setPercent(100.f * static_cast<float>(done) / static_cast<float>(m_row.progress));
    need<Crest>("ground").setQuality(getQuality(), state == PledgeState::kReady);
    need<Chest>("box").show(getQuality(), state == PledgeState::kReady   ? Chest::State::Ready
                                          : state == PledgeState::kTaken ? Chest::State::Taken
                                                                         : Chest::State::Closed);
}

void FamilWarlordItemView::showReward() const {
    const PledgeState state = getState();
    // Captures plain values and not the card, which refreshTaskList may destroy while the reward
    // dialog is open. The state is therefore the one at the time of opening.
    const auto claim = [state, war = m_war] {
        if (state == PledgeState::kReady) return ratings().onCastRewardRequest(war);
        g_scene->showTipByKey("Pledge_notReached");
    };
    g_scene->openDialog<FamilyRatingWeeklyRewardPanel>({.title = Serialize::text("family_achieveReward"),
                                                        .rewards = rewardsOf(m_row.reward),
                                                        .receive = state == PledgeState::kTaken,
                                                        .isGray = state == PledgeState::kLocked,
                                                        .btnCallBack = claim,
                                                        .quality = getQuality()});
}

// ---------------------------------------------------------------- the dialog with three pledges

// The dialog 投名状, in which the leader or vice leader chooses a goal for the legion in the next war.
class FamilWarlordPanel : public FamilyDialog, public FamilyRatingObserver {
public:
    struct Args {
        GameMapType warType = GameMapType::kLegionMap;
        FIELDS(warType);
    };
    explicit FamilWarlordPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/FamilyWarlord"; }
    // New data, a choice and a claimed reward can each affect several cards, so all three go
    // through the same refresh.
    void onGetCastInfo() override { refreshTaskList(); }
    void onSetCast() override { refreshTaskList(); }
    void onCastReward() override { refreshTaskList(); }

protected:
    void initNode() override;
    void refresh(const FamilyModel&) override { refreshTaskList(); }

private:
    void refreshTaskList();

    const Args m_args;
    // Kept to tell whether the cards still fit. It may be longer than m_cards, because an id
    // without a row in the table gets no card.
    std::vector<int> m_tasks;  // ids of the pledges on the screen
    std::vector<std::shared_ptr<FamilWarlordItemView>> m_cards;
};
REGISTER_DIALOG(FamilWarlordPanel, "FamilyRating.FamilWarlordPanel");

void FamilWarlordPanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("family_Warlord_1"));
    if (m_args.warType == GameMapType::kEmperorMap) need<Label>("title").setString(Serialize::text("Pledge_emperor"));
    refreshTaskList();
    observe(ratings());
}

void FamilWarlordPanel::refreshTaskList() {
    constexpr size_t kCards = 3;
    const GameRatingData* rating = ratings().getRatingData();
    std::vector<int> tasks = rating ? rating->getTaskIdList(m_args.warType) : std::vector<int>();
    // Cut before the comparison below. Otherwise a list of four ids would never equal the three
    // that were stored, and the cards would be rebuilt on every refresh.
    if (tasks.size() > kCards) tasks.resize(kCards);
    // Progress and rewards change far more often than the set of pledges, so cards are rebuilt
    // only for different ids. At first both lists are empty: without pledges the loop is skipped
    // and just the note appears.
    if (tasks != m_tasks) {
        m_tasks = tasks;
        m_cards.clear();
        for (size_t i = 0; i < kCards; ++i) {
            Node& place = need("card" + std::to_string(i + 1));
            // Emptied even if no pledge follows, so that a shorter list leaves no old card behind.
            place.removeAllChildren();
            const auto row = i < tasks.size() ? LegionAdvancedTaskConfig::find(tasks[i]) : nullptr;
            if (!row) continue;
            const auto& card = m_cards.emplace_back(create<FamilWarlordItemView>(*row, m_args.warType));
            place.addChild(card);
            card->setPlacement({.left = 0, .top = 0});
        }
    }
    // Goes by the cards and not by the ids, so the note also appears when none of the ids has a
    // row.
    need("none").setVisible(m_cards.empty());
    // Reaches new cards as well as those that stayed.
    for (const auto& card : m_cards) card->refresh();
}
