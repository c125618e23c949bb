/*
 * Fills the fixed parts of the emperor war dialog and selects the view for the current state of
 * the war. A reply with the teams or a result calls showStage(), which reads the state again, so
 * the view follows the data.
 */
#include "EmperorWar/KingWarPanel.h"

#include "EmperorWar/KingWarData.h"
#include "EmperorWar/KingWarStages.h"
#include "WarWeek/CompetitionArea.h"
#include "WarWeek/RulesPanel.h"
#include "platform/Label.h"

REGISTER_DIALOG(KingWarPanel, "LegionEntrant.KingWarPanel");

const WarData& KingWarPanel::getData() const { return EntrantManager::instance().getKingWarData(); }

void KingWarPanel::initNode() {
    WarPanel::initNode();
    need<Label>("area").setString(CompetitionArea::getMyAreaRegionText());
    need("rules").onTap([] { g_scene->openDialog<RulesPanel>({.rulesType = RulesType::kKing}); });
}

void KingWarPanel::showStage() {
    const KingWarBtnState state = getData().getState();
    switch (state) {
        case KingWarBtnState::kSignUp: return show<KingWarSignUpNode>(state);
        case KingWarBtnState::kPrepare: return show<KingWarPrepareNode>(state);
        case KingWarBtnState::kFight:
            // The result can arrive while the state is still kFight.
            if (EntrantManager::instance().getKingWarData().getResultRank().empty())
                return show<KingWarFightNode>(state);
            [[fallthrough]];
        // Passes kEnd even if the state is still kFight, so that the result is shown as the end of
        // the war.
        case KingWarBtnState::kEnd: return show<KingWarResultNode>(KingWarBtnState::kEnd);
        // States without a case of their own show the announcement.
        default: return show<KingWarBeforeNode>(state);
    }
}
