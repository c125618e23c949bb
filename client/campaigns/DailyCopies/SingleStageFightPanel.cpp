/*
 * Lets the player arrange the line-ups of a difficulty and start the challenge. Each open row
 * leads to the dialog that edits its line-up; the change reaches the manager, which calls
 * onHeroChange(), and refresh() shows the rows anew. challenge() refuses to start without heroes
 * and asks for confirmation if an open line-up isn't full.
 */
#include "DailyCopies/SingleStageFightPanel.h"

#include <algorithm>
#include <ranges>

#include "DailyCopies/SingleStageEmbattleHeroPanel.h"
#include "Figures/Company.h"
#include "Hero/HeroManager.h"
#include "LineUp/PeakContestTeamRow.h"
#include "LineUp/TeamFlag.h"
#include "NodeUI.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(SingleStageFightPanel, "SingleDaily.SingleStageFightPanel");

namespace {

// A row for one line-up. It is locked if the difficulty allows fewer line-ups.
class SingleStageFightItemView : public NodeUI {
public:
    explicit SingleStageFightItemView(const GameSingleStage& stage) : m_stage(stage) {
        fileName = "MenuScene/NodeUI/SingleDailyStageFightList";
    }
    void setModel(int number);

private:
    // The stage belongs to the manager and is read at each setModel(), so a row shows the current
    // line-up.
    const GameSingleStage& m_stage;
};

void SingleStageFightItemView::setModel(int number) {
    // With ranks = 2, rows 1 and 2 are open and row 3 shows its locked part.
    const bool isOpen = number <= m_stage.getConfig().ranks;
    need("kaiqi").setVisible(isOpen);
    need("weikaiqi").setVisible(!isOpen);
    need<Company>("flag").show(teamNumeral(number), "country1");
    if (!isOpen) return;
    std::vector<int64_t> uids;
    int64_t power = 0;
    for (const auto& [pos, heroId] : m_stage.getTeam(number)) {
        const Hero& hero = mustExist(HeroManager::instance().getHero(heroId));
        uids.push_back(hero.getUid());
        power += static_cast<int64_t>(hero.getFightPower());
    }
    need<PeakContestTeamRow>("kaiqi.heroes").showOwn(uids);
    need<Label>("kaiqi.numberzhanli").setString(Text::formatCount(power));
    auto& button = need<Button>("kaiqi.button");
    // While there are no heroes at all, only the first row stands out. After that, the look
    // depends on whether the row's own line-up is full.
    const bool isNext = number == 1 && !m_stage.hasHeroes();
    button.setKind(isNext                      ? Button::Kind::Primary
                   : uids.size() < kLineUpSize ? Button::Kind::Secondary
                                               : Button::Kind::Quiet);
    button.onTap([this, number] {
        dialogOwnerOf(*this).openDialog<SingleStageEmbattleHeroPanel>(
            {.stageId = m_stage.getId(), .teamIndex = number});
    });
}

}  // namespace

void SingleStageFightPanel::initNode() {
    need<Label>("name").setString(m_stage.getFullName());
    need("button").onTap([this] { challenge(); });
    refresh();
    observe(SingleManager::instance());
    // Line-ups that were loaded from the device or taken over from the previous difficulty haven't
    // passed through setTeam(), so they are sent here before the player can fight with them.
    SingleManager::instance().onEmbattleHerosRequest(m_stage.getId());
}

void SingleStageFightPanel::refresh() {
    showRows<SingleStageFightItemView>(need("scrollView"), std::views::iota(1, GameSingleStage::kMaxTeam + 1),
                                       std::cref(m_stage));
    // Only the look changes. A tap still reaches challenge(), which tells the player what is
    // missing.
    need<Button>("button").setEnabledLook(m_stage.hasHeroes());
}

void SingleStageFightPanel::challenge() {
    if (!m_stage.hasHeroes()) return g_scene->showTipByKey("DailyCopy_noTeam");
    // Holds the id by value, since the confirmation dialog may call it after this method has
    // returned.
    const auto fight = [id = m_stage.getId()] { SingleManager::instance().onChallengeStageRequest(id); };
    // Counts the open line-ups only: with ranks = 2 it checks 1 and 2. An open line-up without
    // heroes also counts as not full.
    const bool isFull = std::ranges::all_of(std::views::iota(1, m_stage.getConfig().ranks + 1),
                                            [&](int team) { return m_stage.getTeam(team).size() >= kLineUpSize; });
    if (isFull) return fight();
    openDialog<ConfirmPanel>({.text = Serialize::text("Stage_notFull"), .okHandler = fight});
}
