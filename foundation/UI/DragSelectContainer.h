#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

// An item in a DragSelectContainer.
class SelectableItem {
public:
    virtual void setSelect(bool isSelected) = 0;
    // Called when the container scales the item. The item can then correct the size of its parts.
    virtual void onScale(float /*scale*/) {}
    // Called when the player taps the item. Returns true if the item handles the tap itself, so that it isn't selected.
    virtual bool onClick() { return false; }

protected:
    ~SelectableItem() = default;
};

// A row of items that the player drags sideways. The item that comes to rest in the middle is selected. By default, a
// tap on an item also selects it.
class DragSelectContainer : public Node {
public:
    struct Info {
        float width = 0, height = 0;  // of the visible area
        float space = 0;              // between two items
        bool isRound = false;         // the first item follows the last one
        float maxScale = 1, minScale = 1;
        float initSpeed = 300;     // in units per second
        bool followsDrag = false;  // a short drag is enough to move to the next item
    };
    explicit DragSelectContainer(const Info& info);

    // An item derives from both Node and SelectableItem.
    template <class Item>
    void addItemNode(std::shared_ptr<Item> item) {
        m_items.push_back({item, item.get()});
        m_strip->addChild(std::move(item));
        arrange();
    }
    // Selects an item and moves it to the middle. Positions count from 1.
    void setItemToCenter(int index);
    void setPreItemToCenter() { setItemToCenter(m_selected - 1); }
    void setNexItemToCenter() { setItemToCenter(m_selected + 1); }
    int getSelected() const { return m_selected; }
    void showItem(bool visible) { m_strip->setVisible(visible); }

    bool isDragTarget() const override { return true; }
    bool wantsDrag(const Touch& touch) const override;

private:
    struct Item {
        std::shared_ptr<Node> node;
        SelectableItem* item;
    };
    void arrange();
    void settle(float way = 0);
    float step() const;  // from one item to the next
    // Returns the distance of an item from the middle. It is negative on the left.
    float awayOf(size_t item) const;

    Info m_info;
    std::shared_ptr<Node> m_strip;
    std::vector<Item> m_items;
    int m_selected = 0;
    float m_shift = 0;  // how far the items have been moved to the right, in layout units
};
