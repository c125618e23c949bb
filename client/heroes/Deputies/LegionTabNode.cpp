/*
 * Shows a hero's two deputy slots and, for each deputy, the attributes that he lends. show() fills
 * both slots through refreshSlot(), which decides between a lock, a plus sign and the deputy's
 * picture with his bonus. A tap on a slot goes to choose(), which tests the lock again and opens
 * the selection dialog. Changes come back through onValuesChanged(), which draws everything anew.
 */
#include <fmt/format.h>
#include <algorithm>
#include <array>

#include "Deputies/LegionItemView.h"
#include "Deputies/LegionSelectPanel.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTabPage.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "shared/battle/AttrType.h"

// The tab of HeroPanel with the two deputies of a hero (副将), and the attributes that they add.
class LegionTabNode : public HeroTabPage {
public:
    LegionTabNode() { fileName = "GameScene/NodeUI/HeroLegion"; }
    void onValuesChanged(int heroId) override;

protected:
    void initNode() override;
    void show(const Hero& hero) override;

private:
    void choose(int pos);
    void refreshSlot(const Hero& hero, int pos);

    // The pictures now in the slots, or null. They are kept so that the next refresh can remove
    // them.
    std::array<LegionItemView*, 2> m_cells{};
};
REGISTER_VIEW(LegionTabNode, "Hero.LegionTabNode");

void LegionTabNode::initNode() {
    for (const int pos : {int{DeputyPos::kPos1}, int{DeputyPos::kPos2}})
        need("need" + std::to_string(pos)).onTap([this, pos] { choose(pos); });
    HelpTips::explainOnTap(need("help"), Serialize::text("hero_legion_help_tips"));
}

void LegionTabNode::choose(int pos) {
    const Hero* shown = hero();
    if (!shown) return;
    if (const HeroCheck check = shown->isUnlockAtDeputyPos(pos); !check) return g_scene->handleErrorCode(check.error);
    g_scene->openDialog<LegionSelectPanel>({.heroId = m_heroId, .pos = pos});
}

void LegionTabNode::onValuesChanged(int heroId) {
    const Hero* shown = hero();
    // The tab also shows values taken from the deputies' own attributes, so a change of a deputy
    // counts as well as one of the hero.
    if (shown && (heroId == m_heroId || shown->hasDeputy(heroId))) refresh();
}

void LegionTabNode::show(const Hero& hero) {
    for (const int pos : {int{DeputyPos::kPos1}, int{DeputyPos::kPos2}}) refreshSlot(hero, pos);
    need("Tips").setVisible(hero.isDeputy());
    const auto& deputies = hero.getDeputyWithPos();
    // The hint appears only if every place is empty: {0, 0} has two zeros in two places, {0, 7}
    // only one.
    need("about").setVisible(!hero.isDeputy() && std::ranges::count(deputies, 0) == std::ssize(deputies));
}

void LegionTabNode::refreshSlot(const Hero& hero, int pos) {
    const std::string number = std::to_string(pos);
    const int deputyId = hero.getDeputyWithPos()[static_cast<size_t>(pos - 1)];
    // Only an empty slot is tested. An occupied one gets the default result, so it shows no lock
    // whatever isUnlockAtDeputyPos() would say.
    const HeroCheck lock = deputyId == 0 ? hero.isUnlockAtDeputyPos(pos) : HeroCheck();
    const bool isLocked = !lock;
    Node& slot = need("need" + number);
    slot.need("plus").setVisible(deputyId == 0 && !isLocked);
    need("lock" + number).setVisible(isLocked);
    if (isLocked) need<Label>("lock" + number + ".how").setString(hero.isDeputy() ? "" : Serialize::text(lock.error));
    need("legion" + number).setVisible(deputyId > 0);

    LegionItemView*& cell = m_cells[static_cast<size_t>(pos - 1)];
    // The old picture goes before the early return below, so that a slot whose deputy was removed
    // is left empty.
    if (cell) cell->removeFromParent();
    cell = nullptr;
    const Hero* deputy = HeroManager::instance().getHero(deputyId);
    if (!deputy) return;
    cell = &slot.add(create<LegionItemView>(LegionItemView::Args{m_heroId, slot.getContentSize()}));
    cell->setPlacement({});
    cell->setModel(deputyId);
    // Deputy id 0 stands for an empty slot, so this request takes the deputy out.
    cell->setCancelHandler([this, pos](int) { HeroManager::instance().onUpdateDeputyRequest(m_heroId, pos, 0); });

    const Node& bonus = need("legion" + number);
    const bool isRecommended = hero.isRecommended(deputyId);
    auto& name = bonus.need<Label>("legion1");
    name.setString(deputy->getName() + (isRecommended ? Serialize::text("Legion_mark") : ""));
    name.setColorId("Q" + std::to_string(deputy->getQuality()));
    bonus.need("recommand").setVisible(isRecommended);
    const double lent = ArgConfig::getNumber("subordinate_inherit_rate");
    const double more = ArgConfig::getNumber("subordinate_recommend_rate");
    constexpr std::pair<const char*, int> kValues[] = {{"chief", AttrType::kChiefValue},
                                                       {"power", AttrType::kPower},
                                                       {"Intelligence", AttrType::kIntelligence},
                                                       {"defense", AttrType::kDfs}};
    for (const auto& [child, attrId] : kValues) {
        const double own = deputy->getOriginalAttr(attrId);
        // For example, an attribute of 80 at a rate of 0.25 is shown as +20.0. The extra for a
        // recommended deputy is computed from the same base, not from the lent part.
        bonus.need<Label>(child).setString(fmt::format("+{:.1f}", own * lent));
        bonus.need<Label>("recommand." + std::string(child) + "2").setString(fmt::format("+{:.1f}", own * more));
    }
}
