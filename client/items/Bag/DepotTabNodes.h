#pragma once

#include <string>

#include "Bag/DepotManager.h"

class Node;

// The base class of the bag's tabs, and itself the tab for props (道具). A tab returns the items of its list and fills
// the pane that describes the selected item. All tabs use the same pane.
class DepotBaseTabNode {
public:
    explicit DepotBaseTabNode(Node& pane) : m_pane(pane) {}
    virtual ~DepotBaseTabNode() = default;
    virtual DepotManager::ItemList getDepotItemList() const;
    // Shows an item in the pane. Null hides the pane.
    void refreshInfoUI(const std::shared_ptr<BaseItemModel>& item);

    int64_t selected = 0;  // uid of the selected item; each tab has its own

protected:
    // Returns the description below the item's name, with colour tags.
    virtual std::string getDesc(const BaseItemModel& item) const;
    // Shows the buttons and other nodes that this tab needs. They are hidden before the call.
    virtual void refreshButtonUI(const BaseItemModel& item);

    void setNodesVisible(std::initializer_list<const char*> names, bool visible);
    void showText(const char* label, const std::string& richText);
    // Shows a button of the pane. The handler receives the current item from the bag. It isn't called if the item is
    // gone or has become an item of another type.
    void showButton(const char* name, const BaseItemModel& item, std::function<void(BaseItemModel&)> onTap,
                    bool isGray = false);
    void showSell(const BaseItemModel& item);
    void showPrice(const BaseItemModel& item);
    Node& m_pane;
};

// Equipment and treasures that no hero wears.
class DepotEquipTabNode : public DepotBaseTabNode {
public:
    using DepotBaseTabNode::DepotBaseTabNode;
    DepotManager::ItemList getDepotItemList() const override;

protected:
    std::string getDesc(const BaseItemModel& item) const override;
    void refreshButtonUI(const BaseItemModel& item) override;
};

class DepotSpallTabNode : public DepotBaseTabNode {
public:
    using DepotBaseTabNode::DepotBaseTabNode;
    DepotManager::ItemList getDepotItemList() const override { return DepotManager::instance().getSpallItemList(); }

protected:
    void refreshButtonUI(const BaseItemModel& item) override;
};

class DepotRuneTabNode : public DepotBaseTabNode {
public:
    using DepotBaseTabNode::DepotBaseTabNode;
    DepotManager::ItemList getDepotItemList() const override;

protected:
    std::string getDesc(const BaseItemModel& item) const override;
    void refreshButtonUI(const BaseItemModel& item) override;
};
