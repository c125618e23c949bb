/*
 * Compares a lord's fight power with the player's and sets the marks and the button for him.
 */
#include "Arena/Challenged.h"

#include "Arena/PlacePlate.h"
#include "Looks/PlayerPictures.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

// Whole numbers avoid rounding. Against a power of 1000, an own power of 1100 is enough (11000 <=
// 11000), but 1099 isn't.
bool Challenged::isWeaker(int64_t power, int64_t ownPower) { return power * 11 <= ownPower * 10; }

void Challenged::show(Node& view, Node& stand, const Lord& lord, int64_t ownPower) {
    setPlayerFigure(stand.need<Sprite>("icon"), lord.icon);
    stand.need("icon").addTouchArea(view.need("plate"));
    stand.need<Label>("level").setString(std::to_string(lord.level));
    stand.need<PlacePlate>("rank").showPlace(lord.place);
    // A lord who is equal or only slightly weaker gets neither mark.
    view.need("stronger").setVisible(lord.power > ownPower);
    view.need("weaker").setVisible(isWeaker(lord.power, ownPower));
}

void Challenged::showButton(Button& button, const std::string& text, int64_t price, bool isBest) {
    button.setString(text);
    button.setPrice(price > 0 ? Theme::drawing("ingot") : nullptr, price > 0 ? std::to_string(price) : "");
    // A price takes away the highlight even from the best target.
    button.setKind(isBest && price <= 0 ? Button::Kind::Primary : Button::Kind::Secondary);
}
