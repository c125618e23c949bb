/*
 * Fills nodes that other layouts own with the seal and the benefits of one title. Both functions
 * set visibility, colour and text in either direction, so the same node can be filled again for
 * another title.
 */
#include "Nobility/NobilityNode.h"

#include "Nobility/NobilityManager.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"

static std::shared_ptr<Texture> sealPicture(const NobilityTitleConfig& title, Size room) {
    // Height of the picture, distance from its top to the middle of the seal, and size of the character, all before
    // scaling.
    constexpr float kHeight = 176, kMiddle = 72, kSign = 52;
    // For a room of 220 x 242 the scale is 242 / 176 = 1.375. The middle of the seal is then at x
    // 110, y 99, and the character is 71.5 high.
    const float scale = room.height / kHeight;
    const float x = room.width / 2, y = kMiddle * scale;
    Texture::Layers seal = Art::subject({"title", title.tones, scale}, x, y);
    // Captures by value, because the drawing may run after this function has returned.
    seal.overlay = [=, sign = title.character](Canvas& canvas) {
        canvas.text(sign, x, y + 10 * scale, kSign * scale, Palette::cinnabar0, {.font = Font::K, .align = 0.5f});
    };
    // The key names all that the drawing depends on, so seals that differ in colours, character or
    // size get different keys.
    return picture(keyOf("title", title.tones, title.character, room.width, room.height), room, 0, std::move(seal));
}

void showNobility(const Node& node, const NobilityTitleConfig& title) {
    const bool isLocked = title.id > NobilityManager::instance().getNobility();
    auto& icon = node.need<Sprite>("icon");
    icon.setImage(title.icon, sealPicture(title, icon.getContentSize()));
    icon.setColor(isLocked ? rgb(0x787878) : kWhite);
    node.need("lock").setVisible(isLocked);
}

void showPrivileges(const Node& view, const NobilityTitleConfig& title, const char* caption, const char* value) {
    int line = 0;
    for (const std::string* description : title.descriptions()) {
        // Counts from 1, so the view must have all four labels, even for a title with fewer
        // benefits.
        auto& text = view.need<Label>("text" + std::to_string(++line));
        text.setVisible(!description->empty());
        text.setRichText(Serialize::fill(*description, caption, value));
    }
}
