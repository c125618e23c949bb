#include "LineUp/TeamsPanel.h"

#include "Tournament/CompetitionManager.h"

// The heroes of the five line-ups. They are submitted elsewhere.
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
