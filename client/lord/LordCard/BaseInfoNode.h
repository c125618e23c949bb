#pragma once

#include "Friend/FriendManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "proto/Friend.pb.h"

// The first page of a lord's card (君主信息): name, legion and results in ranked matches. For the player's own lord, it
// also shows his experience and his looks, for other lords their heroes.
class BaseInfoNode : public NodeView, public PlayerObserver, public FriendObserver {
public:
    explicit BaseInfoNode(const msg::msgs10907& card);
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t old, int64_t value) override;
    void onFriendListChange() override { refreshRelationBtn(); }

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void takeNpc();
    void refresh();
    void initButtons();
    void showMatches();
    void showExperience();
    void showLooks();
    void showHeroes();
    void refreshRelationBtn();
    void befriend();

    msg::msgfrienddetail m_detail;
    const msg::msgrolegroup m_group;
    const bool m_isOwn;
};
