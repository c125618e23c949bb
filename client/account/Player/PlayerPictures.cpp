/*
 * Turns the ids of portraits, effects and titles into pictures on the nodes that callers pass in.
 * For portraits a painted replacement with a surname is set before the picture is requested, so
 * that something can be shown if the file is missing.
 */
#include "Player/PlayerPictures.h"

#include <string>
#include <utility>

#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {
// For portraits whose pictures are missing.
const char* surnameOf(int portraitId) {
    constexpr const char* kSurnames[] = {"刘", "曹", "孙", "关", "张", "赵", "诸", "周"};
    // The surnames repeat after eight: portrait 9 gives (9 - 1) % 8 = 0, the same as portrait 1.
    // Ids of 0 or less also get the first.
    return kSurnames[static_cast<size_t>(portraitId > 0 ? portraitId - 1 : 0) % std::size(kSurnames)];
}
}  // namespace

void setPlayerIconNodeImage(Sprite& image, int portraitId, int quality) {
    // A node without a width gets a portrait 58 wide.
    image.setMissing(Theme::portrait(surnameOf(portraitId), quality,
                                     image.getContentSize().width > 0 ? image.getContentSize().width : 58));
    image.setImage("Icons/Player/" + std::to_string(portraitId) + ".png");
}

void setPlayerEffectNodeTo(Node& image, int effectId) {
    constexpr const char* kName = "playerEffect";
    // The old effect is found by its name and removed first, or effects would pile up on the node.
    if (Node* old = image.find(kName)) old->removeFromParent();
    if (effectId <= 0) return;
    auto& effect = image.add(std::make_shared<Skeleton>("playerEffect" + std::to_string(effectId)));
    effect.setName(kName);
    effect.setPosition(image.getContentSize().width / 2, image.getContentSize().height / 2);
    effect.play("animation", true);
}

void setPlayerFeltNodeResource(Sprite& image, int portraitId, std::shared_ptr<Texture> missing) {
    image.setMissing(missing ? std::move(missing)
                             : Theme::heroCard(surnameOf(portraitId), 5, Theme::Country::None, {180, 270}));
    image.setImage("Icons/PlayerBig/" + std::to_string(portraitId) + ".png");
}

void setPlayerTitleWithImgNode(int titleId, Node& background, Sprite& image) {
    background.setVisible(titleId > 0);
    image.setVisible(titleId > 0);
    if (titleId > 0) image.setImage("Icons/Title/" + std::to_string(titleId) + ".png");
}

std::string getPlayerFigure(int portraitId) {
    constexpr int kFirstRare = 101, kLastRare = 102, kPainted = 3;  // the common ones come again
    // Portraits 101 and 102 have figures of their own. The others share three: 5 gives (5 - 1) % 3
    // + 1 = 2, and 0 or less gives 1.
    const bool isRare = portraitId >= kFirstRare && portraitId <= kLastRare;
    return "lord-" + std::to_string(isRare ? portraitId : portraitId > 0 ? (portraitId - 1) % kPainted + 1 : 1);
}
