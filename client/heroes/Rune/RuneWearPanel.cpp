/*
 * Lists the runes that can go into a hero's slot and requests the change for the chosen one.
 * initNode() hands each row a callback to wear(), and setModel() ties it to the uid of the row's
 * rune. A tap on the row's button thus ends in wear().
 */
#include "Rune/RuneWearPanel.h"

#include "Bag/ItemModel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Rune/RuneDisplay.h"
#include "Rune/RuneManager.h"
#include "Skills/PsvSkillSolt.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(RuneWearPanel, "Rune.RuneWearPanel");

void RuneWearPanel::initNode() {
    auto& list = need<ScrollView>("scrollView");
    showRows<RuneWearItemView>(list, RuneManager::instance().getAllHaveBagRunesWithSort(true),
                               [this](int64_t uid) { wear(uid); });
    fitToList(*m_csNode, list);
}

void RuneWearPanel::wear(int64_t uid) {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    // Hero and slot are looked up at the tap. If either is missing, no request is sent, but the
    // dialog still closes.
    if (const PsvSkillSolt* solt = hero ? hero->getRuneByPos(m_args.solt) : nullptr)
        RuneManager::instance().onRuneModifyRequest(uid, *solt);
    close();
}

void RuneWearItemView::setModel(const std::shared_ptr<RuneItemModel>& rune) {
    constexpr size_t kLines = 2;
    need<ItemNode>("item").initItem(rune->getId());
    auto attribute = rune->getAttr().begin();
    // The row has room for two attributes. A rune with one hides the second line, and a third
    // attribute isn't shown.
    for (size_t i = 0; i < kLines; ++i) {
        auto& line = need<Label>("property" + std::to_string(i + 1));
        line.setVisible(attribute != rune->getAttr().end());
        if (!line.isVisible()) continue;
        const AttrText text = getAttrStr(attribute->first, attribute->second);
        line.setRichText("<New1>" + text.name + " <New9>" + text.value);
        ++attribute;
    }
    showRuneSkills(*this, rune->getSkillIds());
    need("wear").onTap([this, uid = rune->getUid()] { m_wear(uid); });
}
