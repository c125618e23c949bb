#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "shared/war/LegionMapUtil.h"

namespace msg {
class legionjunce;
}

class LegionMapManager;

enum class LegionStateEntryType {
    kSeizedCity = 1,  // the player's legion owns the capital, 洛阳
    kStrategy = 2
};

// An active legion strategy (军策) that concerns the player's legion, or the possession of the capital.
struct LegionStateEntry {
    LegionStateEntryType entryType = LegionStateEntryType::kStrategy;
    int type = 0;    // id of the item; for a legion strategy, this is also its LegionStrategyType
    int cityId = 0;  // the capital, or the city for which the strategy was used; can be 0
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

// The active legion strategies that concern the player's legion, and the possession of the capital. LegionStateUI shows
// them as icons, and LegionMapManager uses them for the costs of marches. The list is empty outside of a war.
class LegionStateEntryController : public BaseModel<LegionStateObserver> {
public:
    explicit LegionStateEntryController(const LegionMapManager& map) : m_map(map) {}
    virtual ~LegionStateEntryController() = default;

    static constexpr size_t kSlotCount = 6;
    using Slots = std::array<std::optional<LegionStateEntry>, kSlotCount>;
    // Returns the capital first and then the legion strategies, beginning with the newest.
    Slots getEntryList() const;
    bool isJunceEffectInLegion(LegionStrategyType type) const;

    // Both functions return false if nothing has changed. addEntry() ignores the strategies of other legions, except
    // those in our cities.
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
