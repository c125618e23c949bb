/*
 * Fills the dialog once with the troops that the next awakening level unlocks, while the costs are
 * drawn again at each refresh. The price comes from the row of the current level, but the troops
 * come from the row of the next one.
 */
#include "Item/ItemNodes.h"
#include "Troops/TroopPanel.h"
#include "Troops/TroopStand.h"
#include "platform/Label.h"
#include "shared/heroes/ArmTables.h"

// The dialog "兵种觉醒" for the first awakening of a troop type. It shows the two awakened troops that the hero can
// then lead.
class ArmsAwaKenPanel : public TroopPanel {
public:
    explicit ArmsAwaKenPanel(const Args& args) : TroopPanel(args, "GameScene/NodeUI/HeroArmsAwaKen") {}

protected:
    void initTroop() override;
    void refresh() override { showCosts(need("costs"), rewardsOf(awakening().getConfig().lock_cost)); }
};
REGISTER_DIALOG(ArmsAwaKenPanel, "Awake.ArmsAwaKenPanel");

void ArmsAwaKenPanel::initTroop() {
    need("goumai").onTap([] { g_scene->openDialog("Awake.ArmsBuyPanel"); });
    need("jiesuo").onTap([this] {
        // If the player can't pay, no request is sent and the dialog stays open.
        if (!canPay(rewardsOf(awakening().getConfig().lock_cost))) return;
        HeroManager::instance().onGetForceAwakeRequest(hero().getUid(), m_args.type);
        close();
    });
    const auto next = awakening().getNextConfig();
    // Without a next level the loop doesn't run, and no troop is shown.
    for (size_t i = 0; next && i < next->unlock_arm.size(); ++i) {
        Node* view = find("arm" + std::to_string(i + 1));
        const auto arm = ArmDetailsConfig::find(next->unlock_arm[i]);
        // The views are numbered from 1, so unlock_arm[0] goes to "arm1". A troop without a view
        // or a table row is skipped.
        if (!view || !arm) continue;
        view->need<Label>("name").setString(arm->arm_name);
        view->need<TroopStand>("men").show(TroopStand::infoOf(*arm, true));
        showArmSkill(*view, *arm);
        view->onTap([this, arm] {
            g_scene->openDialog("Awake.ArmsDetailsPanel",
                                {{"heroId", m_args.heroId}, {"type", m_args.type}, {"detailId", arm->id}});
        });
    }
}
