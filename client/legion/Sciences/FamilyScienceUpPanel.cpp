/*
 * Shows the player's own levels of the sciences of one troop type, which the opener chooses
 * through Args. Each row compares three limits: the end of the table, the legion's level and the
 * lord's level. Its refresh writes the bonus, the cost or the obstacle, and getRefusal later reads
 * the obstacle and the price back from these nodes. If it returns no text, a tap sends the request
 * through FamilyRatingManager.
 */
#include <fmt/printf.h>

#include "Item/Balance.h"
#include "Item/ItemUtil.h"
#include "Scene.h"
#include "Sciences/FamilyScienceRow.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "shared/legion/ScienceTables.h"

namespace {

// A row with the player's own level of a science and the bonus for his heroes.
class FamilyScienceUpListItem : public FamilyScienceRow {
public:
    explicit FamilyScienceUpListItem(int id) : FamilyScienceRow(id, "MenuScene/NodeUI/FamilyScienceUpListItem") {}
    void refresh(const FamilyModel& family) override;

protected:
    void initNode() override { need("ok").countEachClick(); }
    std::string getRefusal() const override;
    void raise() override { FamilyRatingManager::instance().onScienceUpRequest(m_id); }
};

// The player's own sciences of one troop type.
class FamilyScienceUpPanel : public FamilyScienceDialog {
public:
    struct Args {
        FamilyScienceTab tab = FamilyScienceTab::kBuBing;
        FIELDS(tab);
    };
    explicit FamilyScienceUpPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/FamilyScienceUp"; }

protected:
    void initNode() override;
    std::shared_ptr<FamilyScienceRow> createRow(int id) override { return create<FamilyScienceUpListItem>(id); }

private:
    const Args m_args;
};
REGISTER_DIALOG(FamilyScienceUpPanel, "FamilyRating.FamilyScienceUpPanel");

}  // namespace

void FamilyScienceUpListItem::refresh(const FamilyModel& family) {
    const GameScienceData& science = family.getScienceData();
    const GameResearchStage& stage = mustExist(science.getStage(m_id));
    // The chapter needs no check of its own: GameScienceData creates chapters and stages for the
    // same ids, so a stage that exists has its chapter.
    const int limit = science.getChapter(m_id)->getLevel(), counting = science.getEffectiveLevel(m_id);
    const bool isMax = stage.isMaxLevel(), canUpgrade = science.canUpgrade(m_id);
    const auto showGain = [&](const char* name, const char* text, int level) {
        // The addition is a fraction and is shown times 100: 0.05 becomes 5. The texts hold printf
        // patterns for a floating-point number.
        need<Label>(name).setString(fmt::sprintf(Serialize::text(text), 100 * stage.getAddition(level)));
    };
    need<Label>("name").setString(stage.getConfig().name);
    need<Label>("level").setString("Lv." + std::to_string(stage.getLevel()) + "/" + std::to_string(limit));
    need<Label>("text").setString(stage.getConfig().text);
    // Shows the bonus that counts, which is that of the lower level: with an own level of 3 and a
    // legion's level of 5, "now" uses 3 and "next" uses 4.
    showGain("now", "family_scienceGain", counting);
    showGain("next", "family_scienceNextGain", counting + 1);
    need("next").setVisible(!isMax);
    need("cost").setVisible(canUpgrade);
    need<Price>("cost").show({stage.getCostType(), stage.getNextCost()});
    need("need").setVisible(!isMax && !canUpgrade);
    // The legion's level is tested first. At 5 of 5 the row asks for research; at 3 of 5 only the
    // lord's level can be what is missing, so it names the level required for 4.
    need<Label>("need").setString(stage.getLevel() >= limit
                                      ? Serialize::text("family_scienceNeedsResearch")
                                      : Serialize::format("family_scienceNeedsLord", stage.getLimitLevel()));
    showState(stage.getConfig().image, isMax);
}

std::string FamilyScienceUpListItem::getRefusal() const {
    const GameScienceData* science = FamilyRatingManager::instance().getScienceData();
    // The label holds the obstacle since the last refresh, so a refresh must have run before the
    // first tap.
    if (!science || !science->canUpgrade(m_id)) return need<Label>("need").getString();
    const auto& cost = need<Price>("cost");
    return cost.isEnough() ? "" : Serialize::format("family_scienceLack", ItemUtil::getName(cost.getItem().id));
}

void FamilyScienceUpPanel::initNode() {
    const std::string troops = std::to_string(static_cast<int>(m_args.tab));
    // The number of the troop type completes the key of the title, so a tab with the value 1 uses
    // "family_science1".
    need<Label>("title").setString(Serialize::text("family_science" + troops));
    HelpTips::explainOnTap(need("help"), Serialize::text("family_ScienceUp_1"));
    showSciences(m_args.tab);
}
