/*
 * Lists the lords with their ties and lets the player send, withdraw and answer requests. The
 * panel rebuilds its rows whenever roles change or the fighting starts. A row remembers only the
 * lord's id; apply() and answer() look up both roles again at the tap. They change nothing locally
 * but send a request through WorldMapManager after a confirmation, and the row follows when the
 * roles change.
 */
#include "World/ForeignRelationPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Elements/Marks.h"
#include "Login/LoginManager.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ForeignRelationPanel, "Foreign.ForeignRelationPanel");

using enum MatchRelationType;

namespace {

// canAsk() and refreshTies() both rely on this limit. If they used different ones, a row could
// offer buttons that canAsk() then hides.
constexpr size_t kMaxVassals = 2;

// The requests that a player can send to a lord. `question` is the number of the text that asks for confirmation before
// the request is withdrawn. The next number is the question before it is sent.
constexpr struct {
    const char* button;
    MatchRelationType tie;
    // Each row needs two consecutive numbers, so the values go up in twos: for kJun, 7 asks about
    // withdrawing and 8 about sending.
    int question;
} kTies[]{{"monarchbutton", kJun, 7}, {"vassalbutton", kChen, 9}, {"leaguebutton", kAlly, 11}};

std::string textOf(int number, const std::string& name) {
    return Serialize::format("foreign_ForeignView_" + std::to_string(number), name);
}

// An alliance can be made at any time, the other two ties only during the protection time.
bool isInTime(MatchRelationType tie) { return tie == kAlly || WorldMapManager::instance().isInProtected(); }

bool canAsk(const WorldRole& own, const WorldRole& lord, MatchRelationType tie) {
    const auto asked = [&own](MatchRelationType what) {
        // The requests are stored by lord, with the tie as the value, so this counts how many
        // lords have been asked for the same tie.
        return static_cast<size_t>(std::ranges::count(own.sent, what, [](const auto& sent) { return sent.second; }));
    };
    if (lord.isOut() || !isInTime(tie)) return false;
    const bool isFree = own.identity == kSingle, isLordFree = lord.identity == kSingle;
    switch (tie) {
        case kJun:
            // To get a lord, the player must be free and have no open request at all. The other
            // must be free himself or a lord with a place left.
            return own.sent.empty() && isFree && (isLordFree || lord.identity == kJun) &&
                   lord.colleagues.size() < kMaxVassals;
        case kChen:
            // Open requests to vassals use up places as well. With one vassal and one open
            // request, 1 + 1 reaches the limit of 2 and no further one can be sent; with one
            // vassal alone, there is still a place.
            return asked(kJun) + asked(kAlly) == 0 && asked(kChen) + own.colleagues.size() < kMaxVassals &&
                   (isFree || own.identity == kJun) && isLordFree;
        default: return own.sent.empty() && isFree && isLordFree;
    }
}

}  // namespace

// ---------------------------------------------------------------- the dialog

void ForeignRelationPanel::initNode() {
    need("surrenderbutton").onTap([] {
        g_scene->openDialog<ConfirmPanel>({.text = Serialize::text("foreign_RelationPanel_1"),
                                           .okHandler = [] { WorldMapManager::instance().onSurrenderRequest(); }});
    });
    HelpTips::explainOnTap(need("help"), Serialize::text("Diplomatic_help_tips"));
    observe(WorldMapManager::instance());
    refresh();
}

void ForeignRelationPanel::refresh() {
    showRows<ForeignView>(need("tray.diplomaticitem"), WorldMapManager::instance().getRoles());
}

// ---------------------------------------------------------------- a row

void ForeignView::initNode() {
    // The handlers read the lord's id at the tap, so they can be set once here and stay right when
    // setModel() gives the row another lord.
    for (const auto& row : kTies) need(row.button).onTap([this, tie = row.tie] { apply(tie); });
    need("getletter").onTap([this] { answer(); });
    need("icon").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_id}}); });
}

void ForeignView::setModel(const WorldRole& role) {
    m_id = role.id;
    const bool isOwn = m_id == GamePlayer::instance().getPlayerID();
    setPlayerIconNodeImage(need<Sprite>("icon"), role.icon, role.name);
    setPlayerEffectNodeTo(need("icon"), role.effect);
    need<Label>("name").setString(role.name);
    need<Label>("name").setColorId(isOwn ? "G2" : "A0");
    need<Label>("level").setString(Serialize::format("foreign_ForeignView_1_c", role.level));
    need<Label>("city").setString(Serialize::format("foreign_ForeignView_2", role.citys.size()));
    need<Label>("family").setString(role.groupName.empty() ? Serialize::text("Arena_PlayerInfo_1") : role.groupName);
    need<Label>("officer").setString(MatchTier::nameOf(role.rankLv));
    need<Label>("qufu").setString(LoginManager::instance().getServerAreaName(role.serverId, true));
    // The own row shows what the player is himself, the other rows what the lord is to him.
    const MatchRelationType tie = isOwn ? role.identity : role.relation;
    auto& mark = need<TextBadge>("mark");
    mark.setVisible(tie != kSingle);
    mark.setString(Serialize::text(tie == kJun ? "foreign_lord" : tie == kAlly ? "foreign_ally" : "foreign_vassal"));
    refreshTies(role);
}

// Brings the row into one of four states: a letter to answer, the existing ties, the request
// buttons, or nothing. Everything is hidden first, so the branches only need to show what belongs
// to them, even if the row had another state before.
void ForeignView::refreshTies(const WorldRole& role) {
    Node &letter = need("getletter"), &bonds = need("relationship");
    letter.setVisible(false);
    bonds.setVisible(false);
    for (const auto& row : kTies) need(row.button).setVisible(false);
    const WorldRole* own = WorldMapManager::instance().getMainRole();
    if (!own) return;

    const bool isKingWar = GamePlayer::instance().isInKingMap();
    // Here kSingle means that there is no request between the two in that direction.
    const MatchRelationType asked = valueIn(own->received, role.id), sent = valueIn(own->sent, role.id);
    // A lord with a place left is still of interest to a free player, so his row shows the buttons
    // and not his vassals. With 1 vassal he has room, with 2 he has not.
    const bool hasRoom = role.identity == kJun && role.colleagues.size() < kMaxVassals && own->identity == kSingle;
    // A letter from this lord goes before everything else. In the king's war the row then stays
    // empty, because the letter is hidden and no other branch runs.
    if (asked != kSingle) {
        letter.setVisible(!isKingWar);
        letter.need<Label>("lettername")
            .setString(Serialize::text(asked == kJun    ? "foreign_letterLord"
                                       : asked == kChen ? "foreign_letterVassal"
                                                        : "foreign_letterAlly"));
    } else if (sent == kSingle && role.identity != kSingle && !hasRoom) {
        // The player's own row also ends here once he has a tie, since hasRoom requires him to be
        // free.
        bonds.setVisible(true);
        showTies(role);
    } else if (!isKingWar && role.id != own->id && role.relation == kSingle) {
        for (const auto& row : kTies) {
            auto& button = need<Button>(row.button);
            // With an open request to this lord, only the button of that tie remains, and it now
            // withdraws. After asking for an alliance, for example, just "leaguebutton" is
            // visible.
            button.setVisible(sent == kSingle ? canAsk(*own, role, row.tie) : sent == row.tie);
            button.setKind(sent == kSingle ? Button::Kind::Secondary : Button::Kind::Quiet);
            button.setString(Serialize::text(sent != kSingle    ? "foreign_withdraw"
                                             : row.tie == kJun  ? "foreign_askLord"
                                             : row.tie == kChen ? "foreign_askVassal"
                                                                : "foreign_askAlly"));
        }
    }
}

void ForeignView::showTies(const WorldRole& role) {
    const bool isLord = role.identity == kJun, isAlly = role.identity == kAlly;
    std::string names;
    // A lord lists all his vassals, an ally his one partner and a vassal his master. The single id
    // is put into a vector so that one loop serves all three.
    for (const int64_t id : isLord ? role.colleagues : std::vector{isAlly ? role.ally : role.master}) {
        const WorldRole* other = WorldMapManager::instance().getRole(id);
        // Lords who are not on the map are left out. The line break goes before each name but the
        // first, so the text has no empty line at its end.
        if (other) names += (names.empty() ? "" : "\n") + other->name;
    }
    need<Label>("relationship.caption")
        .setString(Serialize::text(isLord   ? "foreign_ForeignView_4"
                                   : isAlly ? "foreign_ForeignView_5"
                                            : "foreign_ForeignView_3"));
    need<Label>("relationship.text").setString(names);
}

void ForeignView::apply(MatchRelationType tie) {
    const WorldMapManager& map = WorldMapManager::instance();
    const WorldRole *own = map.getMainRole(), *lord = map.getRole(m_id);
    // The search always finds a row, because initNode() passes only ties from this table. A new
    // caller has to keep to that, as the result is used without a check.
    const auto row = std::ranges::find(kTies, tie, [](const auto& one) { return one.tie; });
    if (!own || !lord) return;
    // The same button sends and withdraws. The stored request decides which, not the caption,
    // which may be older.
    if (valueIn(own->sent, m_id) == tie) {
        g_scene->openDialog<ConfirmPanel>({
            .text = textOf(row->question, lord->name),
            .okHandler = [id = m_id] { WorldMapManager::instance().onReleationApplyRequest(id, kSingle); },
        });
        return;
    }
    g_scene->openDialog<ConfirmPanel>({
        .text = textOf(row->question + 1, lord->name),
        .okHandler =
            [id = m_id, tie] {
                // The protection can run out while the question is open, so the time is checked at
                // the confirmation and not before.
                if (isInTime(tie))
                    WorldMapManager::instance().onReleationApplyRequest(id, tie);
                else
                    g_scene->showTipByKey("foreign_ForeignView_6_c");
            },
    });
}

void ForeignView::answer() {
    const WorldMapManager& map = WorldMapManager::instance();
    const WorldRole *own = map.getMainRole(), *lord = map.getRole(m_id);
    const MatchRelationType tie = own ? valueIn(own->received, m_id) : kSingle;
    // The letter may have been withdrawn since the row was drawn. Then there is nothing to answer.
    if (tie == kSingle || !lord) return;
    const int question = tie == kChen ? 13 : tie == kJun ? 14 : 15;
    auto& panel = g_scene->openDialog<ConfirmPanel>(
        {.text = textOf(question, lord->name),
         .okHandler =
             [id = m_id, tie] {
                 // Accepting depends on the time, like sending. Refusing does not, so a late
                 // letter can still be turned down.
                 if (isInTime(tie))
                     WorldMapManager::instance().onRelationResponseRequest(id, true);
                 else
                     g_scene->showTipByKey("foreign_ForeignView_6_c");
             },
         .cancelHandler = [id = m_id] { WorldMapManager::instance().onRelationResponseRequest(id, false); }});
    // Both buttons send an answer here, one true and one false, so they get captions of their own.
    panel.setBtnString(Serialize::text("foreign_ForeignView_16"), Serialize::text("foreign_ForeignView_17"));
    closeOnTap(panel, "close");
}
