#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Rank.pb.h"
#include "shared/contests/RankType.h"

// The rows of a ranking that have already been loaded, from the first place.
struct RankBoard {
    RankType type = RankType::Office;
    bool isAll = true;  // true: all servers; false: only the player's server
    std::vector<msg::msgrankrank> rows;
    int selfRank = 0;                         // rank of the player or of his legion; 0: none
    std::optional<msg::msgrankrank> selfRow;  // the player's or his legion's row; empty if none is loaded
    bool isComplete = false;
};

struct RankObserver {
    virtual void onGetRankInfo(const RankBoard&) {}
    virtual void onGetRankListInfo(const msg::msgs11600&) {}

protected:
    ~RankObserver() = default;
};

inline constexpr Event<msg::msgs11600> throne_rank_info{"throne_rank_info"};

// Loads the rankings of lords and legions:
//
//   observe(RankManager::instance());
//   RankManager::instance().onGetRankInfoRequest(RankType::Family, false);  // the reply calls onGetRankInfo()
class RankManager : public BaseModel<RankObserver>, public Singleton<RankManager> {
public:
    RankManager();

    // Empty until the first rows have been loaded.
    const RankBoard& getBoard(RankType type, bool isAll);
    // Requests the next ten rows. Does nothing if a request is running or if the ranking is complete.
    void onGetRankInfoRequest(RankType type, bool isAll);
    // Requests the lords with the highest offices. The manager doesn't store the reply.
    void onGetRankListRequest(bool isAll);  // the reply calls onGetRankListInfo()
    // Requests the lords with the highest offices of the player's server; the reply sends throne_rank_info.
    void onThroneRankRequest();
    // Deletes the loaded rows, so that the next view loads current ones.
    void clearInfo();

private:
    enum class Asker {
        kPage,
        kSelf,
        kList,
        kThrone
    };
    struct Ask {
        Asker asker;
        RankType type;
        bool isAll;
        int serverId, first;
    };
    void ask(Asker asker, RankType type, bool isAll, int first, int last);
    void onGetRankInfoReply(const msg::msgs11600& reply);
    void addPage(RankBoard& board, const msg::msgs11600& reply);

    std::map<std::pair<RankType, bool>, RankBoard> m_boards;
    std::deque<Ask> m_asks;  // requests without a reply yet
};
