#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "RewardItem.h"
#include "platform/Node.h"

class Label;
class Sprite;

// The item cell: quality frame, icon and, where it matters, a count. Pressing it shows the item's tips.
//
//   auto cell = create<ItemNode>(101, 500);
class ItemNode : public Node {
public:
    // `isCost`: the count is what is needed; showNeedNum() sets what is owned against it.
    explicit ItemNode(int itemId = 0, std::optional<int64_t> count = {}, bool isCost = false, bool ownTouch = true);
    explicit ItemNode(const RewardItem& item) : ItemNode(item.id, item.count) {}

    void init() override;
    // Shows another item in the same cell.
    void initItem(int itemId, std::optional<int64_t> count = {}, bool isCost = false);

    int getItemId() const { return m_id; }
    int64_t getItemCount() const;  // how many the player owns
    const std::string& getItemName() const;
    int getQuality() const;

    struct Need {
        int64_t owned = 0, needed = 0, uid = 0;  // of a stack, to be used up
        bool isEnough() const { return owned >= needed; }
    };
    Need showNeedNum(std::optional<int64_t> needed = {});

    void setToEquip(int strength, int level);
    void setToNormal();
    void setToFabao(int level, int refine, int star);
    void setCustomCount(const std::string& text, bool visible = true);
    void showName();
    void setShowGray(bool gray) { setGray(gray); }
    void setIsShowQualityEffect(bool show);
    void setSelected(bool selected);
    void setTouchEnable(bool enable);
    void refresh();

    Sprite& getQualityFrame() { return *m_qualityBg; }

protected:
    int m_id;
    std::optional<int64_t> m_count;
    bool m_isCost, m_ownTouch;

private:
    std::shared_ptr<Sprite> m_qualityBg, m_icon;
    std::shared_ptr<Label> m_countText, m_strength, m_name;
    std::shared_ptr<Node> m_selected, m_glow;
};
