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

// A friend or a member of the player's legion, as the invitation list shows him.
struct InviteLord {
    explicit InviteLord(const Friend& lord);
    explicit InviteLord(const FamilyMemberModel& member);

    int64_t id = 0;
    std::string name;
    int icon = 0, level = 0;
    bool isOnline = false;
    FamilyTitle title = FamilyTitle::kNone;  // his post in the player's legion; kNone in the list of friends
    std::string titleDesc;
};

class InviteListItemView : public NodeView {
public:
    struct Info {
        InviteLord lord;
        std::string status;  // why he can't be invited, for example "队伍中"; replaces "在线" or "离线"
        Pause pause{0};      // time until he can be invited again
        int64_t getId() const { return lord.id; }
        bool canCome() const { return status.empty() && lord.isOnline; }
    };
    explicit InviteListItemView(std::function<void(int64_t id)> onInvite);
    void setModel(const Info& info);

protected:
    void initNode() override;

private:
    void refresh();

    std::function<void(int64_t)> m_onInvite;
    int64_t m_id = 0;
    bool m_canCome = false;
    Pause m_pause{0};
};

// A list from which the player invites friends and members of his legion, for example to his team. It slides in from
// the right. A tap beside the list closes it.
//
//   m_invites = &add(create<InviteListNode>(InviteListNode::Info{.onInvite = [](int64_t id) { ask(id); }}));
//   need("invite").onTap([this] { m_invites->runOpenAni(); });
class InviteListNode : public NodeUI, public FriendObserver, public FamilyObserver {
public:
    struct Info {
        std::function<void(int64_t id)> onInvite;
        std::function<bool(const InviteLord&)> onSelector;  // returns true if the lord is listed; null: all are
        // Returns true if the first lord comes before the second. Lords who are offline or have a status always come
        // last. By default, players come before computer-controlled lords, because their ids are higher.
        std::function<bool(const InviteLord&, const InviteLord&)> onSort =
            [](const InviteLord& a, const InviteLord& b) { return a.id > b.id; };
        std::function<std::string(const InviteLord&)> getStatus;  // returns the status, see InviteListItemView::Info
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

    // Seconds between two requests for the same list, and between two invitations of the same lord.
    static constexpr double kPause = 10;

    const Info m_info;
    bool m_isOpen = false, m_isFamily = false;
    std::map<int64_t, Pause> m_invited;
    Pause m_friendsAsked{kPause}, m_familyAsked{kPause};
};
