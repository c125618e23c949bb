#pragma once

#include <map>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Rewards/RewardBox.h"
#include "proto/Activity1.names.h"
#include "shared/war/RescueRankType.h"

inline constexpr Event<> rescue_palace_refresh{"rescue_palace_refresh"};  // for red dots

// The leader of a ranking in the rescue war, and the boxes that his likes open for all players of his server.
class RescuePalaceItemData {
public:
    RescuePalaceItemData(const msg::emperor_top_role_info& info, std::vector<int> takenBoxes);

    int64_t getRoleId() const { return m_roleId; }
    const std::string& getRoleName() const { return m_name; }
    int getRoleIcon() const { return m_icon; }
    std::string getServerText() const;  // for example "18区-虎牢关"
    // Only players of the leader's server can like him and open his boxes.
    bool isMyServer() const;

    int getLikes() const { return m_likes; }
    int getRemainLikes() const { return m_remainLikes; }  // how often the player can still like him today
    void addLike(int total);

    std::vector<RewardBox> getBoxs() const;
    void setGotRewardId(int box) { m_taken.push_back(box); }
    bool isLingQuEnabled() const;  // at least one box can be opened
    bool isLingQuFinish() const;   // all boxes have been opened

private:
    RescueRankType m_type;
    int64_t m_roleId;
    std::string m_name;
    int m_icon, m_serverId, m_likes, m_remainLikes;
    std::vector<int> m_taken;
};

struct RescuePalaceObserver {
    virtual void onRescuePalaceInfoReply() {}
    virtual void onRescuePalaceLikesReply(RescueRankType /*type*/) {}
    virtual void onRescuePalaceRewardReply(RescueRankType /*type*/) {}
    virtual void onDayPassNotify() {}

protected:
    ~RescuePalaceObserver() = default;
};

// The hall of the rescue war (勤王殿), with the leader of each ranking.
class RescuePalaceManager : public BaseModel<RescuePalaceObserver>, public Singleton<RescuePalaceManager> {
public:
    RescuePalaceManager();

    bool checkOpen() const;
    std::string getOpenTips() const;
    // Null if the ranking has no leader or hasn't been loaded yet. The pointer is valid until the server sends the
    // leaders again.
    const RescuePalaceItemData* getRank(RescueRankType type) const;
    // Returns the caption of the boxes, which contains the leader's title.
    static std::string getGiftBagName(RescueRankType type);
    bool isRedDot() const;

    void onRescuePalaceInfoRequest();  // without blocking touches
    void onRescuePalaceLikesRequest(RescueRankType type);
    void onRescuePalaceRewardRequest(RescueRankType type, int boxId);

private:
    void onRescuePalaceInfoReply(const msg::msgs12058& reply);
    void onRescuePalaceLikesReply(const msg::msgs12059& reply);
    void onRescuePalaceRewardReply(const msg::msgs12060& reply);

    std::map<RescueRankType, RescuePalaceItemData> m_ranks;
};
