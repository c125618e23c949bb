/*
 * Draws the current awakening level beside the next one, with the price and the barracks level
 * that the step needs. A tap on the button only sends the request. The dialog stays open and draws
 * the new level when it is told that the troop's attributes have changed.
 */
#include "Buildings/TerrBuildManager.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Troops/TroopPanel.h"
#include "Troops/TroopStand.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "shared/heroes/ArmTables.h"

// The dialog "兵种觉醒" for further awakenings of a troop type. It compares the current level with the next one.
class ArmsAwakePanel : public TroopPanel {
public:
    explicit ArmsAwakePanel(const Args& args) : TroopPanel(args, "GameScene/NodeUI/AwakeArm") {}
    void onUpdateSoilderAttr() override { refresh(); }

protected:
    void initTroop() override;
    void refresh() override;

private:
    void showLevel(const Node& view, const ArmAwakePromoteConfig& level, bool isNext);
};
REGISTER_DIALOG(ArmsAwakePanel, "Awake.ArmsAwakePanel");

void ArmsAwakePanel::initTroop() {
    need("price.goumai").onTap([] { g_scene->openDialog("Awake.ArmsBuyPanel"); });
    need("price.culture").onTap([this] {
        // The cost is read at the time of the tap, so after a successful awakening the same button
        // asks for the following level.
        if (canPay(rewardsOf(awakening().getConfig().lock_cost)))
            HeroManager::instance().onGetForceAwakeRequest(hero().getUid(), m_args.type);
    });
}

void ArmsAwakePanel::refresh() {
    const ArmAwakePromoteConfig& now = awakening().getConfig();
    const auto next = awakening().getNextConfig();
    showLevel(need("now"), now, false);
    need("manji").setVisible(!next);
    for (const char* part : {"arrow", "next", "price"}) need(part).setVisible(next != nullptr);
    // At the top level there is nothing to compare or to pay, so the rest is skipped.
    if (!next) return m_csNode->setContentSize({356, 308});  // without the column of the next level
    showLevel(need("next"), *next, true);
    showCosts(need("price"), rewardsOf(now.lock_cost));
    // The condition for the next level stands in the row of the current one, as the cost does.
    const int needed = now.unlock_condition.second;
    // The barracks of this troop type count, not those of other types. If they need level 8 and
    // have 7, the hint takes the place of the button.
    const bool isOpen = TerrBuildManager::instance().getBuildLevel(TerrBuildType::kBingYing, m_args.type) >= needed;
    need("price.culture").setVisible(isOpen);
    need("price.hint").setVisible(!isOpen);
    need<Label>("price.hint")
        .setString(Serialize::format("Awake_ArmsAwake_2", HeroUtil::SoilderTypeName(m_args.type), needed));
}

void ArmsAwakePanel::showLevel(const Node& view, const ArmAwakePromoteConfig& level, bool isNext) {
    view.need<Label>("level").setString(Number::numberToWord(level.level) + Serialize::text("Awake_ArmsAwake_1"));
    view.need<Label>("attr").setRichText(AwakeSoilser::getAttrName(level.num));
    // The selection counts from 1, so 2 becomes index 1. A selection of 0 wraps round to a huge
    // number, which the next line rejects, as it does an empty list.
    const auto arm = static_cast<size_t>(awakening().getSelectSkill() - 1);
    if (arm >= level.unlock_arm.size()) return;
    view.need<TroopStand>("men").show(TroopStand::infoOf(*ArmDetailsConfig::find(level.unlock_arm[arm]), isNext));
}
