/*
 * Fills the skill page from one hero and opens the dialogs that change his passive skills. show()
 * does the drawing and gets the hero as an argument, so the page keeps no copy of his skills or
 * runes. Changes to runes, to items and to the day's counts each lead to refresh(), which is why
 * no tap handler has to redraw anything itself. The handlers pass on just the hero's id, and the
 * dialogs look him up themselves.
 */
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Hero/HeroTabPage.h"
#include "Player/DayEvents.h"
#include "Rune/RuneManager.h"
#include "Serialize.h"
#include "Skills/PsvLearnPanel.h"
#include "Skills/PsvResetPanel.h"
#include "Skills/PsvSkillSolt.h"
#include "Skills/PsvSoltView.h"
#include "Skills/PsvTransPanel.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/HeroTables.h"

// The page "技能" of the hero panel: the hero's battle skill, his bonds, and his slots for passive skills and runes.
class SkillTabNode : public HeroTabPage, public RuneObserver, public DepotObserver {
public:
    SkillTabNode() { fileName = "GameScene/NodeUI/HeroSkill"; }
    void onEnter() override;
    void onRuneModify() override { refresh(); }
    void onUnlockRuneSolt(const PsvSkillSolt&) override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }  // skill books and hero fragments are items

protected:
    void initNode() override;
    void show(const Hero& hero) override;

private:
    void refreshTexts(const Hero& hero);
};
REGISTER_VIEW(SkillTabNode, "PsvSkill.SkillTabNode");

// The handlers capture the page and read m_heroId at the moment of the tap, so they needn't be set
// again when the page shows another hero.
void SkillTabNode::initNode() {
    need("genghuanbutton").onTap([this] { g_scene->openDialog<PsvLearnPanel>({.heroId = m_heroId}); });
    // Sets just the source. targetId stays 0, so the dialog starts without a chosen target.
    need("zhuanyibutton").onTap([this] { g_scene->openDialog<PsvTransPanel>({.sourceId = m_heroId}); });
    need("chongzhibutton").onTap([this] { g_scene->openDialog<PsvResetPanel>({.heroId = m_heroId}); });
    need("starupbotton").onTap([this] {
        g_scene->openDialog("AwakeInfoPanel", {{"heroId", m_heroId}, {"showAwake", true}});
    });
    HelpTips::explainOnTap(need("wenhaoxin_1"), Serialize::text("SkillTab_help"));
    HelpTips::explainOnTap(need("wenhaoxin_2"), Serialize::text("hero_SkillTab_1"));
}

void SkillTabNode::onEnter() {
    HeroTabPage::onEnter();
    observe(RuneManager::instance());
    observe(DepotManager::instance());
    listen(day_counts_changed, [this] { refresh(); });
}

void SkillTabNode::show(const Hero& hero) {
    refreshTexts(hero);
    // Offers more stars to an awakened hero until he reaches kMaxStarLv.
    need("starupbotton").setVisible(hero.isAwaken() && hero.getStarLv() < HeroUtil::kMaxStarLv);
    need<PsvSoltsView>("solts").show(&hero);
    // canLearn alone decides the look of the button, but the red dot also needs isStrongest. A
    // hero outside that group who can learn a skill gets a primary button without a dot.
    const bool isStrongest = HeroSteps::isStrongest(hero), canLearn = HeroSteps::canTake(hero, HeroStep::kSkill);
    need<Button>("genghuanbutton").setKind(canLearn ? Button::Kind::Primary : Button::Kind::Secondary);
    refreshRedDot(need("genghuanbutton"), isStrongest && canLearn);
    // The one rune slot that gets a red dot, or null if the hero isn't among the strongest or
    // can't take a rune now.
    const PsvSkillSolt* room = isStrongest && HeroSteps::canTake(hero, HeroStep::kRune)
                                   ? HeroSteps::findFreeSlot(hero, HeroStep::kRune)
                                   : nullptr;
    // Rune positions count from 1 and are appended to "skill2", so position 3 is the child
    // "skill23". A position without a view in the layout is skipped.
    for (int pos = 1; pos <= RuneSolt::getMaxSolt(); ++pos) {
        auto* view = find<PsvSoltView>("skill2" + std::to_string(pos));
        if (!view) continue;
        view->setModel(hero.getRuneByPos(pos));
        // Compares addresses, so setModel() has to come first. Without the test of room, a view
        // with no model would equal a null room and get a dot.
        refreshRedDot(*view, room && room == view->getModel());
    }
    for (const char* child : {"Tips", "Tips1"}) {
        auto& notice = need<Label>(child);
        notice.setVisible(!HeroManager::instance().isSkillFuncOpen());
        notice.setString(Serialize::text("SkillTab_tips"));
    }
}

void SkillTabNode::refreshTexts(const Hero& hero) {
    constexpr int kAngerMarks = 4;
    constexpr size_t kBonds = 4;
    const auto skill = SkillConfig::find(hero.getSkillId());
    need<Label>("name").setString(skill ? skill->name + ":" : "");
    // A skill with anger_cost 3 shows energ1 to energ3 and hides energ4. Without a skill, no mark
    // is visible.
    for (int i = 1; i <= kAngerMarks; ++i)
        need("energ" + std::to_string(i)).setVisible(skill && skill->anger_cost >= i);

    auto& texts = need<ScrollView>("texts");
    const Node& list = texts.need("list");
    list.need<Label>("skilldes").setRichText(skill ? "<New3>" + skill->desp : "");
    // The page has four lines for bonds. Lines beyond the hero's last bond are set to "", or they
    // would keep the text of the hero shown before.
    const std::vector<int>& bonds = hero.getConfig().fetter;
    for (size_t i = 0; i < kBonds; ++i)
        list.need<Label>("fettername" + std::to_string(i + 1))
            .setRichText(i < bonds.size() ? getFetterStr(bonds[i], "A1") : "");
    fitToItem(texts);
}
