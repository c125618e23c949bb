/*
 * Lets the player swap fragments in three steps: the page lists the beasts on offer, a row shows
 * how many fragments of its beast the player has and opens a dialog, and the dialog sends the
 * chosen number to the wheel's activity. The page and the rows do not store which fragment is
 * given away but derive it from the wheel's main prize when they need it, so it follows a change
 * of that prize. The wheel's object may be absent, which is why lookups are tested for null.
 */
#include "Activity/ActivityHall.h"
#include "Beasts/BeastLeaf.h"
#include "Beasts/GodBeastManager.h"
#include "Draws/WishActivity.h"
#include "Growth/PieceSwapPanel.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Metadatas/ArgConfig.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// The page where the player exchanges beast fragments (神兽祈愿, 兑换): one fragment of the current main prize for one
// fragment of another beast.

namespace {

ActivitykAnimalTable* getWheel() {
    return dynamic_cast<ActivitykAnimalTable*>(ActivityManager::instance().getActivity(NewActivityType::kAnimalTable));
}
// Gives 0 if the wheel does not exist.
int getSource() { return getWheel() ? soulOf(getWheel()->getLuckBestReward()) : 0; }

// Shows a beast. A tap on it opens its details.
void showBeast(BeastLeaf& leaf, int beastId) {
    leaf.show(GodBeastManager::instance().getBeast(beastId), true);
    leaf.onTap([beastId] { g_scene->openDialog("GodBeast.MythicalAnimalsDetailsPanel", {{"id", beastId}}); });
}

}  // namespace

class AnimalsExchangePanel : public PieceSwapPanel, public AnimalTableObserver {
public:
    struct Args {
        int id = 0;
        FIELDS(id);
    };
    explicit AnimalsExchangePanel(Args args) : PieceSwapPanel("Wish_exchange"), m_target(args.id) {}
    void onExchangeAnimal() override { close(); }

protected:
    void initNode() override;
    void exchange(int64_t count) override {
        // The activity can disappear while the dialog is open; the request is then dropped.
        if (getWheel()) getWheel()->onExchangeRequest(m_target, count);
    }

private:
    const int m_target;
};
REGISTER_DIALOG(AnimalsExchangePanel, "GodBeast.AnimalsExchangePanel");

void AnimalsExchangePanel::initNode() {
    // Without the wheel there is no fragment to give. The dialog closes once it has opened, not in
    // the middle of its own setup.
    if (!getWheel()) return addOpenCallBack([this] { close(); });
    const int source = getSource();
    showItemName(need<Label>("wannengbg.name"), source);
    showItemName(need<Label>("wujiangbg.name"), m_target);
    need<Label>("text").setString(
        Serialize::format("Wish_exchange_price", ItemUtil::getName(source), ItemUtil::getName(m_target)));
    observe(getWheel()->exchanges());
    // A price of 1 trades one for one: 5 fragments given bring 5 of the target.
    start({.from = source, .to = m_target, .price = 1});
}

namespace {

class AnimalsExchangeItem : public NodeView, public DepotObserver {
public:
    AnimalsExchangeItem() { fileName = "MenuScene/NodeUI/AnimalsExchangeItem"; }
    void onEnter() override {
        NodeView::onEnter();
        observe(DepotManager::instance());
    }
    void itemUpdate(const RewardList&) override { refreshNode(); }
    void setModel(int itemId) {
        // The id is stored first so that the redraw uses it. A row that is not running just keeps
        // it.
        m_itemId = itemId;
        if (isRunning()) refreshNode();
    }

protected:
    void refreshNode() override {
        showBeast(need<BeastLeaf>("leaf"), beastOfSoul(m_itemId));
        showItemName(need<Label>("name"), m_itemId);
        need<Label>("count").setString(std::to_string(DepotManager::instance().getItemCount(m_itemId)));
        // Looks up the source when called, so a main prize that changed since the last redraw is
        // respected. An empty text means that the exchange is allowed.
        const auto getRefusal = [] {
            return DepotManager::instance().getItemCount(getSource()) > 0 ? std::string()
                                                                          : Serialize::text("Wish_exchange_tooFew");
        };
        onTapIf(need<Button>("buybutton"), getRefusal,
                [this] { g_scene->openDialog<AnimalsExchangePanel>({.id = m_itemId}); });
    }

private:
    int m_itemId = 0;
};

}  // namespace

class AnimalsTurnTableExchangeNode : public ActivityPage {
public:
    explicit AnimalsTurnTableExchangeNode(Args args) : ActivityPage(args) {
        fileName = "MenuScene/NodeUI/AnimalsTurnTableExchange";
    }
    void refresh() override;

protected:
    void initNode() override { HelpTips::explainOnTap(need("help"), Serialize::text("Wish_exchangeHelp")); }
};
REGISTER_VIEW(AnimalsTurnTableExchangeNode, "GodBeast.AnimalsTurnTableExchangeNode");

void AnimalsTurnTableExchangeNode::refresh() {
    // If the wheel is gone, the page keeps what it last showed.
    if (!getWheel()) return;
    const int source = getSource();
    showBeast(need<BeastLeaf>("leaf"), getWheel()->getLuckBestReward());
    showItemName(need<Label>("name"), source);
    need<Purse>("held").show({source, 0});
    std::vector<int> offers;
    for (const double item : ArgConfig::getList("animals_exchange_list")) {
        // Leaves out the main prize's own fragment, which would be swapped for itself: a list of
        // 11, 12 and 13 with source 12 offers 11 and 13.
        if (static_cast<int>(item) != source) offers.push_back(static_cast<int>(item));
    }
    showRows<AnimalsExchangeItem>(need("scrollView"), offers);
}
