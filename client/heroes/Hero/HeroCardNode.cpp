/*
 * Draws a hero card from a small Info record, which comes from a layout element, a Hero or the
 * caller. The constructors only store the record or the layout name; init() loads the nodes and
 * then shows the record, so show() needs a loaded layout.
 */
#include "Hero/HeroCardNode.h"

#include <initializer_list>
#include <string>

#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemUtil.h"
#include "Setting.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroTables.h"

namespace {
const Layout::NewElement heroCardElement("HeroCard", [](LayoutElement& e) {
    return create<HeroCardNode>(HeroCardNode::Info{.heroId = e.integer("id", 0),
                                                   .level = e.integer("level", 1),
                                                   .stars = e.integer("stars", 0),
                                                   .power = e.integer("power", 0)});
});
}  // namespace

void HeroCardNode::init() {
    Layout::loadInto(*this, m_layout);
    show(m_info);
}

void HeroCardNode::show(const Hero* hero) {
    // The values must follow the order of the fields in Info.
    show(hero ? Info{hero->getId(), hero->getLevel(), hero->getStarLv(), hero->getFightPower(), hero->getQuality()}
              : Info());
}

void HeroCardNode::show(const Info& info) {
    m_info = info;
    // An id that the table doesn't contain looks like an empty place.
    const auto hero = HeroConfig::find(info.heroId);
    for (const char* part : {"picture", "disc", "level", "stars"}) need(part).setVisible(hero != nullptr);
    need("gap").setVisible(!hero);
    need("power").setVisible(hero && info.power > 0);
    if (!hero) return;
    auto& picture = need<Sprite>("picture");
    // The size must be set first, because showHeroPicture() chooses between the large and the
    // small card by the width of the sprite.
    picture.setFixedSize(getContentSize());
    showHeroPicture(picture, *hero, info.quality > 0 ? info.quality : hero->quality);
    const std::string id = g_setting.isVerbose ? " ID:" + std::to_string(info.heroId) : "";
    need<Label>("level").setString(std::to_string(info.level) + id);
    need<Label>("power").setString(std::to_string(info.power));
    // Each star has a lit and an unlit node, and exactly one of them is visible. With 3 stars, on1
    // to on3 and off4 onwards appear.
    for (int star = 1; star <= HeroUtil::kMaxStarLv; ++star) {
        need("stars.on" + std::to_string(star)).setVisible(star <= info.stars);
        need("stars.off" + std::to_string(star)).setVisible(star > info.stars);
    }
}
