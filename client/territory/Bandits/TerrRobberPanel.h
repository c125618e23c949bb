#pragma once

#include "Bandits/TerritoryManager.h"
#include "Dialog.h"

// Shows a group of bandits in the territory: the reward for a victory, and the button for the fight (讨伐).
class TerrRobberPanel : public Dialog, public TerritoryObserver {
public:
    struct Args {
        int posId = 0;
    };
    explicit TerrRobberPanel(Args args) : TerrRobberPanel(args, false) {}
    static void openLineUp(DialogOwner& owner, int posId);  // opens the line-up, from which the player starts the fight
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

    // True if the player has defeated the bandits but hasn't seen the result yet. Always false for a chief, because his
    // fights are team fights, which WarfareManager handles.
    bool isWon() const { return !m_isBoss && TerritoryManager::instance().isWonFight(m_posId); }

    const bool m_isBoss;
};

// The same dialog for a bandit chief, whom several players can fight together.
class TerrBossRobberPanel : public TerrRobberPanel, public WarfareObserver {
public:
    explicit TerrBossRobberPanel(Args args) : TerrRobberPanel(args, true) {}
    // Called when the server has decided the team's fight against a chief or a beast. After a fight against the chief
    // at this place, the dialog closes, because the home screen shows the fight only when no dialog is open.
    void onExitAnimalTeam(const WarfareTeam& team, bool) override {
        if (team.getBossPosId() == m_posId) close();
    }

protected:
    void initNode() override;
    void fight() override;
};
