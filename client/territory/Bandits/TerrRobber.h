#pragma once

#include <string>

#include "Buildings/TerrQueue.h"
#include "RewardItem.h"
#include "proto/Building.names.h"

// A group of bandits (贼寇) at a place of the territory, or a bandit chief with his men. getId() returns the number of
// the place.
class TerrRobber : public TerrQueue {
public:
    TerrRobber(const msg::msgzeikou& record, bool isBoss);
    // Returns true if the record describes a new group at this place.
    bool updateInfo(const msg::msgzeikou& record);

    // The kind of the bandits, which decides their name, difficulty and reward.
    struct Kind {
        int id = 0;
        std::string name;
        int hard = 1;  // difficulty, 1 to 3
        RewardList reward;
        int battleId = 0;  // the stage whose background the fight uses
    };
    const Kind& getKind() const { return m_kind; }
    bool isBoss() const { return m_isBoss; }
    std::string getHardDesc() const;

    bool isEmpty() const override { return false; }
    void removeAllObjects() override {}
    bool needBuy() const override { return false; }

private:
    const bool m_isBoss;
    Kind m_kind;
};
