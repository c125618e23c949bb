#include "Dialog.h"
#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroPlace.h"
#include "Refinement/RefineDisplay.h"
#include "Refinement/RefineUtil.h"
#include "Serialize.h"
#include "platform/Label.h"

// A refinement skill at its current level and at the next one.
class HeroRefineSkillInfoPanel : public Dialog {
public:
    using Args = HeroPlace;  // `pos` is the number of the skill
    explicit HeroRefineSkillInfoPanel(Args args) : m_skill(args) {
        fileName = "GameScene/NodeUI/HeroTrainSkillInfor";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    const HeroPlace m_skill;
};
REGISTER_DIALOG(HeroRefineSkillInfoPanel, "HeroRefine.HeroRefineSkillInfoPanel");

// Returns a line for each attribute: the heroes who get it, its name and its value. Returns "已达到最大等级" if `level`
// is null, and "未解锁" if it has no attributes.
static std::string describe(Found<RefinementSkillTypeConfig> level) {
    if (!level) return Serialize::text("HeroRefine_noNext");
    if (level->attribute.empty()) return Serialize::text("HeroRefine_notYet");
    const std::string& reach = Serialize::text("HeroRefine_reach" + std::to_string(level->type));
    std::string lines;
    for (const AttrText& text : getAttrTexts(level->attribute, true))
        lines += (lines.empty() ? "" : "\n") + reach + " " + text.name + " " + text.value;
    return lines;
}

void HeroRefineSkillInfoPanel::initNode() {
    const Hero* hero = m_skill.getHero();
    const auto skills = hero ? RefineWorth::getSkillList(hero->getId(), hero->getRefine().level) : std::vector<int>();
    const auto index = static_cast<size_t>(m_skill.pos - 1);
    const auto row = index < skills.size() ? RefinementSkillTypeConfig::find(skills[index]) : nullptr;
    if (!row) return addOpenCallBack([this] { close(); });
    const int unlockLv = RefineUtil::getUnlockLv(*hero, m_skill.pos);
    showRefineSkill(*m_csNode, *row);
    need<Label>("name").setString(row->name);
    need<Label>("lv").setString("Lv." + std::to_string(row->level));
    need<Label>("unlock").setString(Serialize::format("HeroRefine_heroUnlock", unlockLv));
    need("unlock").setVisible(hero->getRefine().level < unlockLv);
    need<Label>("now").setString(describe(row));
    need<Label>("next").setString(describe(RefinementSkillTypeConfig::find(row->id + 1)));
}
