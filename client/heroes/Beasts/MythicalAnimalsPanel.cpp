/*
 * Shows the positions for beasts as the leaves of a folding screen and leads to the other beast
 * dialogs. The panel asks the server for the beasts and puts one MythicalAnimalsItemView into each
 * slot. Every view observes the managers itself and redraws its own position, so the panel has
 * only its button "my" to keep up to date. A tap on a position goes through choose(), which picks
 * a tip or a dialog by the state at that moment.
 */
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Beasts/BeastLeaf.h"
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Elements/Marks.h"
#include "Hero/HeroDisplay.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Store/StoreMainPanel.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

namespace {
// The limit itself is enough: a position with limit 40 is open at lord level 40 and locked at 39.
bool isPlaceOpen(int pos) { return GamePlayer::instance().getLevel() >= GodBeastManager::getPosLevelLimit(pos); }
}  // namespace

// A position in the folding screen. It shows its beast, an invitation to deploy one, or a lock.
class MythicalAnimalsItemView : public NodeView, public GodBeastObserver, public DepotObserver {
public:
    explicit MythicalAnimalsItemView(int pos) : m_pos(pos) { fileName = "MenuScene/NodeUI/MythicalAnimalsItem"; }
    void onEnter() override;
    void onGetInfor() override { refreshNode(); }
    void onGetUpdateBeast(int) override { refreshNode(); }
    void onGetModifyBeast(int) override { refreshNode(); }
    // Items in the bag raise beasts, so a change of the bag can change the red dots of this
    // position although the beast is the same.
    void itemUpdate(const RewardList&) override { refreshNode(); }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void choose();
    const int m_pos;
};

// The main dialog for mythical beasts (神兽). It shows the deployed beasts, and has buttons for the player's beasts,
// the collection, the bonuses and the shop.
class MythicalAnimalsPanel : public Dialog, public GodBeastObserver {
public:
    MythicalAnimalsPanel() { fileName = "MenuScene/NodeUI/MythicalAnimals"; }
    // Only events that can change which beasts are idle or which positions are empty matter to the
    // panel. New values of a beast don't, so onGetUpdateBeast() isn't overridden here.
    void onGetInfor() override { refreshNextStep(); }
    void onGetMadeBeast() override { refreshNextStep(); }
    void onGetModifyBeast(int) override { refreshNextStep(); }

protected:
    void initNode() override;

private:
    void refreshNextStep();
};
REGISTER_DIALOG(MythicalAnimalsPanel, "GodBeast.MythicalAnimalsPanel");

// ---------------------------------------------------------------- a position

void MythicalAnimalsItemView::onEnter() {
    NodeView::onEnter();
    observe(GodBeastManager::instance());
    observe(DepotManager::instance());
}

void MythicalAnimalsItemView::initNode() {
    need<TextBadge>("weishu").setString(Number::numberToWord(m_pos));
    // The first position is the left leaf and the last one the right. With 5 positions, 2 to 4 are
    // middle leaves.
    need<BeastLeaf>("bg").setSide(m_pos == 1                              ? BeastLeaf::Side::Left
                                  : m_pos == GodBeastManager::getMaxPos() ? BeastLeaf::Side::Right
                                                                          : BeastLeaf::Side::Middle);
    // The leaf and the button on it do the same, so the player can tap either.
    for (const char* touched : {"bg", "suo.text2.button"}) need(touched).onTap([this] { choose(); });
}

// Draws one of three states. A beast shows "have" and hides "suo" with all that is in it. Without
// a beast, "suo" shows either the lock with the needed lord level or the invitation to deploy.
// Each node is set on every call, because a position can go from any state to another.
void MythicalAnimalsItemView::refreshNode() {
    const GameBeast* beast = GodBeastManager::instance().getBeastPos(m_pos);
    need<BeastLeaf>("bg").show(beast);
    // A position that has a beast is never grey, even if the lord level is below its limit.
    need("weishu").setGray(!beast && !isPlaceOpen(m_pos));
    need("have").setVisible(beast != nullptr);
    need("suo").setVisible(!beast);
    need("suo.suolian").setVisible(!isPlaceOpen(m_pos));
    need("suo.text2").setVisible(isPlaceOpen(m_pos));
    // The button follows the idle beasts of the player, but choose() doesn't test for them.
    need<Button>("suo.text2.button").setEnabledLook(GodBeastManager::instance().hasIdleBeast());
    need<Label>("suo.suolian.text")
        .setString(Serialize::format("GodBeast_unlock", GodBeastManager::getPosLevelLimit(m_pos)));
    // The level, the stars and the red dots below read the beast, and their nodes are inside the
    // hidden "have" if there is none.
    if (!beast) return;
    need<Label>("have.lvbg.level").setString(Serialize::format("Hero_saintLevel", beast->getLv()));
    showStars(need("have.bg2"), beast->getStarLv());
    refreshRedDot(need("have.lvbg"), beast->isCanUpLv());
    refreshRedDot(need("have.bg2"), beast->isCanUpStar());
}

void MythicalAnimalsItemView::choose() {
    // The lock is tested first, so below the limit a tap gives only the tip, whatever is at the
    // position. The cast to void lets a function without a result return in the same statement.
    if (!isPlaceOpen(m_pos))
        return void(
            g_scene->showTips(Serialize::format("achieve_MainPanel_1_c", GodBeastManager::getPosLevelLimit(m_pos))));
    // Asks at the tap and not earlier, since a beast may have come or gone in the meantime. An
    // empty position leads to the choice of a beast, an occupied one to the dialog for its beast.
    // Both dialogs take the position as selectPos.
    const bool isFree = !GodBeastManager::instance().getBeastPos(m_pos);
    g_scene->openDialog(isFree ? "GodBeast.MythicalAnimalsReplacePanel" : "GodBeast.MythicalAnimalsItemInfoPanel",
                        {{"selectPos", m_pos}});
}

// ---------------------------------------------------------------- the panel

void MythicalAnimalsPanel::initNode() {
    // This only asks for the data. The views below start with what the manager already has, and
    // the reply reaches them and the panel through onGetInfor().
    GodBeastManager::instance().onGetInforRequest();
    for (int pos = 1; pos <= GodBeastManager::getMaxPos(); ++pos) {
        Node* slot = find("pos" + std::to_string(pos));
        // The layout may have fewer slots than there are positions. A position without a slot gets
        // no view, and the loop goes on with the next one.
        if (!slot) continue;
        auto& view = slot->add(create<MythicalAnimalsItemView>(pos));
        view.setPlacement({});
        // All leaves are spread on the same node "silk".
        view.need<BeastLeaf>("bg").spreadOn(need("silk"));
    }
    constexpr std::pair<const char*, const char*> kDoors[] = {{"my", "GodBeast.MythicalAnimalsMePanel"},
                                                              {"book", "GodBeast.MythicalAnimalsBookPanel"},
                                                              {"add", "GodBeast.MythicalAnimalsAddPanel"}};
    // `path` is a copy of the pointer to a string literal, so it stays valid after initNode() has
    // returned and kDoors is gone.
    for (const auto& [button, panel] : kDoors) need(button).onTap([path = panel] { g_scene->openDialog(path); });
    need("shop").onTap([] {
        constexpr int kOpen = 60;
        // Lord level 60 opens the shop, and 59 gives the tip. The level is read at the tap, so a
        // rise while the panel is open counts at once.
        if (GamePlayer::instance().getLevel() < kOpen)
            g_scene->showTips(Serialize::format("GodBeast_shopLock", kOpen));
        else
            g_scene->openDialog<StoreMainPanel>({.tabs = StoreType::kAnimalShop});
    });
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("GodBeast_MythicalAnimals_1"));
    observe(GodBeastManager::instance());
    // The events cover only later changes, so the button needs this first call to match the data
    // that is already there.
    refreshNextStep();
}

// While the player can deploy a beast, the button "我的神兽" isn't the primary one, because deploying is the next
// useful step.
void MythicalAnimalsPanel::refreshNextStep() {
    need<Button>("my").setKind(GodBeastManager::instance().canDeploy() ? Button::Kind::Secondary
                                                                       : Button::Kind::Primary);
}
