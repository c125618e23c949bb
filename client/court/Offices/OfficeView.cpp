/*
 * Reads name, salary and privileges through the player's GameOfficialPosition, but passes `office`
 * along each time.
 */
#include "Offices/OfficeView.h"

#include "Offices/OfficialManager.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

void showOffice(const Node& view, int office) {
    constexpr float kHigh = 32, kOther = 28;
    const GameOfficialPosition& offices = OfficialManager::instance().getPowerData();
    auto& name = view.need<Label>("office");
    Label::Style style = name.getStyle();
    style.size = office <= OfficialType::kEmpress ? kHigh : kOther;
    name.setStyle(style);
    name.setString(offices.getName(office));
    // The slots are looked up in the parent of `item1`, so `item2` and `item3` must be found there
    // too.
    offices.refreshOfficialPawerAttr(*view.need("item1").getParent(), office);
    offices.refreshOfficialRewards(view.need<ScrollView>("privileges"), office);
}
