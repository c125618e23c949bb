#pragma once

#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "KingWay/GameKingWay.h"
#include "proto/Kingly.names.h"

inline constexpr Event<> kingway_refresh{"kingway_refresh"};

struct KingWayObserver {
    virtual void onGetKingWay(bool /*isBreak*/) {}  // a virtue was raised, or with isBreak, a stage was broken through
    virtual void onGetKingInfo() {}

protected:
    ~KingWayObserver() = default;
};

// The king way (王道). The lord's virtues strengthen all his heroes.
class GameKingWayManager : public BaseModel<KingWayObserver>, public Singleton<GameKingWayManager> {
public:
    GameKingWayManager();

    const std::vector<GameKingWay>& getKingData() const { return m_stages; }
    const GameKingWay& getKingWay() const;  // the first stage that isn't broken through, or the last stage
    const GameKingWay* getNexKingWay(const GameKingWay& stage) const;  // null after the last stage
    const GameKingWay* getPreKingWay(const GameKingWay& stage) const;
    // Red dot: the king way is unlocked, and the player can take a step in the current stage.
    bool kingWayCanUp() const;

    // Returns the attributes that all heroes get from the stages up to `last`. With `isFull`, the last stage counts as
    // broken through.
    AttributeMap getAttrUpTo(const GameKingWay& last, bool isFull) const;
    AttributeMap getCurentAtrr() const { return getAttrUpTo(m_stages.back(), false); }

    enum class Operation {
        kRaise = 1,  // raises or activates a virtue
        kRaiseFar,   // raises a virtue as far as possible
        kBreak
    };
    void onGetKingWayRequest(Operation operation, int virtue);
    void onGetKingInfoRequest();

private:
    void onGetKingWayReply(const msg::msgs12701& reply);
    void onGetKingInfoReply(const msg::msgs12700& reply);
    void setKingWayData(const msg::msgkinglywayinfo& info);

    std::vector<GameKingWay> m_stages;
};
