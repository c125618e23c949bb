/*
 * Checks that the screens for choosing heroes list them by fight power and that the family boss
 * line-up fills itself with the strongest six. The order from getFighterIds() is the reference:
 * the test opens each picker in turn, reads the heroes back from its cells with heroIn() and
 * compares them with that order.
 */
#include "CrossServerBoss/CrossServerBossDialogs.h"
#include "CrossServerBoss/CrossServerBossManager.h"
#include "Deputies/LegionItemView.h"
#include "Hero/Fighters.h"
#include "LegionBoss/BossEmbattlePanel.h"
#include "LegionBoss/FamilyBossManager.h"
#include "LineUp/StageHeroItemView.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "PeakArena/PeakContestArrayPanel.h"
#include "Queues/ListEditorPanel.h"
#include "WarMap/LegionBianDuiEditPanel.h"
#include "support/HeroTest.h"

namespace {

// Returns the hero that a cell shows, or 0.
int heroIn(const Node& cell) {
    // A cell of a known class answers at once, even with 0; the search goes on into the children
    // only for other nodes.
    if (const auto* card = dynamic_cast<const StageHeroItemView*>(&cell)) return card->getHeroId();
    if (const auto* card = dynamic_cast<const LegionItemView*>(&cell)) return card->getHeroId();
    if (const auto* card = dynamic_cast<const PeakContestTeamItemView*>(&cell)) return card->getModel().heroId;
    // Here the hero's id is stored as the item id.
    if (const auto* card = dynamic_cast<const ItemNode*>(&cell)) return card->getItemId();
    for (const auto& child : cell.getChildren()) {
        if (const int hero = heroIn(*child)) return hero;
    }
    return 0;
}

}  // namespace

TEST_F(HeroTest, HeroPickersSortByFightPowerNotByQuality) {
    constexpr int kOrangeBeginner = kZhaoYun, kFirstPurple = 10013;
    setLord(80);
    std::string cards = card(kOrangeBeginner, "level: 1 starLv: 15");
    for (int i = 0; i < 6; ++i) cards += card(kFirstPurple + i, "level: " + std::to_string(60 + i) + " starLv: 20");
    own(cards);
    std::vector<int> strongest = getFighterIds();
    // Both checks must stop the test on failure, because back() and begin() + 6 below rely on
    // seven entries.
    ASSERT_EQ(strongest.size(), 7u);
    ASSERT_EQ(strongest.back(), kOrangeBeginner);
    push<msg::msgs10208>("queue_list { index: 1 name: 'van' }");

    const struct {
        const char* name;
        // The lambdas return std::ref<Dialog> because a plain return would deduce a value type and
        // try to copy the panel. The wrapper converts to the Dialog& wanted here.
        std::function<Dialog&()> open;
        const char* list;
    } kPickers[] = {
        {"stage", [] { return std::ref<Dialog>(g_scene->openDialog<StageSelectHeroPanel>()); }, "CardScrollView"},
        {"queue", [] { return std::ref<Dialog>(g_scene->openDialog<ListEditorPanel>({.index = 1})); }, "ScrollView2"},
        {"legion war", [] { return std::ref<Dialog>(g_scene->openDialog<LegionBianDuiEditPanel>({})); }, "list"},
        {"peak arena", [] { return std::ref<Dialog>(g_scene->openDialog<PeakContestArrayPanel>({})); }, "heroList"},
        {"cross boss", [] { return std::ref<Dialog>(g_scene->openDialog<CrossServerBossArrayPanel>()); }, "heroList"},
    };
    for (const auto& picker : kPickers) {
        SCOPED_TRACE(picker.name);
        Dialog& panel = picker.open();
        wait(1);
        std::vector<int> shown;
        // Cells are numbered from 1, and the first missing number ends the list.
        for (int i = 1; const Node* cell = panel.find(picker.list + (".updateItem" + std::to_string(i))); ++i)
            shown.push_back(heroIn(*cell));
        // If a picker shows fewer than six cells, resize() pads with zeros and the comparison
        // fails.
        shown.resize(6);  // the weakest of the seven heroes is left out
        EXPECT_EQ(shown, std::vector(strongest.begin(), strongest.begin() + 6));
        panel.close();
        wait(1);
    }

    const FamilyBossStage& enemy = *FamilyBossManager::instance().getChapter(1)->getStage(1);
    LineUp sent;
    auto& lineUp = scene().openDialog<BossEmbattlePanel>(
        {.stage = {.heroes = enemy.getCanEmbattleHeroList()}, .battleHandler = [&](const LineUp& six) { sent = six; }});
    // No hero is placed by hand, so the battle handler receives the line-up that the panel chose
    // itself.
    tap(lineUp, "Battlebutton");
    std::vector<int> six;
    for (const auto& [pos, heroId] : sent) six.push_back(heroId);
    // Drops kOrangeBeginner, which leaves the six that the line-up must hold, strongest first.
    strongest.pop_back();
    EXPECT_EQ(six, strongest);
}
