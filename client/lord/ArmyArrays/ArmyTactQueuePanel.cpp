#include "ArmyArrays/ArmyTacticalManager.h"
#include "LineUp/TeamTab.h"
#include "LineUp/TeamsPanel.h"
#include "Serialize.h"

// The dialog in which the player puts heroes into the army arrays (军阵布阵). The save button saves the selected array
// and leaves the dialog open. It then selects the next array with unsaved changes, so that the player can save them all
// by clicking on.
class ArmyTactQueuePanel : public TeamsPanel, public ArmyTacticalObserver {
public:
    struct Args {
        int array = 1;  // the array that is shown first
        FIELDS(array);
    };
    explicit ArmyTactQueuePanel(Args args)
        : TeamsPanel(Setup{.troops = static_cast<int>(ArmyTacticalConfig::rows().size()),
                           .title = "ArmyTactical_queue",
                           .taken = "ArmyTactical_taken",
                           .keepsDeputies = true}),
          m_first(args.array) {}
    std::string getTroopMark(int troop) const override { return array(troop).getConfig().icon_word; }
    void onArmyTactAdjustReply(const ArmyTactical&) override { selectTroop(findUnsaved()); }

protected:
    void initNode() override;
    void refresh() override;
    TroopList getTroopSource() const override;
    std::string getTroopName(int troop) const override { return array(troop).getConfig().name; }
    std::string getTroopLock(int troop) const override {
        return array(troop).isLock() ? array(troop).getLockStr() : "";
    }
    bool canSaveHere() const override { return true; }
    std::string getRefusal() const override;
    void onSave() override;
    void saveTroops(const TroopList& troops) override;

private:
    static const ArmyTactical& array(int troop) { return ArmyTacticalManager::instance().getArmyTactical(troop); }
    bool isSaved(int troop) const { return getTroop(troop) == array(troop).getHeroUidList(); }
    // Returns the next array with unsaved changes, beginning with the selected one. If all are saved, returns the
    // selected one.
    int findUnsaved() const;

    const int m_first;
};
REGISTER_DIALOG(ArmyTactQueuePanel, "ArmyTactical.ArmyTactQueuePanel");

void ArmyTactQueuePanel::initNode() {
    TeamsPanel::initNode();
    observe(ArmyTacticalManager::instance());
    selectTroop(m_first);
}

void ArmyTactQueuePanel::refresh() {
    TeamsPanel::refresh();
    for (int troop = 1; troop <= getTroopCount(); ++troop) {
        const std::string name = getTroopName(troop);
        need<TeamTab>("teams.team" + std::to_string(troop))
            .setTitle(getTroopMark(troop), isSaved(troop) ? name : Serialize::format("ArmyTactical_unsaved", name),
                      !getTroopLock(troop).empty());
    }
}

TroopList ArmyTactQueuePanel::getTroopSource() const {
    TroopList troops;
    for (const auto& [id, array] : ArmyTacticalManager::instance().getAllArmyTactical())
        troops.push_back(array.getHeroUidList());
    return troops;
}

int ArmyTactQueuePanel::findUnsaved() const {
    int troop = getSelectTroop();
    for (int i = 0; i < getTroopCount() && isSaved(troop); ++i) troop = troop % getTroopCount() + 1;
    return troop;
}

std::string ArmyTactQueuePanel::getRefusal() const {
    return isSaved(findUnsaved()) ? Serialize::text("ArmyTactical_unchanged") : "";
}

void ArmyTactQueuePanel::onSave() {
    if (isSaved(getSelectTroop()))
        selectTroop(findUnsaved());
    else
        saveTroops(getTroops());
}

void ArmyTactQueuePanel::saveTroops(const TroopList&) {
    ArmyTacticalManager::instance().onArmyTactAdjustRequest(getSelectTroop(), getTroop(getSelectTroop()));
}
