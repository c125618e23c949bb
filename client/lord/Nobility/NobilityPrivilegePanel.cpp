/*
 * Builds one row per title from the table and marks the lord's own title. The panel sends no
 * request and reads the title from NobilityManager while the rows are filled.
 */
#include "Dialog.h"
#include "Item/ItemRow.h"
#include "Nobility/NobilityManager.h"
#include "Nobility/NobilityNode.h"
#include "NodeUI.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

class NobilityPrivilegeItem : public NodeUI {
public:
    NobilityPrivilegeItem() { fileName = "MenuScene/NodeUI/KingWayNobilityOverviewItem"; }
    void setModel(const NobilityTitleConfig& title);
};

void NobilityPrivilegeItem::setModel(const NobilityTitleConfig& title) {
    // The node "icon" is a nested layout. showNobility() looks for its own "icon" and "lock"
    // inside it.
    showNobility(need("icon"), title);
    need<Label>("name").setString(title.name);
    // Without a title the manager returns 0, which matches no row, so nothing is marked.
    need("xuanzhong").setVisible(title.id == NobilityManager::instance().getNobility());
    showPrivileges(*this, title, "New18", "New19");
    need<ItemRow>("rewards").show(rewardsOf(title.reward));
}

// The list of all titles of nobility (爵位总览) with their benefits and rewards.
class NobilityPrivilegePanel : public Dialog {
public:
    NobilityPrivilegePanel() { fileName = "MenuScene/NodeUI/KingWayNobilityOverview"; }

protected:
    void initNode() override { showRows<NobilityPrivilegeItem>(need("scrollView"), NobilityTitleConfig::rows()); }
};
// NobilityView opens the panel by this name, so both strings must stay the same.
REGISTER_DIALOG(NobilityPrivilegePanel, "Nobility.NobilityPrivilegePanel");
