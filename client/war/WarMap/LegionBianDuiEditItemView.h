#pragma once

#include <functional>

#include "Item/ItemNode.h"

class ColorLayer;
class TextBadge;

// A hero in the formation editor: in the list of heroes or in one of the six slots.
class LegionBianDuiEditItemView : public ItemNode {
public:
    struct Marks {
        int weary = 0;  // how tired the hero is (厌战), see WarMap::getDebuffCount()
        int team = 0;   // number of the formation on his badge; 0 hides the badge
        bool isInTeam = false, isInThisTeam = false;
        int64_t power = 0;  // fight power below the hero; 0 hides it
    };
    struct Hooks {
        std::function<Marks(int heroId)> getMarks;
        std::function<void(int heroId)> select;
    };
    explicit LegionBianDuiEditItemView(Hooks hooks) : ItemNode(0, std::nullopt, false), m_hooks(std::move(hooks)) {}
    void init() override;
    void setModel(int heroId);  // 0: an empty slot

private:
    Hooks m_hooks;
    std::shared_ptr<ColorLayer> m_shade;
    std::shared_ptr<Node> m_tick, m_weary;
    std::shared_ptr<Label> m_wearyCount, m_power;
    std::shared_ptr<TextBadge> m_team;
};
