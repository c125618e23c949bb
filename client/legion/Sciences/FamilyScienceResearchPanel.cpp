/*
 * Shows the legion's level of each science and lets members with the right post raise it. Choosing
 * a tab rebuilds the list through showSciences of the base class, which calls createRow for each
 * id. Each refresh then writes the current levels, cost and obstacles into the rows. A tap on a
 * row's button first asks getRefusal and, if nothing stands in the way, sends a request through
 * FamilyRatingManager; the rows don't change the level themselves.
 */
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Scene.h"
#include "Sciences/FamilyScienceRow.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "shared/legion/ScienceTables.h"

namespace {

// A row with the legion's level of a science. Members with the right post can raise it with the legion's funds.
class FamilyScienceResearchList : public FamilyScienceRow {
public:
    explicit FamilyScienceResearchList(int id) : FamilyScienceRow(id, "MenuScene/NodeUI/FamilyScienceResearchList") {}
    void refresh(const FamilyModel& family) override;

protected:
    std::string getRefusal() const override;
    void raise() override { FamilyRatingManager::instance().onScienceResearchRequest(m_id); }
};

// The dialog 科技研究: the legion's levels of all sciences, with a tab for each troop type.
class FamilyScienceResearchPanel : public FamilyScienceDialog {
public:
    FamilyScienceResearchPanel() { fileName = "MenuScene/NodeUI/FamilyScienceResearch"; }

protected:
    void initNode() override;
    void refresh(const FamilyModel& family) override;
    std::shared_ptr<FamilyScienceRow> createRow(int id) override { return create<FamilyScienceResearchList>(id); }
};
REGISTER_DIALOG(FamilyScienceResearchPanel, "FamilyRating.FamilyScienceResearchPanel");

}  // namespace

void FamilyScienceResearchList::refresh(const FamilyModel& family) {
    // Reads the level from the family that is passed in, while getRefusal fetches its data from
    // the manager, because it runs without a refresh at hand.
    const GameResearchChapter& chapter = mustExist(family.getScienceData().getChapter(m_id));
    const bool isMax = chapter.isMaxLevel(), canResearch = chapter.canResearch();
    const auto show = [this](const char* name, bool isShown, const std::string& text) {
        need(name).setVisible(isShown);
        need<Label>(name).setString(text);
    };
    // The name stands in the table of the player's levels, the description in that of the legion's
    // levels. Without a row for the name, the description stands alone.
    const auto science = TechnologyUpgradeConfig::find(m_id);
    need<Label>("text").setRichText((science ? "<A2>" + science->name + "  <A0>" : "") + chapter.getConfig().text);
    show("now", true, Serialize::format("family_scienceLimit", chapter.getLevel()));
    show("next", !isMax, Serialize::format("family_scienceNextLimit", chapter.getLevel() + 1));
    // The military office limits the sciences, so this shows the next level of the office. The council hall must reach
    // this level first, so the code reads it from the conditions of the office.
    const int office = FamilyBuildManager::instance().getBuildingLevel(FamilyBuildType::kJunJiChu);
    const FamilyPairs& needs =
        FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kJunJiChu).getConditions();
    // Takes the first condition as the level of the council hall. If it asks for 5 and the office
    // has level 4, the row names level 5; once the office has level 5 itself, the line is hidden.
    const int needed = needs.empty() ? 0 : needs.front().second;
    show("need", !isMax && !canResearch && office < needed, Serialize::format("family_scienceOffice", needed));
    need("price").setVisible(canResearch);
    showItemIcon(need<Sprite>("price.icon"), kFamilyFunds);
    // The cost can keep its own visibility on, because hiding "price" above hides everything
    // inside it.
    show("price.cost", true, Text::formatCount(chapter.getNextCost()));
    need<Label>("price.cost").setColorId(isPayable({kFamilyFunds, chapter.getNextCost()}) ? "A2" : "R0");
    // Comes after the text of "need" is set, since getRefusal, which decides about the button,
    // returns that text.
    showState(chapter.getConfig().image, isMax);
}

std::string FamilyScienceResearchList::getRefusal() const {
    const GameScienceData* science = FamilyRatingManager::instance().getScienceData();
    // The right to research is checked before level and funds, so a member without the post reads
    // about the post even if the funds are short too. Missing science data gives the same answer.
    if (!science || !FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kLegionTechnologyLevelUp))
        return Serialize::text("family_scienceNoPower");
    const GameResearchChapter& chapter = mustExist(science->getChapter(m_id));
    // Relies on an earlier refresh, which writes this label even while it is hidden.
    if (!chapter.canResearch()) return need<Label>("need").getString();
    return isPayable({kFamilyFunds, chapter.getNextCost()}) ? "" : Serialize::text("fundsLack");
}

void FamilyScienceResearchPanel::initNode() {
    for (const FamilyScienceTab troops : kFamilyScienceTabs) {
        const std::string name = "tep" + std::to_string(static_cast<int>(troops));
        addTabButton(name, need(name), [this, troops] {
            showSciences(troops);
            return true;
        });
    }
    // Has to follow the loop, because a tab must be added before it can be selected.
    selectTabButton("tep1");
}

void FamilyScienceResearchPanel::refresh(const FamilyModel& family) {
    // Updates the rows; without this call a change would reach the funds but not the levels and
    // costs.
    FamilyScienceDialog::refresh(family);
    need<Label>("funds").setString(Text::formatCount(family.getFunds()));
}
