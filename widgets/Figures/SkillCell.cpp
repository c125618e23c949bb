/*
 * Draws a skill as a quality frame with a picture on it, and registers this cell as a layout
 * element. init() creates both sprites once and the show methods only swap their images, so init()
 * must run first.
 */
#include "Figures/SkillCell.h"

#include "Pictures/ThemeItems.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"

namespace {
const Layout::NewElement skillCellElement("SkillCell", [](LayoutElement& e) {
    auto cell = create<SkillCell>();
    cell->setCellSize(e.number("size", SkillCell::kSize));
    return cell;
});
}  // namespace

void SkillCell::init() {
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({kSize, kSize});
    for (auto* picture : {&m_frame, &m_icon}) {
        *picture = std::make_shared<Sprite>();
        (*picture)->setPosition(kSize / 2, kSize / 2);
        addChild(*picture);
    }
}

void SkillCell::showEmpty(int quality) {
    m_frame->setImage("MenuScene/itemQuality" + std::to_string(quality) + ".png", Theme::itemFrame(quality));
    m_icon->setVisible(false);
}

void SkillCell::show(const std::string& name, int quality, const std::string& picture) {
    showEmpty(quality);
    // showEmpty() has just hidden the icon, so it must be made visible after that call.
    m_icon->setVisible(true);
    m_icon->setImage(picture, Theme::skillPicture(quality, Text::getChar(name, 1), Art::emblemOf(name)));
}

// Scales the whole node, so the sprites keep their positions inside it: a size of 58 gives 58 /
// 87, about 0.67.
void SkillCell::setCellSize(float size) { setScale(size / kSize); }
