#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroPanel.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"

// The effects of a tactics item with one to five stars, and a button that leads to the expedition (遗迹), where the
// player can get boxes with tactics items.
class HeroTacticsDetailsPanel : public Dialog {
public:
    struct Args {
        int id = 0;  // item id; the number of stars doesn't matter
        FIELDS(id);
    };
    explicit HeroTacticsDetailsPanel(Args args) : m_id(args.id) {
        fileName = "GameScene/NodeUI/HeroTacticsDetails";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    void obtain();
    const int m_id;
};
REGISTER_DIALOG(HeroTacticsDetailsPanel, "HeroTactics.HeroTacticsDetailsPanel");

void HeroTacticsDetailsPanel::initNode() {
    constexpr int kStars = 5;
    const auto row = TacticsConfig::find(m_id);
    if (!row) return addOpenCallBack([this] { close(); });
    need<Shine>("ground").setQuality(ItemUtil::getQuality(m_id));
    need<ItemNode>("item").initItem(m_id);
    showItemName(need<Label>("itemname"), m_id);
    need<Label>("comment").setString(ItemUtil::getComment(m_id));
    for (int star = 1; star <= kStars; ++star) {
        const auto step = TacticsConfig::find(m_id - row->star + star);
        std::string text;
        for (const AttrText& attribute : step ? getAttrTexts(step->attributes, true) : std::vector<AttrText>())
            text += (text.empty() ? "<New1>" : " <New1>") + attribute.name + " <New9>" + attribute.value;
        need<Label>("star" + std::to_string(star)).setString(Serialize::format("HeroTactics_stars", star));
        need<Label>("shuxing" + std::to_string(star)).setRichText(text);
    }
    need("go").onTap([this] { obtain(); });
}

// If the expedition isn't open yet, the player gets a tip and the dialog stays open.
void HeroTacticsDetailsPanel::obtain() {
    ViewUtil::jumpToPanel("ExpeditionPanel", {});
    if (!g_scene->getDialog("ExpeditionPanel")) return;
    EventDispatcher::instance().dispatcher(tactics_goto_get);
    close();
}
