/*
 * Shows friends, requests or blocked lords in one dialog, depending on m_kind. A tab callback runs
 * show(), which stores the kind and calls refresh(). That copies the list from the FriendManager
 * and fills either the friends' half or the half that the other two tabs share. On the friends
 * tab, refreshChosen() settles who is selected before the rows are built. The event
 * friend_waits_changed also leads to refresh(), so m_chosen and m_place carry the selection over
 * from one list to the next.
 */
#include "Friend/FriendPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <ranges>

#include "Chat/ChatView.h"
#include "Friend/FriendItemView.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"
#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(FriendPanel, "Friend.FriendPanel");

using Kind = FriendManager::Kind;

// Reads m_args, because args has already been moved from. This needs m_args to be declared before
// m_chosen. The id 0 means that nobody is selected yet.
FriendPanel::FriendPanel(Args args) : m_args(std::move(args)), m_chosen(m_args.defaultFriendId) {
    fileName = "MenuScene/NodeUI/FriendPanel";
}

void FriendPanel::initNode() {
    // Must exist before a tab is selected, because refreshChosen() uses m_talk without a null
    // check.
    m_talk = &need("friends.chosen.talk").add(create<ChatView>());
    need("friends.chosen.look").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_chosen}}); });
    need("friends.chosen.remove").onTap([this] { askToRemove(); });
    addTabButton("friend", need("tab1"), [this] { return show(Kind::kFriend); });
    addTabButton("apply", need("tab2"), [this] { return show(Kind::kApplying); });
    addTabButton("black", need("tab3"), [this] { return show(Kind::kBlack); });
    const bool isKnown = m_args.tabIndex == "apply" || m_args.tabIndex == "black";
    selectTabButton(isKnown ? m_args.tabIndex : "friend");
    listen(friend_waits_changed, [this] { refresh(); });
    FriendManager::instance().onInitFriendInfoRequest();  // updates who is online
}

bool FriendPanel::show(Kind kind) {
    m_kind = kind;
    need<ScrollView>("others.tray.list").scrollToTop();
    refresh();
    return true;
}

void FriendPanel::refresh() {
    const bool isFriends = m_kind == Kind::kFriend;
    m_lords = FriendManager::instance().getFriendList(m_kind);
    need("friends").setVisible(isFriends);
    need("others").setVisible(!isFriends);
    const bool isBlack = m_kind == Kind::kBlack;
    need<Label>("others.empty.text").setString(Serialize::text(isBlack ? "friend_noBlocked" : "friend_noRequests"));
    need<Label>("others.empty.note")
        .setString(Serialize::text(isBlack ? "friend_noBlockedNote" : "friend_noRequestsNote"));
    // Leaves the selection as it is and marks no lines as read while the conversation is hidden.
    if (!isFriends) return void(showRows<FriendAnswerView>(need("others.tray.list"), m_lords));
    // Comes before the rows, because it can change m_chosen and marks the friend's lines as read.
    // infoOf looks at both when showRows() goes through the view.
    refreshChosen();
    const auto infoOf = [this](const Friend& lord) {
        return FriendItemView::Info{.lord = lord,
                                    .isChosen = lord.getId() == m_chosen,
                                    .hasUnread = FriendManager::instance().hasUnread(lord.getId())};
    };
    showRows<FriendItemView>(need("friends.tray.list"), m_lords | std::views::transform(infoOf),
                             [this](int64_t id) { choose(id); });
}

// Shows the selected friend and the conversation with him. If none is selected yet, selects a friend with unread lines,
// or else the first one. If the player has removed the selected friend, selects the friend who takes his place. If the
// selected friend isn't in the list for another reason, hides the conversation until the player selects somebody.
// Otherwise, the next friend would get the line that the player is writing.
void FriendPanel::refreshChosen() {
    auto chosen = std::ranges::find(m_lords, m_chosen, &Friend::getId);
    if (m_chosen == 0) {
        chosen = std::ranges::find_if(
            m_lords, [](const Friend& lord) { return FriendManager::instance().hasUnread(lord.getId()); });
    }
    // If nobody was selected before, m_place is still 0, which gives the first friend. After a
    // removal it is the old index, limited to the new list: if the last of three friends goes,
    // min(2, 2 - 1) selects index 1.
    if (chosen == m_lords.end() && (m_chosen == 0 || m_isRemoving) && !m_lords.empty())
        chosen = m_lords.begin() + std::min(m_place, std::ssize(m_lords) - 1);
    Node& side = need("friends.chosen");
    side.setVisible(chosen != m_lords.end());
    if (!side.isVisible()) return Application::instance().input().forget(m_talk->need("input"));
    m_isRemoving = false;
    m_place = chosen - m_lords.begin();
    m_chosen = chosen->getId();
    side.need<Label>("name").setString(chosen->getName());
    side.need<Label>("level").setString("Lv." + std::to_string(chosen->getLevel()));
    m_talk->setChannel(ChatChannelType::kPrivate, m_chosen);
    FriendManager::instance().setRead(m_chosen);
}

void FriendPanel::choose(int64_t id) {
    m_chosen = id;
    refresh();
}

void FriendPanel::askToRemove() {
    const Friend* lord = FriendManager::instance().getFriend(m_chosen);
    if (!lord) return;
    // The handler keeps the id from the moment of the question, so a later change of m_chosen
    // can't redirect the removal to another friend.
    openDialog<ConfirmPanel>(
        {.text = Serialize::format("friend_askRemove", lord->getName()), .okHandler = [this, id = m_chosen] {
             m_isRemoving = true;
             FriendManager::instance().onRemoveFriendRequest(id);
         }});
}
