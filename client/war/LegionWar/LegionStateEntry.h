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
    kSeizedCity = 1,  // the legion holds the capital
    kStrategy = 2
};

// A state of the player's legion: a stratagem that holds, or the capital.
struct LegionStateEntry {
    LegionStateEntryType entryType = LegionStateEntryType::kStrategy;
    int type = 0;    // its item, which for a stratagem is its LegionStrategyType
    int cityId = 0;  // 0: on none
    int64_t id = 0, legionId = 0, holdEndTime = 0;

    // Two uses of a stratagem on a city are one state.
    bool isSame(const LegionStateEntry& other) const {
        return entryType == other.entryType && type == other.type && cityId == other.cityId;
    }
    std::string getCityName() const;
    std::string getIcon() const;
    int64_t getMaxHoldTime() const;  // 1 for the capital
    int64_t getLeftHoldTime() const;
};

struct LegionStateObserver {
    virtual void onLegionStateEntryChanged() {}

protected:
    ~LegionStateObserver() = default;
};

// The states that concern the player's legion, for the strip over the map. There is one for the whole run; it is empty
// while no war is on.
class LegionStateEntryController : public BaseModel<LegionStateObserver> {
public:
    explicit LegionStateEntryController(const LegionMapManager& map) : m_map(map) {}
    virtual ~LegionStateEntryController() = default;

    static constexpr size_t kSlotCount = 6;
    using Slots = std::array<std::optional<LegionStateEntry>, kSlotCount>;
    // The capital first, then the stratagems, the newest first.
    Slots getEntryList() const;
    bool isJunceEffectInLegion(LegionStrategyType type) const;

    // Ours, and those of others on our cities. False when nothing has changed.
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
