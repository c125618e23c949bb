#include "Rune/RuneWearPanel.h"

#include "Bag/ItemNode.h"
#include "Depot/ItemModel.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Hero/PsvSkillSolt.h"
#include "Rune/RuneManager.h"
#include "Rune/RunePreviewItemView.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

REGISTER_DIALOG(RuneWearPanel, "Rune.RuneWearPanel");

void RuneWearPanel::initNode() {
    showRows<RuneWearItemView>(need("scrollView"), RuneManager::instance().getAllHaveBagRunesWithSort(true),
                               [this](int64_t uid) { wear(uid); });
}

void RuneWearPanel::wear(int64_t uid) {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (const PsvSkillSolt* solt = hero ? hero->getRuneByPos(m_args.solt) : nullptr)
        RuneManager::instance().onRuneModifyRequest(uid, *solt);
    close();
}

void RuneWearItemView::setModel(const std::shared_ptr<RuneItemModel>& rune) {
    constexpr size_t kLines = 2;
    need<ItemNode>("item").initItem(rune->getId());
    auto attribute = rune->getAttr().begin();
    const auto& skills = rune->getSkillIds();
    for (size_t i = 0; i < kLines; ++i) {
        const std::string number = std::to_string(i + 1);
        auto& line = need<Label>("property" + number);
        line.setVisible(attribute != rune->getAttr().end());
        if (line.isVisible()) {
            const AttrText text = getAttrStr(attribute->first, attribute->second);
            line.setRichText("<New1>" + text.name + " <New9>" + text.value);
            ++attribute;
        }
        need<RunePreviewItemView>("skill" + number).refresh(i < skills.size() ? skills[i] : 0);
    }
    need("wear").onTap([this, uid = rune->getUid()] { m_wear(uid); });
}
