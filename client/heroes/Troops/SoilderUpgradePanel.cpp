/*
 * Compares the current phase of a troop with the next one and asks HeroManager for the promotion.
 * refresh() fills both sides through showPhase() and shows either the price or the barracks level
 * that is needed. It runs again when troop attributes are updated, so a change of the barracks can
 * swap the two. The answer to the request closes the dialog.
 */
#include "Buildings/TerrBuild.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Troops/TroopFeature.h"
#include "Troops/TroopPanel.h"
#include "Troops/TroopStand.h"
#include "UI/HelpTips.h"
#include "platform/Label.h"
#include "shared/heroes/HeroTables.h"

// The dialog "兵种进阶". It raises a troop that is fully trained to the next phase.
class SoilderUpgradePanel : public TroopPanel {
public:
    explicit SoilderUpgradePanel(const Args& args) : TroopPanel(args, "GameScene/NodeUI/HeroArmsAdvanced") {}
    void onUpPhaseSoilder(int heroId, int type) override;
    void onUpdateSoilderAttr() override { refresh(); }

protected:
    void initTroop() override;
    void refresh() override;

private:
    // `before` is null for the current phase. For the next phase it is the row to compare with,
    // and it also makes the troop lit and drawn as many.
    void showPhase(const Node& view, const ArmConfig& phase, const ArmConfig* before);
    bool hasBarracks() const;
    void raise();
};
REGISTER_DIALOG(SoilderUpgradePanel, "Hero.SoilderUpgradePanel");

void SoilderUpgradePanel::initTroop() {
    need("cost.advance").onTap([this] { raise(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("soilder_up_phase_help_tips"));
}

void SoilderUpgradePanel::refresh() {
    const auto next = troop().getNextConfig();
    if (!next) return;  // the troop is in its last phase
    showPhase(need("now"), troop().getConfig(), nullptr);
    showPhase(need("next"), *next, &troop().getConfig());
    for (size_t i = 0; i < std::size(kTroopStats); ++i)
        need<Label>("stat" + std::to_string(i + 1) + ".value")
            .setString(std::to_string(troop().getAttrPoint(kTroopStats[i])));
    showCosts(need("cost"), troop().getUpPhaseCost());
    // Price and hint exclude each other. The promotion button is part of "cost" and is hidden with
    // it.
    need("cost").setVisible(hasBarracks());
    auto& hint = need<Label>("hint");
    hint.setVisible(!hasBarracks());
    hint.setString(Serialize::format("Troops_lowBarracks", HeroUtil::SoilderTypeName(m_args.type),
                                     troop().getUpPhaseBarrackLevel()));
}

void SoilderUpgradePanel::showPhase(const Node& view, const ArmConfig& phase, const ArmConfig* before) {
    view.need<Label>("name").setString(phase.arms_name);
    view.need<Label>("cost").setString(std::to_string(phase.arms_cost));
    view.need<TroopStand>("men").show({.type = m_args.type,
                                       .tones = TroopStand::tonesOf(hero()),
                                       .isLit = before != nullptr,
                                       .isMany = before != nullptr});
    for (size_t i = 0; i < phase.arms_change.size(); ++i) {
        const int id = phase.arms_change[i];
        // Features are compared slot by slot. If slot 2 goes from 0 to 205, it is marked as
        // raised; if it keeps its id, it isn't. A slot that the earlier phase doesn't have gets no
        // mark.
        const bool isRaised = before && i < before->arms_change.size() && before->arms_change[i] != id;
        view.need<TroopFeature>("feature" + std::to_string(i + 1))
            .show(id, isRaised ? TroopFeature::Mark::Raised : TroopFeature::Mark::None);
    }
}

// Missing barracks count as too low, whatever level the phase needs.
bool SoilderUpgradePanel::hasBarracks() const {
    const TerrBuild* barracks = troop().getAssociatedBuild();
    return barracks && barracks->getLevel() >= troop().getUpPhaseBarrackLevel();
}

void SoilderUpgradePanel::raise() {
    // The condition is tested again at the tap, and before the price, so that no request goes out
    // without the barracks.
    if (!hasBarracks())
        g_scene->showTipByKey("Troops_barracksLevel");
    else if (canPay(troop().getUpPhaseCost(), "Troops_lacks"))
        HeroManager::instance().onUpPhaseSoilderRequest(hero().getUid(), m_args.type);
}

void SoilderUpgradePanel::onUpPhaseSoilder(int heroId, int type) {
    // The dialog must stay open if the answer is about another hero or type.
    if (!isAbout(heroId, type)) return;
    close();
    g_scene->showTipByKey("Troops_promoted");
}
