#pragma once

#include <cstdint>
#include <string>

#include "Base/Singleton.h"
#include "shared/account/Privilege.h"

// The player's privileges. They depend on his membership cards (会员). Row 0 of VipConfig applies to all players. If
// the player has several cards, the best value counts. The lord's title of nobility (爵位) can add to it.
//
//   if (!PrivilegeManager::instance().isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, m_refreshedToday, true))
//       return;
class PrivilegeManager : public Singleton<PrivilegeManager> {
public:
    double getPrivilegeNumBy(Privilege privilege) const;
    // Returns "" if the player has the privilege. Otherwise returns a text that names the card with the privilege, or
    // says that today's uses are used up if no card grants more.
    std::string getRefusal(Privilege privilege) const;
    // If `warns` is true and the privilege is missing, the player sees the text of getRefusal().
    bool hasPrivilege(Privilege privilege, bool warns = false) const;
    // Returns true if the privilege allows more than `used` uses.
    bool isPrivilegeNumEnough(Privilege privilege, int64_t used, bool warns = false) const;
    // Returns the level of the lowest card that grants more than `than`, or 0 if there is none.
    static int getCardLevel(Privilege privilege, double than = 0);

private:
    static std::string lackText(Privilege privilege, double granted);
};
