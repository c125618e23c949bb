#include "ArmyArrays/ArmyTacticalManager.h"
#include "LineUp/PeakContestArrayPanel.h"
#include "Serialize.h"
#include "platform/Widgets.h"

// Who stands in the army arrays. Each is saved by itself, and the panel stays open.
class ArmyTactQueuePanel : public PeakContestArrayPanel, public ArmyTacticalObserver {
public:
    struct Args {
        int array = 1;  // that is shown first
        FIELDS(array);
    };
    explicit ArmyTactQueuePanel(Args args)
        : PeakContestArrayPanel(Setup{.troops = static_cast<int>(ArmyTacticalConfig::rows().size()),
                                      .title = "ArmyTactical_queue",
                                      .taken = "ArmyTactical_taken"}),
          m_first(args.array) {}
    std::string getTroopMark(int troop) const override { return array(troop).getConfig().icon_word; }
    void onArmyTactAdjustReply(const ArmyTactical&) override { refresh(); }

protected:
    void initNode() override;
    void refresh() override;
    TroopList getTroopSource() const override;
    std::string getTroopName(int troop) const override { return array(troop).getConfig().name; }
    std::string getTroopLock(int troop) const override {
        return array(troop).isLock() ? array(troop).getLockStr() : "";
    }
    bool canSaveHere() const override { return true; }
    void onSave() override;

private:
    static const ArmyTactical& array(int troop) { return ArmyTacticalManager::instance().getArmyTactical(troop); }
    bool isChange() const { return getTroop(getSelectTroop()) != array(getSelectTroop()).getHeroUidList(); }

    const int m_first;
};
REGISTER_DIALOG(ArmyTactQueuePanel, "ArmyTactical.ArmyTactQueuePanel");

void ArmyTactQueuePanel::initNode() {
    PeakContestArrayPanel::initNode();
    observe(ArmyTacticalManager::instance());
    selectTroop(m_first);
}

void ArmyTactQueuePanel::refresh() {
    PeakContestArrayPanel::refresh();
    need<Button>("save").setEnabledLook(isChange());
}

TroopList ArmyTactQueuePanel::getTroopSource() const {
    TroopList troops;
    for (const auto& [id, array] : ArmyTacticalManager::instance().getAllArmyTactical())
        troops.push_back(array.getHeroUidList());
    return troops;
}

void ArmyTactQueuePanel::onSave() {
    if (isChange())
        ArmyTacticalManager::instance().onArmyTactAdjustRequest(getSelectTroop(), getTroop(getSelectTroop()));
    else
        g_scene->say("ArmyTactical_unchanged");
}
