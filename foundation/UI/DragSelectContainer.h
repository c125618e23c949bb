#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/Node.h"

// Something in a carousel that knows whether it is chosen.
class SelectableItem {
public:
    virtual void setSelect(bool isSelected) = 0;
    // The container draws it at this size; it may keep parts of itself from shrinking.
    virtual void onScale(float /*scale*/) {}
    // True: a tap has its own meaning and chooses nothing.
    virtual bool onClick() { return false; }

protected:
    ~SelectableItem() = default;
};

// A row of items that the player drags sideways; the one that comes to rest in the middle is chosen. So is one that is
// tapped.
class DragSelectContainer : public Node {
public:
    struct Info {
        float width = 0, height = 0;  // what is seen
        float space = 0;              // between two items
        bool isRound = false;         // the first follows the last
        float maxScale = 1, minScale = 1;
        float initSpeed = 300;     // units a second
        bool followsDrag = false;  // a short drag already reaches the next item
    };
    explicit DragSelectContainer(const Info& info);

    // An item is a node and SelectableItem.
    template <class Item>
    void addItemNode(std::shared_ptr<Item> item) {
        m_items.push_back({item, item.get()});
        m_strip->addChild(std::move(item));
        arrange();
    }
    // Positions from 1.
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
    // How far an item is from the middle.
    float awayOf(size_t item) const;

    Info m_info;
    std::shared_ptr<Node> m_strip;
    std::vector<Item> m_items;
    int m_selected = 0;
    float m_shift = 0;  // of the strip, in units
};
