/*
 * Shows a daily copy and lets the player choose a difficulty, buy challenges and go on to the
 * line-ups. chapterOf() settles which copy is meant and stores it in the manager. The dialog first
 * draws what is already known and then asks the server; onStateInfo() draws again when news
 * arrives. Until the player picks a tab himself, each update selects the hardest unlocked
 * difficulty. All drawing starts from m_chapter and m_tab.
 */
#include <algorithm>

#include "Campaign/DailyChallenges.h"
#include "DailyCopies/SingleManager.h"
#include "DailyCopies/SingleStageFightPanel.h"
#include "Dialog.h"
#include "Figures/Company.h"
#include "Item/ItemNode.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Widgets.h"
#include "shared/campaigns/TeamCampaignConfig.h"
#include "shared/heroes/HeroTables.h"

// A daily copy: its difficulties with the player's progress and the possible rewards, and the challenges that are left
// today.
class SingleStagePanel : public Dialog, public SingleObserver {
public:
    struct Args {
        int chapterId = 0;  // 0: the copy that the player opened last
        FIELDS(chapterId);
    };
    explicit SingleStagePanel(Args args) : m_chapter(chapterOf(args.chapterId)) {
        fileName = "MenuScene/NodeUI/SingleDailyStage";
    }
    void onStateInfo() override;

protected:
    void initNode() override;

private:
    static const GameSingleChapter& chapterOf(int id) {
        SingleManager& copies = SingleManager::instance();
        // An id without a chapter leaves the selection as it is, so the next line returns the copy
        // opened last, or kFirstChapter if there was none.
        if (copies.getChapter(id)) copies.setSelectChapter(id);
        return mustExist(copies.getChapter(copies.getSelectChapterId()));
    }
    // Tabs count from 1 and the vector from 0, so tab 1 is stages[0]. at() throws if m_tab is out
    // of range.
    const GameSingleStage& getStage() const { return *m_chapter.stages.at(static_cast<size_t>(m_tab - 1)); }
    void choose(int tab);
    void chooseHighest();
    void refresh();
    void showField();
    void showRewards();

    // Refers to the manager's own chapter, so refresh() sees new counts without fetching it again.
    const GameSingleChapter& m_chapter;
    int m_tab = 1;
    bool m_hasChosen = false;  // the player has chosen a difficulty himself
};
REGISTER_DIALOG(SingleStagePanel, "SingleDaily.SingleStagePanel");

namespace {
// The number of tab and cell nodes that are looked up by name. Those without a difficulty or
// reward are hidden.
constexpr int kTabs = 6, kCells = 5;
std::string tabName(int tab) { return "tep" + std::to_string(tab); }
}  // namespace

void SingleStagePanel::initNode() {
    // Tabs beyond the last difficulty get a handler too, but refresh() hides them, so choose()
    // isn't called with an index that at() would reject.
    for (int tab = 1; tab <= kTabs; ++tab) need(tabName(tab)).onTap([this, tab] { choose(tab); });
    need("jiahaodi1").onTap([this] { SingleManager::instance().askMoreChallenges(m_chapter.id); });
    need("button").onTap([this] {
        // The count is read at the tap, so challenges bought while the dialog is open are taken
        // into account.
        if (m_chapter.challengeTimes <= 0)
            g_scene->showTipByKey("Stage_noChallenges");
        else
            openDialog<SingleStageFightPanel>({.stageId = getStage().getId()});
    });
    need("button").setCareful(false);
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("SingleDaily_SingleStage_1"));
    chooseHighest();
    refresh();
    // Observing starts before the request is sent, so its answer finds this dialog registered.
    observe(SingleManager::instance());
    // The counts apply to one day, so they are requested again when a new day begins.
    listen(day_passed, [] { SingleManager::instance().onGetStateInfoRequest(); });
    SingleManager::instance().onGetStateInfoRequest();
}

void SingleStagePanel::onStateInfo() {
    if (!m_hasChosen) chooseHighest();
    refresh();
}

void SingleStagePanel::chooseHighest() {
    const auto& stages = m_chapter.stages;
    // Compares addresses, which works because getMinSelectStage() returns an element of this same
    // vector. Index 2 becomes tab 3.
    m_tab = static_cast<int>(std::ranges::find(stages, &m_chapter.getMinSelectStage()) - stages.begin()) + 1;
}

void SingleStagePanel::choose(int tab) {
    const GameSingleStage& stage = *m_chapter.stages.at(static_cast<size_t>(tab - 1));
    switch (stage.getLock()) {
        case GameSingleStage::Lock::kLevel:
            return void(g_scene->showTips(Serialize::format("DailyCopy_lordLevel", stage.getConfig().level_limit)));
        case GameSingleStage::Lock::kPrevious:
            // Names the hardest unlocked difficulty, which is the one to pass next. If the first
            // is passed and the second isn't, a tap on the fourth names the second, not the third.
            return void(g_scene->showTips(
                Serialize::format("DailyCopy_previous", m_chapter.getMinSelectStage().getConfig().difficulty_des)));
        case GameSingleStage::Lock::kOpen: break;
    }
    // Reached only for an unlocked difficulty. A tap on a locked one leaves the automatic choice
    // active.
    m_hasChosen = true;
    m_tab = tab;
    refresh();
}

void SingleStagePanel::refresh() {
    const StageDifficultyConfig& config = getStage().getConfig();
    const int count = static_cast<int>(m_chapter.stages.size());
    for (int tab = 1; tab <= kTabs; ++tab) {
        auto& button = need<TabButton>(tabName(tab));
        button.setVisible(tab <= count);
        // Also keeps the index below in range, as operator[] doesn't check it.
        if (tab > count) continue;
        const GameSingleStage& stage = *m_chapter.stages[static_cast<size_t>(tab - 1)];
        button.setString(stage.getConfig().difficulty_des);
        button.setLocked(stage.getLock() != GameSingleStage::Lock::kOpen);
        button.setLight(tab == m_tab);
    }
    need<Label>("bar.title").setString(m_chapter.getName());
    need<Label>("xiaoguo").setString(config.des);
    need<Label>("hero").setString(config.recommend);
    need<Label>("numbercishu").setRichText(challengesLeftText(m_chapter.challengeTimes));
    need("jiahaodi1").setVisible(m_chapter.challengeTimes <= 0);
    need<Button>("button").setEnabledLook(m_chapter.challengeTimes > 0);
    showField();
    showRewards();
}

// The enemy's camps have the colour of their leader's country. The first two camps burn when the player's progress has
// passed them.
void SingleStagePanel::showField() {
    const GameSingleStage& stage = getStage();
    const int progress = stage.getMaxProgress();
    const auto campaign = TeamCampaignConfig::find(m_chapter.id);
    const auto foe = campaign ? findIn(HeroConfig::rows(), campaign->foe, &HeroConfig::name) : nullptr;
    for (int camp = 1; camp <= 3; ++camp) {
        Node& men = need("camp" + std::to_string(camp));
        // Without a campaign row or a matching hero row, the camps get the tones of country4.
        for (const auto& child : men.getChildren())
            static_cast<Art&>(*child).setTones("country" + std::to_string(foe ? foe->country : 4));
        // The third camp gets its colours but has no burnt state, so it stays visible even at 100
        // percent.
        if (camp == 3) break;
        // Whole numbers avoid rounding, and the - 1 lets 33 percent count as a third: 99 >= 99.
        // Without it the first camp would burn only from 34. For the second camp 66 gives 198 <
        // 199, and 67 gives 201.
        const bool isBurnt = progress * 3 >= 100 * camp - 1;  // from 33 and from 67 percent
        men.setVisible(!isBurnt);
        need("burnt" + std::to_string(camp)).setVisible(isBurnt);
    }
    constexpr float kFrom = 64, kWay = 520;
    auto& own = need<Company>("own");
    own.show(Text::getChar(GamePlayer::instance().getRoleName(), 1), "attackers");
    // The player's company moves from left to right with his best result: 64 at 0 percent, 324 at
    // 50 and 584 at 100.
    own.setPlacement({.left = kFrom + kWay * static_cast<float>(progress) / 100, .top = 214});
    need<Label>("nandu").setString(stage.getConfig().difficulty_des);
    need("yitongguan").setVisible(stage.isPassed());
    need<ProgressBar>("progress").setPercent(static_cast<float>(progress));
    need<Label>("numberjindu").setString(std::to_string(progress) + "%");
}

// The amount of the first reward depends on the progress, so its cell shows the range.
void SingleStagePanel::showRewards() {
    const RewardList rewards = getStage().getRewardList();
    // Rewards after the fifth aren't shown. The first cell relies on getRewardList() putting the
    // rewards of drop_id1 in front.
    for (size_t i = 0; i < kCells; ++i) {
        Node& place = need("item" + std::to_string(i + 1));
        place.setVisible(i < rewards.size());
        if (i >= rewards.size()) continue;
        auto& cell = place.need<ItemNode>("cell");
        cell.initItem(rewards[i].id, 1);
        // The real count appears only in the first cell, as the upper end of its range.
        cell.setCustomCount(i == 0 ? Serialize::format("DailyCopy_upTo", Text::formatCount(rewards[i].count)) : "");
    }
}
