#pragma once

#include "Depot/DepotManager.h"
#include "Equip/EquipManager.h"
#include "Fabao/FabaoManager.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTabPage.h"
#include "Player/GamePlayer.h"

// Level, stars, attributes and equipment of a hero.
class GrowTabNode : public HeroTabPage,
                    public HeroObserver,
                    public FabaoObserver,
                    public DepotObserver,
                    public PlayerObserver {
public:
    GrowTabNode() { fileName = "GameScene/NodeUI/HeroGrow"; }
    void onEnter() override;
    void setModel(int heroId) override;

    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }
    void onUnequippedFabaosChanged() override { refresh(); }
    // What is paid for a level or a star may come or go without any of the above.
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;

protected:
    void initNode() override;

private:
    const Hero* hero() const;
    void refresh();
    void refreshLevel(const Hero& hero);
    void refreshStar(const Hero& hero);
    void refreshGrowAttr(const Hero& hero);
    void refreshEquipment(const Hero& hero);

    void raiseStar();
    void raisePhase();
    void exchange();
    void openEquipment(int pos);
    void openTreasure();

    int m_heroId = 0;
};
