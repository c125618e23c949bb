#pragma once

#include "Metadatas/TableRows.h"
#include "NodeView.h"
#include "PeakArena/PeakContestManager.h"

struct ContestGoods;

// An item in the shops of the peak arena. The item view of the tournament's shop is derived from this class.
class PeakContestShopItemView : public NodeView {
public:
    explicit PeakContestShopItemView(PeakContestShopType type = PeakContestShopType::Peak) : m_type(type) {
        fileName = "MenuScene/NodeUI/FamilyStoreItem";
    }
    void setData(const ContestSlot& slot);

protected:
    void refreshNode() override;
    void initNode() override;
    virtual Found<ContestGoods> findGoods() const;  // null if the table has no such item
    // The condition that the player doesn't meet yet, as a text; empty if there is none.
    virtual std::string getLock() const;
    virtual void buy(const ContestGoods& goods);

    ContestSlot m_slot;

private:
    const PeakContestShopType m_type;
};
