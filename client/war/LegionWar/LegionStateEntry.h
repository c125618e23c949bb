#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "WarMap/LegionMapUtil.h"

namespace msg {
class legionjunce;
}

class LegionMapManager;

enum class LegionStateEntryType {
    kSeizedCity = 1,  // the player's legion owns the capital, 洛阳
    kStrategy = 2
};

// An effect on the player's legion: an active legion strategy (军策), or the possession of the capital.
struct LegionStateEntry {
    LegionStateEntryType entryType = LegionStateEntryType::kStrategy;
    int type = 0;    // id of the item; for a legion strategy, this is also its LegionStrategyType
    int cityId = 0;  // 0 if the effect isn't bound to a city
    int64_t id = 0, legionId = 0, holdEndTime = 0;

    // Using the same legion strategy again in the same city replaces the entry.
    bool isSame(const LegionStateEntry& other) const {
        return entryType == other.entryType && type == other.type && cityId == other.cityId;
    }
    std::string getCityName() const;
    std::string getIcon() const;
    int64_t getMaxHoldTime() const;  // total duration in seconds; always 1 for the capital, whose effect has no end
    int64_t getLeftHoldTime() const;
};

struct LegionStateObserver {
    virtual void onLegionStateEntryChanged() {}

protected:
    ~LegionStateObserver() = default;
};

// The effects on the player's legion, for the row of icons above the map. The list is empty outside of a war.
class LegionStateEntryController : public BaseModel<LegionStateObserver> {
public:
    explicit LegionStateEntryController(const LegionMapManager& map) : m_map(map) {}
    virtual ~LegionStateEntryController() = default;

    static constexpr size_t kSlotCount = 6;
    using Slots = std::array<std::optional<LegionStateEntry>, kSlotCount>;
    // Returns the capital first and then the legion strategies, beginning with the newest.
    Slots getEntryList() const;
    bool isJunceEffectInLegion(LegionStrategyType type) const;

    // These functions ignore the strategies of other legions, except those in our cities. They return false if nothing
    // has changed.
    bool addEntry(const msg::legionjunce& info);
    bool removeEntry(const msg::legionjunce& info);
    void setSeizedCity(bool isOurs);
    void cleanup();

private:
    void everySecond();

    const LegionMapManager& m_map;
    std::vector<LegionStateEntry> m_entries;  // the newest last
    std::optional<LegionStateEntry> m_seizedCity;
    SecondTick m_tick{[this] { everySecond(); }};
};
