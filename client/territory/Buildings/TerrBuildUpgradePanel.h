#pragma once

#include "Buildings/TerrBuildManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

// Raises a building: what the next level brings, what it takes, and the ways to what is missing.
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
    void initData() override;
    void initNode() override;

private:
    void refresh();
    void refreshCondition(bool isMet);
    void refreshCost(bool isMet);
    void refreshDescription();
    void refreshTime();
    void requestUpgrade(TerrUpType type);
    void gotoCondition();
    bool waitsForMainHall() const;  // the next level needs a higher one
    int64_t getTime() const;        // until the next level stands
    int64_t getPrice() const;

    int m_buildId;
    TerrBuild* m_build = nullptr;
};
// Tables name a building by {"type", "index"}, by its id, or not at all.
void from_json(const nlohmann::json& json, TerrBuildUpgradePanel::Args& args);
