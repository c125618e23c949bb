/*
 * Draws a boss with ranks of soldiers behind him, and registers this as the layout element
 * "Warlord". The show() that takes a name looks up the hero's row and hands it to the other one,
 * which rebuilds all children: first the men, then the boss himself. An existing picture file
 * takes the place of the painted figure.
 */
#include "UI/Warlord.h"

#include "Hero/HeroTables.h"
#include "Util/FindIn.h"
#include "platform/Art.h"
#include "platform/Files.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"

static const bool registered = [] {
    Layout::addElement("Warlord", [](LayoutElement& e) {
        const float height = e.limited("height", 400).value_or(150);
        auto lord = std::make_shared<Warlord>(height, e.whole("ranks", 2), e.text("tones"));
        lord->show(e.text("hero"), e.whole("files", 0));
        return lord;
    });
    return true;
}();

const char* warlordArtOf(int heroId) {
    // The remainder keeps the choice fixed for each hero: id 7 gives 7 % 3 = 1, "general-spear".
    constexpr const char* kArms[] = {"general-blade", "general-spear", "general-halberd"};
    return kArms[static_cast<size_t>(heroId) % std::size(kArms)];
}

void Warlord::show(const std::string& heroName, int files, const std::string& picture) {
    // Clears the node here too, so that an unknown name leaves it empty instead of showing the
    // previous boss.
    removeAllChildren();
    if (const HeroConfig* hero = findIn(HeroConfig::rows(), heroName, &HeroConfig::name)) show(*hero, files, picture);
}

void Warlord::show(const HeroConfig& hero, int files, const std::string& picture) {
    constexpr float kPainted = 160, kFront = 0.28f;  // how high he is painted; how far up the first rank stands
    constexpr Vec kStep{24, 13};
    removeAllChildren();
    const std::string tones = m_tones.empty() ? "country" + std::to_string(hero.country) : m_tones;
    // Starts with the rearmost rank, so that nearer men are added after those behind them. Each
    // rank further back is 6% smaller and stands 13 higher.
    for (int rank = m_ranks - 1; rank >= 0; --rank) {
        for (int file = 0; file < files; ++file) {
            // Centres the files on x = 0: three files give -1, 0 and 1. Odd ranks move 0.45 of a
            // step aside, so their men show in the gaps of the rank in front.
            const float aside = static_cast<float>(file) - static_cast<float>(files - 1) / 2 + (rank % 2 ? 0.45f : 0);
            add(std::make_shared<Art>(Art::Picture{"soldier-foot", tones, 1 - 0.06f * static_cast<float>(rank)}))
                .setPosition(aside * kStep.x, kFront * m_height + kStep.y * static_cast<float>(rank));
        }
    }
    if (Files::exists(picture)) {
        // Anchored at the middle of its lower edge, so that the picture stands on the node's own
        // position.
        add(std::make_shared<Sprite>(picture)).setAnchorPoint({0.5f, 0});
        return;
    }
    add(std::make_shared<Art>(Art::Picture{warlordArtOf(hero.id), tones, m_height / kPainted}));
}
