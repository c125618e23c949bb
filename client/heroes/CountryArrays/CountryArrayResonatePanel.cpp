/*
 * Shows the current and the next level of the resonance side by side, with the souls of each array
 * against what the next level requires. Everything is read once from ArrayManager's data when the
 * dialog is set up; it doesn't observe the manager. Equal current and next levels are treated as
 * the end, where nothing further is shown.
 */
#include "CountryArrays/ArrayManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/heroes/HeroUtil.h"

// The resonance of the four country arrays (增幅): its bonuses, and the souls that each array has and needs for the
// next level.
class CountryArrayResonatePanel : public Dialog {
public:
    CountryArrayResonatePanel() { fileName = "MenuScene/NodeUI/CountryArrayResonate"; }

protected:
    void initNode() override;
};
REGISTER_DIALOG(CountryArrayResonatePanel, "Awake.CountryArrayResonatePanel");

void CountryArrayResonatePanel::initNode() {
    const GameArrayData& data = ArrayManager::instance().getArrayData();
    const int now = data.getAddLevel(), next = data.getNextAddLevel();
    const auto wanted = DeploymentResonanceConfig::find(next);
    int country = 0;
    // The order of the names is fixed: they belong to countries 1 to 4, and the requirements are
    // stored in the same order from index 0.
    for (const char* name : {"shu", "wei", "wu", "qun"}) {
        const int souls = data.getSoulNum(++country);
        // Without a row for the next level nothing is needed, so each array appears as sufficient.
        const int needed = wanted ? wanted->resonance_requirement.at(static_cast<size_t>(country - 1)) : 0;
        const Node& group = need(name);
        // An array with 30 of 40 souls is dimmed to 90; from 40 on it is fully opaque.
        group.need("icon").setOpacity(souls < needed ? 90 : 255);
        group.need<Label>("num").setRichText(Serialize::format(souls >= needed ? "Array_enough" : "Array_tooFew",
                                                               std::to_string(souls), std::to_string(needed)));
    }

    const auto show = [this](const char* list, int level, const char* color) {
        const auto row = DeploymentResonanceConfig::find(level);
        const AttrPairs gifts = row ? row->resonance_arg : AttrPairs();
        showAttributes(need(list), {gifts.begin(), gifts.end()}, color);
    };
    need("notactive").setVisible(now == 0);
    need("notopen").setVisible(now == next);
    show("value", now, "A1");
    // At the last level 0 is looked up instead, so that the current bonuses aren't repeated as the
    // next ones.
    show("nextvalue", now == next ? 0 : next, "A0");
    need<Label>("level").setString(Serialize::format("Hero_saintLevel", now));
    need<Label>("nextlevel").setString(now == next ? "" : Serialize::format("Hero_saintLevel", next));
}
