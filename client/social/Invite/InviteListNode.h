#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Base/Pause.h"
#include "Friend/FriendManager.h"
#include "Legion/FamilyManager.h"
#include "NodeUI.h"
#include "NodeView.h"

// Somebody who may be invited.
struct InviteLord {
    explicit InviteLord(const Friend& lord);
    explicit InviteLord(const FamilyMemberModel& member);

    int64_t id = 0;
    std::string name;
    int icon = 0, level = 0;
    bool isOnline = false;
    FamilyTitle title = FamilyTitle::kNone;  // in the player's legion; friends are listed without
    std::string titleDesc;
};

class InviteListItemView : public NodeView {
public:
    struct Info {
        InviteLord lord;
        std::string status;  // why he can't come, in place of everything else: "队伍中"
        Pause pause{0};      // until he can be asked again
        bool canCome() const { return status.empty() && lord.isOnline; }
    };
    explicit InviteListItemView(std::function<void(int64_t id)> onInvite);
    void setModel(const Info& info);

protected:
    void initData() override;

private:
    void refresh();

    std::function<void(int64_t)> m_onInvite;
    int64_t m_id = 0;
    bool m_canCome = false;
    Pause m_pause{0};
};

// The drawer from which the leader of a team asks friends and comrades along. It comes in from the right over the whole
// screen; a tap beside it sends it away.
//
//   m_invites = &add(create<InviteListNode>(InviteListNode::Info{.onInvite = [](int64_t id) { ask(id); }}));
//   need("invite").onTap([this] { m_invites->runOpenAni(); });
class InviteListNode : public NodeUI, public FriendObserver, public FamilyObserver {
public:
    struct Info {
        std::function<void(int64_t id)> onInvite;
        std::function<bool(const InviteLord&)> onSelector;  // who is listed
        // Whether the first stands before the second, among those who can come and among the others; without it
        // players stand before those of the computer.
        std::function<bool(const InviteLord&, const InviteLord&)> onSort =
            [](const InviteLord& a, const InviteLord& b) { return a.id > b.id; };
        std::function<std::string(const InviteLord&)> getStatus;  // InviteListItemView::Info::status
    };
    explicit InviteListNode(Info info);

    void runOpenAni();
    void reload();

    void onFriendListChange() override { reload(); }
    void onMyFamilyChange() override { reload(); }

protected:
    void initNode() override;
    void initListener() override;

private:
    void runCloseAni();
    bool showTab(bool isFamily);
    void invite(int64_t id);

    static constexpr double kPause = 10;  // seconds, between two questions to the server and to the same lord

    const Info m_info;
    bool m_isOpen = false, m_isFamily = false;
    std::map<int64_t, Pause> m_invited;
    Pause m_friendsAsked{kPause}, m_familyAsked{kPause};
};
