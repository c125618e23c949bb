/*
 * Lists what the king way can give: a row for each attribute, with its current and its highest
 * total, and a row for the talent of each stage. initNode sums the full attributes of all stages
 * and hands them to the rows, which fetch the current values from the manager themselves. The
 * panel doesn't observe the manager, so it shows the state at the time it was filled.
 */
#include <algorithm>

#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "KingWay/GameKingWayManager.h"
#include "NodeUI.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

namespace {

// An attribute that the king way adds to all heroes: the current value, and the value when all stages are finished.
class KingWayValueRow : public NodeUI {
public:
    KingWayValueRow() { fileName = "MenuScene/NodeUI/KingWayValueItem"; }
    void setModel(const std::pair<int, double>& whole) {
        // `whole` is one entry of the summed map, and its id finds the value reached so far.
        const double now = valueIn(GameKingWayManager::instance().getCurentAtrr(), whole.first);
        const AttrText all = getAttrStr(whole.first, whole.second);
        need<Label>("name").setString(Serialize::text("Lord_allHeroes") + "  " + all.name);
        need<Label>("now").setString(getAttrStr(whole.first, now).value);
        need<Label>("all").setString(all.value);
    }
};

class KingWayTalentRow : public NodeUI {
public:
    KingWayTalentRow() { fileName = "MenuScene/NodeUI/KingWayTalentItem"; }
    void setModel(const GameKingWay* stage) {
        const char* color = stage->isPassed() ? "New9" : "New3";
        need<Label>("title").setString(stage->getTitle());
        need<Label>("title").setColorId(color);
        need<Label>("text").setString(stage->getConfig().talent_des);
        need<Label>("text").setColorId(color);
    }
};

}  // namespace

// The list of all attributes and talents of the king way.
class KingWayValuePanel : public Dialog {
public:
    KingWayValuePanel() { fileName = "MenuScene/NodeUI/KingWayValue"; }

protected:
    void initNode() override;
};
REGISTER_DIALOG(KingWayValuePanel, "Awake.KingWayValuePanel");

void KingWayValuePanel::initNode() {
    AttributeMap whole;
    std::vector<const GameKingWay*> stages;
    for (const GameKingWay& stage : GameKingWayManager::instance().getKingData()) {
        tableAdd(whole, stage.getAttr());
        // The pointers lead into the manager's own vector, which is filled in its constructor and
        // doesn't grow later.
        stages.push_back(&stage);
    }
    // Passed stages go to the top. Being stable, the partition keeps the table order within both
    // groups.
    std::ranges::stable_partition(stages, &GameKingWay::isPassed);
    showRows<KingWayValueRow>(need("scrollView1"), whole);
    showRows<KingWayTalentRow>(need("scrollView"), stages);
}
