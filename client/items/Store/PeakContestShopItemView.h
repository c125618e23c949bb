#pragma once

#include "NodeView.h"
#include "PeakArena/PeakContestManager.h"

struct ContestGoods;

// A good of the peak arena's shops. Other contests derive theirs from it.
class PeakContestShopItemView : public NodeView {
public:
    explicit PeakContestShopItemView(PeakContestShopType type = PeakContestShopType::Peak) : m_type(type) {
        fileName = "MenuScene/NodeUI/FamilyStoreItem";
    }
    void setData(const ContestSlot& slot);

protected:
    void refreshNode() override;
    void initTouchEvent() override;
    virtual const ContestGoods* findGoods() const;  // null for those that the table doesn't know
    virtual std::string getLock() const;            // what the player must have reached first; empty: nothing more
    virtual void buy(const ContestGoods& goods);

    ContestSlot m_slot;

private:
    const PeakContestShopType m_type;
};
