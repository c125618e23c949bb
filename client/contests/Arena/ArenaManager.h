#pragma once

#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Competitive.names.h"

struct ArenaObserver {
    virtual void onGetArenaPlayerInfo() {}  // who is first

protected:
    ~ArenaObserver() = default;
};

// The arena with one line-up.
class ArenaManager : public BaseModel<ArenaObserver>, public Singleton<ArenaManager> {
public:
    ArenaManager();
    void onGetFristRankRoleRequest();
    bool isArenaOpened(bool warns = false) const;  // `warns`: the player is told what it takes
    int getRankIndex() const { return 0; }         // the player's place; 0: none yet
    const std::string& getFirstPlayerName() const { return m_firstPlayerName; }  // "" before the server has told it

private:
    void onGetFristRankRoleReply(const msg::msgs12212& reply);
    std::string m_firstPlayerName;
};
