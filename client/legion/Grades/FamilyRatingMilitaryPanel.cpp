/*
 * Fills a fixed list of nodes with the military ranks and highlights the player's own, whose bonus
 * text differs.
 */
#include "Legion/FamilyDialog.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "shared/legion/FamilyTables.h"

namespace {

// The list of all military ranks (军衔一览) and their bonuses. The lowest rank comes first.
class FamilyRatingMilitaryPanel : public FamilyDialog {
public:
    FamilyRatingMilitaryPanel() { fileName = "MenuScene/NodeUI/FamilyRatingMilitary"; }

protected:
    // Fills the list before any family data is used. 0 stands for no rank, so no row is
    // highlighted.
    void initNode() override { show(0); }
    void refresh(const FamilyModel& family) override {
        const FamilyMemberModel* self = family.getSelfMemberInfo();
        show(self ? self->getMilitary() : 0);
    }

private:
    void show(int own) {
        const int ranks = static_cast<int>(LegionMilitaryConfig::rows().size());
        for (const LegionMilitaryConfig& row : LegionMilitaryConfig::rows()) {
            // Turns the order round: with 5 ranks, id 5 goes to rank1 and id 1 to rank5. This
            // needs ids that run from 1 without gaps.
            const Node& step = need("rank" + std::to_string(ranks + 1 - row.id));
            const bool isOwn = row.id == own;
            step.need("own").setVisible(isOwn);
            step.need<Label>("name").setString(row.name);
            step.need<Label>("name").setColorId(isOwn ? "New9" : "A0");
            step.need<Label>("gain").setRichText(isOwn ? row.text1 : row.text0);
        }
    }
};
REGISTER_DIALOG(FamilyRatingMilitaryPanel, "FamilyRating.FamilyRatingMilitaryPanel");

}  // namespace
