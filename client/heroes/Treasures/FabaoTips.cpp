/*
 * Shows one worn treasure and keeps the dialog in step with two managers. News about the treasure
 * itself redraws the details, while news about the hero's equipment can close the dialog. The
 * buttons only send a request or open another dialog, and then close this one.
 */
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Equip/EquipChoosePanel.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Treasures/FabaoCultivatePanel.h"
#include "Treasures/FabaoDisplay.h"
#include "Treasures/FabaoItemView.h"
#include "Treasures/FabaoSkillView.h"
#include "Util/NodeUtil.h"

// The details of the treasure that a hero wears, with buttons to take it off, replace it or improve it. A tap beside
// the dialog closes it.
class FabaoTips : public Dialog, public FabaoObserver, public HeroObserver {
public:
    struct Args {
        int64_t heroUid = 0, fabaoUid = 0;
        FIELDS(heroUid, fabaoUid);
    };
    explicit FabaoTips(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/TreasureDetails";
        isQuickExit = true;
    }
    void onFabaoDataChanged(int64_t uid) override;
    void onEquipChanged(int heroId) override;

protected:
    void initNode() override;

private:
    void refresh();
    Args m_args;
};
REGISTER_DIALOG(FabaoTips, "Fabao.FabaoTips");

void FabaoTips::initNode() {
    need("unload").onTap([this] {
        HeroManager::instance().onTakeOffFabaoRequest(m_args.heroUid, m_args.fabaoUid);
        close();
    });
    need("replace").onTap([this] {
        // The arguments hold the hero's uid, but the choice dialog wants the hero's id, hence the
        // lookup. If the hero is gone, the dialog just closes.
        if (const Hero* hero = HeroManager::instance().getHeroByUid(m_args.heroUid))
            g_scene->openDialog<EquipChoosePanel>(
                {.pos = FabaoPos::kFirst, .type = ItemCommonType::kFaBao, .heroId = hero->getId()});
        close();
    });
    need("cultivate").onTap([this] {
        g_scene->openDialog<FabaoCultivatePanel>({.fabaoUid = m_args.fabaoUid});
        close();
    });
    // The first drawing is done by hand, since the observers report only later changes.
    refresh();
    observe(FabaoManager::instance());
    observe(HeroManager::instance());
}

void FabaoTips::refresh() {
    const Fabao* fabao = FabaoManager::instance().getFabao(m_args.fabaoUid);
    // If the treasure no longer exists, the old details stay on screen.
    if (!fabao) return;
    const int itemId = fabao->getItemId();
    need<Shine>("ground").setQuality(ItemUtil::getQuality(itemId));
    showItemHead(*m_csNode, itemId);
    need<FabaoItemView>("item").setFabao(fabao->getUid());
    need<FabaoSkillView>("skill").setFabao(fabao->getUid());
    showAttributeLines(need("level"), fabao->getAdditionalAttributeListOnLevel());
    showAttributeLines(need("refine"), fabao->getAdditionalAttributeListOnJinglianDegree());
    resetTexts(need("stars"), getStarLines(itemId, fabao->getStarLevel()));
}

void FabaoTips::onFabaoDataChanged(int64_t uid) {
    if (uid == m_args.fabaoUid) refresh();
}

void FabaoTips::onEquipChanged(int heroId) {
    const Hero* hero = HeroManager::instance().getHeroByUid(m_args.heroUid);
    // The dialog closes if the hero is gone, or if this hero now wears another treasure or none.
    // Changes to other heroes, or to this hero's other equipment, leave it open. The event carries
    // a hero id, so it is compared with the id of the hero found by uid.
    if (!hero || (heroId == hero->getId() && hero->getFabaoUid() != m_args.fabaoUid)) close();
}
