#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Store/StoreSlot.h"

// What a message says of a shop.
struct StoreInfo {
    StoreType type = StoreType::kZhangong;
    bool isWhole = true;  // all its goods, not only those that were bought
    std::vector<StoreSlot> slots;
    std::optional<int> favour;
    std::optional<int64_t> endTime;    // of a mystery shop
    std::optional<int> totalBuyTimes;  // in the shop as a whole
    // Goods are new after each period, and one more refresh is free then.
    struct Period {
        int64_t begin = 0, length = 0;  // of the first one, in server seconds
        int free = 0, maxFree = 0, paid = 0;
    };
    std::optional<Period> period;
};

// A shop, with its goods by their place.
class StoreBaseModel {
public:
    using Slots = std::map<int, StoreSlot>;

    explicit StoreBaseModel(StoreType type) : m_type(type) {}
    StoreBaseModel(const StoreBaseModel&) = delete;
    virtual ~StoreBaseModel() = default;
    virtual void updateInfo(const StoreInfo& info);

    StoreType getType() const { return m_type; }
    virtual const Slots& getAllObjects() { return m_objects; }
    const StoreSlot* getObjectBy(const std::function<bool(const StoreSlot&)>& test);  // null: none

    int64_t getLeftTime() const;  // until it closes or has other goods; 0: nothing runs
    bool hasEnded() const { return m_endTime > 0 && getLeftTime() == 0; }
    void setEndTime(int64_t endTime) { m_endTime = endTime; }
    // The goods are old ones: whoever shows them asks for others.
    virtual bool isDataValid() const { return true; }
    // True when they have become old since it was asked last.
    virtual bool endPeriods() { return false; }

    int getFavour() const { return m_favour; }
    void setFavour(int favour) { m_favour = favour; }
    StoreKind::Limits getFavourLimits() const;
    // In the shop as a whole, if that has a limit.
    int getLeftBuyTimes() const;

protected:
    const StoreType m_type;
    Slots m_objects;
    int64_t m_endTime = 0;
    int m_favour = 0;
    std::optional<int> m_totalBuyTimes;
};

// One whose goods are renewed by time, and for a free refresh, a token or diamonds.
class StoreCommonModel : public StoreBaseModel {
public:
    using StoreBaseModel::StoreBaseModel;
    void updateInfo(const StoreInfo& info) override;
    bool isDataValid() const override { return !m_isOld; }

    int getFreeRefreshes() const { return m_period.free; }
    bool hasNextUpdate() const { return m_period.free < m_period.maxFree; }  // more of them will come
    int64_t getTokenCount() const;
    void requestRefresh() const;
    void resetPaidRefreshes() { m_period.paid = 0; }
    bool endPeriods() override;

private:
    int getRefreshPrice() const;
    StoreInfo::Period m_period;
    bool m_isOld = false;
};

// A legion's, with other goods every evening, and when its building is raised.
class StoreFamilyModel : public StoreBaseModel {
public:
    using StoreBaseModel::StoreBaseModel;
    void updateInfo(const StoreInfo& info) override;
    bool isDataValid() const override;
    bool endPeriods() override;
    void setOld() { m_deadline = std::min<int64_t>(m_deadline, 1); }

private:
    int64_t m_deadline = 0;  // 0: it is over
};

// The lord's equipment: no server lists it, and more of it comes with his level.
class StoreHeroModel : public StoreBaseModel {
public:
    using StoreBaseModel::StoreBaseModel;
    const Slots& getAllObjects() override;
};
