#pragma once

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct VipObserver {
    virtual void onGetVipInfo() {}
    virtual void onVipActivated(int /*maxLevel*/) {}

protected:
    ~VipObserver() = default;
};

class VipManager : public BaseModel<VipObserver>, public Singleton<VipManager> {
public:
    int getMaxMemberLevel() const { return 0; }  // 0: none, up to 3
    bool isFullMember() const { return false; }
};
