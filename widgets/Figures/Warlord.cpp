/*
 * Builds a boss scene from child drawings placed around the boss's foot. Each call of show()
 * discards the old children and adds new ones from back to front: soldiers, then flags, then the
 * boss. The boss is a finished picture if there is one, and otherwise armour with or without a
 * separate head. The boss and the flags scale with `m_height`, while the steps between the
 * soldiers are fixed.
 */
#include "Figures/Warlord.h"

#include "Pictures/ThemePeople.h"
#include "Util/FindIn.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "shared/heroes/HeroTables.h"

static const Layout::NewElement warlordElement("Warlord", [](LayoutElement& e) {
    const float height = e.limited("height", 400).value_or(150);
    auto lord = std::make_shared<Warlord>(height, e.integer("ranks", 2), e.text("tones"), e.flag("standards"));
    lord->show(e.text("hero"), e.integer("files", 0));
    return lord;
});

void Warlord::show(const std::string& heroName, int files, const std::string& picture) {
    removeAllChildren();
    // An unknown name leaves the node empty, because the old children are already gone.
    if (const auto hero = findIn(HeroConfig::rows(), heroName, &HeroConfig::name)) show(*hero, files, picture);
}

void Warlord::show(const HeroConfig& hero, int files, const std::string& picture) {
    // `kPainted` is the approximate height of the boss in the drawing. `kFront` is the height of the first row of
    // soldiers above his feet, as a part of `m_height`.
    constexpr float kPainted = 160, kFront = 0.28f;
    constexpr Vec kStep{24, 13};
    constexpr const char* kArms[] = {"blade", "spear", "halberd"};
    removeAllChildren();
    const std::string tones = m_tones.empty() ? "country" + std::to_string(hero.country) : m_tones;
    // Starts with the rearmost rank, so that nearer soldiers are drawn over it.
    for (int rank = m_ranks - 1; rank >= 0; --rank) {
        for (int file = 0; file < files; ++file) {
            // Centres the row on the boss, and shifts odd ranks by 0.45 of a step so that they
            // show in the gaps of the row in front. With 3 files, the front row stands at -24, 0
            // and 24, and the next one at -13.2, 10.8 and 34.8.
            const float aside = static_cast<float>(file) - static_cast<float>(files - 1) / 2 + (rank % 2 ? 0.45f : 0);
            add(std::make_shared<Art>(Art::Picture{"soldier-foot", tones, 1 - 0.06f * static_cast<float>(rank)}))
                .setPosition(aside * kStep.x, kFront * m_height + kStep.y * static_cast<float>(rank));
        }
    }
    if (m_hasStandards) addStandards(hero, tones);
    if (const auto final = pictureOf(picture)) {
        Sprite& portrait = add(std::make_shared<Sprite>(final));
        portrait.setAnchorPoint({0.5f, 0});
        // Fits the picture to `m_height`. The lower limit of 1 prevents a division by zero.
        portrait.setScale(m_height / std::max(1.f, portrait.getContentSize().height));
        return;
    }
    // The id picks the weapon, so a hero keeps the same one each time: id 7 gives 7 % 3 = 1, the
    // spear.
    const auto arms = static_cast<size_t>(hero.id) % std::size(kArms);
    const float scale = m_height / kPainted;
    // If there is a drawing of the hero's head, it is combined with the armour. Otherwise, the drawing of the armour
    // includes a head with a helmet.
    const std::string face = personOf(hero).face.art;
    if (!face.empty()) {
        constexpr float kBust = 0.471f, kWaist = 60.8f;
        add(std::make_shared<Art>(Art::Picture{face, "", kBust * scale})).setPosition(0, kWaist * scale);
    }
    add(std::make_shared<Art>(
        Art::Picture{(face.empty() ? "general-" : "body-") + std::string(kArms[arms]), tones, scale}));
}

void Warlord::addStandards(const HeroConfig& hero, const std::string& tones) {
    constexpr float kAway = 0.56f, kFoot = 0.075f, kSize = 0.0082f;  // factors of the boss's height
    constexpr Vec kText{16, 76};
    // With a height of 150, `size` is 1.23. The flags then stand 84 to each side, and the
    // characters about 20 farther out.
    const float size = kSize * m_height;
    const Label::Style style{.font = Font::K, .size = 20 * size, .color = "lit", .align = Label::Align::Center};
    for (const float side : {-1.f, 1.f}) {
        const Vec foot{side * kAway * m_height, kFoot * m_height};
        add(std::make_shared<Art>(Art::Picture{"boss-flag", tones, size, side < 0})).setPosition(foot);
        Label& surname = add(std::make_shared<Label>(std::string(Text::getChar(hero.name, 1)), style));
        surname.setAnchorPoint({0.5f, 0.5f});
        surname.setPosition(foot + Vec{side * kText.x, kText.y} * size);
    }
}
