#pragma once

#include "Academy/TerrTechnManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

// A technology: what it gives, and what its next level takes, or how far that is.
class TerrTechnUpgradePanel : public Dialog,
                              public TerrTechnObserver,
                              public TerrUpgradeObserver,
                              public PlayerObserver {
public:
    struct Args {
        int technId = 0;  // 0: the first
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
    // Of the layer or the academy that the next level waits for.
    const TerrTechn* getMainTechn() const;

    TerrTechn& m_techn;
    // The level that was asked for, and the one that the server has agreed to: it comes by a message of its own, and
    // until then a second tap would buy the one after it.
    int m_askedLevel = 0, m_agreedLevel = 0;
};
