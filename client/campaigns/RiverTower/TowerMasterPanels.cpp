/*
 * Fills two dialogs from the data that TowerManager already holds: one shows the holder of a seat
 * with his heroes, the other turns two lists of log records into text. Both read the data once, in
 * initNode. They neither send requests nor observe the manager, so the seats and logs must have
 * been fetched before, and an open dialog keeps showing what it found when it was opened.
 */
#include "Dialog.h"
#include "LineUp/ArenaHeroView.h"
#include "Looks/PlayerPictures.h"
#include "RiverTower/TowerManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

// Dialogs about the masters of the river tower.

// The holder of a master's seat and his line-up (塔主阵容).
class TowerMasterDetailsPanel : public Dialog {
public:
    struct Args {
        int masterId = 0;
        FIELDS(masterId);
    };
    explicit TowerMasterDetailsPanel(Args args) : m_seat(args.masterId) {
        fileName = "MenuScene/NodeUI/TowerFormationDetails";
    }

protected:
    void initNode() override;

private:
    const int m_seat;
};
REGISTER_DIALOG(TowerMasterDetailsPanel, "SingleDaily.TowerMasterDetailsPanel");

void TowerMasterDetailsPanel::initNode() {
    const GameTowerMaster* master = TowerManager::instance().getTowerData().getMaster(m_seat);
    // If getMaster returns null, an empty message takes the holder's place, so the lines below
    // need no check of their own. Its strings are empty, its numbers are 0 and it has no cards.
    const msg::msgtowermaster holder = master ? master->getHolder() : msg::msgtowermaster();
    setPlayerIconNodeImage(need<Sprite>("icon"), holder.icon(), holder.name());
    need<Label>("level").setString(std::to_string(holder.role_level()));
    need<Label>("name").setString(holder.name());
    need<Label>("seat").setString(Number::numberToWord(m_seat) + Serialize::text("SingleDaily_MasterDetails_1_c"));
    need<Label>("power").setString(Serialize::format("Arena_PlayerInfo_3", holder.power()));
    need<Label>("family").setString(Serialize::text("SingleDaily_MasterDetails_3") + "：" + holder.group_name());
    // Each of the places gets a view, even if the holder has fewer cards; the rest show a default
    // Info. The nodes count from 1 and the message from 0: with three cards, hero1 to hero3 take
    // card_list(0) to card_list(2).
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        ArenaHeroView::Info hero;
        if (pos <= holder.card_list_size()) {
            const msg::msgcardbase& card = holder.card_list(pos - 1);
            hero = {.id = card.card_id(),
                    .level = static_cast<int>(card.level()),
                    .star = static_cast<int>(card.star()),
                    .heroId = static_cast<int>(card.card_type()),
                    .awake = card.awake()};
        }
        Node& place = need("hero" + std::to_string(pos));
        auto& view = place.add(create<ArenaHeroView>(hero));
        // Fits the view to the width of its place: a view 120 wide in a place 60 wide gets the
        // scale 0.5.
        view.setScale(place.getContentSize().width / view.getContentSize().width);
        view.setPlacement({});
    }
}

// The log of the masters' seats (争夺记录): the latest changes of holders, and the player's own attacks and lost seats.
class TowerMasterLogPanel : public Dialog {
public:
    TowerMasterLogPanel() { fileName = "MenuScene/NodeUI/TowerLog"; }

protected:
    void initNode() override;
};
REGISTER_DIALOG(TowerMasterLogPanel, "SingleDaily.TowerMasterLogPanel");

static std::string word(int number) { return Serialize::text("SingleDaily_MasterLog_" + std::to_string(number)); }
// The name can come from another player, so it must be escaped.
static std::string lord(const std::string& name) { return "<New9>" + Label::escape(name) + "<New13>"; }
// Unlike lord(), this doesn't go back to <New13>, so it belongs at the end of a line. The next
// line begins with time(), which sets <New13> again.
static std::string seat(int id) { return "<New7>" + std::to_string(id) + word(3); }
static std::string time(int64_t when) { return "<New13>" + formatDate("m-d H:M ", when); }

static std::string lineOf(const msg::msgtowermasterlog& log) {
    const std::string who = time(log.time()) + lord(log.newmaster_name());
    // A record without an old master gets a shorter sentence with the new master alone, so no
    // empty name appears in the text.
    return (log.oldmaster_name().empty() ? who + word(9) : who + word(1) + lord(log.oldmaster_name()) + word(2)) +
           seat(log.level());
}

static std::string lineOf(const msg::msgtowermasterrolelog& log) {
    constexpr int kTaken = 1, kFailed = 2, kLost = 3;
    const std::string when = time(log.time()), who = lord(log.master_name()) + " ";
    switch (log.state()) {
        case kTaken: return when + word(4) + who + word(7) + seat(log.level());
        // A failed attack is logged without the seat.
        case kFailed: return when + word(4) + who + word(6);
        case kLost: return when + word(5) + who + word(8) + seat(log.level());
        // For an unknown state the text is empty, but the caller still adds its line break, so a
        // blank line remains in the log.
        default: return "";
    }
}

void TowerMasterLogPanel::initNode() {
    // Serves both logs: the type of the record selects the matching lineOf. The whole log becomes
    // one string with a line break after each record, and the node `none` appears only when there
    // are no records.
    const auto show = [this](const char* list, const char* none, const auto& logs) {
        std::string text;
        for (const auto& log : logs) text += lineOf(log) + "\n";
        resetScoolSize(need<ScrollView>(list), text);
        need(none).setVisible(logs.empty());
    };
    const GameTowerData& tower = TowerManager::instance().getTowerData();
    show("scrollView1", "none1", tower.masterLog);
    show("scrollView2", "none2", tower.roleLog);
}
