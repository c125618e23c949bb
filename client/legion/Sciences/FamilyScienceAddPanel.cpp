#include "Elements/Rows.h"
#include "Hero/HeroDisplay.h"
#include "Sciences/FamilyScienceRow.h"
#include "Serialize.h"
#include "platform/Label.h"

namespace {

// The dialog of the additional bonus that all troops get when all sciences have reached a certain level (科技增幅). It
// shows the current bonus and what is missing for the next one.
class FamilyScienceAddPanel : public FamilyDialog {
public:
    FamilyScienceAddPanel() { fileName = "MenuScene/NodeUI/FamilyScienceAdd"; }

protected:
    void refresh(const FamilyModel& family) override;

private:
    void refreshGains(int layer, int next);
};
REGISTER_DIALOG(FamilyScienceAddPanel, "FamilyRating.FamilyScienceAddPanel");

}  // namespace

void FamilyScienceAddPanel::refresh(const FamilyModel& family) {
    const GameScienceData& science = family.getScienceData();
    const int layer = science.getScienceAddLevel(), next = science.getScienceNextAddLevel();
    const int goal = GameScienceData::getScienceLimitLevelByAddLevel(next);
    bool isOwnDone = true;
    for (const FamilyScienceTab troops : kFamilyScienceTabs) {
        const int level = science.getScienceLevelByType(troops);
        need<Fact>("troops" + std::to_string(static_cast<int>(troops)))
            .show(std::to_string(level) + "/" + std::to_string(goal), level >= goal);
        isOwnDone &= level >= goal;
    }
    const TechnologyAdditionConfig& row = *TechnologyAdditionConfig::find(std::max(layer, 1));
    need<Label>("text1").setRichText(row.text1);
    need<Label>("text2").setRichText(row.text2);
    need("awaits").setVisible(isOwnDone && layer < next);
    refreshGains(layer, next);
}

// Shows the attributes of the current bonus, and in grey the higher values of the next one.
void FamilyScienceAddPanel::refreshGains(int layer, int next) {
    const auto valueOf = [](int of, size_t index) {
        return of > 0 ? TechnologyAdditionConfig::find(of)->attribute.at(index).second : 0;
    };
    const auto& attributes = TechnologyAdditionConfig::rows().front().attribute;
    constexpr size_t kPlaces = 4;
    for (size_t i = 0; i < kPlaces; ++i) {
        auto& line = need<Growth>("gain" + std::to_string(i + 1));
        const bool isGain = i < attributes.size() && valueOf(next, i) > 0;
        line.setVisible(isGain);
        if (!isGain) continue;
        const auto textOf = [&](int of, const char* color) {
            return "<" + std::string(color) + ">" + getAttrStr(attributes[i].first, valueOf(of, i)).value;
        };
        line.need<Label>("caption").setString(getAttrStr(attributes[i].first, 0).name);
        const std::string coming = valueOf(layer, i) < valueOf(next, i) ? textOf(next, "Gray") : "";
        if (layer == 0)
            line.show(coming, "");
        else
            line.show(textOf(layer, "A1"), coming);
    }
}
