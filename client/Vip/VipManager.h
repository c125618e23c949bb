/*
 * Gives 0 as the highest member level in every case.
 */
#pragma once

#include "Base/Singleton.h"

class VipManager : public Singleton<VipManager> {
public:
    int getMaxMemberLevel() const { return 0; }
};
