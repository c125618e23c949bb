/*
 * Fills and animates the card of a winner. The functions keep no state: the caller passes the card
 * each time, and the parts are found by their names in the layout.
 */
#include "Palace/WinnerCard.h"

#include <nlohmann/json.hpp>

#include "Looks/PlayerPictures.h"
#include "Scene.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

void WinnerCard::show(Node& card, int64_t roleId, const std::string& name, int portraitId) {
    setPlayerFigure(card.need<Sprite>("icon"), portraitId);
    card.need<Label>("name").setString(name);
    // The handler copies the id, so it still works after the caller's data about the winner has
    // been replaced.
    card.need("icon").onTap([roleId] { g_scene->openDialog("Player.RoleInfoPanel", {{"id", roleId}}); });
}

void WinnerCard::showHeart(Node& card, Heart heart) {
    card.need("xin").setVisible(heart != Heart::kHidden);
    card.need("xin").setGray(heart == Heart::kGiven);
}

// Sends up three hearts that start 0, 0.1 and 0.2 seconds after the call and drift by -16, 0 and
// 16 while rising 70. Each moves for 0.8 seconds, fades during the second half and then removes
// itself, so the last is gone after about one second.
void WinnerCard::thank(Node& card) {
    constexpr float kRise = 70, kApart = 16, kTime = 0.8f;
    Node& heart = card.need("xin.aixin");
    for (int i = -1; i <= 1; ++i) {
        auto& small = card.add(std::make_shared<Art>(Art::Picture{.name = "heart", .scale = 0.6f}), 1);
        // The big heart lies inside the button but the small ones are children of the card, so its
        // position has to go through world space.
        small.setPosition(card.convertToNodeSpace(heart.getParent()->convertToWorldSpace(heart.getPosition())));
        const auto x = static_cast<float>(i);
        small.runAction(sequence(delay(0.1f * (x + 1)),
                                 parallel(moveBy(kTime, {x * kApart, kRise}).eased(Ease::SineOut),
                                          sequence(delay(kTime / 2), fadeOut(kTime / 2))),
                                 removeSelf()));
    }
}
