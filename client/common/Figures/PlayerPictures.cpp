/*
 * Turns portrait and effect ids into what is seen of a player: the small portrait, the frame
 * around it, the large figure and the name of its painted version. The setters give the sprite a
 * substitute along with the path built from the id. The frame is a child node of the portrait,
 * found again by its name.
 */
#include "Figures/PlayerPictures.h"

#include <string>
#include <utility>

#include "Looks/AppearanceTables.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/DrawnNodes.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {
// For portraits whose pictures are missing.
const char* surnameOf(int portraitId) {
    constexpr const char* kSurnames[] = {"刘", "曹", "孙", "关", "张", "赵", "诸", "周"};
    // Ids from 1 on run through the list and start over, so 1 and 9 share the first surname. Zero
    // and negative ids get the first too, which keeps the index from going below 0.
    return kSurnames[static_cast<size_t>(portraitId > 0 ? portraitId - 1 : 0) % std::size(kSurnames)];
}
}  // namespace

void setPlayerIconNodeImage(Sprite& image, int portraitId, const std::string& name, int quality) {
    // A sprite that has no width yet gets a substitute of 58.
    image.setMissing(Theme::portrait(name.empty() ? surnameOf(portraitId) : Text::getChar(name, 1), quality,
                                     image.getContentSize().width > 0 ? image.getContentSize().width : 58));
    image.setImage("Icons/Player/" + std::to_string(portraitId) + ".png");
}

// A light runs round the frame; the highest ones burn.
void setPlayerEffectNodeTo(Node& image, int effectId) {
    constexpr const char* kName = "playerEffect";
    // The old frame goes first, so repeated calls don't stack frames, and an id without a row just
    // removes it.
    if (Node* old = image.find(kName)) old->removeFromParent();
    const ImageEffectConfig* row = ImageEffectConfig::find(effectId);
    if (!row) return;
    constexpr float kRound = 100, kSeconds = 6;  // the size of a portrait for which the frame is painted; of a round
    constexpr int kBurns = 5, kFlames = 4;       // a quality; a side
    const float side = image.getContentSize().width, scale = side / kRound, half = side / 2;
    Node& frame = image.add(std::make_shared<Node>());
    frame.setName(kName);
    frame.setPosition(half, image.getContentSize().height / 2);
    // The quality is part of the loop condition: below 5 no flame is added, from 5 on there are
    // 16.
    for (int i = 0; row->quality >= kBurns && i < 4 * kFlames; ++i) {
        constexpr float kQuarter = 90, kOut = 1.1f;
        Node& edge = frame.add(std::make_shared<Node>());
        // The integer division gives four flames in a row the same side: 0 to 3 aren't turned, 4
        // to 7 are turned by 90 degrees.
        edge.setRotation(kQuarter * static_cast<float>(i / kFlames));
        // Centres the flames in four equal parts of a side, at -0.75, -0.25, 0.25 and 0.75 of its
        // half. With a side of 100, the first stands at -37.5, and 55 from the centre.
        const float along = (static_cast<float>(i % kFlames) + 0.5f) / kFlames * 2 - 1;
        edge.add(std::make_shared<Art>(Art::Picture{"fire", "", scale * 0.8f})).setPosition(along * half, half * kOut);
    }
    frame.add(std::make_shared<Art>(Art::Picture{"head-rim", "quality" + std::to_string(row->quality), scale}));
    auto& light = frame.add(std::make_shared<MovingLight>(12 * scale));
    // The light starts in the corner where its round ends, so it repeats without a jump.
    light.setPosition(-half, half);
    light.runAction(repeatForever(sequence(moveTo(kSeconds / 4, {half, half}), moveTo(kSeconds / 4, {half, -half}),
                                           moveTo(kSeconds / 4, {-half, -half}), moveTo(kSeconds / 4, {-half, half}))));
}

void setPlayerFeltNodeResource(Sprite& image, int portraitId, std::shared_ptr<Texture> missing) {
    image.setMissing(std::move(missing));
    image.setImage("Icons/PlayerBig/" + std::to_string(portraitId) + ".png");
}

void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::string& name) {
    setPlayerFeltNodeResource(image, portraitId,
                              Theme::heroCard(name, 5, Theme::Country::None, image.getContentSize()));
}

std::string getPlayerFigure(int portraitId) {
    constexpr int kFirstRare = 101, kLastRare = 102, kPainted = 3;  // the common ones come again
    const bool isRare = portraitId >= kFirstRare && portraitId <= kLastRare;
    // 101 and 102 keep their own number. Others cycle through 1 to 3, so 4 gives "lord-1" and 5
    // "lord-2"; ids below 1 give "lord-1".
    return "lord-" + std::to_string(isRare ? portraitId : portraitId > 0 ? (portraitId - 1) % kPainted + 1 : 1);
}
