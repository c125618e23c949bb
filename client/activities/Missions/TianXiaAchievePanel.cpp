/*
 * Shows a series of missions with time limits as a scrolling list, for the type given to the
 * constructor. The panel asks AchieveManager for the missions, draws what is there at once, and
 * draws again on notifications for its type. A repeating timer does the same, which keeps the
 * remaining times moving. Each row turns the mission's state, remaining time and place in the
 * series into one of several marks or a button.
 */
#include "Missions/TianXiaAchievePanel.h"

#include "Item/ItemRow.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TianXiaAchievePanel, "Achieve.TianXiaAchievePanel");
REGISTER_DIALOG(JunTuanAchievePanel, "Achieve.JunTuanAchievePanel");

namespace {

const TrendRow& trendOf(const Achieve& achieve) {
    if (achieve.getType() == AchieveType::kTianXiaDaShi) return missionRow<TianxiaMissionConfig>(achieve.getId());
    return missionRow<LegionWarLegionMissionConfig>(achieve.getId());
}

// The last two digits of the id are the number in the series: 203 gives 3.
int numberOf(const Achieve& achieve) { return achieve.getId() % 100; }

const char* pictureOf(const MissionRow& row) {
    constexpr int kBarracks = 2;
    switch (row.progress_type) {
        case ProgressType::kBuildingsHeld: return row.key1 == kBarracks ? "city-barracks" : "city-store";
        case ProgressType::kOreBrought: return "mine";
        case ProgressType::kTroopsBeaten: return "standard";
        default: return "city-main";
    }
}

}  // namespace

void TianXiaAchieveView::initNode() {
    // Reads m_achieve at the time of the tap. It is empty until setModel() has run, so a row needs
    // its model before it can be used.
    need("receive").onTap([this] { AchieveManager::instance().onGetRewardRequest(*m_achieve); });
}

void TianXiaAchieveView::setModel(const Achieve& achieve) {
    // The row keeps its own copy, because the button needs the mission after the caller's list is
    // gone.
    m_achieve = achieve;
    const AchieveManager& missions = AchieveManager::instance();
    const int64_t left = missions.getLeftTime(achieve);
    const bool isOpen = achieve.getState() == AchieveState::kUpdating;
    // An unfinished mission is locked while its id is above the current one: with 203 as the
    // current index, 204 is locked and 203 is not. Once getJtdsIsEnd() is true, no mission is
    // locked.
    const bool isLocked = isOpen && !missions.getJtdsIsEnd() && achieve.getId() > missions.getTxdsCurIndex();
    need<Label>("title").setString(achieve.getName());
    need<Label>("describe").setString(achieve.getConfig().des);
    need<Label>("target").setString(trendOf(achieve).des2);
    need<Label>("number").setString(std::to_string(numberOf(achieve)));
    need<Art>("picture").setArt({pictureOf(achieve.getConfig())});
    need<Label>("num").setString(std::to_string(achieve.getProgress()) + "/" +
                                 std::to_string(achieve.getMaxProgress()));
    need<Label>("num").setColorId(achieve.getPercent() < 100 ? "A0" : "New9");
    need<ProgressBar>("renwujindu").setPercent(achieve.getPercent());
    need<Label>("time").setRichText(Serialize::format("achieve_trend_left", formatTime("H:M:S", left)));
    // An unfinished mission that isn't locked shows its time while some is left and the "unfinish"
    // mark when it reaches 0.
    need("time").setVisible(isOpen && !isLocked && left > 0);
    need("unfinish").setVisible(isOpen && !isLocked && left == 0);
    need("receive").setVisible(achieve.isFinished());
    need("finish").setVisible(achieve.isClaimed());
    need("lock").setVisible(isLocked);
    need<ItemRow>("item").show(achieve.getRewardList());
}

TianXiaAchievePanel::TianXiaAchievePanel(AchieveType type) : m_type(type) {
    fileName = "MenuScene/NodeUI/GreatEventsBg";
}

void TianXiaAchievePanel::initNode() {
    need<Label>("title").setString(
        Serialize::text(m_type == AchieveType::kTianXiaDaShi ? "achieve_TianXia_1" : "achieve_JunTuan_1"));
    observe(AchieveManager::instance());
    AchieveManager::instance().onGetAchieveInfoRequest(m_type);
    onRefreshAchieve(m_type);
    setTimer(1, [this] { onRefreshAchieve(m_type); }, "clock", Timer::kForever);
}

// Finds the first mission in sorted order that has a reward to take or is still running, and
// returns its number. Returns 1 if there is none, also for an empty list.
int TianXiaAchievePanel::firstOpen() const {
    const AchieveManager& missions = AchieveManager::instance();
    for (const Achieve& achieve : missions.getAchieveWithSort(m_type)) {
        const bool isRunning = achieve.getState() == AchieveState::kUpdating && missions.getLeftTime(achieve) > 0;
        if (achieve.isFinished() || isRunning) return numberOf(achieve);
    }
    return 1;
}

void TianXiaAchievePanel::onRefreshAchieve(AchieveType type) {
    // The manager also reports other mission types, which don't concern this list.
    if (type != m_type) return;
    showRows<TianXiaAchieveView>(need("scrollView"), AchieveManager::instance().getAchieveWithSort(m_type))
        .openAt(firstOpen());
}
