#include <algorithm>

#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Widgets.h"

namespace {

// A button in the menu of a city on a map. Two labels below the button show its name and its effect. `order` is the key
// of the name, and the key of the effect ends with "_brings".
//
//   <MapOrder name="troops" kind="activity" character="部" order="LegionScene_troops" dx="-116" dy="70"/>
class MapOrder : public Node {
public:
    MapOrder(Theme::Tile tile, const std::string& character, const std::string& order) {
        constexpr float kRadius = 24, kSlip = 44, kUnderButton = 4, kMargins = 18;
        auto name = std::make_shared<Label>(Serialize::text(order), Label::Style{.font = Font::SB, .size = 16});
        const std::string brings = order + "_brings";
        auto effect = std::make_shared<Label>(Serialize::text(brings), Label::Style{.size = 15, .color = "New3"});
        const float width = std::max(name->getContentSize().width, effect->getContentSize().width) + kMargins;
        setAnchorPoint({0.5f, 0.5f});
        setCareful();
        // The node is symmetrical, so that the button is in its centre.
        setContentSize({width, 2 * (kSlip - kUnderButton + kRadius)});
        auto slip = std::make_shared<ThemeBox>(Look::Strip);
        slip->setContentSize({width, kSlip});
        add(slip).setPlacement({.bottom = 0});
        add(name).setPlacement({.bottom = 18});
        add(effect).setPlacement({.bottom = 1});
        add(std::make_shared<EntryButton>(tile, character, "", kRadius)).setPlacement({});
    }
};

const Layout::NewElement mapOrderElement("MapOrder", [](LayoutElement& e) {
    const auto tile = e.choice<Theme::Tile>("kind", {"feature", "activity", "system"});
    return std::make_shared<MapOrder>(tile, e.text("character"), e.text("order"));
});

}  // namespace
