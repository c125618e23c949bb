/*
 * Lists the chapters of the legion boss beside a preview of the chosen one. A tap on a row calls
 * choose(), which stores the id in m_chosen, updates the camp picture and then calls refresh() for
 * the rows, texts and button. The rows hold a reference to m_chosen, so they see the new choice
 * when they are filled again. News from the boss manager also ends in refresh(), while losing the
 * legion closes the dialog.
 */
#include <algorithm>

#include "LegionBoss/BossCampView.h"
#include "LegionBoss/BossChapterPanel.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Art.h"
#include "platform/Label.h"

namespace {

const FamilyBossChapter& chapterOf(int id) { return mustExist(legionBosses().getChapter(id)); }

// Returns the text key and the colour for the state of a chapter.
std::pair<const char*, const char*> stateOf(const FamilyBossChapter& chapter) {
    // The order of the checks matters. A chapter of another day, or one that nobody has opened,
    // gets the first text whatever else is true. A win is tested before the end of the fight time,
    // so a defeated chapter still counts as won after the window has closed.
    const BossTimeState time = chapter.getTimeState();
    if (!chapter.isOpen() || time == BossTimeState::kNoHave) return {"family_BossChapter_3_c", "gold"};
    if (chapter.isPassed()) return {"family_BossChapter_1_c", "FFFF99"};
    if (time == BossTimeState::kStop) return {"family_BossChapter_4", "FF7A66"};
    return {"family_BossChapter_5", "good"};
}

// A chapter in the list.
class BossChapterView : public NodeView {
public:
    // `chosen` is kept as a reference, so it must outlive the view. A temporary or a copy would
    // leave the highlight on an old choice or refer to nothing.
    BossChapterView(const int& chosen, std::function<void(int)> select)
        : m_chosen(chosen), m_select(std::move(select)) {
        fileName = "MenuScene/NodeUI/FamilyBossCheckpointList";
    }
    void setModel(int chapterId) {
        const FamilyBossChapter& chapter = chapterOf(chapterId);
        // The beast is awake only if the chapter has been opened, its fight time is running and
        // the main camp still stands. Grey is separate: it depends on the win alone.
        const bool isChosen = chapterId == m_chosen, isFought = chapter.isOpen() && chapter.isActivityTimeOpen();
        need("bg1").setVisible(!isChosen);
        need("bg2").setVisible(isChosen);
        need<Art>("beast").setArt({isFought && !chapter.isPassed() ? "door-beast" : "door-beast-asleep", "", 0.44f});
        need("beast").setGray(chapter.isPassed());
        need<Label>("week").setString(Number::numberToWord(chapter.getConfig().week));
        need<Label>("name").setString(chapter.getConfig().name);
        const auto [text, color] = stateOf(chapter);
        need<Label>("state").setString(Serialize::text(text));
        need<Label>("state").setColorId(color);
        // During the fight time the dot doesn't depend on rewards; during the reward time it needs
        // one that is still to be had.
        refreshRedDot(*this,
                      chapter.isActivityTimeOpen() || (chapter.isRewardTime() && legionBosses().haveBossReward()),
                      {-4, -4});
        onTap([this, chapterId] { m_select(chapterId); });
    }

private:
    const int& m_chosen;
    const std::function<void(int)> m_select;
};

// The list of the week's chapters. The player can enter today's chapter during the time for fights and while rewards
// can be taken.
class BossChapterListPanel : public Dialog, public FamilyBossObserver, public FamilyObserver {
public:
    BossChapterListPanel() { fileName = "MenuScene/NodeUI/FamilyBossCheckpoint"; }
    void onRefreshBossChapter(int) override { refresh(); }
    void onGetBossReward() override { refresh(); }
    void onGetFamilyInfoChange(bool hasFamily) override {
        if (!hasFamily) close();
    }
    void onGetBossRankList(const msg::msgs12116&) override { refresh(); }

protected:
    void initNode() override {
        observe(FamilyBossManager::instance());
        observe(FamilyManager::instance());
        need("camp").add(create<BossCampView>()).setPlacement({});
        // m_chosen is read at the tap, not here, so the button opens the chapter that is selected
        // by then.
        need("enter").onTap([this] { g_scene->openDialog<BossChapterPanel>({.chapterId = m_chosen}); });
        HelpTips::explainOnTap(need("help"), Serialize::text("family_bosschapter_help"));
        choose(todays());
    }

private:
    // Returns the id of the first chapter with a fight window today, even if the window is still
    // ahead or already over. On a day without one it falls back to 1, which must exist because
    // chapterOf() insists on it.
    static int todays() {
        const auto found = std::ranges::find_if(legionBosses().getChapterList(), [](const auto& one) {
            return one.second.getTimeState() != BossTimeState::kNoHave;
        });
        return found == legionBosses().getChapterList().end() ? 1 : found->first;
    }
    void choose(int chapterId) {
        m_chosen = chapterId;
        // The path leads to the view that initNode() adds to "camp", so that must happen before
        // the first call.
        need<BossCampView>("camp.BossCampView").setModel(chapterOf(chapterId));
        refresh();
    }
    void refresh() {
        std::vector<int> chapters;
        // Rows get ids instead of chapters; setModel() looks up the current data itself.
        for (const auto& [id, chapter] : legionBosses().getChapterList()) chapters.push_back(id);
        showRows(need("list"), std::move(chapters),
                 [this] { return create<BossChapterView>(m_chosen, [this](int id) { choose(id); }); });
        const FamilyBossChapter& chapter = chapterOf(m_chosen);
        need<Label>("desc").setString(chapter.getConfig().rule_text);
        need<Label>("time").setString(chapter.getConfig().time_text);
        need("enter").setVisible(chapter.isActivityTimeOpen() || chapter.isRewardTime());
        refreshRedDot(need("enter"), legionBosses().haveBossReward());
    }

    int m_chosen = 1;
};
REGISTER_DIALOG(BossChapterListPanel, "Family.BossChapterListPanel");

}  // namespace
