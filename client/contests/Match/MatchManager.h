#pragma once

#include <map>
#include <memory>
#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "EventDispatcher.h"

namespace msg {
class msgmapresult;
class msgs11200;
}  // namespace msg

// The highest tier that the player ever held has risen; with the one before it.
inline constexpr Event<int> rank_level_history_change{"rank_level_history_change"};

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
    int getRankLv() const;              // the player's tier, 0 before the server has told it
    std::string getRankName() const;    // of the player's tier
    int getMaxRankLvInHistory() const;  // the highest that he ever held, 0 before the server has told it
    int getHeroResetOpenRankLv() const;
    // Whether the war of kings leaves him free for it. If not, he hears why.
    bool checkKingWar() const;
    // How matches ended, by their maps; the player record enters them.
    std::map<int64_t, std::shared_ptr<const msg::msgmapresult>>& getBattleReports() { return m_battleReports; }
    // Tells of the war boxes of a battle, once.
    void showBattleEndReward() {}

private:
    void onGetMatchInfoReply(const msg::msgs11200& reply);
    int m_rankLv = 0, m_maxRankLvInHistory = 0;
    std::map<int64_t, std::shared_ptr<const msg::msgmapresult>> m_battleReports;
};
