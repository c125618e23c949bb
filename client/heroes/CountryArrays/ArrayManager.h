#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "CountryArrays/GameArrayData.h"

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

// The country arrays: what the player's heroes have reached together makes all of their country stronger.
class ArrayManager : public BaseModel<ArrayObserver>, public Singleton<ArrayManager> {
public:
    ArrayManager();
    const GameArrayData& getArrayData() const { return m_data; }

    // What an achievement asks for: how many heroes there are, and whether that is enough.
    struct Condition {
        bool isMet = false;
        int count = 0;
    };
    static Condition getConditionState(const GameArrayData::Achievement& achievement);
    // The next one of each line that the lord's level offers.
    std::vector<const GameArrayData::Achievement*> getSoulItemList(int country) const;
    bool canActivate(const GameArrayData::Achievement& achievement) const;
    bool hasArrayActivation(int country) const;
    bool hasArrayActivation() const;  // in any country

    void onGetArrayInfoRequest();
    void onActivationRequest(int id);

private:
    void onArrayInfoReply(const msg::msgs13600& reply);
    void onActivationReply(const msg::msgs13601& reply);
    void take(GameArrayData data);

    GameArrayData m_data;
};
