#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "RewardItem.h"
#include "platform/Sprite.h"

class BaseItemModel;
class Hero;
class Label;

// The item cell: quality frame, icon and, where it matters, a count. Pressing it shows the item's tips.
//
//   auto cell = create<ItemNode>(101, 500);
class ItemNode : public Node {
public:
    explicit ItemNode(int itemId = 0, std::optional<int64_t> count = {}, bool ownTouch = true);
    explicit ItemNode(const RewardItem& item) : ItemNode(item.id, item.count) {}

    void init() override;
    // Shows another item in the same cell.
    void initItem(int itemId, std::optional<int64_t> count = {});
    // An entry of the bag, with what has grown on it.
    void initItem(const BaseItemModel& item, std::optional<int64_t> count = {});
    void initItem(const Hero& hero);
    void initHero(int heroId, int level, int stars, int quality = 0);  // 0: that of his kind

    int getItemId() const { return m_id; }
    int64_t getItemCount() const;  // how many the player owns
    const std::string& getItemName() const;
    int getQuality() const;

    struct Need {
        int64_t owned = 0, needed = 0, uid = 0;  // of a stack, to be used up
        bool isEnough() const { return owned >= needed; }
    };
    // What is owned against what is needed: the amount given, else the cell's count. refresh() counts anew.
    Need showNeedNum(std::optional<int64_t> needed = {});

    void setToEquip(int strength, int level);
    void setToFabao(int level, int refine, int star);
    void setToTactics(int star, int maxStar);
    void setToNormal();
    void setCustomCount(const std::string& text, bool visible = true);
    void showName(float wrap = 0);  // in lines no longer than that
    float getNameWidth() const;
    void hideMark() { m_mark->setOpacity(0); }  // of what follows the "·" in its name
    // Smaller or larger than 87, with texts that stay readable.
    void setCellSize(float size);
    void setShowGray(bool gray) { setGray(gray); }
    void setIsShowQualityEffect(bool show);  // the glow of the highest qualities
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
    std::optional<int64_t> m_needed;  // of a cost cell
    int m_heroQuality = 0;            // of one who was raised, else 0
    bool m_isGlowing = false;
    std::shared_ptr<Sprite> m_qualityBg, m_icon, m_mark;
    std::shared_ptr<Label> m_countText, m_growth, m_name;
    float m_nameWrap = 0;
    std::shared_ptr<Node> m_selected;
};
