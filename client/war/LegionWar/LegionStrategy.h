#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "WarMap/LegionMapUtil.h"
#include "proto/legiontype.names.h"

class LegionCity;
class LegionMapManager;
struct LegionWarPlanConfig;

// A stratagem of the legion war: how often the player may still use it, and the cities on which it holds.
class LegionStrategy {
public:
    LegionStrategy(const LegionMapManager& map, const LegionWarPlanConfig& config) : m_map(map), m_config(config) {}
    void reset();

    LegionStrategyType getId() const;
    const std::string& getName() const;
    std::string getEffect() const;
    std::string getIcon() const;
    int getCost() const;  // in silk bags
    int getHoldTime() const;
    int getUseCDTime() const;
    int getUseMaxTime() const;
    bool canShowEffect() const;  // cities show it

    int getCount() const { return m_count; }  // uses that are left
    int getUseCount() const { return m_useCount; }
    int64_t getLeftUseCDTime() const;
    int64_t getClearCDCost() const;  // diamonds
    bool isUseTimeArrived() const;
    bool isPowerEnough() const;  // the player's post allows it

    bool isUsedOnCity(int cityId) const { return getLeftHoldTime(cityId) > 0; }
    int64_t getLeftHoldTime(int cityId) const;
    int64_t getUsedLegionId(int cityId) const;  // who used it there; 0 for nobody
    bool getUsedLegionIdIsOur(int cityId) const;

    struct Answer {
        bool ok = true;
        std::string reason;  // why not, for the player
    };
    Answer isCanUseOnCity(const LegionCity& city) const;

    bool updateInfo(const msg::legionjuncetype& info);  // false when nothing has changed
    void addEntry(const msg::legionjunce& entry);
    // False when something else holds there by now: a stratagem may have been renewed in the same message.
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
