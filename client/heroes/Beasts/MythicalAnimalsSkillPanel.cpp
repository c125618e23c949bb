/*
 * Lists what a beast's skill does at each number of stars, under a header with the skill's icon
 * and name and the beast's name. The beast comes from GodBeastManager by the id in the arguments.
 * Its star rows are collected first, then shown as one StarSkillRow each, and the first of them
 * also supplies the header.
 */
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Figures/SkillCell.h"
#include "NodeUI.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

// The effect of a beast's skill at each number of stars.
class MythicalAnimalsSkillPanel : public Dialog {
public:
    struct Args {
        int beastId = 0;
        FIELDS(beastId);
    };
    explicit MythicalAnimalsSkillPanel(Args args) : m_beastId(args.beastId) {
        fileName = "MenuScene/NodeUI/MythicalAnimalsSkill";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    const int m_beastId;
};
REGISTER_DIALOG(MythicalAnimalsSkillPanel, "GodBeast.MythicalAnimalsSkillPanel");

namespace {
class StarSkillRow : public NodeUI {
public:
    StarSkillRow() { fileName = "MenuScene/NodeUI/MythicalAnimalsSkillItem"; }
    void setModel(const GameBeastStar* star) {
        need<Label>("title").setString(Serialize::format("GodBeast_SkillPanel_1", star->getStar()));
        need<Label>("text1").setRichText("<New3>" + star->getSkillDes().second);
    }
};
}  // namespace

void MythicalAnimalsSkillPanel::initNode() {
    const GameBeast* beast = GodBeastManager::instance().getBeast(m_beastId);
    // An unknown id leaves the dialog without rows or header.
    if (!beast) return;
    std::vector<const GameBeastStar*> stars;
    // Both ends count: a maximum of 5 asks for six rows, 0 to 5. Numbers without a row are
    // skipped, because StarSkillRow::setModel uses its pointer unchecked.
    for (int star = 0; star <= GameBeast::getMaxStarLv(); ++star) {
        if (const GameBeastStar* row = beast->getStar(star)) stars.push_back(row);
    }
    showRows<StarSkillRow>(need("scrollView"), stars);
    need<Shine>("ground").setQuality(beast->getQuality());
    // The header below reads stars.front(), which needs at least one row.
    if (stars.empty()) return;
    const std::string name = stars.front()->getSkillDes().first;
    need<SkillCell>("icon").show(name, beast->getQuality(), stars.front()->getSkillIcon());
    need<Label>("name").setString(name);
    need<Label>("name").setColorId("Q" + std::to_string(beast->getQuality()));
    need<Label>("beast").setString(beast->getName());
}
