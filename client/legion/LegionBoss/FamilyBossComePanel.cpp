/*
 * Shows the camp and the time text of one chapter, in two registered variants of the same dialog.
 * Both look the chapter up in FamilyBossManager by the id in their arguments. The second runs the
 * initNode of the first and then shows the check box, which writes straight to the manager's flag.
 */
#include "LegionBoss/BossCampView.h"
#include "LegionBoss/FamilyBossManager.h"
#include "platform/Widgets.h"

namespace {

// Announces the legion boss of today (军团boss来袭).
class FamilyBossComeView : public Dialog {
public:
    struct Args {
        int chapterId = 1;
        FIELDS(chapterId);
    };
    explicit FamilyBossComeView(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/FamilyBossCome"; }

protected:
    void initNode() override {
        const FamilyBossChapter* chapter = FamilyBossManager::instance().getChapter(m_args.chapterId);
        // With an unknown chapter id, the layout stays unfilled and "know" isn't bound.
        if (!chapter) return;
        auto& camp = need("camp").add(create<BossCampView>());
        camp.setPlacement({});
        camp.setModel(*chapter);
        need<Label>("time").setString(chapter->getConfig().time_text);
        closeWith("know");
        need("quiet").setVisible(false);
    }

private:
    const Args m_args;
};
REGISTER_DIALOG(FamilyBossComeView, "Family.FamilyBossComeView");

// Announces the legion boss, with a box that switches off further announcements until the client restarts.
class FamilyBossComePanel : public FamilyBossComeView {
public:
    using FamilyBossComeView::FamilyBossComeView;

protected:
    void initNode() override {
        // Must run first: the base hides "quiet", so showing the box earlier would be undone.
        FamilyBossComeView::initNode();
        need("quiet").setVisible(true);
        need<CheckBox>("quiet").setHandler([](bool isQuiet) { FamilyBossManager::instance().setTipState(isQuiet); });
    }
};
REGISTER_DIALOG(FamilyBossComePanel, "Family.FamilyBossComePanel");

}  // namespace
