/*
 * Fills the rows for friends, requests and blocked lords from a Friend. The tap handlers are set
 * in initNode() and read m_id only when the tap comes, so setModel() can give a row to another
 * lord without new handlers. The answer buttons just send requests through FriendManager, and the
 * row keeps its look until setModel() is called again.
 */
#include "Friend/FriendItemView.h"

#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Friend/FriendManager.h"
#include "Looks/PlayerPictures.h"
#include "Match/MatchTier.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

void LordRow::setModel(const Friend& lord) {
    m_id = lord.getId();
    setPlayerIconNodeImage(need<Sprite>("icon"), lord.getIcon(), lord.getName());
    need("icon").setOpacity(lord.isOnline() ? 255 : 128);
    need<Label>("name").setString(lord.getName());
    need<Label>("level").setString("Lv." + std::to_string(lord.getLevel()));
}

// ---------------------------------------------------------------- friends

FriendItemView::FriendItemView(std::function<void(int64_t)> choose) : m_choose(std::move(choose)) {
    fileName = "MenuScene/NodeUI/FriendItem";
}

void FriendItemView::initNode() {
    need("row").onTap([this] { m_choose(m_id); });
    need("row").setCareful();
}

void FriendItemView::setModel(const Info& info) {
    // This overload hides the method of the base class, which isn't virtual, so it has to be
    // called by name. Without the call, m_id would keep its old value and a tap would choose the
    // wrong lord.
    LordRow::setModel(info.lord);
    const bool isOnline = info.lord.isOnline();
    need<ThemeBox>("row").setLook(info.isChosen ? Look::ListRowSelected : Look::ListRow);
    need<Label>("name").setColorId(isOnline ? "A0" : "Gray");
    need<Label>("level").setColorId(isOnline ? "New3" : "Gray");
    auto& state = need<Label>("state");
    state.setString(Serialize::text(isOnline ? "friend_online" : "friend_offline"));
    state.setColorId(isOnline ? "G2" : "Gray");
    refreshRedDot(need("row"), info.hasUnread);
}

// ---------------------------------------------------------------- requests and blocked lords

void FriendAnswerView::initNode() {
    // The handlers can use this reference after initNode() has returned, because it is bound to
    // the singleton and not to a local object.
    FriendManager& friends = FriendManager::instance();
    need("icon").onTap([this] { g_scene->openDialog("RoleInfoPanel", {{"id", m_id}}); });
    onDecision(need("accept"), [this, &friends] { friends.onApplyAddFriendRequest(m_id); });
    onDecision(need("refuse"), [this, &friends] { friends.onRemoveFriendRequest(m_id); });
    onDecision(need("unblock"), [this, &friends] { friends.onRemoveBlackFriendRequest(m_id); });
}

void FriendAnswerView::setModel(const Friend& lord) {
    LordRow::setModel(lord);
    need<Label>("office").setString(MatchTier::nameOf(lord.getRankLv()));
    // The block alone decides: a blocked lord who also requests friendship gets only the button to
    // unblock him.
    need("accept").setVisible(!lord.isBlackFriend());
    need("refuse").setVisible(!lord.isBlackFriend());
    need("unblock").setVisible(lord.isBlackFriend());
}
