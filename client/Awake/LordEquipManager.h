#pragma once

#include <cstdint>
#include <set>

#include "Base/Singleton.h"
#include "Hero/AttributeMap.h"

// The lord's own equipment.
class LordEquipManager : public Singleton<LordEquipManager> {
public:
    // Whether an inscription is set into a piece, as far as the last overview told.
    bool isInscriptionSet(int64_t uid) const { return m_inscriptions.contains(uid); }
    // What it gives to every hero.
    AttributeMap getLordAttr() const { return {}; }

private:
    std::set<int64_t> m_inscriptions;
};
