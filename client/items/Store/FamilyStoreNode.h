#pragma once

#include <vector>

#include "NodeUI.h"
#include "Store/StoreTypes.h"

// The page of a legion's shops.
class FamilyStoreNode : public NodeUI {
public:
    FamilyStoreNode();

protected:
    explicit FamilyStoreNode(std::vector<StoreType> stores);
    void initNode() override;

private:
    const std::vector<StoreType> m_stores;
};

// The same without the shop for military merit.
class FamilyStoreTabNode : public FamilyStoreNode {
public:
    FamilyStoreTabNode();
};
