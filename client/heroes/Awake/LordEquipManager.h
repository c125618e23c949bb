#pragma once

#include <cstdint>
#include <map>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Hero/AttributeMap.h"
#include "proto/Fuwen.names.h"

struct LordEquipObserver {
    virtual void onGetInfor() {}

protected:
    ~LordEquipObserver() = default;
};

// The lord's own equipment.
class LordEquipManager : public BaseModel<LordEquipObserver>, public Singleton<LordEquipManager> {
public:
    LordEquipManager();
    void onGetInforRequest();
    // Nobody knows what the lord wears before the first overview.
    bool hasInfor() const { return m_hasInfor; }
    bool isWorn(int64_t uid) const;
    bool isInscriptionSet(int64_t uid) const;
    // What it gives to every hero.
    AttributeMap getLordAttr() const { return {}; }

private:
    void onGetInforReply(const msg::msgs10459& reply);
    void onModifyLordEquipReply(const msg::msgs10448& reply);
    void onModifyInscriptionReply(const msg::msgs10447& reply);

    struct Position {
        int64_t equip = 0;                    // uid
        std::map<int, int64_t> inscriptions;  // uids by slot
    };
    std::map<int, Position> m_positions;
    bool m_hasInfor = false;
};
