#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "RewardItem.h"
#include "platform/Sprite.h"

class Label;

// An item cell: quality frame, icon and count. The player sees the item's description while he presses the cell.
//
//   auto cell = create<ItemNode>(101, 500);
class ItemNode : public Node {
public:
    explicit ItemNode(int itemId = 0, std::optional<int64_t> count = {}, bool ownTouch = true);
    explicit ItemNode(const RewardItem& item) : ItemNode(item.id, item.count) {}

    void init() override;
    // Shows another item in the same cell.
    void initItem(int itemId, std::optional<int64_t> count = {});
    void initHero(int heroId, int level, int stars, int quality = 0);  // quality 0: as in ItemConfig

    int getItemId() const { return m_id; }
    int64_t getItemCount() const;  // how much of the item the player owns
    const std::string& getItemName() const;
    int getQuality() const;

    struct Need {
        int64_t owned = 0, needed = 0, uid = 0;  // uid: the item's entry in the bag
        bool isEnough() const { return owned >= needed; }
    };
    // Shows "owned/needed" in the cell. `needed` is the cell's own count if it isn't given. refresh() updates the owned
    // count.
    Need showNeedNum(std::optional<int64_t> needed = {});

    void setToEquip(int strength, int level);
    void setToFabao(int level, int refine, int star);
    void setToTactics(int star, int maxStar);
    void setToNormal();
    void setCustomCount(const std::string& text, bool visible = true);
    void showName(float wrap = 0);  // `wrap`: maximum width of a line; 0: one line
    float getNameWidth() const;
    void hideMark() { m_mark->setOpacity(0); }  // hides the mark in the corner, see ItemPicture
    // Changes the size of the cell (87 by default). The texts in a small cell stay large enough to read.
    void setCellSize(float size);
    void setShowGray(bool gray) { setGray(gray); }
    void setIsShowQualityEffect(bool show);  // shows the glow of the highest qualities
    void setSelected(bool selected);
    void setTouchEnable(bool enable);
    void refresh();

    Sprite& getQualityFrame() { return *m_qualityBg; }

protected:
    int m_id;
    std::optional<int64_t> m_count;
    bool m_ownTouch;

private:
    void setGrowth(const std::string& richText, int level);

    std::optional<std::string> m_customCount;
    std::optional<int64_t> m_needed;  // set if the cell shows "owned/needed"
    int m_heroQuality = 0;            // quality of an upgraded hero; 0: as in the table
    bool m_isGlowing = false;
    std::shared_ptr<Sprite> m_qualityBg, m_icon, m_mark;
    std::shared_ptr<Label> m_countText, m_growth, m_name;
    float m_nameWrap = 0;
    std::shared_ptr<Node> m_selected;
};
