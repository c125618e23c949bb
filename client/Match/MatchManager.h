#pragma once

#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct MatchObserver {
    virtual void onMatchRankLvChanged(int /*old*/, int /*now*/) {}

protected:
    ~MatchObserver() = default;
};

// The ranked match.
class MatchManager : public BaseModel<MatchObserver>, public Singleton<MatchManager> {
public:
    MatchManager();
    void onGetMatchInfoRequest();
    std::string getRankName() const;  // of the player's tier
    // Tells of the war boxes of a battle, once.
    void showBattleEndReward() {}
};
