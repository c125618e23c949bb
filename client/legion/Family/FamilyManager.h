/*
 * Keeps the id of the player's legion, where 0 means none, and requests its data.
 */
#pragma once

#include "Base/Singleton.h"
#include "EventDispatcher.h"

#include <cstdint>

// The legion of the player.
class FamilyManager : public Listener, public Singleton<FamilyManager> {
public:
    FamilyManager();
    void onGetMyFamilyInfoRequest();
    bool hasFamily() const { return m_familyId > 0; }

private:
    int64_t m_familyId = 0;
};
