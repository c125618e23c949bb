#pragma once

#include <map>
#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Palace/RescuePalaceItemData.h"

struct RescuePalaceObserver {
    virtual void onRescuePalaceInfoReply() {}
    virtual void onRescuePalaceLikesReply(RescueRankType) {}
    virtual void onRescuePalaceRewardReply(RescueRankType) {}
    virtual void onDayPassNotify() {}

protected:
    ~RescuePalaceObserver() = default;
};

// Something in the hall can be claimed, or no more: for red dots.
inline constexpr Event<> rescue_palace_refresh{"rescue_palace_refresh"};

// The hall of those who did most to rescue the emperor. Their own servers may like them, for boxes.
class RescuePalaceManager : public BaseModel<RescuePalaceObserver>, public Singleton<RescuePalaceManager> {
public:
    RescuePalaceManager();

    const std::map<RescueRankType, RescuePalaceItemData>& getRanks() const { return m_ranks; }
    const RescuePalaceItemData* getRank(RescueRankType type) const;  // null until the server has told
    bool isRedDot() const;                                           // something can be claimed
    static bool checkOpen();
    static std::string getOpenTips();  // since when

    void onRescuePalaceInfoRequest();
    void onRescuePalaceLikesRequest(RescueRankType type);
    void onRescuePalaceRewardRequest(RescueRankType type, int boxId);

private:
    void onRescuePalaceInfoReply(const msg::msgs12058& reply);
    void onRescuePalaceLikesReply(const msg::msgs12059& reply);
    void onRescuePalaceRewardReply(const msg::msgs12060& reply);

    std::map<RescueRankType, RescuePalaceItemData> m_ranks;
};
