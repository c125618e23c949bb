/*
 * Shows what a hero wears in one tactics slot, with its attributes now and after the next star.
 * The dialog is drawn once and doesn't watch for changes. Each of its three actions closes it,
 * after sending a request or opening the dialog that carries on.
 */
#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroPlace.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Tactics/TacticsUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"

// The tactics item in a hero's slot, with buttons to take it off, replace it or raise its stars.
class HeroTacticsInfoPanel : public Dialog {
public:
    using Args = HeroPlace;
    explicit HeroTacticsInfoPanel(Args args) : m_slot(args) {
        fileName = "GameScene/NodeUI/HeroTacticsValue";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    void showStar(const std::string& number, int cardId);
    const HeroPlace m_slot;
};
REGISTER_DIALOG(HeroTacticsInfoPanel, "HeroTactics.HeroTacticsInfoPanel");

void HeroTacticsInfoPanel::initNode() {
    const Hero* hero = m_slot.getHero();
    const auto card = hero ? TacticsUtil::getItem(*hero, m_slot.pos) : nullptr;
    // Covers both a missing hero and an empty slot, so hero can be used without a test from here
    // on.
    if (!card) return addOpenCallBack([this] { close(); });
    need<Shine>("ground").setQuality(card->getQuality());
    card->showIn(need<ItemNode>("item"));
    showItemName(need<Label>("itemname"), card->getId());
    need<Label>("comment").setString(card->getComment());
    showStar("1", card->getId());
    // With the most stars there is no next version. Id 0 then stands for "none", and showStar()
    // blanks the second side.
    showStar("2", card->isMaxStar() ? 0 : card->getNextStarTargetId());
    need("full").setVisible(card->isMaxStar());

    need("button").setVisible(!card->isMaxStar());
    refreshRedDot(need("button"), TacticsUtil::isUpgradeStarRedDot(*hero, m_slot.pos));
    // Copies the uid, because card is a local pointer and the tap comes later.
    need("button").onTap([this, uid = card->getUid()] {
        g_scene->openDialog("HeroTactics.HeroTacticsStarPanel", {{"uid", uid}});
        close();
    });
    need("buttonxiexia").onTap([this, heroUid = hero->getUid()] {
        // Item uid 0 asks for an empty slot, so taking off and putting on share one request.
        HeroManager::instance().onTacticsWearRequest(0, heroUid, m_slot.pos);
        close();
    });
    need("buttongenghuan").onTap([this] {
        // Hands over the same hero and slot, so the item chosen there replaces this one.
        g_scene->openDialog("HeroTactics.HeroTacticsChoosePanel", {{"heroId", m_slot.heroId}, {"pos", m_slot.pos}});
        close();
    });
}

// Fills one of the two sides, "1" or "2". Without a config row it clears the label and the
// attributes instead of leaving the layout's sample text.
void HeroTacticsInfoPanel::showStar(const std::string& number, int cardId) {
    const auto row = TacticsConfig::find(cardId);
    need<Label>("xing" + number).setString(row ? Serialize::format("HeroTactics_stars", row->star) : "");
    showAttributeLines(need("shuxing" + number), row ? getAttrTexts(row->attributes, true) : std::vector<AttrText>());
}
