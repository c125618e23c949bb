#pragma once

#include "Dialog.h"
#include "DrillGround/TeamWarRoleView.h"
#include "DrillGround/WarfareManager.h"

// Base class of the dialogs in which the player fights for a floor of a tower, alone or in a room with another lord.
class TowerRoomPanel : public Dialog, public WarfareObserver {
public:
    // If `opensLineUp` is true, the line-up opens together with the dialog.
    TowerRoomPanel(TeamType type, bool opensLineUp) : m_type(type), m_opensLineUp(opensLineUp) {}

    void onWarEmbattleHeros(TeamType type, bool) override {
        if (type == m_type) refresh();
    }
    void onGetMyTeamInfo(TeamType type) override {
        if (type == m_type) refresh();
    }
    void onTeamAttrChange() override { refresh(); }
    void onFightStateChange() override { refresh(); }
    void onExitTowerTeam(TeamType type, const WarfareRole& who, bool isMe) override;
    void onExitInfo(int64_t) override { WarfareManager::instance().loadCacheBattle(m_type); }

protected:
    void onOpen() override;
    virtual void refresh() = 0;
    virtual void invite() = 0;
    virtual std::string getFloorName() const = 0;
    virtual void saveLineUp(const LineUp& lineUp) = 0;

    template <class... Layout>
    void addSeat(Node& place, Layout... layout) {
        m_seats.push_back(&place.add(create<TeamWarRoleView>([this] { invite(); }, layout...)));
        m_seats.back()->setPlacement({});
    }
    // Shows the members of the room and returns it. If the player isn't in a room, this creates one that exists only in
    // this client.
    const WarfareTeam& showSeats();
    // If the player is in somebody else's room, returns a text with the floor for which they fight, otherwise an empty
    // text.
    std::string getHelpNote() const;
    void openLineUp();
    LineUp needLineUp();  // if the line-up is empty, also shows a tip and opens the line-up

private:
    const TeamType m_type;
    const bool m_opensLineUp;
    std::vector<TeamWarRoleView*> m_seats;
};
