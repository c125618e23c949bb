#pragma once

#include "Academy/TerrTechnManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

// Shows the effect of a technology and the requirements of its next level, or the progress of the research.
class TerrTechnUpgradePanel : public Dialog,
                              public TerrTechnObserver,
                              public TerrUpgradeObserver,
                              public PlayerObserver {
public:
    struct Args {
        int technId = 0;  // 0: the first technology
        float delayTime = 0;
        FIELDS(named("id", technId));
    };
    explicit TerrTechnUpgradePanel(Args args);
    void onGetTechnInfoChange() override { refresh(); }
    void onGetTechnUpgrade(int technId) override;
    void onAccerlateTechnUp(int technId) override;
    void updateTime(int64_t leftTime) override;
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;

protected:
    void initNode() override;

private:
    void refresh();
    void refreshNeeds();
    void requestUpgrade(TerrUpType type);
    void gotoCondition();
    // Returns a technology of the layer that the next level requires, or null if it requires a level of the academy.
    const TerrTechn* getMainTechn() const;

    TerrTechn& m_techn;
    // The requested level, and the level that the server has confirmed. The technology gets its new level by a later
    // message. Until then, a second tap could buy another level.
    int m_askedLevel = 0, m_agreedLevel = 0;
};
