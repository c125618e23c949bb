#pragma once

#include <string>

#include "Buildings/TerrQueue.h"
#include "RewardItem.h"
#include "proto/Building.names.h"

// Bandits who have camped at a place of the territory, or one of their chiefs with his men. They walk there first: that
// is the period of the queue, whose id is the place.
class TerrRobber : public TerrQueue {
public:
    TerrRobber(const msg::msgzeikou& record, bool isBoss);
    // True when others have taken the place.
    bool updateInfo(const msg::msgzeikou& record);

    // What the tables say of them.
    struct Kind {
        int id = 0;
        std::string name;
        int hard = 1;  // 1 to 3
        RewardList reward;
        int battleId = 0;  // the stage on whose ground they are fought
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
