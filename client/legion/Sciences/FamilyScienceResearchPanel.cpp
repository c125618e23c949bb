#include "Item/ItemNodes.h"
#include "Scene.h"
#include "Sciences/FamilyScienceRow.h"
#include "Sciences/ScienceTables.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

namespace {

// How far the legion has come with a science. Whose post allows it brings it further, for the legion's funds.
class FamilyScienceResearchList : public FamilyScienceRow {
public:
    explicit FamilyScienceResearchList(int id) : FamilyScienceRow(id, "MenuScene/NodeUI/FamilyScienceResearchList") {}
    void refresh(const FamilyModel& family) override;

protected:
    void initTouchEvent() override {
        need("ok").onTap([this] { research(); });
    }

private:
    void research();
};

// What the legion researches, by the kind of troops.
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
    const GameResearchChapter& chapter = *family.getScienceData().getChapter(m_id);
    const bool isMax = chapter.isMaxLevel(), canResearch = chapter.canResearch();
    const auto show = [this](const char* name, bool isShown, const std::string& text) {
        need(name).setVisible(isShown);
        need<Label>(name).setString(text);
    };
    const auto* science = TechnologyUpgradeConfig::find(m_id);
    showState(chapter.getConfig().image, canResearch, isMax);
    need<Label>("text").setRichText((science ? "<A2>" + science->name + "  <A0>" : "") + chapter.getConfig().text);
    show("now", true, Serialize::format("family_scienceLimit", chapter.getLevel()));
    show("next", !isMax, Serialize::format("family_scienceNextLimit", chapter.getLevel() + 1));
    // What the next level of the office takes is its own level, which raises the limit.
    const int office = FamilyBuildManager::instance().getBuildingLevel(FamilyBuildType::kJunJiChu);
    const FamilyPairs& needs =
        FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kJunJiChu).getConditions();
    const int needed = needs.empty() ? 0 : needs.front().second;
    show("need", !isMax && !canResearch && office < needed, Serialize::format("family_scienceOffice", needed));
    need("price").setVisible(canResearch);
    showItemIcon(need<Sprite>("price.icon"), kFamilyFunds);
    show("price.cost", true, Text::formatCount(chapter.getNextCost()));
    need<Label>("price.cost").setColorId(family.getFunds() >= chapter.getNextCost() ? "A2" : "R0");
}

void FamilyScienceResearchList::research() {
    const FamilyManager& families = FamilyManager::instance();
    const FamilyModel* family = families.getMyFamily();
    if (!family) return;
    const GameResearchChapter& chapter = *family->getScienceData().getChapter(m_id);
    if (!families.checkMySelfTitlePower(FamilyPower::kLegionTechnologyLevelUp))
        g_scene->say("family_scienceNoPower");
    else if (chapter.canResearch() && family->getFunds() < chapter.getNextCost())
        g_scene->say("fundsLack");
    else if (chapter.canResearch())
        FamilyRatingManager::instance().onScienceResearchRequest(m_id);
}

void FamilyScienceResearchPanel::initNode() {
    for (const FamilyScienceTab troops : kFamilyScienceTabs) {
        const std::string name = "tep" + std::to_string(static_cast<int>(troops));
        addTabButton(name, need(name), [this, troops] {
            showSciences(troops);
            return true;
        });
    }
    selectTabButton("tep1");
}

void FamilyScienceResearchPanel::refresh(const FamilyModel& family) {
    FamilyScienceDialog::refresh(family);
    need<Label>("funds").setString(Text::formatCount(family.getFunds()));
}
