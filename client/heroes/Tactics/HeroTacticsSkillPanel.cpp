/*
 * Explains a hero's tactics skill: its name, its attributes and the condition for it. Everything
 * is read from config tables and the hero once, when the dialog opens, and nothing can be changed
 * here.
 */
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/heroes/TacticsWorth.h"

// The hero's tactics skill and the items that he has to wear for it.
class HeroTacticsSkillPanel : public Dialog {
public:
    struct Args {
        int heroId = 0;
        FIELDS(heroId);
    };
    explicit HeroTacticsSkillPanel(Args args) : m_heroId(args.heroId) {
        fileName = "GameScene/NodeUI/HeroTacticsSkill";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    const int m_heroId;
};
REGISTER_DIALOG(HeroTacticsSkillPanel, "HeroTactics.HeroTacticsSkillPanel");

void HeroTacticsSkillPanel::initNode() {
    const auto skill = TacticsWorth::getSkillConfig(m_heroId);
    // A hero without a tactics skill has nothing to show, so the dialog closes as soon as it has
    // opened.
    if (!skill) return addOpenCallBack([this] { close(); });
    // Takes no hero id: the condition is the same for each hero, and just the skill differs.
    const TacticsSuitConfig& condition = TacticsWorth::getConditionConfig();
    need<Shine>("ground").setQuality(HeroManager::instance().getHero(m_heroId)->getQuality());
    // The hero's id serves as an item id here, so the icon shows the hero and not a tactics item.
    need<ItemNode>("item").initItem(m_heroId);
    need<ItemNode>("item").setTouchEnable(false);
    need<Label>("itemname").setString(skill->name);
    need<Label>("condition")
        .setString(Serialize::format("HeroTactics_condition", condition.count, condition.star,
                                     HeroUtil::QualityText(condition.quality)));
    showAttributeLines(need("shuxing"), getAttrTexts(skill->arg, true));
}
