/*
 * Edits the level, the tier and the automatic acceptance for new members. m_current holds the
 * legion's values, m_tier the tier chosen here, and the text field and the check box hold the
 * other edits until save() reads them. A change in the legion overwrites just the controls whose
 * value it concerns, and save() sends all the values in one request.
 */
#include "Legion/FamilyJoinRequestPanel.h"

#include "Legion/FamilyUtil.h"
#include "Match/MatchTier.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Group.pb.h"
#include "shared/contests/MatchingConfig.h"

REGISTER_DIALOG(FamilyJoinRequestPanel, "Family.FamilyJoinRequestPanel");

void FamilyJoinRequestPanel::initNode() {
    need("tier").onTap([this] { showTiers(!need("tiers").isVisible()); });
    need("tiers.mask").onTap([this] { showTiers(false); });
    need("ok").onTap([this] { save(); });
    need("cancel").onTap([this] { close(); });
    fillTiers();
    // onMyFamilyChange() skips values that equal m_current. So its defaults must be shown first:
    // for a legion with tier 0, nothing else would fill the label of the tier.
    need<CheckBox>("auto").setSelected(m_current.isAuto);
    setTier(m_current.tier);
    onMyFamilyChange();
    observe(FamilyManager::instance());
}

// Updates only what has changed in the legion, so that the player's own changes stay if another officer changes the
// conditions meanwhile.
void FamilyJoinRequestPanel::onMyFamilyChange() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    if (!family) return;
    // The new values are stored and the old ones returned in one step. Example: the player has
    // typed 25 and the legion's level stays at 20 while its tier changes; then only the tier is
    // set and the 25 stays.
    const Conditions before = std::exchange(m_current, {.level = family->getConditionValue(FamilyCondition::kLevel),
                                                        .tier = family->getConditionValue(FamilyCondition::kTier),
                                                        .isAuto = family->getAutoJoin()});
    if (m_current.level != before.level)
        need<TextInput>("level").setString(m_current.level > 0 ? std::to_string(m_current.level) : "");
    if (m_current.tier != before.tier) setTier(m_current.tier);
    if (m_current.isAuto != before.isAuto) need<CheckBox>("auto").setSelected(m_current.isAuto);
}

static const std::string& nameOf(int tier) {
    return tier > 0 ? MatchTier::nameOf(tier) : Serialize::text("family_anyTier");
}

void FamilyJoinRequestPanel::fillTiers() {
    constexpr float kRim = 18;
    auto& list = need<ScrollView>("tiers.list");
    // Row 0 stands for any tier, so the list has kMaxMatchRankLv + 1 rows.
    for (int tier = 0; tier <= kMaxMatchRankLv; ++tier) {
        const auto row = Layout::load("MenuScene/NodeUI/FamilyPostItem");
        row->setContentSize({list.getContentSize().width - kRim, row->getContentSize().height});
        row->need<Label>("text").setString(nameOf(tier));
        row->onTap([this, tier] { setTier(tier); });
        list.pushNode(row);
    }
}

void FamilyJoinRequestPanel::showTiers(bool isShown) { need("tiers").setVisible(isShown); }

void FamilyJoinRequestPanel::setTier(int tier) {
    // A higher tier from the legion's data is lowered to the last one in the list, and save()
    // would send this lowered value.
    m_tier = std::min(tier, kMaxMatchRankLv);
    need<Label>("tier.text").setString(nameOf(m_tier));
    showTiers(false);
}

void FamilyJoinRequestPanel::save() {
    constexpr int kHighest = 100;
    const int lowest = static_cast<int>(ArgConfig::getNumber("join_group_level"));
    const std::string typed = need<TextInput>("level").getString();
    // An empty field means the lowest permitted level. If that is 10, an empty field gives 10,
    // "10" is accepted and "9" is refused with a tip that names the 10.
    const auto level = typed.empty() ? lowest : FamilyUtil::checkIsNum(typed, kHighest);
    if (!level || *level < lowest) {
        g_scene->showTips(Serialize::format("family_JoinRequest_1", lowest));
        return;
    }
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    if (!family) return;
    msg::msgc12108 setting;
    FamilyModel::addCondition(setting, FamilyCondition::kLevel, static_cast<int>(*level));
    FamilyModel::addCondition(setting, FamilyCondition::kTier, m_tier);
    setting.set_auto_(need<CheckBox>("auto").isSelected() ? 1 : 2);
    // The message also carries the description, so the current one goes along. Otherwise the
    // request would contain an empty one.
    setting.set_desc(family->getDescription());
    FamilyManager::instance().onSubmitApplyFilterRequest(setting);
    close();
}
