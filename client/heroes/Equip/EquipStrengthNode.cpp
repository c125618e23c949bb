/*
 * Shows what the next strengthening would bring to the chosen piece, and sends the attempt. show()
 * runs on each refresh() while a piece is chosen, also when another way of strengthening is
 * selected, since cost, chance and luck depend on the way. strengthen() changes nothing itself:
 * the new values reach the piece through EquipManager's bag messages, and onStrengthLevel() only
 * adds the effect.
 */
#include "Equip/EquipStrengthNode.h"

#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"

void EquipStrengthNode::initNode() {
    m_types.addTabNode(StrengthenType::kLow, need("growth.fenye.di"));
    m_types.addTabNode(StrengthenType::kIntermediate, need("growth.fenye.zhong"));
    m_types.addTabNode(StrengthenType::kPerfect, need("growth.fenye.wan"));
    // show() and strengthen() dereference the current key, so one way has to be selected from the
    // start. The listener is set afterwards, so this first selection doesn't call refresh().
    m_types.selectTab(StrengthenType::kPerfect);
    m_types.setOnCurrentTabChangedListener([this](StrengthenType) { refresh(); });
    need("growth.strengthenbotton").onTap([this] { strengthen(); });
    need("dashi").onTap([this] { openMaster(EquipMasterType::kStrength, "equip_master_unworn"); });
}

void EquipStrengthNode::show(const Equip& equip) {
    const int level = equip.getStrengthLv();
    const bool isTop = level >= HeroUtil::kMaxStrengthLv;
    auto& name = need<Label>("name");
    name.setString(equip.getConfig().name);
    name.setColorId("Q" + std::to_string(equip.getQuality()));
    showCell("EquipItem", equip);
    Equip::Attributes now = equip.getAddAttr(), next = equip.getAddAttr(EquipCalcMode::kStrength, level + 1);
    showAttributeLines(need("before"), now);
    need<Label>("before.strengthen").setString("+" + std::to_string(level));
    showAttributeLines(need("after"), isTop ? Equip::Attributes() : next);
    need<Label>("after.strengthen")
        .setString(isTop ? Serialize::text("equip_AscendNode_2_c") : "+" + std::to_string(level + 1));

    const auto row = equip.getStrengthUpConfig();
    // A piece can also lack a row below the top level. It is then shown like a finished one.
    const bool canGrow = !isTop && row;
    need("growth").setVisible(canGrow);
    need("highest").setVisible(!canGrow);
    const bool isOpen = row && GamePlayer::instance().getLevel() >= row->player_level;
    auto& note = need<Label>("tixing");
    note.setVisible(canGrow && !isOpen);
    // From here on `row` is dereferenced, so this return has to stay above.
    if (!canGrow) return;
    note.setString(Serialize::format("equip_AscendNode_1_c", row->player_level));

    const EquipUpConfig::Way way = row->way(*m_types.getCurrentTabKey());
    showCosts(need("growth"), rewardsOf(way.cost));
    // Adding 0.5 before the cast rounds to the nearest percent: a ratio of 0.126 becomes 13.1 and
    // is shown as 13, not 12.
    need<Label>("growth.chenggonglv")
        .setRichText(Serialize::format("equip_StrengthNode_1_c", static_cast<int>(way.ratio * 100 + 0.5)));
    need<Label>("growth.xingyunzhi").setRichText(Serialize::format("equip_StrengthNode_2_c", way.luck));
    need<Button>("growth.strengthenbotton").setEnabledLook(isOpen);
    need("growth.lucky").setVisible(isOpen);
    need<Label>("growth.lucky.completionnumber")
        .setString(std::to_string(equip.getProgress()) + "/" + std::to_string(row->max_times));
    const bool isSure = equip.getProgress() >= row->max_times;
    need<Label>("growth.lucky.caption").setString(Serialize::text(isSure ? "equip_luck_full" : "equip_luck"));
    // Progress 3 of 12 gives 25 percent. A limit of 0 gives an empty bar instead of a division by
    // zero.
    const float luck = row->max_times > 0 ? 100.f * float(equip.getProgress()) / float(row->max_times) : 0;
    auto& bar = need<ProgressBar>("growth.lucky.completionbar");
    // The bar isn't animated when another piece is chosen.
    if (m_shownUid != equip.getUid()) bar.setPercent(luck);
    bar.runTo(luck);
    m_shownUid = equip.getUid();
}

void EquipStrengthNode::strengthen() {
    const Equip* equip = getEquip();
    if (!equip) return;
    if (const std::string reason = equip->getStrengthenRefusal(); !reason.empty()) return tell(reason);
    EquipManager::instance().onStrengthLevelRequest(equip->getUid(), *m_types.getCurrentTabKey());
}

// The player may have chosen another piece or tab before the reply arrives, so the effect plays
// only if this piece is still shown.
void EquipStrengthNode::onStrengthLevel(int64_t uid, bool succeeded) {
    if (succeeded && isShownPiece(uid)) celebrate("after.effect", getEquip()->getAddAttr().size(), 26);
}
