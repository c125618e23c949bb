#pragma once

#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "KingWay/GameKingWay.h"
#include "proto/Kingly.names.h"

inline constexpr Event<> kingway_refresh{"kingway_refresh"};

struct KingWayObserver {
    virtual void onGetKingWay(bool /*isBreak*/) {}  // what the lord asked for was done
    virtual void onGetKingInfo() {}

protected:
    ~KingWayObserver() = default;
};

// The king way: stage after stage, the lord's virtues strengthen all his heroes.
class GameKingWayManager : public BaseModel<KingWayObserver>, public Singleton<GameKingWayManager> {
public:
    GameKingWayManager();

    const std::vector<GameKingWay>& getKingData() const { return m_stages; }
    const GameKingWay& getKingWay() const;  // the first that isn't broken through, else the last
    const GameKingWay* getNexKingWay(const GameKingWay& stage) const;  // null after the last
    const GameKingWay* getPreKingWay(const GameKingWay& stage) const;
    bool kingWayCanUp() const;  // it is open, and the current stage has something to do

    // What all heroes have of the stages up to this one; once it is broken through, if `isFull`.
    AttributeMap getAttrUpTo(const GameKingWay& last, bool isFull) const;
    AttributeMap getCurentAtrr() const { return getAttrUpTo(m_stages.back(), false); }

    enum class Operation {
        kRaise = 1,  // or light
        kRaiseFar,   // as far as it goes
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
