#pragma once

#include <string>

#include "Bag/DepotManager.h"

class Node;

// A tab of the bag: which items it lists, and what it says and offers of the chosen one. All tabs share the pane.
class DepotBaseTabNode {
public:
    explicit DepotBaseTabNode(Node& pane) : m_pane(pane) {}
    virtual ~DepotBaseTabNode() = default;
    virtual DepotManager::ItemList getDepotItemList() const;
    // Null when there is nothing to show.
    void refreshInfoUI(const std::shared_ptr<BaseItemModel>& item);

    int64_t selected = 0;  // uid; the tab remembers it while others are shown

protected:
    // What is told below the item's name, with colour tags.
    virtual std::string getDesc(const BaseItemModel& item) const;
    // What else the pane shows, and its buttons; it is clear before.
    virtual void refreshButtonUI(const BaseItemModel& item);

    void setNodesVisible(std::initializer_list<const char*> names, bool visible);
    void showText(const char* label, const std::string& richText);
    // The handler gets the item as it is when the button is tapped; it isn't called for one that is gone or another
    // kind now.
    void showButton(const char* name, const BaseItemModel& item, std::function<void(BaseItemModel&)> onTap,
                    bool isGray = false);
    void showSell(const BaseItemModel& item);
    void showPrice(const BaseItemModel& item);
    Node& m_pane;
};

// Equipment and treasures that nobody wears.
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
