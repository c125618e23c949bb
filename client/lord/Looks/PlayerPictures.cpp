/*
 * Finds or draws the pictures of a lord: portrait, frame and whole figure. The functions combine
 * the file of a picture with a drawn substitute, which is shown when there is no such picture.
 * Portrait ids are looked up among the heroes first for the portrait and the person, but
 * getPlayerFigure() doesn't look there. Drawn pictures are fitted to the content size of the
 * target node, so the node should have its size before the call.
 */
#include "Looks/PlayerPictures.h"

#include <string>
#include <utility>

#include "Hero/HeroDisplay.h"
#include "platform/Art.h"
#include "platform/DrawnNodes.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "shared/heroes/HeroTables.h"
#include "shared/lord/AppearanceTables.h"

Theme::Person getPlayerPerson(int portraitId, const std::string& name, int quality) {
    // For a hero, `name` is ignored and the person comes from his table row.
    if (const auto hero = HeroConfig::find(portraitId)) return personOf(*hero, quality);
    return {name,
            quality,
            Theme::Country::None,
            {.art = getPlayerFigure(portraitId).name, .height = 175, .side = 76, .isOutdoors = true}};
}

void setPlayerIconNodeImage(Sprite& image, int portraitId, const std::string& name, int quality) {
    const float side = image.getContentSize().width;
    image.setImage(getPlayerIcon(portraitId),
                   Theme::portrait(getPlayerPerson(portraitId, name, quality), side > 0 ? side : 58));
}

std::string getPlayerIcon(int portraitId) {
    if (HeroConfig::find(portraitId)) return getHeroIcon(portraitId);
    const auto row = ImageConfig::find(portraitId);
    if (portraitId <= 0) return "";
    // An id without a row still gets a file name: 7 gives "Icons/Player/icon7.png".
    return row ? row->head : "Icons/Player/icon" + std::to_string(portraitId) + ".png";
}

// Adds a frame with a light that moves around it. Frames of the highest qualities also have flames.
void setPlayerEffectNodeTo(Node& image, int effectId) {
    constexpr const char* kName = "playerEffect";
    // The old frame goes before the row is looked up, so an id without a row removes it, and
    // repeated calls don't pile up frames.
    if (Node* old = image.find(kName)) old->removeFromParent();
    const auto row = ImageEffectConfig::find(effectId);
    if (!row) return;
    // Size of the portrait for which the frame is drawn; seconds for one round of the light.
    constexpr float kRound = 100, kSeconds = 6;
    constexpr int kBurns = 5, kFlames = 4;  // minimum quality with flames; flames per side
    const float side = image.getContentSize().width, scale = side / kRound, half = side / 2;
    Node& frame = image.add(std::make_shared<Node>());
    frame.setName(kName);
    // The frame's origin is the centre of the image, so its children use offsets between -half and
    // half.
    frame.setPosition(half, image.getContentSize().height / 2);
    // Below the minimum quality the loop ends at once. Otherwise it adds 16 flames, four for each
    // side.
    for (int i = 0; row->quality >= kBurns && i < 4 * kFlames; ++i) {
        constexpr float kQuarter = 90, kOut = 1.1f;
        Node& edge = frame.add(std::make_shared<Node>());
        // The turned node lets every flame use the same position for one side: i / kFlames gives 0
        // to 3, thus 0, 90, 180 or 270 degrees.
        edge.setRotation(kQuarter * static_cast<float>(i / kFlames));
        // Spreads the four flames evenly over the side, at -0.75, -0.25, 0.25 and 0.75 of its half
        // length.
        const float along = (static_cast<float>(i % kFlames) + 0.5f) / kFlames * 2 - 1;
        edge.add(std::make_shared<Art>(Art::Picture{"fire", "", scale * 0.8f})).setPosition(along * half, half * kOut);
    }
    frame.add(std::make_shared<Art>(Art::Picture{"head-rim", "quality" + std::to_string(row->quality), scale}));
    auto& light = frame.add(std::make_shared<MovingLight>(12 * scale));
    // The light starts where the last move ends, so the rounds join without a jump. Its path is a
    // square built from the width alone, at 1.5 seconds a side.
    light.setPosition(-half, half);
    light.runAction(repeatForever(sequence(moveTo(kSeconds / 4, {half, half}), moveTo(kSeconds / 4, {half, -half}),
                                           moveTo(kSeconds / 4, {-half, -half}), moveTo(kSeconds / 4, {-half, half}))));
}

void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::shared_ptr<Texture>& missing) {
    const Art::Picture figure = getPlayerFigure(portraitId);
    // Writes into the caller's texture, which therefore must not be null; a name that is already
    // set stays.
    if (missing->name.empty()) missing->name = figure.name;
    image.setTexture(pictureOf(figure.file, missing));
}

void setPlayerFeltNodeResource(Sprite& image, int portraitId, const std::string& name) {
    setPlayerFeltNodeResource(image, portraitId,
                              Theme::heroCard(getPlayerPerson(portraitId, name), image.getContentSize()));
}

void setPlayerFigure(Sprite& image, int portraitId) {
    constexpr float kPainted = 200, kPlumes = 64;  // height of the figure; space above his head
    const Size room = image.getContentSize();
    // A room 300 high gives the scale 1.5, and the space for the headdress grows with it to 96.
    const Art::Picture figure = getPlayerFigure(portraitId, room.height / kPainted);
    const auto texture = picture(keyOf("lord", figure.name, room.width, room.height), room, kPlumes * figure.scale,
                                 Art::subject(figure, room.width / 2, room.height));
    texture->name = figure.name;
    image.setTexture(pictureOf(figure.file, texture));
}

Art::Picture getPlayerFigure(int portraitId, float scale) {
    constexpr int kFirst = 3;  // portraits without a drawing use the first three in turn
    const std::string id = std::to_string(portraitId);
    Art::Picture figure{.name = "lord-" + id, .scale = scale};
    // Without a drawing of its own, portrait 8 uses (8 - 1) % 3 + 1 = 2, thus "lord-2"; ids of 0
    // or less use "lord-1".
    if (!Art::exists(figure.name))
        figure.name = "lord-" + std::to_string(portraitId > 0 ? (portraitId - 1) % kFirst + 1 : 1);
    const auto row = ImageConfig::find(portraitId);
    // The file is named after the real id, not after the drawing chosen above. Ids of 0 or less
    // get no file.
    if (portraitId > 0) figure.file = row && !row->image.empty() ? row->image : "Icons/Player/quanshen" + id + ".png";
    return figure;
}
