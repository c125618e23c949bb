#pragma once

#include <cstdint>
#include <string>

#include "Base/Singleton.h"
#include "Vip/Privilege.h"

// What everybody may do, and what memberships add: of all cards that run, the best value counts. The lord's title adds
// to it.
//
//   if (!PrivilegeManager::instance().isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, m_refreshedToday, true))
//       return;
class PrivilegeManager : public Singleton<PrivilegeManager> {
public:
    double getPrivilegeNumBy(Privilege privilege) const;
    // Which card brings a missing one; "" when it isn't missing.
    std::string getRefusal(Privilege privilege) const;
    // `warns`: the player is told that.
    bool hasPrivilege(Privilege privilege, bool warns = false) const;
    // Is there one left after so many?
    bool isPrivilegeNumEnough(Privilege privilege, int64_t used, bool warns = false) const;
    // The lowest card that grants more than so much; 0: none.
    static int getCardLevel(Privilege privilege, double than = 0);

private:
    static std::string lackText(Privilege privilege, double granted);
};
