#pragma once

#include <map>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "RescueWar/RescueRankType.h"
#include "Rewards/RewardBox.h"
#include "proto/Activity1.names.h"

inline constexpr Event<> rescue_palace_refresh{"rescue_palace_refresh"};  // red dots hear it

// Who leads a ranking of the rescue war, and what his likes have brought to everybody on his server.
class RescuePalaceItemData {
public:
    RescuePalaceItemData(const msg::emperor_top_role_info& info, std::vector<int> takenBoxes);

    int64_t getRoleId() const { return m_roleId; }
    const std::string& getRoleName() const { return m_name; }
    int getRoleIcon() const { return m_icon; }
    std::string getServerText() const;  // "18区-虎牢关"
    // Only players of his own server can like him, and take the boxes.
    bool isMyServer() const;

    int getLikes() const { return m_likes; }
    int getRemainLikes() const { return m_remainLikes; }  // that the player may still give him today
    void addLike(int total);

    std::vector<RewardBox> getBoxs() const;
    void setGotRewardId(int box) { m_taken.push_back(box); }
    bool isLingQuEnabled() const;  // one of them can be taken
    bool isLingQuFinish() const;   // all are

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

// The hall of those who did most in the war for the emperor's rescue.
class RescuePalaceManager : public BaseModel<RescuePalaceObserver>, public Singleton<RescuePalaceManager> {
public:
    RescuePalaceManager();

    bool checkOpen() const;
    std::string getOpenTips() const;
    // Null while nobody leads that ranking. It holds until the next notice.
    const RescuePalaceItemData* getRank(RescueRankType type) const;
    // What his boxes are called: after the honour that he won.
    static std::string getGiftBagName(RescueRankType type);
    bool isRedDot() const;

    void onRescuePalaceInfoRequest();  // quietly: screens ask when they open
    void onRescuePalaceLikesRequest(RescueRankType type);
    void onRescuePalaceRewardRequest(RescueRankType type, int boxId);

private:
    void onRescuePalaceInfoReply(const msg::msgs12058& reply);
    void onRescuePalaceLikesReply(const msg::msgs12059& reply);
    void onRescuePalaceRewardReply(const msg::msgs12060& reply);

    std::map<RescueRankType, RescuePalaceItemData> m_ranks;
};
