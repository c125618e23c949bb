#pragma once

#include <string>

#include "Bag/DepotManager.h"
#include "LordEquip/LordEquipManager.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"
#include "Util/FindIn.h"
#include "shared/lord/PlayerAttr.h"

class ItemNode;
class Label;

// Base of the four pages of the lord's equipment (宝甲). The left side shows the lord and his positions. On most pages,
// the player can select one of them. Each page fills the right side itself.
class LordOverviewTab : public NodeUI, public LordEquipObserver, public DepotObserver, public PlayerObserver {
public:
    void onGetInfor() override { refresh(); }
    void onUpPosLv() override { refresh(true); }
    void onUpPosBreak() override { refresh(true); }
    void onOneKeyBreak() override { refresh(true); }
    void onModifyLordEquip(int64_t) override { refresh(); }
    void onModifyLordEquipInScription(int64_t) override { refresh(); }
    void onEquipUp() override { refresh(true); }
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == PlayerAttr::gold || attrId == PlayerAttr::level) refresh();
    }

protected:
    void initNode() override;
    void initListener() override;

    // How the page marks a position on the left side.
    struct Mark {
        int level = 0;  // shown at the upper left of the position; 0: not shown
        std::string hint, hintColor = "A7";
        bool canRise = false, hasDot = false;
    };
    virtual Mark getMark(const GameLordEquipPos& pos) const = 0;
    virtual void choose(const GameLordEquipPos& pos);
    virtual bool isCanSelectLeft() const { return true; }
    virtual void refreshRight(bool hasGrown) = 0;

    const GameLordEquipPos& getSelected() const { return mustExist(LordEquipManager::instance().getPos(m_selectPos)); }

private:
    void refresh(bool hasGrown = false);
    void refreshPos(const GameLordEquipPos& pos);

    int m_selectPos = 1;
};

// Shows the piece that is worn at a position. If nothing is worn, it shows an example of a piece in grey.
void showWorn(ItemNode& cell, const GameLordEquipPos& pos);
void showWornName(Label& name, const GameLordEquipPos& pos);  // the name of the position if nothing is worn
