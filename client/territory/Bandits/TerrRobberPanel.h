#pragma once

#include "Bandits/TerritoryManager.h"
#include "Dialog.h"

// Bandits at a place of the territory: what a victory brings, and the way to the fight.
class TerrRobberPanel : public Dialog, public TerritoryObserver {
public:
    struct Args {
        int posId = 0;
    };
    explicit TerrRobberPanel(Args args) : TerrRobberPanel(args, false) {}
    static void openLineUp(DialogOwner& owner, int posId);  // which begins the fight
    void onGetRobbersInfo(bool hasNew) override;

protected:
    TerrRobberPanel(Args args, bool isBoss);
    void initNode() override;
    void onOpen() override;
    virtual void fight();

    const int m_posId;

private:
    void refresh();
    const TerrRobber* getRobber() const { return TerritoryManager::instance().getRobberBy(m_posId, m_isBoss); }

    // Beaten, though the player hasn't seen it yet. What befalls a chief is told elsewhere.
    bool isWon() const { return !m_isBoss && TerritoryManager::instance().isWonFight(m_posId); }

    const bool m_isBoss;
};

// The same for their chief, whom players fight together.
class TerrBossRobberPanel : public TerrRobberPanel, public WarfareObserver {
public:
    explicit TerrBossRobberPanel(Args args) : TerrRobberPanel(args, true) {}
    // He is being fought: what comes of it is shown once nothing else is open.
    void onExitAnimalTeam(const WarfareTeam& team, bool) override {
        if (team.getBossPosId() == m_posId) close();
    }

protected:
    void initNode() override;
    void fight() override;
};
