#include "Equip/EquipUpLevelNode.h"

#include <algorithm>

#include "Bag/ItemNodes.h"
#include "Depot/DepotManager.h"
#include "Hero/HeroDisplay.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Grounds.h"
#include "platform/Label.h"
#include "platform/Rows.h"
#include "platform/Widgets.h"

void EquipUpLevelNode::initNode() {
    need<CheckBox>("ten").setHandler([this](bool) { refresh(); });
    need("ascendbotton").onTap([this] { upgrade(); });
}

int EquipUpLevelNode::getTarget(const Equip& equip) const {
    constexpr int kMany = 10;
    const bool isMany = find<CheckBox>("ten")->isSelected();
    return std::min(equip.getLevel() + (isMany ? kMany : 1), Equip::kMaxUpLevel);
}

void EquipUpLevelNode::show(const Equip& equip) {
    const int level = equip.getLevel(), target = getTarget(equip);
    const bool isTop = level >= Equip::kMaxUpLevel;
    need<Shine>("ground").setQuality(equip.getQuality());
    showCell("EquipItem", equip);
    need<Label>("level").setString(Serialize::format("equip_level", level));
    need("arrows").setVisible(!isTop);
    need("level2").setVisible(!isTop);
    need<Label>("level2").setString(Serialize::format("equip_level", target));
    const Equip::Attributes now = equip.getUpLevelAttr();
    const Equip::Attributes next = isTop ? Equip::Attributes() : equip.getUpLevelAttr(target);
    for (size_t i = 0; i < 3; ++i) {
        auto& line = need<Growth>("property" + std::to_string(i + 1));
        line.setVisible(i < now.size());
        if (i >= now.size()) continue;
        const AttrText text = getAttrStr(now[i].attrId, now[i].value);
        line.need<Label>("caption").setString(text.name);
        line.show(text.value, i < next.size() ? getAttrStr(next[i].attrId, next[i].value).value : "");
    }
    RewardList costs;
    for (const auto& [id, count] : equip.getUpLevelCost(target)) costs.emplace_back(id, count);
    showCosts(*this, costs);
}

void EquipUpLevelNode::upgrade() {
    const Equip* equip = getEquip();
    if (!equip) return;
    const int lordLevel = GamePlayer::instance().getLevel();
    if (equip->getLevel() >= Equip::kMaxUpLevel) return tell(Serialize::text("equip_up_top"));
    if (equip->getLevel() >= lordLevel) return tell(Serialize::text("equip_up_lord"));
    const int target = getTarget(*equip);
    for (const auto& [id, count] : equip->getUpLevelCost(target)) {
        if (DepotManager::instance().getItemOrResCount(id) < count)
            return tell(Serialize::format("equip_up_lack", ItemUtil::getName(id)));
    }
    EquipManager::instance().onEquipUpLevelRequest(equip->getUid(), std::min(target, lordLevel) - equip->getLevel());
}

void EquipUpLevelNode::onEquipUpLevel(int64_t uid) {
    if (isShownPiece(uid)) celebrate("effect", getEquip()->getUpLevelAttr().size(), 50);
}
