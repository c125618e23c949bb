/*
 * Shows a scrolling list with one row for each level of one army array, from level 0 on. The
 * dialog looks the array up by the id it was opened with and collects the level rows of the table;
 * each item view then fills itself from one of them and marks the array's present level.
 */
#include "ArmyArrays/ArmyTacticalManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Lord/MirrorDisc.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"

// The list of all levels of an army array, with the required fight power and the attributes.
class ArmyTactDetailsPanel : public Dialog {
public:
    struct Args {
        int array = 1;
        FIELDS(array);
    };
    explicit ArmyTactDetailsPanel(Args args) : m_array(ArmyTacticalManager::instance().getArmyTactical(args.array)) {
        fileName = "MenuScene/NodeUI/kingWayArrayInfo";
    }

protected:
    void initNode() override;

private:
    const ArmyTactical& m_array;
};
REGISTER_DIALOG(ArmyTactDetailsPanel, "ArmyTactical.ArmyTactDetailsPanel");

namespace {
class ArmyTactDetailsItemView : public NodeView {
public:
    explicit ArmyTactDetailsItemView(const ArmyTactical& array) : m_array(array) {
        fileName = "MenuScene/NodeUI/kingWayArrayInfoItem";
    }
    void setModel(const ArmyTacticalLevelConfig* row) {
        need("xuanzhong").setVisible(row->level == m_array.getLevel());
        need<MirrorDisc>("number").show(std::to_string(row->level), MirrorDisc::State::Open);
        need<Label>("zhanli").setString(Serialize::fill("%d", row->levelup_fightpower_min));
        // These are the values of the level alone, without the percentage of the stage.
        std::vector<std::string> lines;
        for (const AttrText& text : getAttrTexts(row->levelup_arg, true))
            lines.push_back(Serialize::format("ArmyTactical_detail", text.name, text.value));
        resetTexts(*this, lines);
    }

private:
    const ArmyTactical& m_array;
};
}  // namespace

void ArmyTactDetailsPanel::initNode() {
    std::vector<const ArmyTacticalLevelConfig*> levels;
    // Stops at the first level without a row, so a gap in the table would end the list there.
    for (int level = 0; const auto row = m_array.getLevelConfig(level); ++level) levels.push_back(row);
    // Level 0 is the first row, so an array at level 3 opens the list at 3 + 1 = 4, its fourth
    // row.
    showRows(need("scrollView"), levels, [this] {
        return create<ArmyTactDetailsItemView>(m_array);
    }).openAt(m_array.getLevel() + 1);
}
