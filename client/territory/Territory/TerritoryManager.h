/*
 * Keeps the bandits and their chiefs in two maps, which a server reply refills before observers
 * hear of it. Readers get references to the maps themselves, so their entries change with the next
 * reply.
 */
#pragma once

#include <map>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

namespace msg {
class msgs11515;
}

// Bandits who have camped in the territory.
struct TerrRobber {
    int id = 0;  // of their place
    int robberId = 0;
    bool isBoss = false;
};

struct TerritoryObserver {
    virtual void onGetRobbersInfo() {}

protected:
    // Protected and not virtual: nobody can delete an observer through this base.
    ~TerritoryObserver() = default;
};

class TerritoryManager : public BaseModel<TerritoryObserver>, public Singleton<TerritoryManager> {
public:
    TerritoryManager();
    // By place.
    const std::map<int, TerrRobber>& getAllRobbers() const { return m_robbers; }
    const std::map<int, TerrRobber>& getAllBossRobbers() const { return m_bossRobbers; }

private:
    void onGetRobbersReply(const msg::msgs11515& reply);
    std::map<int, TerrRobber> m_robbers, m_bossRobbers;
};
