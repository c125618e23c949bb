#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "shared/heroes/GameArrayData.h"

namespace msg {
class msgs13600;
class msgs13601;
}  // namespace msg

struct ArrayObserver {
    virtual void onGetArrayInfo() {}
    virtual void onActivationArray(int /*id*/) {}

protected:
    ~ArrayObserver() = default;
};

// The country arrays (阵法). When enough heroes of a country reach a goal, the player can activate an achievement,
// which strengthens all heroes of this country.
class ArrayManager : public BaseModel<ArrayObserver>, public Singleton<ArrayManager> {
public:
    ArrayManager();
    const GameArrayData& getArrayData() const { return m_data; }

    // The number of heroes that meet an achievement's requirement, and whether this is enough.
    struct Condition {
        bool isMet = false;
        int count = 0;
    };
    static Condition getConditionState(const GameArrayData::Achievement& achievement);
    // The next achievement of each type, or the last one if all are activated. Achievements that need a higher lord
    // level are left out.
    std::vector<const GameArrayData::Achievement*> getSoulItemList(int country) const;
    bool canActivate(const GameArrayData::Achievement& achievement) const;
    bool hasArrayActivation(int country) const;
    bool hasArrayActivation() const;  // true if an achievement of any country can be activated

    void onGetArrayInfoRequest();
    void onActivationRequest(int id);

private:
    void onArrayInfoReply(const msg::msgs13600& reply);
    void onActivationReply(const msg::msgs13601& reply);
    void take(GameArrayData data);

    GameArrayData m_data;
};
