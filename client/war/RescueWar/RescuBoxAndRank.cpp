/*
 * Fills the kill box, the ranking panel and the phase countdown from the data of RescueBoxManager
 * and RescueMapManager. onEnter subscribes to both, and their notifications redraw just the part
 * that they concern. A change of tab goes through refreshNode and redraws all three parts. The
 * countdown is also refreshed every second, because it depends on the server time and not only on
 * messages.
 */
#include "RescueWar/RescuBoxAndRank.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "Player/GamePlayer.h"
#include "RescueWar/RescueMapManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "World/WorldUI.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"
#include "shared/war/RescueTables.h"

namespace {

RescueBoxManager& boxes() { return RescueBoxManager::instance(); }

}  // namespace

// A lord in a ranking. With rank 0, the row shows the player himself, who has no rank yet.
class RescueRankRow : public NodeView {
public:
    RescueRankRow() { fileName = "RescueEmperor/RescueEmperorBuildMainRankItem"; }
    void setModel(const RescueRank& rank) {
        // A rank of 0 leaves place and value empty and takes the name from GamePlayer, since such
        // an entry carries no name.
        const bool isRanked = rank.rank > 0;
        need<Label>("place").setString(isRanked ? std::to_string(rank.rank) : "");
        need<Label>("place").setColorId(rank.rank <= 3 ? "A2" : "New3");
        need<Label>("name").setString(isRanked ? rank.name : GamePlayer::instance().getRoleName());
        need<Label>("name").setColorId(rank.isMe ? "A7" : "A0");
        need<Label>("value").setString(isRanked ? Text::formatCount(rank.value) : "");
        need("notRanked").setVisible(!isRanked);
    }
};

void RescuBoxAndRank::onEnter() {
    observe(boxes());
    observe<WarMap>(RescueMapManager::instance());
    NodeView::onEnter();
}

void RescuBoxAndRank::initNode() {
    Node& panel = m_ui.need("rank");
    m_mine = &panel.need("mine").add(create<RescueRankRow>());
    m_mine->setAnchorPoint({0, 0.5f});
    m_mine->setPosition(0, panel.need("mine").getContentSize().height / 2);
    // Tabs 1 to 3 stand for the RescueBox values 4 to 6, so "tep2" selects kTroopKill. The order
    // of the tabs must follow the enum.
    for (int tab = 1; tab <= 3; ++tab)
        m_tabs.addTabNode(static_cast<RescueBox>(tab + 3), panel.need("tep" + std::to_string(tab)));
    m_tabs.setOnCurrentTabChangedListener([this](RescueBox) {
        m_ui.need<ScrollView>("rank.list").scrollToTop();
        refreshNode();
    });
    // refreshRankItem dereferences the current tab key, so a tab must be selected before the first
    // refresh.
    m_tabs.selectTab(RescueBox::kForceKill);
    constexpr float kAway = 212;  // only the handle stays visible
    Node& handle = panel.need("jiantoubg");
    // Must come before the simulated tap below, which relies on the handle already reacting to
    // touches.
    ViewUtil::slideOnTap(handle, panel, {-kAway, 0}, &handle.need("jiantou"));
    // On tablets, the ranking is closed at first.
    if (WorldUI::isNarrow()) handle.getTouch()->onEnded({});
    m_ui.need("kills").onTap([] { g_scene->openDialog("RescueEmperor.RescuRewardPanel"); });
    setTimer(1, [this] { refreshTimeTip(); }, "time", Timer::kForever);
}

void RescuBoxAndRank::refreshNode() {
    refreshTimeTip();
    refreshRankItem();
    refreshBoxState();
}

void RescuBoxAndRank::refreshBoxState() {
    const Node& kills = m_ui.need("kills");
    const int score = boxes().getBoxRewardScore(), next = boxes().getMinBoxStarLv();
    // A box that can be collected takes precedence, so the chest shows Taken only when nothing is
    // left to collect.
    kills.need<Chest>("box").setState(boxes().getIsCanReward() ? Chest::State::Ready
                                      : boxes().isAllTaken()   ? Chest::State::Taken
                                                               : Chest::State::Closed);
    refreshRedDot(kills.need("box"), boxes().getIsCanReward());
    kills.need<Label>("count").setString(Text::formatCount(score) + "/" + Text::formatCount(next));
    // The score can exceed the goal once the last box is reached, so the bar stops at 100: 150 of
    // 200 kills give 75, and 500 of 200 give 100. A goal of 0 gives an empty bar instead of a
    // division by zero.
    kills.need<ProgressBar>("percent").setPercent(
        next > 0 ? std::min(100.f, static_cast<float>(score) * 100 / static_cast<float>(next)) : 0);
}

void RescuBoxAndRank::refreshRankItem() {
    const std::vector<RescueRank>& ranks = boxes().getRankInfor(*m_tabs.getCurrentTabKey());
    showRows<RescueRankRow>(m_ui.need("rank.list"), ranks);
    m_ui.need("rank.empty").setVisible(ranks.empty());
    // If the player isn't in the ranking, his own row gets an entry with rank 0, which setModel
    // shows as not ranked.
    const auto mine = std::ranges::find_if(ranks, &RescueRank::isMe);
    m_mine->setModel(mine == ranks.end() ? RescueRank{.isMe = true} : *mine);
}

void RescuBoxAndRank::refreshTimeTip() {
    const int64_t passed = serverTime() - RescueMapManager::instance().getStartTime();
    const auto& phases = RescueEmperorTimeConfig::rows();
    // The end times count in seconds from the start of the war, and the first phase that hasn't
    // ended yet is the current one, so the rows must be in ascending order. With ends at 600 and
    // 1800 and 700 seconds passed, the second phase shows 1100 seconds. Before the start and after
    // the last phase, the display is hidden.
    const auto phase = std::ranges::find_if(phases, [passed](const auto& row) { return row.end_time > passed; });
    const bool isRunning = passed > 0 && phase != phases.end();
    m_ui.need("smallmap.timetips").setVisible(isRunning);
    if (isRunning)
        m_ui.need<Label>("smallmap.timetips.time")
            .setString(phase->name + " " + formatTime("M:S", phase->end_time - passed));
}

void RescuBoxAndRank::onLegionMapStartFight() {
    // The centre of the screen is converted to the coordinates of m_ui, the parent of the effect.
    // The z-order puts it above the other children.
    playEffect(m_ui, "ZhengBaKaiZhan", m_ui.convertToNodeSpace(Application::instance().visibleCenter()),
               {.action = "animation2"}, m_ui.getMaxLocalZOrder() + 1);
    constexpr float kUntilSound = 1;
    setTimer(kUntilSound, [] { Audio::playEffect("Open_Fight.mp3"); });
}
