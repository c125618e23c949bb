/*
 * Shows the item that a hero's refinement level asks for at one position and, on a tap, requests
 * that he wear it there. Opening fills the layout through showRefineItem(). The tap runs
 * RefineUtil::isCanWear() and either shows its error as a tip or sends the request through
 * HeroManager.
 */
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroPlace.h"
#include "Refinement/RefineDisplay.h"
#include "Refinement/RefineUtil.h"
#include "Serialize.h"
#include "Util/FindIn.h"

// The dialog that puts an item into a position of a hero's refinement (穿戴).
class HeroRefineWearPanel : public Dialog {
public:
    using Args = HeroPlace;
    explicit HeroRefineWearPanel(Args args) : m_place(args) {
        fileName = "GameScene/NodeUI/HeroShenWenWear";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    void wear();
    const HeroPlace m_place;
};
REGISTER_DIALOG(HeroRefineWearPanel, "HeroRefine.HeroRefineWearPanel");

void HeroRefineWearPanel::initNode() {
    const Hero* hero = m_place.getHero();
    // Without a hero nothing is filled in or connected, and the panel closes through its open
    // callback.
    if (!hero) return addOpenCallBack([this] { close(); });
    showRefineItem(*m_csNode, *hero, RefineUtil::getCurrentItem(*hero, m_place.pos));
    need("wear").onTap([this] { wear(); });
}

void HeroRefineWearPanel::wear() {
    const Hero& hero = mustExist(m_place.getHero());
    // Checked again at the tap, because the hero or the bag may have changed since the panel
    // opened.
    const HeroCheck check = RefineUtil::isCanWear(hero, m_place.pos);
    if (!check) return g_scene->showTipByKey(check.error);
    HeroManager::instance().onRefineWearRequest(m_place.heroId, RefineUtil::getCurrentItem(hero, m_place.pos),
                                                m_place.pos);
    close();
}
