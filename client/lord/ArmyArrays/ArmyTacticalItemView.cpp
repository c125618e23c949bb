/*
 * Fills the card of one army array from its present state. A locked array gets a closed disc, a
 * gray name and the condition for opening it in place of its stage and level.
 */
#include "ArmyArrays/ArmyTacticalItemView.h"

#include "ArmyArrays/ArmyTacticalManager.h"
#include "Lord/MirrorDisc.h"
#include "Serialize.h"
#include "platform/Label.h"

void ArmyTacticalItemView::setModel(const ArmyTactical& array, bool isSelected, bool pointsOut) {
    const bool isLocked = array.isLock();
    need("selected").setVisible(isSelected);
    need("lock").setVisible(isLocked);
    need<MirrorDisc>("disc").show(array.getConfig().icon_word,
                                  isLocked ? MirrorDisc::State::Closed : MirrorDisc::State::Open);
    need<Label>("name").setString(array.getConfig().name);
    // Being locked wins over being selected.
    need<Label>("name").setColorId(isLocked ? "Gray" : isSelected ? "A2" : "A0");
    need<Label>("stage").setString(isLocked ? array.getLockStr()
                                            : Serialize::format("ArmyTactical_stage", array.getStage()));
    need<Label>("level").setString(isLocked ? "" : Serialize::format("ArmyTactical_level", array.getLevel()));
    // pointsOut comes first, so a card that wants no dot skips the search through the heroes.
    need("hongdian").setVisible(pointsOut && ArmyTacticalManager::instance().canGrow(array));
}
