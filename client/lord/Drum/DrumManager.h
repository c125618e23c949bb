#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "proto/Drum.pb.h"
#include "shared/lord/DrumTables.h"

enum class GodHammerState {
    kLock,
    kActivated,
    kUse  // placed in one of the drum's three positions
};

struct DrumObserver {
    virtual void onGetHammerList() {}  // level, spirit or hammers of the drum may have changed
    virtual void onGetRankList() {}

protected:
    ~DrumObserver() = default;
};

// The war drum (战鼓). Items add spirit (战意), which raises its level. Level, halo (光环) and hammers (神槌) of the
// drum strengthen all heroes. Each Monday, higher levels are reset to lower ones.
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
    // Null at the highest level.
    Found<DrumConfig> getNextDrumConfig() const { return DrumConfig::find(m_drumLevel + 1); }
    bool canReachNextLevel() const;  // whether the items in the bag would add enough spirit
    AttributeMap getDrumAttr() const;

    int getHammerAt(int pos) const;                       // id of the hammer in a position; 0: none
    const msg::msgdruminfo* getHammerById(int id) const;  // null if the hammer isn't activated
    GodHammerState getHammerState(int id) const;
    // Hammers that the player could place now: they are activated, or he has the item that activates them. Empty while
    // all positions are filled.
    std::vector<int> getIdleHammers() const;

    const std::vector<msg::msgdrumrank>& getRankList() const { return m_rankList; }  // sorted by rank
    const msg::msgdrumrank* getSelfRankData() const;  // null if the player isn't in the ranking

    void useItem(const RewardList&) override { onGetDrumRequest(); }  // the item may have changed the drum
    void onGetDrumRequest();
    void onUseGodHammerRequest(int id, int pos);
    void onGetRankListRequest();

private:
    void take(const google::protobuf::RepeatedPtrField<msg::msgdruminfo>& hammers);
    void everySecond();

    int m_drumLevel = 1;
    int64_t m_fightingValue = 0;
    std::vector<msg::msgdruminfo> m_drumList;
    int64_t m_nextEnd = 0;  // when the next hammer expires, in server seconds; 0: no hammer will expire
    std::vector<msg::msgdrumrank> m_rankList;
    SecondTick m_tick{[this] { everySecond(); }};
};
