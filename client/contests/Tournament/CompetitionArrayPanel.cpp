#include "LineUp/TeamsPanel.h"

#include "Tournament/CompetitionManager.h"

// The editor (演武编队) for the heroes in the five line-ups. CompetitionDefenseFightPanel submits them to the server.
class CompetitionArrayPanel : public TeamsPanel {
public:
    struct Args {};
    explicit CompetitionArrayPanel(Args = {})
        : TeamsPanel(Setup{.troops = CompetitionManager::kTroops, .title = "Competition_arrayTitle"}) {}

protected:
    TroopList getTroopSource() const override { return CompetitionManager::instance().getMyTroop(); }
    void saveTroops(const TroopList& troops) override { CompetitionManager::instance().reqSaveTroopData(troops); }
};
REGISTER_DIALOG(CompetitionArrayPanel, "Competition.CompetitionArrayPanel");
