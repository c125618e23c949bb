/*
 * Exchanges diamonds for gold, once or several times with one tap, and plays back the results.
 * refresh derives the whole display from the price and today's count in SystemManager, and runs
 * again after replies, VIP activation and a new day. A single exchange may first ask about its
 * cost, while several go through GlodMutilChangePanel. The reply reaches onUseGlodChange, which
 * plays the results one after another and adds each to the list of records.
 */
#include "Recharge/GlodChangePanel.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "Item/ItemUtil.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Action.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Shop.pb.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(GlodChangePanel, "System.GlodChangePanel");

namespace {

constexpr int kMany = 5;  // most exchanges with one tap

// Read anew at each call, because the privilege can change while the dialog is open.
int getAllowance() {  // exchanges per day
    return static_cast<int>(PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kGlodChangeTimes));
}

std::string priceText(int64_t diamonds) {
    return diamonds > 0 ? std::to_string(diamonds) : Serialize::text("System_free");
}

// Asks for confirmation before several exchanges at once.
class GlodMutilChangePanel : public Dialog {
public:
    struct Args {
        int times = 0;
        int64_t gain = 0, cost = 0;
        FIELDS(times, gain, cost);
    };
    explicit GlodMutilChangePanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/GoldExchangeMany";
        isQuestion = true;
    }

protected:
    void initNode() override {
        need<Label>("times").setString(Serialize::format("System_GlodChangePanel_times", m_args.times));
        need<Label>("gain").setString("x" + ItemUtil::formatItemCount(m_args.gain));
        need<Label>("cost").setString("x" + std::to_string(m_args.cost));
        closeOnTap(*this, "cancel");
        // The handler holds its own copy of the arguments, so it doesn't depend on the panel's
        // lifetime.
        closeOnTap(*this, "exchange", [args = m_args] {
            // The diamonds are checked at the tap and not when the question opens, and no request
            // is sent if the check fails.
            if (GamePlayer::instance().checkDiamond(args.cost))
                SystemManager::instance().onUseGlodChangeRequest(args.times);
        });
    }

private:
    const Args m_args;
};
REGISTER_DIALOG(GlodMutilChangePanel, "System.GlodMutilChangePanel");

}  // namespace

void GlodChangePanel::initNode() {
    need<Label>("exchanges.gain").setString(ItemUtil::formatItemCount(m_gain));
    need("exchanges.once").onTap([this] {
        const auto cost = SystemManager::instance().getGoldChangeCost();
        // With an unknown price nothing is exchanged; refresh asks the server for the count
        // instead.
        if (!cost) return refresh();
        const auto exchange = [] { SystemManager::instance().onUseGlodChangeRequest(); };
        // A free exchange skips both the diamond check and the question.
        if (*cost == 0) return exchange();
        if (!GamePlayer::instance().checkDiamond(*cost)) return;
        // The price is part of the `notips` key, so a cost of 20 gives "GlodChangePanel20" and
        // another price gives another key.
        openDialog<CostConfirmPanel>(
            {.cost = *cost,
             .desc = Serialize::format("System_GlodChangePanel_ask", ItemUtil::formatItemCount(m_gain)),
             .notips = "GlodChangePanel" + std::to_string(*cost),
             .okHandler = exchange});
    });
    need("exchanges.many").onTap([this] { exchangeMany(); });
    need("none.vip").onTap([this] { openDialog("Vip.VipPanel"); });
    refresh();
    listen(day_passed, [this] { refresh(); });
    observe(SystemManager::instance());
    observe(VipManager::instance());
}

int GlodChangePanel::getLeftTimes() const {
    // Never below 0, even if today's count exceeds the allowance.
    return std::max(getAllowance() - SystemManager::instance().getGoldChangeTimes(), 0);
}

void GlodChangePanel::refresh() {
    const auto cost = SystemManager::instance().getGoldChangeCost();
    // The price is unknown until the server has sent the number of today's exchanges.
    if (!cost) SystemManager::instance().onGetGlodChangeInfoRequest();
    // The larger button offers what is left, up to kMany: 3 left gives 3, and 9 left gives 5.
    const int left = getLeftTimes(), many = std::min(left, kMany);
    // Only a known price can mean that the exchanges are used up; until then the normal view
    // stays.
    const bool isOver = cost && left == 0;
    need("exchanges").setVisible(!isOver);
    need("none").setVisible(isOver);
    // Decides both the wording of the note and whether the button to the VIP dialog appears.
    const bool canHaveMore = PrivilegeManager::getCardLevel(Privilege::kGlodChangeTimes, getAllowance()) > 0;
    need<Label>("none.note").setString(Serialize::text(canHaveMore ? "System_GlodChangePanel_none" : "Vip_usedUp"));
    need("none.vip").setVisible(canHaveMore);
    need<Label>("exchanges.cost").setString(cost ? priceText(*cost) : "…");
    // An empty optional isn't equal to 0, so an unknown price isn't announced as free.
    need<Button>("exchanges.once")
        .setString(Serialize::text(cost == 0 ? "System_GlodChangePanel_free" : "System_GlodChangePanel_exchange"));
    // Hidden for a single remaining exchange, which the other button already covers.
    need("exchanges.many").setVisible(cost && many > 1);
    need<Button>("exchanges.many").setString(Serialize::format("System_GlodChangePanel_many", many));
    need("exchanges.limit").setVisible(cost.has_value());
    need<Label>("exchanges.limit").setString(Serialize::format("System_GlodChangePanel_limit", left, getAllowance()));
}

void GlodChangePanel::exchangeMany() {
    const int times = std::min(getLeftTimes(), kMany);
    const auto cost = SystemManager::instance().getGoldChangeCost(times);
    if (!cost) return refresh();
    // Widening `times` first makes the multiplication run in 64 bits.
    openDialog<GlodMutilChangePanel>({.times = times, .gain = int64_t{times} * m_gain, .cost = *cost});
}

// ---------------------------------------------------------------- the results

void GlodChangePanel::onUseGlodChange(const msg::msgs11314& reply) {
    constexpr float kPause = 0.6f;
    // Updates price and remaining count at once, while the results may still be playing.
    refresh();
    // The reply holds three parallel lists. The shortest sets the count, so no index goes past an
    // end.
    const int count = std::min({reply.gold_size(), reply.add_coin_size(), reply.beilv_size()});
    for (int i = 0; i < count; ++i) {
        const Result result{reply.gold(i), reply.add_coin(i), reply.beilv(i)};
        // The first result plays immediately and the others follow 0.6 seconds apart, so the third
        // starts after 1.2 seconds.
        if (i == 0)
            play(result);
        else
            setTimer(kPause * static_cast<float>(i), [this, result] { play(result); });
    }
}

void GlodChangePanel::play(const Result& result) {
    constexpr float kUntilRecord = 0.1f;
    g_scene->showReward({{ItemId::kGold, result.gold}});
    // A normal result is recorded at once. A lucky one shows its factor first, and its record
    // follows 0.1 seconds later.
    if (result.factor <= 1) return addRecord(result);
    showFactor(result.factor);
    runAction(sequence(delay(kUntilRecord), call([this, result] { addRecord(result); })));
}

void GlodChangePanel::showFactor(int factor) {
    const auto text = std::make_shared<Label>(Serialize::format("System_GlodChangePanel_lucky", factor),
                                              Label::Style{.font = Font::K, .size = 30, .color = "A2", .outline = 3});
    constexpr Vec kBeforeMoney{62, 50};
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition(kBeforeMoney);
    text->setScale(2);
    text->setOpacity(0);
    need("bank").add(text);
    // The label shrinks to normal size as it appears, rests, then rises and fades, about 0.87
    // seconds in all. It removes itself at the end, or labels would pile up in the bank node.
    text->runAction(sequence(parallel(fadeIn(0.07f), scaleTo(0.07f, 1)), delay(0.2f),
                             parallel(fadeOut(0.6f), moveBy(0.6f, {0, 80}).eased(Ease::BackOut)), removeSelf()));
}

// Makes room for the list of results. The panel only grows downwards, so the buttons don't move and the player can
// continue to tap.
void GlodChangePanel::showRecords() {
    // If this node exists, the room has already been made. Without the check the panel would grow
    // by 124 with each record.
    if (find("records.scrollNode0")) return;
    constexpr float kRecords = 124;
    const Size size = m_csNode->getContentSize();
    m_csNode->setContentSize({size.width, size.height + kRecords});
    // Growing by 124 around the centre moves the top edge up by 62, and the shift of 62 downwards
    // brings it back.
    m_csNode->setPlacement({.shift = {0, -kRecords / 2}});
}

void GlodChangePanel::addRecord(const Result& result) {
    constexpr float kScroll = 0.5f;
    const auto row = Layout::load("MenuScene/NodeUI/GoldExchangeItem");
    row->need<Label>("cost").setString(priceText(result.diamonds));
    row->need<Label>("gain").setString(ItemUtil::formatItemCount(result.gold));
    row->need("lucky").setVisible(result.factor > 1);
    row->need<TextBadge>("lucky").setString(Serialize::format("System_GlodChangePanel_lucky", result.factor));
    // Comes before pushNode, so the check in showRecords sees the list without the new row.
    showRecords();
    auto& records = need<ScrollView>("records");
    records.pushNode(row);
    // Scrolls after the row is added, so that the newest result comes into view.
    records.scrollToBottom(kScroll);
}
