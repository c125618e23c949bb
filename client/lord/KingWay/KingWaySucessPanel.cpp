#include "Dialog.h"
#include "KingWay/GameKingWayManager.h"
#include "Lord/LordSteps.h"
#include "Offices/Courtier.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// The dialog after a break-through (突破): the unlocked talent, and the attributes that the king way adds to all
// heroes, before and now.
class KingWaySucessPanel : public Dialog {
public:
    KingWaySucessPanel() {
        fileName = "MenuScene/NodeUI/KingWaySuccess";
        isQuickExit = true;
        isAnnouncement = true;
    }

protected:
    void initNode() override;
};
REGISTER_DIALOG(KingWaySucessPanel, "Awake.KingWaySucessPanel");

void KingWaySucessPanel::initNode() {
    const GameKingWayManager& way = GameKingWayManager::instance();
    const GameKingWay& current = way.getKingWay();
    const GameKingWay* before = way.getPreKingWay(current);
    const GameKingWay& done = current.isPassed() || !before ? current : *before;
    const GameKingWay* next = way.getNexKingWay(done);

    showLord(need<Sprite>("picture"));
    need<Label>("text1").setString(Serialize::format("KingWay_talent", done.getConfig().talent_title));
    need<Label>("text2").setString(done.getConfig().talent_des);
    AttributeMap had = KingWayWorth::ofVirtues(done.getId(), done.getLevels());
    if (const GameKingWay* earlier = way.getPreKingWay(done)) tableAdd(had, way.getAttrUpTo(*earlier, true));
    const AttributeMap has = way.getAttrUpTo(done, true);
    tableAdd(had, has, 0);  // adds missing attributes with the value 0, so that both lists have the same rows
    showLordStep(need("steps.now"), done.getConfig().stage_name, had);
    showLordStep(need("steps.next"), next ? next->getConfig().stage_name : Serialize::text("KingWay_last"), has);
    ViewUtil::blinkView(need("hint"), true);
    need("close").onTap([this] { close(); });
}
