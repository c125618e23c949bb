#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "proto/legiontype.names.h"
#include "shared/war/LegionMapUtil.h"

class LegionCity;
class LegionMapManager;
struct LegionWarPlanConfig;

// A legion strategy (军策) of the legion war: the player's remaining uses, and the cities in which the strategy is
// active.
class LegionStrategy {
public:
    LegionStrategy(const LegionMapManager& map, const LegionWarPlanConfig& config) : m_map(map), m_config(config) {}
    void reset();

    LegionStrategyType getId() const;
    const std::string& getName() const;
    std::string getEffect() const;
    std::string getIcon() const;
    int getCost() const;  // in silk bags (锦囊)
    int getHoldTime() const;
    int getUseCDTime() const;
    int getUseMaxTime() const;
    bool canShowEffect() const;  // cities show an effect while the strategy is active

    int getCount() const { return m_count; }  // remaining uses
    int getUseCount() const { return m_useCount; }
    int64_t getLeftUseCDTime() const;
    int64_t getClearCDCost() const;  // diamonds
    bool isUseTimeArrived() const;
    bool isPowerEnough() const;  // the player's post in the legion allows the use

    bool isUsedOnCity(int cityId) const { return getLeftHoldTime(cityId) > 0; }
    int64_t getLeftHoldTime(int cityId) const;
    int64_t getUsedLegionId(int cityId) const;  // the legion whose strategy is active in this city, or 0
    bool getUsedLegionIdIsOur(int cityId) const;

    struct Answer {
        bool ok = true;
        std::string reason;  // tells the player why he can't use the strategy
    };
    Answer isCanUseOnCity(const LegionCity& city) const;

    bool updateInfo(const msg::legionjuncetype& info);  // returns false if nothing has changed
    void addEntry(const msg::legionjunce& entry);
    // Returns false if this entry isn't active, for example because the strategy has been used again in the same city.
    bool removeEntry(const msg::legionjunce& entry);

private:
    Answer checkCity(const LegionCity& city) const;

    struct Entry {
        int64_t id = 0, legionId = 0, holdEndTime = 0;
    };
    const LegionMapManager& m_map;
    const LegionWarPlanConfig& m_config;
    int64_t m_cdEndTime = 0;
    int m_useCount = 0, m_count = 0;
    std::map<int, Entry> m_entrys;  // by city
};
