/*
 * Shows the smithy's fortune and lets the player raise it with elixirs or by asking friends and
 * the legion for help. The refresh methods read the current state from the building, the depot and
 * the tables, so they can run again at any time. Taps only send requests through m_build, and the
 * observer callbacks then redraw what has changed. Both pages of the smithy share this dialog, and
 * getJob() picks the job that decides whether the player gets a warning first.
 */
#include "Smithy/TerrFortunePanel.h"

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Legion/FamilyManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Smithy/TerrBlackSmithPage.h"
#include "UI/ConfirmPanel.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(TerrFortunePanel, "Territory.TerrFortunePanel");

void TerrFortunePanel::initNode() {
    need<Label>("shuoming")
        .setString(Serialize::text(m_args.isEquipMake ? "Smith_fortuneOfInscriptions" : "Smith_fortuneOfFusions"));
    for (const LuckyItemConfig& elixir : LuckyItemConfig::rows()) {
        // The row is found by name, so the layout needs a matching node for each table row: id 3
        // needs "elixir3".
        Node& row = need("elixir" + std::to_string(elixir.id));
        showItemHead(row, elixir.item_id);
    }
    refreshFortune();
    refreshElixirs();
    refreshHelpBtns();
    // Three sources keep the dialog current: the forge reports fortune and help, the job reports
    // its end, and the depot reports changed item counts.
    observe(m_build.forge());
    observe(getJob());
    observe(DepotManager::instance());
}

TerrBlackSmithJob& TerrFortunePanel::getJob() const {
    if (m_args.isEquipMake) return m_build.getMwPolyInfo();
    return m_build.getPolyInfo();
}

void TerrFortunePanel::refreshFortune() { refreshFortuneNode(need("sign"), need<Label>("value")); }

void TerrFortunePanel::refreshElixirs() {
    for (const LuckyItemConfig& elixir : LuckyItemConfig::rows()) {
        Node& row = need("elixir" + std::to_string(elixir.id));
        const bool isThere = row.need<ItemNode>("item").showNeedNum(elixir.use_num).isEnough();
        auto& button = row.need<Button>("button");
        button.setString(Serialize::text(isThere ? "Smith_use" : "Smith_buy"));
        // The button stands out only if the elixir can be used now and no job is running, because
        // a running job wouldn't profit from it.
        button.setKind(isThere && !getJob().isRunning() ? Button::Kind::Primary : Button::Kind::Secondary);
        // The handlers keep a reference to the table row itself, so the rows must stay in place
        // while the dialog is open.
        onTapIf(button, [this, &elixir] { return getRefusal(elixir); }, [this, &elixir] { use(elixir); });
    }
}

// A full fortune rules out both using and buying. After that, the daily limit matters only to a
// player who has too few elixirs: with use_num 5, buy_num 3 and 3 purchases made, 4 elixirs give
// "sold out", but 5 give "".
std::string TerrFortunePanel::getRefusal(const LuckyItemConfig& elixir) const {
    if (m_build.isFullFortune()) return Serialize::text("Smith_fortuneFull");
    if (DepotManager::instance().getItemCount(elixir.item_id) >= elixir.use_num) return "";
    return m_build.getFortuneItemInfo(elixir).bought >= elixir.buy_num ? Serialize::text("Smith_soldOut") : "";
}

// Whether this uses or buys is decided anew at the tap. Buying doesn't use the elixirs: they go to
// the depot, and another tap is needed.
void TerrFortunePanel::use(const LuckyItemConfig& elixir) {
    auto& cell = need("elixir" + std::to_string(elixir.id)).need<ItemNode>("item");
    if (const ItemNode::Need need = cell.showNeedNum(elixir.use_num); need.isEnough()) {
        // The uid is copied because `need` ends with the if statement, while the confirmation may
        // call this later.
        const auto drink = [this, &elixir, &cell, uid = need.uid] {
            m_build.onUseFortuneItemRequest(uid, elixir.use_num, elixir.item_id);
            playEffect(cell, "TiHuan2", {cell.getContentSize().width / 2, cell.getContentSize().height / 2});
        };
        if (!getJob().isRunning()) return drink();
        openDialog<ConfirmPanel>({.text = Serialize::text("Smith_useLater"), .okHandler = drink});
        return;
    }
    // The price is for one elixir, so a price of 20 and a use_num of 5 cost 100 diamonds. The note
    // counts the purchases left before this one.
    const auto [bought, price] = m_build.getFortuneItemInfo(elixir);
    GamePlayer::instance().costDiamond(
        {.cost = price * elixir.use_num,
         .okHandler = [this, &elixir] { m_build.onBuyFortuneItemRequest(elixir.item_id, elixir.use_num); },
         .desc = Serialize::format("Smith_buyElixir", ItemUtil::getName(elixir.item_id), elixir.use_num),
         .note = Serialize::format("Smith_buyLeft", elixir.buy_num - bought)});
}

// ---------------------------------------------------------------- help

void TerrFortunePanel::onBegAccerlate() {
    g_scene->showTipByKey("Smith_asked");
    refreshHelpBtns();
}

// Shows the requests left, not those sent: 2 sent of 5 gives "3/5". While the waiting time runs,
// both buttons show the seconds instead of their captions. The pass that finds no time left
// restores the captions and sets no further timer.
void TerrFortunePanel::refreshHelpBtns() {
    const auto [sent, max] = m_build.getSentHelpTime();
    need<Label>("number").setString(std::to_string(max - sent) + "/" + std::to_string(max));
    const int64_t wait = m_build.getLeftSendCDTime();
    const auto show = [&](const char* name, const char* key, SmithHelp from) {
        auto& button = need<Button>(name);
        button.setString(wait > 0 ? Serialize::format("Smith_seconds", wait) : Serialize::text(key));
        // These handlers outlive this call, so they capture only `this` and `from`, not the locals
        // that `show` refers to.
        onTapIf(button, [this, from] { return getHelpRefusal(from); }, [this, from] { askFor(from); });
    };
    show("haoyoupindao", "Smith_askFriends", SmithHelp::kFriend);
    show("juntuanpindao", "Smith_askLegion", SmithHelp::kLegion);
    if (wait > 0) {
        setTimer(1, [this] { refreshHelpBtns(); }, "help");
    }
}

// The order decides which reason the player sees. If he has used up his requests and is still
// waiting, he is told about the waiting time first.
std::string TerrFortunePanel::getHelpRefusal(SmithHelp from) const {
    if (m_build.isFullFortune()) return Serialize::text("Smith_fortuneFull");
    const auto [sent, max] = m_build.getSentHelpTime();
    if (const int64_t wait = m_build.getLeftSendCDTime(); wait > 0) return Serialize::format("Smith_askLater", wait);
    if (from == SmithHelp::kLegion && !FamilyManager::instance().hasFamily()) return Serialize::text("Smith_noLegion");
    return sent >= max ? Serialize::text("Smith_askedOut") : "";
}

void TerrFortunePanel::askFor(SmithHelp from) {
    const std::string warning = getJob().isRunning() ? Serialize::text("Smith_countsLater") : "";
    openDialog<ConfirmPanel>(
        {.text = warning + Serialize::text(from == SmithHelp::kLegion ? "Smith_askLegionSure" : "Smith_askFriendsSure"),
         .okHandler = [this, from] { m_build.onBegAccerlateRequest(from); }});
}
