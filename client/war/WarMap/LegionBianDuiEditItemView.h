#pragma once

#include <functional>

#include "Item/ItemNode.h"

class ColorLayer;
class TextBadge;

// A hero in the editor of formations: in the list of all, or in one of the six places.
class LegionBianDuiEditItemView : public ItemNode {
public:
    struct Marks {
        int weary = 0;  // how often he is weakened on this map
        int team = 0;   // the number that he wears, 0 for none
        bool isInTeam = false, isInThisTeam = false;
        int64_t power = 0;  // below him; 0: it isn't shown
    };
    struct Hooks {
        std::function<Marks(int heroId)> getMarks;
        std::function<void(int heroId)> select;
    };
    explicit LegionBianDuiEditItemView(Hooks hooks) : ItemNode(0, std::nullopt, false), m_hooks(std::move(hooks)) {}
    void init() override;
    void setModel(int heroId);  // 0: nobody

private:
    Hooks m_hooks;
    std::shared_ptr<ColorLayer> m_shade;
    std::shared_ptr<Node> m_tick, m_weary;
    std::shared_ptr<Label> m_wearyCount, m_power;
    std::shared_ptr<TextBadge> m_team;
};
