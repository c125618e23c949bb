/*
 * Stages a full-screen moment such as a victory: a sky, figures, a band of silk, and a word or a
 * number on it. The constructor adds these layers from back to front, and later calls such as
 * setWord(), showNumber() or showHero() fill the layers for words and figures. Places are measured
 * from the top of a picture of 960 x 540 and converted by fromTop(). Nearly everything appears
 * through comeIn(), with waits that put the steps in sequence.
 */
#include "Figures/Moment.h"

#include <algorithm>

#include "Pictures/ThemePeople.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "shared/heroes/HeroTables.h"

static const Layout::NewElement momentElement("Moment", [](LayoutElement& e) {
    Moment::Look look{.sky = e.text("sky", "glory"), .tones = e.text("tones"), .silk = e.text("silk")};
    look.word = e.words();
    look.at = e.number("at", 244);
    look.lift = e.number("lift", 0);
    look.heroes = e.choice<Moment::Places>("heroes", {"none", "row", "aside"});
    look.hasBoss = e.flag("boss");
    return std::make_shared<Moment>(look);
});

namespace {

constexpr Size kPicture{960, 540};
constexpr float kMiddle = kPicture.width / 2, kSilk = 84;

Vec fromTop(Vec place) { return {place.x, kPicture.height - place.y}; }

}  // namespace

// Reads the present scale and position as the final ones, so both must be set before the call, and
// a second call during the movement would take values from halfway. The node starts at `place +
// from` with `scale` times its size, and is fully opaque after 40% of the time.
void comeIn(Node& node, float wait, Vec from, float scale, float time) {
    const float whole = node.getScale();
    const Vec place = node.getPosition();
    node.setOpacity(0);
    node.runAction(sequence(delay(wait), tween(time, [&node, whole, place, from, scale](float t) {
                                const float left = 1 - ease(Ease::CubicOut, t);
                                node.setOpacity(255 * std::min(1.f, t * 2.5f));
                                node.setScale(whole * (1 + (scale - 1) * left));
                                // Without an offset the position isn't touched, so other code can
                                // move the node meanwhile.
                                if (from.x != 0 || from.y != 0) node.setPosition(place + from * left);
                            })));
}

void bringRewards(Node& row) {
    constexpr float kFirst = 0.45f, kLast = 0.65f;
    const auto& rewards = row.getChildren();
    if (rewards.empty()) return;
    row.runAction(sequence(delay(kFirst), call([] { Audio::playEffect("open_box.mp3"); })));
    // The starts are spread over 0.2 seconds, however many rewards there are: four start at 0.45,
    // 0.5, 0.55 and 0.6.
    const float next = (kLast - kFirst) / static_cast<float>(rewards.size());
    for (size_t i = 0; i < rewards.size(); ++i) comeIn(*rewards[i], kFirst + next * static_cast<float>(i));
}

Moment::Moment(const Look& look) : m_at(look.at), m_isLost(look.silk == "lost") {
    setContentSize(kPicture);
    if (look.sky != "none") {
        m_sky = &add(std::make_shared<Art>(Art::Picture{look.sky, look.tones}));
        m_sky->setPosition(fromTop({0, -look.lift}));
    }
    const bool isWon = look.sky == "glory" || look.sky == "aura";
    if (isWon) scatterLeaf(*this);
    // Must exist before showFight(), which adds its figures here through rise().
    m_figures = &add(std::make_shared<Node>());
    if (look.heroes != Places::None) showFight(look.heroes, look.hasBoss);
    if (look.lift > 0 || (look.sky == "aura" && m_at > 0)) {  // dark ground below the silk
        auto& ground = add(std::make_shared<ColorLayer>(Palette::lacquer0));
        // Ends 1 above the lower edge of the silk, so that no gap shows. With m_at = 244 the silk
        // ends at a height of 212 and the ground at 213. The double width also covers screens that
        // are wider than the picture.
        ground.setContentSize({kPicture.width * 2, kPicture.height - m_at - kSilk + 1});
        ground.setPosition(-kPicture.width / 2, 0);
    }
    if (m_at > 0) addSilk(look.silk);
    m_words = &add(std::make_shared<Node>());
    setWord(look.word);
}

void Moment::setTones(const std::string& tones) {
    if (m_sky) m_sky->setTones(tones);
}

// The origin of the cloth is its middle and the picture is shifted back by half the width, so
// scaling unrolls the silk to both sides. A lost fight uses fixed grey tones instead of the given
// ones.
void Moment::addSilk(const std::string& tones) {
    constexpr float kUnrolls = 0.28f;
    Node& cloth = add(std::make_shared<Node>());
    cloth.setPosition(fromTop({kMiddle, m_at}));
    cloth.add(std::make_shared<Art>("silk", m_isLost ? "6B645B/8F887C/2A2622" : tones)).setPosition(-kMiddle, 0);
    cloth.setScaleX(0.01f);
    cloth.runAction(scaleTo(kUnrolls, 1, 1).eased(Ease::CubicOut));
}

void Moment::setWord(const std::string& word) {
    constexpr float kSize = 66, kStep = 1.34f * kSize, kFirst = 0.3f, kNext = 0.1f;
    m_words->removeAllChildren();
    std::vector<std::string> letters;
    // getChar() counts from 1, and an empty result marks the end of the word.
    for (int i = 1; !Text::getChar(word, i).empty(); ++i) letters.push_back(Text::getChar(word, i));
    for (size_t i = 0; i < letters.size(); ++i) {
        auto& letter = m_words->add(std::make_shared<Label>(
            letters[i],
            Label::Style{.font = Font::K, .size = kSize, .color = m_isLost ? "text1" : "paleGold", .outline = 3.3f}));
        letter.setAnchorPoint({0.5f, 0.5f});
        // Distance from the middle in steps of 88.44: -0.5 and 0.5 for two letters, -1, 0 and 1
        // for three. The first letter starts at 0.3 seconds, just after the silk has unrolled.
        const float aside = static_cast<float>(i) - static_cast<float>(letters.size() - 1) / 2;
        letter.setPosition(fromTop({kMiddle + aside * kStep, m_at + kSilk / 2}));
        comeIn(letter, kFirst + kNext * static_cast<float>(i), {}, 1.8f, 0.16f);
    }
}

// Takes the place of the word, because both use m_words. The label first gets the final number, so
// that the line is measured, centred and shrunk for its full width before the count starts at 0.
void Moment::showNumber(const std::string& caption, int64_t number) {
    constexpr float kGap = 12, kWidest = 640, kRuns = 0.65f;
    m_words->removeAllChildren();
    Node& line = m_words->add(std::make_shared<Node>());
    auto& words = line.add(
        std::make_shared<Label>(caption, Label::Style{.font = Font::K, .size = 34, .color = "paleGold", .outline = 2}));
    auto& amount = line.add(std::make_shared<Label>(
        std::to_string(number), Label::Style{.font = Font::SB, .size = 62, .color = "paleGold", .outline = 3.4f}));
    amount.setName("number");
    const float left = words.getContentSize().width, width = left + kGap + amount.getContentSize().width;
    line.setContentSize({width, kSilk});
    line.setAnchorPoint({0.5f, 0.5f});
    line.setPosition(fromTop({kMiddle, m_at + kSilk / 2}));
    for (Label* label : {&words, &amount}) label->setAnchorPoint({0, 0.5f});
    words.setPosition(0, kSilk / 2);
    amount.setPosition(left + kGap, kSilk / 2);
    ViewUtil::shrinkToWidth(line, kWidest);
    ViewUtil::startCountUp(amount, {.startNum = 0, .endNum = number, .interval = kRuns});
}

// `place` is measured from the top, but `from` is an offset in node coordinates, where y points
// up. The position must be set before comeIn(), which reads it.
Node& Moment::rise(std::shared_ptr<Node> node, Vec place, float wait, Vec from, float scale) {
    Node& figure = m_figures->add(std::move(node));
    figure.setPosition(fromTop(place));
    comeIn(figure, wait, from, scale, 0.3f);
    return figure;
}

// Adds nothing if the hero is unknown or has no picture.
void Moment::addBust(int heroId, Vec place, float scale, bool mirrored, float wait) {
    const auto row = HeroConfig::find(heroId);
    if (!row) return;
    const std::string art = personOf(*row).face.art;
    if (!art.empty()) rise(std::make_shared<Art>(Art::Picture{art, "", scale, mirrored}), place, wait);
}

void Moment::showHero(int heroId, int quality, float scale) {
    setTones("quality" + std::to_string(std::max(quality, 1)));
    // The foot is 84 / 7 = 12 below the upper edge of the silk, as in showFight(), so the silk
    // hides the lower end of the bust.
    addBust(heroId, {kMiddle, m_at + kSilk / 7}, scale, false, 0.05f);
}

// Heroes further out are smaller.
void Moment::showFight(Places places, bool hasBoss) {
    constexpr float kNarrow = 930;
    const float foot = m_at + 12;
    std::vector<int> heroes = fighters(false);
    const bool isAside = places == Places::Aside, isNarrow = Application::instance().visibleRect().width < kNarrow;
    const size_t max = isAside && isNarrow ? 4 : 6;
    // The limit of 6 also keeps `rank` at 2 or less, within the three entries of the shorter
    // tables below.
    if (heroes.size() > max) heroes.resize(max);
    const std::vector<int> foes = hasBoss ? fighters(true) : std::vector<int>();
    if (!foes.empty()) {
        addBust(foes.front(), {kMiddle, foot + 6}, 1.3f, false, 0);
        constexpr struct {
            float x, y, scale;
            bool mirrored;
        } kBlows[] = {{414, 222, 2, false}, {550, 212, 2.6f, true}, {548, 62, 1.9f, true}};
        float wait = 0.4f;
        for (const auto& blow : kBlows) {
            rise(std::make_shared<Art>(Art::Picture{"blow", "", blow.scale, blow.mirrored}), {blow.x, blow.y}, wait, {},
                 0.3f);
            wait += 0.12f;
        }
    }
    const bool isOdd = heroes.size() % 2 == 1;
    constexpr float kWhole = 220;  // if there is less room above the silk, the heroes are smaller
    // With m_at = 110, for example, the heroes have half their size.
    const float size = (hasBoss ? 0.9f : isAside ? 0.92f : 1) * std::min(1.f, m_at / kWhole);
    const float* way;
    constexpr float kBoss[] = {186, 290, 390}, kTown[] = {206, 312, 404}, kOdd[] = {0, 128, 232, 322},
                    kEven[] = {66, 184, 284};
    way = hasBoss ? kBoss : isAside ? kTown : isOdd ? kOdd : kEven;
    // Runs backwards so that the first hero is added last and stands in front.
    for (size_t i = heroes.size(); i-- > 0;) {
        // In a row with an odd number, the first hero stands in the middle and the others form
        // pairs: five get the offsets 0, -128, 128, -232 and 232. Otherwise the pairs start at
        // once: four in a row without a boss get 66, -66, 184 and -184.
        const size_t rank = !isAside && isOdd ? (i + 1) / 2 : i / 2;
        const float side = i % 2 == 1 ? -1 : 1, out = static_cast<float>(rank);
        const float scale = isAside ? 1.05f - out * 0.06f : 1.12f - (out + (isOdd ? 0 : 0.4f)) * 0.11f;
        addBust(heroes[i], {kMiddle + side * way[rank], foot}, size * scale, side > 0 && (i > 0 || isAside),
                0.15f + 0.07f * out);
    }
}

// Places, angles and falls follow from the index without random numbers, so the scatter is the
// same each time. The first piece starts at {371, 203}, the second at {568, 104}. Each falls 120
// in 3 seconds, fades during the last half second and then removes itself.
void scatterLeaf(Node& view) {
    constexpr int kPieces = 24, kSky = 230;
    constexpr float kTime = 3, kFall = 40;
    for (int i = 0; i < kPieces; ++i) {
        auto& leaf = view.add(std::make_shared<ColorLayer>(Palette::paleGold));
        leaf.setContentSize({6, 3});
        leaf.setRotation(static_cast<float>(i * 57 % 180));
        leaf.setPosition(
            fromTop({static_cast<float>((i * 197 + 371) % 960), static_cast<float>((i * 131 + 203) % kSky)}));
        leaf.runAction(sequence(
            parallel(moveBy(kTime, {0, -kFall * kTime}), sequence(delay(kTime - 0.5f), fadeOut(0.5f))), removeSelf()));
    }
}
