#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Rank/RankType.h"
#include "proto/Rank.pb.h"

// The places of a board that are known, from the first on.
struct RankBoard {
    RankType type = RankType::Office;
    bool isAll = true;  // of all servers, else of the player's own
    std::vector<msg::msgrankrank> rows;
    int selfRank = 0;                         // the player's place, or his legion's; 0: none
    std::optional<msg::msgrankrank> selfRow;  // once it is known, be it among the rows or not
    bool isComplete = false;
};

struct RankObserver {
    virtual void onGetRankInfo(const RankBoard&) {}
    virtual void onGetRankListInfo(const msg::msgs11600&) {}

protected:
    ~RankObserver() = default;
};

inline constexpr Event<msg::msgs11600> throne_rank_info{"throne_rank_info"};

// The boards of the best lords and legions. They are asked for ten places at a time:
//
//   observe(RankManager::instance());
//   RankManager::instance().onGetRankInfoRequest(RankType::Family, false);     // onGetRankInfo() follows
class RankManager : public BaseModel<RankObserver>, public Singleton<RankManager> {
public:
    RankManager();

    // Empty before its first page.
    const RankBoard& getBoard(RankType type, bool isAll);
    // The next page. Nothing happens while one is under way, and after the last one.
    void onGetRankInfoRequest(RankType type, bool isAll);
    // Who is at the top of the offices; nothing of it is kept.
    void onGetRankListRequest(bool isAll);  // onGetRankListInfo() follows
    void onThroneRankRequest();             // of the own server; throne_rank_info follows
    // Called when a screen with boards closes: the next one sees them as they are then.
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
    std::deque<Ask> m_asks;  // without an answer yet
};
