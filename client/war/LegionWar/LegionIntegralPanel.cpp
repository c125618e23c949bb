/*
 * Shows the points of the player and his legion, and lets him claim the boxes and the reward of
 * the special task. canClaim() and SpecialTask hold the conditions, and both the panel and
 * hasReadyIntegralBox() use them, so that the two agree on what is ready. A tap sends no more than
 * a request. The observer methods call refresh() when the data changes, and it fills the whole
 * panel again.
 */
#include <algorithm>

#include "Dialog.h"
#include "Elements/Marks.h"
#include "Item/ItemRow.h"
#include "LegionWar/LegionMapManager.h"
#include "Metadatas/ArgConfig.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "platform/Art.h"
#include "platform/Widgets.h"

namespace {

// Without a legion this is 0, so boxes that need legion points stay closed.
int64_t legionPoints() {
    const LegionGroup* legion = legionWar().getMyLegion();
    return legion ? legion->getJiFen() : 0;
}
// Both conditions must hold. If a box needs 500 points of the legion and 50 of the player, then
// 600 and 40 aren't enough.
bool canClaim(const LegionIntegralBox& box) {
    const LegionWarLegionIntegralConfig& row = box.getConfig();
    return !box.getState() && legionPoints() >= row.need_group_integral &&
           legionWar().getJiFen() >= row.need_prestige_integral;
}

// The legion's special task: a number of members must each have a number of points.
struct SpecialTask {
    int64_t points = 0;
    int members = 0;

    // The first number is the points, the second the members. A list with fewer than two numbers
    // leaves both at 0.
    static SpecialTask read() {
        const std::vector<double> numbers = ArgConfig::getList("legion_war_special_task_arg");
        return numbers.size() < 2 ? SpecialTask()
                                  : SpecialTask{static_cast<int64_t>(numbers[0]), static_cast<int>(numbers[1])};
    }
    // Reaching the number exactly counts: if 100 points are needed, members with 100, 99 and 250
    // give 2. Without a legion the result is 0.
    int countDone() const {
        const LegionGroup* legion = legionWar().getMyLegion();
        const auto isDone = [this](const LegionMapRole& role) { return role.getJiFen() >= points; };
        return legion ? legion->getRoleCount(isDone) : 0;
    }
};

// A box with its conditions and rewards. The legion and the player need a certain number of points.
class LegionIntegralItemView : public NodeView {
public:
    LegionIntegralItemView() { fileName = "LegionScene/NodeUI/LegionIntegralItem"; }

    void setModel(const LegionIntegralBox& box, int stage) {
        const LegionWarLegionIntegralConfig& row = box.getConfig();
        const bool isReady = canClaim(box), isTaken = box.getState();
        need("ready").setVisible(isReady);
        // The first stage never shows "before", and a box whose next_id is 0 never shows "after".
        // "before" appears as soon as the box is ready, "after" only once it is taken.
        need("before").setVisible(stage > 1 && (isReady || isTaken));
        need("after").setVisible(isTaken && row.next_id != 0);
        need<Label>("title").setString(row.title);
        need<Label>("title").setColorId(isReady ? "A2" : "A0");
        // isReady and isTaken are never both true, because canClaim() refuses a claimed box.
        need<Chest>("chest").show(qualityOf(stage), isTaken   ? Chest::State::Taken
                                                    : isReady ? Chest::State::Ready
                                                              : Chest::State::Closed);
        showCondition("legion", "legion_group_integeral_task", row.need_group_integral, legionPoints());
        showCondition("own", "legion_prestige_integeral_task", row.need_prestige_integral, legionWar().getJiFen());
        need<Label>("bags").setString(Serialize::format("legion_integeral_jinnang", row.silkbag_add));
        need<ItemRow>("rewards").show(rewardsOf(row.reward_list));
        need("taken").setVisible(isTaken);
        need("claim").setVisible(!isTaken);
        need<Button>("claim").setEnabledLook(isReady);
        // The handler keeps just the id, so that claim() judges the box by its state at the time
        // of the tap and not by what the row showed when it was filled.
        need("claim").onTap([id = box.getId()] { claim(id); });
    }

private:
    static int qualityOf(int stage) {
        constexpr int kFirst = 3, kBest = 7;
        // Two stages share a quality, starting from stage 1: stages 1 and 2 give 3, stages 3 and 4
        // give 4, and from stage 9 on it stays at 7.
        return std::min(kFirst + (stage - 1) / 2, kBest);
    }

    void showCondition(const std::string& name, const char* text, int64_t needed, int64_t has) {
        constexpr float kSmall = 0.7f;
        need<Label>(name).setString(Serialize::format(text, needed));
        need<Label>(name).setColorId(has >= needed ? "A1" : "R0");
        need<Art>(name + "Mark").setArt({.name = has >= needed ? "tick" : "cross", .scale = kSmall});
    }

    static void claim(int boxId) {
        const auto box = std::ranges::find(legionWar().getJifenBoxList(), boxId, &LegionIntegralBox::getId);
        // A box that is no longer in the list or is already claimed is ignored without a message.
        if (box == legionWar().getJifenBoxList().end() || box->getState()) return;
        if (canClaim(*box)) return legionWar().onPickupJifenBoxRequest(boxId);
        const LegionWarLegionIntegralConfig& row = box->getConfig();
        // The box isn't claimed but canClaim() refused it, so at least one condition fails. The
        // player's own points are named first; if they are enough, the legion's must be missing.
        const bool lacksOwn = legionWar().getJiFen() < row.need_prestige_integral;
        g_scene->showTips(lacksOwn ? Serialize::format("legion_prestige_integeral_task", row.need_prestige_integral)
                                   : Serialize::format("legion_group_integeral_task", row.need_group_integral));
    }
};

}  // namespace

// Reads the task's numbers on each call, so it needs no open panel.
bool hasReadyIntegralBox() {
    const SpecialTask task = SpecialTask::read();
    return std::ranges::any_of(legionWar().getJifenBoxList(), canClaim) ||
           (!legionWar().isJifenSpecialBoxRewarded() && task.countDone() >= task.members);
}

// The points in the legion war (积分): those of the legion and of the player, the boxes for them, and the legion's
// special task.
class LegionIntegralPanel : public Dialog, public WarMapObserver {
public:
    LegionIntegralPanel() { fileName = "LegionScene/NodeUI/LegionIntegral"; }
    void onGetLegionMapInfo() override { refresh(); }
    void onPickupJifenBox() override { refresh(); }
    void onPickupJifenSpecialBox() override { refresh(); }
    void onGetIntegral() override { refresh(); }
    void onGetIntegralRankInfo() override { refresh(); }
    void onGeRenInfoChanged() override { refresh(); }
    void onLegionScoreChanged(int64_t) override { refresh(); }
    void onUpdateMapRole() override { refresh(); }

protected:
    void initNode() override {
        need<Label>("task").setString(
            Serialize::format("legion_integeral_special_task", m_task.points, m_task.members));
        need<ItemRow>("rewards").show(rewardsOf(ArgConfig::getPairs("legion_war_special_task_reward")));
        HelpTips::explainOnTap(need("help"), Serialize::text("legion_integeral_help"));
        need("contribution").onTap([this] { openDialog("Map.LegionContributionPanel"); });
        need("special").onTap([this] {
            // Until enough members are done, a tap repeats the text of the task as a tip. After
            // the reward has been claimed, a tap sends nothing.
            if (m_task.countDone() < m_task.members)
                g_scene->showTips(need<Label>("task").getString());
            else if (!legionWar().isJifenSpecialBoxRewarded())
                legionWar().onPickupJifenSpecialBoxRequest();
        });
        observe(legionWar());
        refresh();
    }

private:
    void refresh() {
        const auto show = [this](const char* name, int64_t value) {
            need<Label>(name).setString(Serialize::format("LegionPoints_points", value));
        };
        show("legion", legionPoints());
        show("own", legionWar().getJiFen());
        // A player without points is shown as not ranked, even if getJiFenRank() returns a number.
        const int rank = legionWar().getJiFen() > 0 ? legionWar().getJiFenRank() : 0;
        need<Label>("rank").setString(rank > 0 ? std::to_string(rank) : Serialize::text("LegionRanking_notRanked"));
        const auto& boxes = legionWar().getJifenBoxList();
        const auto first = std::ranges::find_if(boxes, canClaim);
        // Opens the list at the first box that can be claimed. openAt() gets a position counted
        // from 1: index 3 becomes 4, and without such a box it gets 1.
        showRows<LegionIntegralItemView>(need("boxes"), boxes)
            .openAt(first == boxes.end() ? 1 : static_cast<int>(first - boxes.begin()) + 1);
        const int done = m_task.countDone();
        need<Label>("done").setString(std::to_string(done) + "/" + std::to_string(m_task.members));
        // The lower limit of 1 prevents a division by zero if the task has no number of members.
        // With 3 of 5 members done, the bar gets 60.
        need<ProgressBar>("progress")
            .setPercent(static_cast<float>(done) / static_cast<float>(std::max(m_task.members, 1)) * 100);
        need("special").setVisible(!legionWar().isJifenSpecialBoxRewarded());
        need("taken").setVisible(legionWar().isJifenSpecialBoxRewarded());
        need<Button>("special").setEnabledLook(done >= m_task.members);
    }

    // Read once per panel, so the text from initNode() and the progress in refresh() use the same
    // numbers.
    const SpecialTask m_task = SpecialTask::read();
};
REGISTER_DIALOG(LegionIntegralPanel, "Map.LegionIntegralPanel");
