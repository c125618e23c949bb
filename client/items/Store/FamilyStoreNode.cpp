/*
 * Builds a page of shop tabs from a list of stores. Each public constructor passes its own list to
 * the protected one, which keeps it and sets the layout. initNode then turns the list into tabs
 * and opens the first store.
 */
#include <vector>

#include "NodeUI.h"
#include "Registry.h"
#include "Store/StorePage.h"
#include "shared/items/StoreTypes.h"

// The legion's shops (军团商店) as a page with tabs.
class FamilyStoreNode : public NodeUI {
public:
    FamilyStoreNode();

protected:
    explicit FamilyStoreNode(std::vector<StoreType> stores);
    void initNode() override;

private:
    const std::vector<StoreType> m_stores;
};

// The same page without the shop for military merit (军功商店). No screen uses this page.
class FamilyStoreTabNode : public FamilyStoreNode {
public:
    FamilyStoreTabNode();
};
REGISTER_VIEW(FamilyStoreNode, "Store.FamilyStoreNode");
REGISTER_VIEW(FamilyStoreTabNode, "Store.FamilyStoreTabNode");

FamilyStoreNode::FamilyStoreNode()
    : FamilyStoreNode(std::vector{StoreType::kFamilyContribution, StoreType::kFamilyShare, StoreType::kFamilyLevel,
                                  StoreType::kFamilyFight}) {}
FamilyStoreTabNode::FamilyStoreTabNode()
    : FamilyStoreNode(std::vector{StoreType::kFamilyContribution, StoreType::kFamilyShare, StoreType::kFamilyLevel}) {}

FamilyStoreNode::FamilyStoreNode(std::vector<StoreType> stores) : m_stores(std::move(stores)) {
    fileName = "MenuScene/NodeUI/FamilyStoreNode";
}

void FamilyStoreNode::initNode() {
    std::vector<StoreTabs::Tab> tabs;
    // The size is read before the push, so the first store gets the button `tep1` and the fourth
    // `tep4`.
    for (const StoreType store : m_stores) tabs.push_back({store, &need("tep" + std::to_string(tabs.size() + 1))});
    // The layout has four buttons, and with three stores the last one would lead nowhere.
    need("tep4").setVisible(m_stores.size() == 4);
    // front() needs a list with at least one store.
    need("page").add(create<StoreTabs>(StoreTabs::Info{.tabs = std::move(tabs), .first = m_stores.front()}));
}
