/*
 * Finds the skill through the hero and slot in the arguments and shows it; in learn mode, one
 * button sets or lifts its lock. The state of the lock decides whether the hint or the button
 * appears and what the button says. askForLock changes the lock after a confirmation and then
 * closes the dialog, so the button needn't be updated.
 */
#include "Skills/PsvDescripePanel.h"

#include <fmt/format.h>

#include "Elements/Backgrounds.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "UI/ConfirmPanel.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(PsvDescripePanel, "PsvSkill.PsvDescripePanel");

void PsvDescripePanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    PsvSkillSolt* solt = hero ? hero->getSoltByPos(m_args.solt) : nullptr;
    const HeroPsvSkill* skill = solt ? solt->getPsvSkill() : nullptr;
    // Any missing link, be it the hero, the slot or the skill, ends here. The close waits for the
    // open callback, because initNode runs while the dialog is still being set up.
    if (!skill) return addOpenCallBack([this] { close(); });
    auto& item = need<ItemNode>("item");
    item.initItem(skill->getId());
    need<Shine>("ground").setQuality(item.getQuality());
    showItemName(need<Label>("title"), skill->getId());
    need<Label>("des").setString(skill->getDescripe());
    showLearners(*skill);

    const PsvSkillSolt::LuckyLock lock = solt->hasLuckyLock();
    // A lock on this very slot must not count as another one, or the player couldn't release it
    // here.
    const bool isOtherLocked = lock.isAnywhere && !lock.isHere;
    need("tips").setVisible(m_args.learnMode && isOtherLocked);
    auto& button = need<Button>("button");
    button.setVisible(m_args.learnMode && !isOtherLocked);
    button.setString(Serialize::text(lock.isHere ? "PsvSkill_release" : "PsvSkill_lock"));
    button.onTap([this, solt, skill] { askForLock(*solt, *skill); });
}

void PsvDescripePanel::showLearners(const HeroPsvSkill& skill) {
    std::string names;
    for (const int64_t uid : skill.getHerosEquiped()) {
        const Hero* hero = HeroManager::instance().getHeroByUid(uid);
        // A uid without a hero adds no name, while the count below uses the whole set.
        if (hero) names += (names.empty() ? "" : "、") + hero->getName();
    }
    need<Label>("yizhuangbei").setString(names);
    need<Label>("count").setString(fmt::format("{}/{}", skill.getHeroCount(), skill.getMaxCanEquipNum()));
}

void PsvDescripePanel::askForLock(PsvSkillSolt& solt, const HeroPsvSkill& skill) {
    // The state is read once and captured, so the handler does what the question announced. The
    // slot is captured by reference and must outlive the confirmation.
    const bool isLocked = solt.hasLuckyLock().isHere;
    openDialog<ConfirmPanel>(
        {.richText = Serialize::format(isLocked ? "PsvSkill_askRelease" : "PsvSkill_askLock", skill.getName()),
         .okHandler = [this, &solt, isLocked] {
             if (isLocked)
                 solt.unlock();
             else
                 solt.lock();
             close();
         }});
}
