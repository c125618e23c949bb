#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

// Upgrades a building (升级). The dialog shows what the next level brings and requires, and leads to what is missing.
class TerrBuildUpgradePanel : public Dialog,
                              public TerrBuildObserver,
                              public TerrUpgradeObserver,
                              public PlayerObserver {
public:
    struct Args {
        int buildId = 1;
    };
    explicit TerrBuildUpgradePanel(Args args);
    void onBuildUpAccelerate(int buildId) override;
    void onBuildUpgrade(int queueId) override;
    void onBuildUpFinish(int buildId) override;
    void updateTime(int64_t leftTime) override;
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;

protected:
    void initNode() override;

private:
    void findBuild();
    void refresh();
    void refreshCondition(bool isMet);
    void refreshCost();
    void refreshDescription();
    void refreshTime();
    void requestUpgrade(TerrUpType type);
    void gotoCondition();
    bool waitsForMainHall() const;  // the next level requires a certain level of the main hall
    int64_t getTime() const;        // remaining seconds of the upgrade, or its duration if it hasn't begun
    int64_t getPrice() const;

    int m_buildId;
    TerrBuild* m_build = nullptr;
};
// A link to this dialog can contain the building as {"type", "index"} or as its id. If both are missing, it is the
// building with the id 1.
void from_json(const nlohmann::json& json, TerrBuildUpgradePanel::Args& args);
