#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Drum/DrumTables.h"
#include "proto/Drum.pb.h"

enum class GodHammerState {
    kLock,
    kActivated,
    kUse  // in one of the drum's three positions
};

struct DrumObserver {
    virtual void onGetHammerList() {}  // anything of the drum is new
    virtual void onGetRankList() {}

protected:
    ~DrumObserver() = default;
};

// The war drum: spirit raises it, hammers and halos strengthen it, and all heroes gain from it. Each Monday it falls
// back.
class DrumManager : public BaseModel<DrumObserver>, public Singleton<DrumManager>, public DepotObserver {
public:
    static constexpr int kPositions = 3;
    DrumManager();

    static int getOpenLevel();
    static bool checkOpen();
    static std::string getOpenTips();

    int getDrumLevel() const { return m_drumLevel; }
    int64_t getFightingValue() const { return m_fightingValue; }
    const DrumConfig& getNowDrumConfig() const { return *DrumConfig::find(m_drumLevel); }
    const DrumConfig* getNextDrumConfig() const { return DrumConfig::find(m_drumLevel + 1); }  // null at the top
    bool canReachNextLevel() const;  // with the tokens in the bag
    AttributeMap getDrumAttr() const;

    int getHammerAt(int pos) const;                       // 0: none
    const msg::msgdruminfo* getHammerById(int id) const;  // null for one that was never activated
    GodHammerState getHammerState(int id) const;
    // Those that the lord has and doesn't use; none while no position is free.
    std::vector<int> getIdleHammers() const;

    const std::vector<msg::msgdrumrank>& getRankList() const { return m_rankList; }  // by rank
    const msg::msgdrumrank* getSelfRankData() const;                                 // null for who isn't in it

    void useItem(const RewardList&) override { onGetDrumRequest(); }  // it may have been one that feeds the drum
    void onGetDrumRequest();
    void onUseGodHammerRequest(int id, int pos);
    void onGetRankListRequest();

private:
    void take(const google::protobuf::RepeatedPtrField<msg::msgdruminfo>& hammers);
    void everySecond();

    int m_drumLevel = 1;
    int64_t m_fightingValue = 0;
    std::vector<msg::msgdruminfo> m_drumList;
    int64_t m_nextEnd = 0;  // of a hammer; 0: none is to come
    std::vector<msg::msgdrumrank> m_rankList;
    SecondTick m_tick{[this] { everySecond(); }};
};
