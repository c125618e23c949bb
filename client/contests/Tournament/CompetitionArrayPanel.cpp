#include "LineUp/PeakContestArrayPanel.h"

#include "Tournament/CompetitionManager.h"

// The heroes of the five line-ups. They are submitted elsewhere.
class CompetitionArrayPanel : public PeakContestArrayPanel {
public:
    struct Args {};
    explicit CompetitionArrayPanel(Args = {})
        : PeakContestArrayPanel(Setup{.troops = CompetitionManager::kTroops, .title = "Competition_arrayTitle"}) {}

protected:
    TroopList getTroopSource() const override { return CompetitionManager::instance().getMyTroop(); }
    std::vector<Hero*> getHeroSource() const override { return CompetitionManager::instance().getHeroList(); }
    void saveTroops(const TroopList& troops) override { CompetitionManager::instance().reqSaveTroopData(troops); }
};
REGISTER_DIALOG(CompetitionArrayPanel, "Competition.CompetitionArrayPanel");
