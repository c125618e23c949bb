/*
 * Fills a list row with one mission and connects a bar of reward boxes to the dialog that shows
 * their content. initNode() sets the tap handlers, which read the mission stored by setModel(), so
 * a reused row acts on its latest mission. The state of the mission then decides which of the
 * buttons or marks is visible. showBoxes() works without the rows: it hands the points to the bar
 * and turns a tap into a dialog for that box.
 */
#include "Missions/AchieveItemView.h"

#include "Item/ItemRow.h"
#include "Missions/AchieveManager.h"
#include "Rewards/CommonBox.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

static const char* pointsKey(AchieveType type) {
    return type == AchieveType::kGongXun   ? "achieve_GongXun_2_c"
           : type == AchieveType::kWeiWang ? "achieve_WeiWang_2_c"
                                           : "achieve_vitality";
}

// Returns the character of the round button whose emblem fits the mission.
static std::string buttonOf(ProgressType type) {
    const std::string button = Art::listed("missions", std::to_string(static_cast<int>(type)));
    return button.empty() ? "务" : button;
}

void AchieveItemView::initNode() {
    // Reads m_achieve at the tap, so setModel() must have been called before the player can use
    // the row.
    need("taskfinish").onTap([this] { AchieveManager::instance().onGetRewardRequest(*m_achieve); });
    // Both buttons do the same, and MissionLink decides where to go. setModel() shows one or the
    // other, depending on hasGuider().
    for (const char* button : {"goto", "help"})
        need(button).onTap([this] { MissionLink(m_achieve->getConfig()).go(*this); });
}

void AchieveItemView::setModel(const Achieve& achieve) {
    m_achieve = achieve;
    auto& emblem = need<Sprite>("emblem");
    emblem.setTexture(Theme::entryButton(Theme::Tile::Feature, buttonOf(achieve.getConfig().progress_type),
                                         emblem.getContentSize().width / 2));
    need<Label>("title").setString(achieve.getName());
    need<Label>("desc").setString(achieve.getConfig().des);
    // The markup before the number appears only at 100 percent: 3 of 10 gives "3<New3>/10", and 10
    // of 10 gives "<New9>10<New3>/10".
    need<Label>("num").setRichText((achieve.getPercent() < 100 ? "" : "<New9>") +
                                   std::to_string(achieve.getProgress()) + "<New3>/" +
                                   std::to_string(achieve.getMaxProgress()));
    need<ProgressBar>("renwujindu").setPercent(achieve.getPercent());
    need("points").setVisible(achieve.getConfig().points > 0);
    need<Label>("points.text").setString(Serialize::text(pointsKey(achieve.getType())));
    need<Label>("points.num1").setString("+" + std::to_string(achieve.getConfig().points));
    need<ItemRow>("scrollview").show(achieve.getRewardList());
    const bool isRunning = achieve.getState() == AchieveState::kUpdating;
    need("taskfinish").setVisible(achieve.isFinished());
    need("goto").setVisible(isRunning && achieve.hasGuider());
    need("help").setVisible(isRunning && !achieve.hasGuider());
    need("finish").setVisible(achieve.isClaimed());
}

void showBoxes(CommonBox& bar, std::vector<const BoxRow*> boxes, std::function<std::string(const BoxRow&)> condition,
               std::function<void(const BoxRow&)> claim) {
    std::vector<int64_t> points;
    for (const BoxRow* box : boxes) points.push_back(box->points);
    bar.setBoxes(std::move(points));
    // A tap comes after showBoxes() has returned, so the handler copies the list and both
    // functions. The bar is captured by reference and must exist as long as the handler can run,
    // and so must the table rows behind the pointers.
    bar.setClickHandler([=, &bar](int index, RewardState state) {
        // The bar counts from 1, so index 1 is boxes[0]. This works because the points were passed
        // in the same order.
        const BoxRow* box = boxes[static_cast<size_t>(index) - 1];
        dialogOwnerOf(bar).openDialog<RewardShowPanel>({.title = box->name,
                                                        .state = state,
                                                        .text = condition(*box),
                                                        .rewards = rewardsOf(box->reward),
                                                        .handler = [claim, box] { claim(*box); },
                                                        .quality = bar.getQuality(index)});
    });
}
