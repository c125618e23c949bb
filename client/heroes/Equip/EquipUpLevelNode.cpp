/*
 * Raises the level of a piece by one or by ten. show() draws the step and its cost, and upgrade()
 * works out the target again through getTarget(), so that display and request follow the same
 * check box.
 */
#include "Equip/EquipUpLevelNode.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Widgets.h"

void EquipUpLevelNode::initNode() {
    need<CheckBox>("ten").setHandler([this](bool) { refresh(); });
    need("ascendbotton").onTap([this] { upgrade(); });
}

// Stops at the highest level: a piece three levels below it gets a target three levels up, even
// with the box for ten ticked.
int EquipUpLevelNode::getTarget(const Equip& equip) const {
    constexpr int kMany = 10;
    const bool isMany = find<CheckBox>("ten")->isSelected();
    return std::min(equip.getLevel() + (isMany ? kMany : 1), Equip::kMaxUpLevel);
}

void EquipUpLevelNode::show(const Equip& equip) {
    const int level = equip.getLevel(), target = getTarget(equip);
    const bool isTop = level >= Equip::kMaxUpLevel;
    showCell("EquipItem", equip);
    // At the top there is no next step, so `next` is 0 and `then` stays empty.
    showStep({.quality = equip.getQuality(),
              .level = level,
              .next = isTop ? 0 : target,
              .isLordBelow = level >= GamePlayer::instance().getLevel(),
              .now = getAttrTexts(equip.getUpLevelAttr()),
              .then = isTop ? std::vector<AttrText>() : getAttrTexts(equip.getUpLevelAttr(target))});
    showCosts(*this, listOf(equip.getUpLevelCost(target)));
}

void EquipUpLevelNode::upgrade() {
    const Equip* equip = getEquip();
    if (!equip) return;
    const int lordLevel = GamePlayer::instance().getLevel();
    if (equip->getLevel() >= Equip::kMaxUpLevel) return tell(Serialize::text("equip_up_top"));
    if (equip->getLevel() >= lordLevel) return tell(Serialize::text("equip_up_lord"));
    const int target = getTarget(*equip);
    if (canPay(listOf(equip->getUpLevelCost(target))))
        EquipManager::instance().onEquipUpLevelRequest(equip->getUid(),
                                                       std::min(target, lordLevel) - equip->getLevel());
}

void EquipUpLevelNode::onEquipUpLevel(int64_t uid) {
    if (isShownPiece(uid)) celebrate("effect", getEquip()->getUpLevelAttr().size(), 50);
}
