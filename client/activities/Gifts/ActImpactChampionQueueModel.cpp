/*
 * Rows measure the player's level or match tier against a goal, but reaching it isn't enough: his
 * place must also be among the limited ones. The item view reads this state from its row in
 * refresh() and shows one of three things at the bottom: a button, a note that the reward was
 * taken, or a note that the chance is over.
 */
#include <algorithm>

#include "Activity/ActivityBaseUI.h"
#include "Item/ItemRow.h"
#include "Match/MatchManager.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Widgets.h"
#include "shared/activities/QueueTables.h"

// Races to a level of the lord (冲级争先) or to a match tier (争霸争先). The number of places is limited, so a lord who
// reaches the goal too late gets no reward.

namespace {

class ActImpactChampionModel : public ActivityRowModel<ImpactChampionConfig> {
public:
    using ActivityRowModel::ActivityRowModel;
    int64_t getCurNum() const override;
    std::string getDesc() const override;
    // The server decides the player's place.
    bool isReached() const override {
        // A place of 0 or less doesn't count. With 50 places, place 50 still gets the reward and
        // place 51 doesn't.
        return getCurNum() >= m_row.num && getRewardIndex() > 0 && getRewardIndex() <= m_row.people;
    }
    // Never negative, even if more rewards are reported than there are places.
    int getLeftRewardNumber() const { return std::max(m_row.people - getRewardNumber(), 0); }
};

int64_t ActImpactChampionModel::getCurNum() const {
    const MatchManager& match = MatchManager::instance();
    switch (m_row.type) {
        case ActivityImpactType::kLevel: return GamePlayer::instance().getLevel();
        // Takes the higher of the current and the best earlier tier, so a lord who has dropped
        // keeps his progress.
        case ActivityImpactType::kRank: return std::max(match.getRankLv(), match.getMaxRankLvInHistory());
    }
    // Reached for a type that the switch doesn't know. Such a row has no progress, and getDesc()
    // gives it an empty text.
    return 0;
}

std::string ActImpactChampionModel::getDesc() const {
    switch (m_row.type) {
        case ActivityImpactType::kLevel: return Serialize::format("Activity_limitLevel", m_row.num);
        case ActivityImpactType::kRank: return MatchTier::nameOf(m_row.num);
    }
    return "";
}

class ActImpactChampionQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActImpactChampionModel, ImpactChampionConfig>(); }
    std::string getUITypeName(int) const override { return "Activity.ActivityTimerUI"; }
    bool showTimer() const override { return true; }
};
const QueueActivity<ActImpactChampionQueueModel> impactChampion("ImpactChampion");

}  // namespace

class ActivityImpactChampionItemView : public ActivityItemView {
public:
    struct Args : ActivityItemView::Args {
        Args() { file = "MenuScene/NodeUI/ActivityRankItem"; }
    };
    explicit ActivityImpactChampionItemView(Args args) : ActivityItemView(std::move(args)) {}
    void refresh() override;
};
REGISTER_VIEW(ActivityImpactChampionItemView, "Activity.ActivityImpactChampionItemView");

void ActivityImpactChampionItemView::refresh() {
    // A missing row or one of another class gives null, and the widgets then stay as they are.
    const auto* model = dynamic_cast<const ActImpactChampionModel*>(row());
    if (!model) return;
    // A finished row that can still be picked up isn't gone, so its button stays.
    const bool isGone = model->isFinish() && !model->isOpening();
    need<Label>("condition").setString(model->getDesc());
    need<ItemRow>("rewards").show(model->getRewardList());
    // These two labels exclude each other: a locked row shows the places left, any other row shows
    // that the goal is reached.
    need("already").setVisible(!model->isLocked());
    need("number").setVisible(model->isLocked());
    need<Label>("number").setRichText(Serialize::format("Activity_placesLeft", model->getLeftRewardNumber()));
    need("finish").setVisible(isGone);
    auto& button = need<Button>("button");
    // Together with "finish" and "pickuptext", exactly one is visible: gone comes first, then
    // completed, and the button is for the rest.
    button.setVisible(!isGone && !model->isCompleted());
    // A locked row keeps its button, but with the disabled look.
    button.setEnabledLook(model->isOpening());
    need("pickuptext").setVisible(!isGone && model->isCompleted());
}
