#pragma once

#include <string>

#include "Bag/DepotManager.h"
#include "LordEquip/LordEquipManager.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerAttr.h"

class ItemNode;

// A page of the lord's equipment. At its left stands the lord amid his positions, of which one is chosen; its right
// side is the page's own.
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

    // What the page says of a position.
    struct Mark {
        int level = 0;  // at its upper left, 0 for none
        std::string hint, hintColor = "A7";
        bool canRise = false, hasDot = false;
    };
    virtual Mark getMark(const GameLordEquipPos& pos) const = 0;
    virtual void choose(const GameLordEquipPos& pos);
    virtual bool isCanSelectLeft() const { return true; }
    virtual void refreshRight(bool hasGrown) = 0;

    const GameLordEquipPos& getSelected() const { return *LordEquipManager::instance().getPos(m_selectPos); }

private:
    void refresh(bool hasGrown = false);
    void refreshPos(const GameLordEquipPos& pos);

    int m_selectPos = 1;
};

// What a position wears, or what is missing there, in grey.
void showWorn(ItemNode& cell, const GameLordEquipPos& pos);
void showWornName(Label& name, const GameLordEquipPos& pos);  // an empty position's own
