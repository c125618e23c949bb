#pragma once

#include "Dialog.h"
#include "DrillGround/TeamWarRoleView.h"
#include "DrillGround/WarfareManager.h"

// A page of a tower on which the lord fights for a floor, alone or beside another one who comes into his room.
class TowerRoomPanel : public Dialog, public WarfareObserver {
public:
    // `opensLineUp`: that lies over the page at once.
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
    // Shows who sits in the room. Until the server has one, the player sits in one that only he knows.
    const WarfareTeam& showSeats();
    // On whose floor he fights who came into somebody else's room; empty for who has his own.
    std::string getHelpNote() const;
    void openLineUp();
    LineUp needLineUp();  // who has none yet is told so, and led there

private:
    const TeamType m_type;
    const bool m_opensLineUp;
    std::vector<TeamWarRoleView*> m_seats;
};
