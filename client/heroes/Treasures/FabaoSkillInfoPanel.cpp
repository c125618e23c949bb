#include "Dialog.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"

// The descriptions of all levels of a skill of a treasure or an awakened troop. The levels that are reached have
// another colour.
class FabaoSkillInfoPanel : public Dialog {
public:
    struct Args {
        std::string skillName;
        std::vector<std::string> skillDescriptionList;
        int highlightIndex = 0;  // number of the last level that is reached, from 1; 0: none
        FIELDS(skillName, skillDescriptionList, highlightIndex);
    };
    explicit FabaoSkillInfoPanel(Args args) : m_args(std::move(args)) {
        fileName = "MenuScene/NodeUI/HeroArmsInfo";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    Args m_args;
};
REGISTER_DIALOG(FabaoSkillInfoPanel, "Fabao.FabaoSkillInfoPanel");

void FabaoSkillInfoPanel::initNode() {
    constexpr float kPadding = 16;
    need<Label>("title").setString(m_args.skillName);
    auto& list = need<ScrollView>("scrollView");
    int level = 0;
    for (const std::string& description : m_args.skillDescriptionList) {
        auto entry = Layout::load("MenuScene/NodeUI/HeroArmsInfoValue");
        auto& text = entry->need<Label>("text");
        text.setRichText((++level <= m_args.highlightIndex ? "<New9>" : "<A5>") + description);
        entry->setContentSize({entry->getContentSize().width, text.getContentSize().height + kPadding});
        list.pushNode(entry);
    }
    fitToList(*m_csNode, list);
}
