/*
 * Builds the drawer with lords to invite and runs the waiting time after an invitation.
 * runOpenAni() selects the friends tab, and showTab() asks the server for the list and shows what
 * the managers hold meanwhile. When a manager reports a change, reload() filters, sorts and shows
 * the lords again. A tap in a row goes to invite(), which calls the owner's callback and starts a
 * pause for that lord. The pauses live in m_invited, not in the rows, so they outlast a reload.
 */
#include "Invite/InviteListNode.h"

#include <algorithm>

#include "Looks/PlayerPictures.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

// Leaves title at kNone and titleDesc empty, so that setModel() hides the post in the row.
InviteLord::InviteLord(const Friend& lord)
    : id(lord.getId()), name(lord.getName()), icon(lord.getIcon()), level(lord.getLevel()), isOnline(lord.isOnline()) {}

InviteLord::InviteLord(const FamilyMemberModel& member)
    : id(member.getId()),
      name(member.getName()),
      icon(member.getIcon()),
      level(member.getLevel()),
      isOnline(member.isOnline()),
      title(member.getTitle()),
      titleDesc(member.getTitleDesc()) {}

// ---------------------------------------------------------------- rows

InviteListItemView::InviteListItemView(std::function<void(int64_t)> onInvite) : m_onInvite(std::move(onInvite)) {
    fileName = "MenuScene/NodeUI/InviteListItem";
}

void InviteListItemView::initNode() {
    // Reads m_id at the time of the tap, so the button follows the lord that setModel() set last.
    need("invite").onTap([this] { m_onInvite(m_id); });
}

void InviteListItemView::setModel(const Info& info) {
    const InviteLord& lord = info.lord;
    m_id = lord.id;
    setPlayerIconNodeImage(need<Sprite>("icon"), lord.icon, lord.name);
    need<Label>("level").setString(std::to_string(lord.level));
    need<Label>("name").setString(lord.name);
    need<Label>("post").setString(lord.titleDesc);
    need("post").setVisible(!lord.titleDesc.empty());
    auto& state = need<Label>("state");
    state.setString(!info.status.empty() ? info.status
                                         : Serialize::text(lord.isOnline ? "friend_online" : "friend_offline"));
    state.setColorId(!info.status.empty() ? "A5" : lord.isOnline ? "G2" : "Gray");
    m_canCome = info.canCome();
    m_pause = info.pause;
    refresh();
}

// Shows the button, the countdown or neither. A lord who can come gets the button at 0 seconds
// left and the countdown above 0. One who can't come gets neither, even while his pause runs.
void InviteListItemView::refresh() {
    const int left = m_pause.getLeft();
    need("invite").setVisible(m_canCome && left == 0);
    need("time").setVisible(m_canCome && left > 0);
    need<Label>("time").setString(Serialize::format("invite_wait", left));
    // Each call sets up the next one, until left is 0 and the button can return.
    if (left > 0) setTimer(1, [this] { refresh(); }, "pause");
}

// ---------------------------------------------------------------- the drawer

InviteListNode::InviteListNode(Info info) : m_info(std::move(info)) { fileName = "MenuScene/NodeUI/InviteList"; }

void InviteListNode::initNode() {
    setVisible(false);
    need("mask").setTouch({.onEnded = [this](const Touch&) { runCloseAni(); }, .isScale = false});
    need("drawer").setTouch({.isScale = false});  // so that a tap between the rows doesn't close the list
    addTabButton("friend", need("drawer.friend"), [this] { return showTab(false); });
    addTabButton("family", need("drawer.family"), [this] { return showTab(true); });
}

void InviteListNode::initListener() {
    observe(FriendManager::instance());
    observe(FamilyManager::instance());
}

void InviteListNode::runOpenAni() {
    // Sets the flag before the steps below, because reload() does nothing while m_isOpen is false.
    if (std::exchange(m_isOpen, true)) return;
    // The dark mask around the list covers the whole screen, even if the parent of this node is small or scaled.
    setContentSize(Application::instance().visibleSize());
    // Makes up for the scale of the parent: if the parent is drawn at half size, this node needs
    // the scale 2 to cover the screen.
    setScale(getParent()->wayBetween({0, 0}, {1, 0}).x);
    setPosition(getParent()->convertToNodeSpace(Application::instance().visibleCenter()));
    setVisible(true);
    selectTabButton("friend");
    reload();
    Layout::play(*this, "open");
}

void InviteListNode::runCloseAni() {
    if (!std::exchange(m_isOpen, false)) return;
    // Uses the flag as it is when the animation ends. If the list has been opened again by then,
    // it stays visible.
    Layout::play(*this, "close", [this] { setVisible(m_isOpen); });
}

bool InviteListNode::showTab(bool isFamily) {
    // Refuses the tab before m_isFamily changes, so that the content stays that of the current
    // tab.
    if (isFamily && !FamilyManager::instance().hasFamily()) {
        g_scene->showTipByKey("Entrant_noFamily");
        return false;
    }
    m_isFamily = isFamily;
    // Each list has its own pause, so switching between the tabs doesn't repeat a request within
    // 10 seconds. Without a request, reload() still shows the lords that the manager already has.
    if (Pause& asked = isFamily ? m_familyAsked : m_friendsAsked; asked.getLeft() == 0) {
        asked.begin();
        if (isFamily)
            FamilyManager::instance().onGetMyFamilyInfoRequest();
        else
            FriendManager::instance().onInitFriendInfoRequest();
    }
    need<Label>("drawer.empty.text").setString(Serialize::text(isFamily ? "invite_noMembers" : "invite_noFriends"));
    need<ScrollView>("drawer.list").scrollToTop();
    reload();
    return true;
}

void InviteListNode::reload() {
    if (!m_isOpen) return;  // runOpenAni() loads the list
    std::vector<InviteListItemView::Info> rows;
    const auto add = [&](const InviteLord& lord) {
        if (m_info.onSelector && !m_info.onSelector(lord)) return;
        rows.push_back({.lord = lord,
                        .status = m_info.getStatus ? m_info.getStatus(lord) : "",
                        .pause = valueIn(m_invited, lord.id, Pause(0))});
    };
    if (!m_isFamily) {
        for (const Friend& lord : FriendManager::instance().getFriendList(FriendManager::Kind::kFriend))
            add(InviteLord(lord));
    } else if (const FamilyModel* family = FamilyManager::instance().getMyFamily()) {
        for (const FamilyMemberModel& member : family->getMemberList()) add(InviteLord(member));
    }
    std::ranges::sort(rows, m_info.onSort, &InviteListItemView::Info::lord);
    // Has to be stable to keep the order from onSort within both groups. With the default order,
    // the ids 5, 9 (offline) and 7 become 9, 7, 5 and then 7, 5, 9.
    std::ranges::stable_partition(rows, &InviteListItemView::Info::canCome);
    showRows<InviteListItemView>(need("drawer.list"), rows, [this](int64_t id) { invite(id); });
}

void InviteListNode::invite(int64_t id) {
    // Has no null check, unlike onSelector and getStatus, so the owner must set onInvite.
    m_info.onInvite(id);
    // Replaces an earlier pause of the same lord, so the wait starts anew. It must begin before
    // reload(), which copies it into the row.
    m_invited.insert_or_assign(id, Pause(kPause)).first->second.begin();
    reload();
}
