#include "Store/FamilyStoreNode.h"

#include "Registry.h"
#include "Store/StorePage.h"

REGISTER_VIEW(FamilyStoreNode, "Family.FamilyStoreNode");

void FamilyStoreNode::initNode() {
    using enum StoreType;
    std::vector<StoreTabs::Tab> tabs;
    for (const StoreType store : {kFamilyContribution, kFamilyShare, kFamilyLevel, kFamilyFight})
        tabs.push_back({store, &need("tep" + std::to_string(tabs.size() + 1))});
    need("page").add(create<StoreTabs>(StoreTabs::Info{.tabs = std::move(tabs), .first = kFamilyContribution}));
}
