#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Store/StoreSlot.h"

// The data of a shop from one message. Values that the message doesn't contain are empty.
struct StoreInfo {
    StoreType type = StoreType::kZhangong;
    bool isWhole = true;  // true: all items of the shop; false: only the items that were bought
    std::vector<StoreSlot> slots;
    std::optional<int> favour;
    std::optional<int64_t> endTime;    // when a mystery shop closes, in server seconds
    std::optional<int> totalBuyTimes;  // purchases that count towards kStoreShareTotalBuyTime; unused for other shops
    // The items are replaced after each period. Then the player also gets another free refresh, unless he has
    // `maxFree`.
    struct Period {
        int64_t begin = 0, length = 0;  // begin of the first period in server time, and length, in seconds
        // free: free refreshes left, at most maxFree; paid: refreshes for diamonds today
        int free = 0, maxFree = 0, paid = 0;
    };
    std::optional<Period> period;
};

// A shop and its items, by slot.
class StoreBaseModel {
public:
    using Slots = std::map<int, StoreSlot>;

    explicit StoreBaseModel(StoreType type) : m_type(type) {}
    StoreBaseModel(const StoreBaseModel&) = delete;
    virtual ~StoreBaseModel() = default;
    virtual void updateInfo(const StoreInfo& info);

    StoreType getType() const { return m_type; }
    virtual const Slots& getAllObjects() { return m_objects; }
    const StoreSlot* getObjectBy(const std::function<bool(const StoreSlot&)>& test);  // null if no item passes the test

    // Returns the seconds until a mystery shop closes or a common shop gets new items, otherwise 0.
    int64_t getLeftTime() const;
    bool hasEnded() const { return m_endTime > 0 && getLeftTime() == 0; }
    void setEndTime(int64_t endTime) { m_endTime = endTime; }
    // False if the items are outdated. A page that shows the shop then requests new ones.
    virtual bool isDataValid() const { return true; }
    // Called every second. Returns true once when the items have become outdated.
    virtual bool endPeriods() { return false; }

    int getFavour() const { return m_favour; }
    void setFavour(int favour) { m_favour = favour; }
    StoreKind::Limits getFavourLimits() const;
    // Returns how many purchases the shared shop of a legion still allows. Other shops have no such limit.
    int getLeftBuyTimes() const;

protected:
    const StoreType m_type;
    Slots m_objects;
    int64_t m_endTime = 0;
    int m_favour = 0;
    std::optional<int> m_totalBuyTimes;
};

// A shop whose items are replaced after a period. The player can also replace them with a free refresh, a token or
// diamonds.
class StoreCommonModel : public StoreBaseModel {
public:
    using StoreBaseModel::StoreBaseModel;
    void updateInfo(const StoreInfo& info) override;
    bool isDataValid() const override { return !m_isOld; }

    int getFreeRefreshes() const { return m_period.free; }
    // True if the player can still get more free refreshes.
    bool hasNextUpdate() const { return m_period.free < m_period.maxFree; }
    int64_t getTokenCount() const;
    void requestRefresh() const;
    void resetPaidRefreshes() { m_period.paid = 0; }
    bool endPeriods() override;

private:
    int getRefreshPrice() const;
    StoreInfo::Period m_period;
    bool m_isOld = false;
};

// A shop of the legion (军团商店). Its items become outdated every evening at 21:30, and when the server sends the
// legion's buildings.
class StoreFamilyModel : public StoreBaseModel {
public:
    using StoreBaseModel::StoreBaseModel;
    void updateInfo(const StoreInfo& info) override;
    bool isDataValid() const override;
    bool endPeriods() override;
    void setOld() { m_deadline = std::min<int64_t>(m_deadline, 1); }

private:
    int64_t m_deadline = 0;  // when the items become outdated, in server seconds; 0 after endPeriods() has reported it
};

// The shop for the lord's equipment (主公装备). Its items are in a table, and each lord level can unlock more of them.
class StoreHeroModel : public StoreBaseModel {
public:
    using StoreBaseModel::StoreBaseModel;
    const Slots& getAllObjects() override;
};
