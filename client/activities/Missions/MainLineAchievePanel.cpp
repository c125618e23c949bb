/*
 * Shows the open chapter as a fixed set of rows, four for steps and one for the main mission, with
 * the details of the selected mission beside them. initNode() creates the rows once; afterwards
 * refresh() fills them again after each tap on a row and each notification about main missions.
 * m_rows and m_ids share their indexes, with the main mission last. The selection is stored as a
 * mission id, so it follows a mission that moves to another row.
 */
#include "Missions/MainLineAchievePanel.h"

#include <algorithm>
#include <map>

#include "Item/ItemRow.h"
#include "Missions/AchieveItemView.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Record.h"
#include "platform/Art.h"
#include "platform/Label.h"

REGISTER_DIALOG(MainLineAchievePanel, "Achieve.MainLineAchievePanel");

namespace {

constexpr size_t kSteps = 4;

// Returns the picture for a mission. It depends on the screen where the player completes the mission.
const char* landmarkOf(const MissionRow& row) {
    static const std::map<std::string, const char*> landmarks{
        {"Recruit.RecruitPanel", "hall"},       {"Hero.HeroListPanel", "drill-ground"},
        {"Equip.EquipStrengthPanel", "smithy"}, {"Territory.TerrBuildUpgradePanel", "hall-main"},
        {"Mail.MailMainUI", "cottage"},         {"Friend.FriendPanel", "cottage"},
        {"Chat.ChatPanel", "pagoda"},           {"Bag.DepotMainUI", "hall-small"},
        {"Depot.RecyclePanel", "kiln"},         {"Stage.ChallengeMapPanel", "arena"},
        {"Achieve.AchieveMainPanel", "tablet"},
    };
    // A mission whose panel isn't a JSON object has no screen name and gets the default picture,
    // like a screen that isn't in the map.
    return valueIn(landmarks, row.panel.is_object() ? Record::textOr(row.panel, "name") : "", "city-main");
}

}  // namespace

void MainAchieveView::setModel(const Achieve* achieve, bool isSelected) {
    setVisible(achieve != nullptr);
    need("choose").setVisible(achieve && isSelected);
    if (!achieve) return;
    const bool isStep = missionRow<RoleMissionConfig>(achieve->getId()).front_id > 0;
    need<Label>("title").setRichText((isStep ? "<New5>" : "<New7>") + achieve->getName() +
                                     (achieve->isFinished() ? "\n<New9>" + Serialize::text("achieve_done") : ""));
    // The row uses one of two layouts, so this node is looked up with find() and may be missing.
    if (Node* done = find("done")) done->setVisible(achieve->isFinished());
}

void MainLineAchievePanel::initNode() {
    // The order here sets the row indexes: the first four holders are steps, and "task6" gets
    // index 4, which equals kSteps and selects the layout of the main mission.
    for (const char* holder : {"task1", "task2", "task3", "task4", "task6"}) {
        const size_t place = m_rows.size();
        auto& row = need(holder).add(create<MainAchieveView>(place == kSteps));
        row.setPlacement({});
        // Captures the place and not an id, because the row can show another mission after each
        // refresh().
        row.need("bg22").onTap([this, place] {
            m_selected = m_ids[place];
            refresh();
        });
        m_rows.push_back(&row);
    }
    // Looks the mission up again on each tap, so the buttons work with its present state. The
    // result is null if the mission is gone.
    const auto selected = [this] { return AchieveManager::instance().getAchieve(AchieveType::kMainLine, m_selected); };
    need("goto").onTap([this, selected] {
        if (const Achieve* achieve = selected()) MissionLink(achieve->getConfig()).go(*m_csNode);
    });
    need("taskfinish").onTap([selected] {
        if (const Achieve* achieve = selected()) AchieveManager::instance().onGetRewardRequest(*achieve);
    });
    need("goto").setCareful(false);
    observe(AchieveManager::instance());
    refresh();
}

// The test for 0 must come first: before the first refresh() m_ids is empty, and back() needs an
// element. Later, 0 in the last place means that there is no main mission.
bool MainLineAchievePanel::isMainAchieveSelected() const { return m_selected != 0 && m_selected == m_ids.back(); }

void MainLineAchievePanel::refresh() {
    const AchieveManager& missions = AchieveManager::instance();
    const Achieve* head = missions.getCurMainAchieve();
    // If there is no chapter when the dialog opens, m_selected is still 0, so the dialog stays
    // open with the details hidden.
    need("details").setVisible(head != nullptr);
    // The player has claimed the reward of the chapter. The next chapter hasn't arrived yet or doesn't exist.
    if (!head && m_selected != 0) return close();
    const auto steps = missions.getMainSubAchieve(head ? head->getId() : 0);
    constexpr float kFirst = 71, kStep = 72;
    const size_t count = std::min(steps.size(), kSteps);
    Node& cord = need("cord");
    cord.setVisible(count > 0);
    // One step gives a length of 71, four steps give 71 + 72 * 3 = 287.
    cord.setContentSize({cord.getContentSize().width, kFirst + kStep * (static_cast<float>(count) - 1)});
    cord.setPlacement({.left = 28, .top = 60});
    // Unused step places stay null, so the main mission is at index 4 even if the chapter has
    // fewer steps. The pointers lead into the local `steps`, so they mustn't be kept after this
    // call.
    std::vector<const Achieve*> shown(kSteps);
    for (size_t i = 0; i < count; ++i) shown[i] = &steps[i];
    shown.push_back(head);
    const auto isSelected = [this](const Achieve* achieve) { return achieve && achieve->getId() == m_selected; };
    if (std::ranges::none_of(shown, isSelected)) {
        // Selects the mission that has moved into the place of a claimed one. Otherwise selects the first step, or the
        // main mission if no steps are left.
        const auto place = static_cast<size_t>(std::ranges::find(m_ids, m_selected) - m_ids.begin());
        // The place comes from the ids of the previous refresh(). With ids {11, 12, 13, 0, 10} and
        // 12 claimed, the place is 1; if the steps are now 11 and 13, 13 is selected. If the main
        // mission was selected and a new chapter has come, the place is 4, so the first step is
        // taken.
        const Achieve* first = place < kSteps && shown[place] ? shown[place] : shown.front() ? shown.front() : head;
        m_selected = first ? first->getId() : 0;
    }
    // Must come after the search above, which still needs the old ids.
    m_ids.clear();
    for (size_t i = 0; i < shown.size(); ++i) {
        m_ids.push_back(shown[i] ? shown[i]->getId() : 0);
        m_rows[i]->setModel(shown[i], isSelected(shown[i]));
        if (isSelected(shown[i])) showDetails(*shown[i]);
    }
}

void MainLineAchievePanel::showDetails(const Achieve& achieve) {
    constexpr size_t kRewards = 5;
    Node& details = need("details");
    details.need<Label>("name").setString(achieve.getName());
    auto& landmark = details.need<Art>("landmark");
    Art::Picture picture{landmarkOf(achieve.getConfig())};
    landmark.setArt(picture);
    // Tall pictures are made smaller, because they would cover the title bar.
    constexpr float kRoom = 80;
    // The picture has to be set once at full size before its height can be read. A height of 160
    // gives 80 / 160 = 0.5; a height of 40 gives 1, and the picture isn't set again. The inner
    // max() prevents a division by 0.
    picture.scale = std::min(1.f, kRoom / std::max(1.f, landmark.getContentSize().height));
    if (picture.scale < 1) landmark.setArt(picture);
    details.need<Label>("target").setRichText((achieve.isFinished() ? "<New9>" : "<New11>") + achieve.getConfig().des +
                                              " (" + std::to_string(achieve.getProgress()) + "/" +
                                              std::to_string(achieve.getMaxProgress()) + ")");
    details.need<Label>("describe").setRichText(missionRow<RoleMissionConfig>(achieve.getId()).des2);
    RewardList rewards = achieve.getRewardList();
    // The min() matters for short lists, because resize() alone would fill 3 rewards up to 5 with
    // empty ones.
    rewards.resize(std::min(rewards.size(), kRewards));
    details.need<ItemRow>("items").show(rewards);
    need("goto").setVisible(!achieve.isFinished());
    need("taskfinish").setVisible(achieve.isFinished());
}
