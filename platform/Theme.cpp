/*
 * Looks up the theme's colours by id and gives nodes the textures of drawn elements and painted
 * landscapes. A ThemeBox asks elementTexture() for its texture while it is being drawn; the
 * texture comes from a map that the boxes share and is made there if the look and size are new.
 * The map and the boxes own a texture together, so its use count tells whether a box still needs
 * it. Setters of ThemeBox and Field only drop the node's own texture, and the next draw() gets
 * another.
 */
#include "platform/Theme.h"

#include <cmath>
#include <map>
#include <tuple>

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "platform/ThemeElements.h"

using namespace Palette;

namespace {

struct NamedColor {
    const char* name;
    Color color;
};
// The names of Palette.h, and the ids that texts and tables use.
constexpr NamedColor kColors[] = {
    {"ink", ink},
    {"lacquer0", lacquer0},
    {"lacquer1", lacquer1},
    {"lacquer2", lacquer2},
    {"lacquer3", lacquer3},
    {"lacquer4", lacquer4},
    {"bronze0", bronze0},
    {"bronze1", bronze1},
    {"bronze2", bronze2},
    {"paper0", paper0},
    {"paper1", paper1},
    {"paper2", paper2},
    {"paperInk", paperInk},
    {"cinnabar0", cinnabar0},
    {"cinnabar1", cinnabar1},
    {"cinnabar2", cinnabar2},
    {"cinnabar3", cinnabar3},
    {"dot", dot},
    {"jade0", jade0},
    {"jade1", jade1},
    {"jade2", jade2},
    {"text1", text1},
    {"text2", text2},
    {"text3", text3},
    {"head", head},
    {"gold", gold},
    {"good", good},
    {"lit", lit},
    {"paleGold", paleGold},
    {"A0", text1},
    {"A1", rgb(0x9FDDB4)},
    {"A2", gold},
    {"A3", rgb(0xD9B49C)},
    {"A4", rgb(0xB7C7D6)},
    {"A5", rgb(0xD8B981)},
    {"A6", rgb(0x9CCBEA)},
    {"A7", good},
    {"R0", rgb(0xFF7A66)},
    {"B1", rgb(0x8CC8F5)},
    {"G2", good},
    {"GreenAttr", good},
    {"Gray", text3},
    {"Study1", text3},
    {"New1", rgb(0xE9DCC0)},
    {"New2", paleGold},
    {"New3", text2},
    {"New4", rgb(0xD9A98C)},
    {"New5", rgb(0xF3DFB4)},
    {"New6", rgb(0xD8C9AC)},
    {"New7", gold},
    {"New8", rgb(0xADB9C2)},
    {"New9", good},
    {"New10", rgb(0xF5A36C)},
    {"New11", rgb(0xFF9C88)},
    {"New12", rgb(0xE3D16E)},
    {"New13", rgb(0xE2D6C0)},
    {"New14", rgb(0xB4E4EA)},
    {"New17", rgb(0x8FE0B8)},
    {"New18", rgb(0xCDBBF5)},
    {"New19", rgb(0xFFC98A)},
    {"New21", rgb(0xC9BBA2)},
    {"Peak1", gold},
    {"Peak2", text2},
    {"PetPhase1", rgb(0x7FD6C2)},
    {"PetPhase2", rgb(0xE0ABF0)},
    {"PetPhase5", rgb(0xFF9CC8)},
    {"Q1", kWhite},
    {"Q2", rgb(0x00FF06)},
    {"Q3", rgb(0x31CCFF)},
    {"Q4", rgb(0x9C00FF)},
    {"Q5", rgb(0xFFB400)},
    {"Q6", rgb(0xFE0000)},
    {"Q7", rgb(0xFFB400)},
    {"Q8", rgb(0xFE0000)},
};

// The map is built at the first call and doesn't change afterwards, so the returned pointer stays
// valid. std::less<> lets find() take the string_view without making a string of it.
const Color* findColor(std::string_view id) {
    static const std::map<std::string, Color, std::less<>> colors = [] {
        std::map<std::string, Color, std::less<>> all;
        for (const auto& [name, color] : kColors) {
            all[name] = color;
            if (name[0] == 'Q') all[std::string("Q") + name] = color;  // "QQ5" is another id of "Q5"
        }
        return all;
    }();
    const auto found = colors.find(id);
    return found == colors.end() ? nullptr : &found->second;
}

// The key of a drawn element: look, width and height (in quarters of a unit). An element that can be stretched is drawn
// in only one width.
using ElementKey = std::tuple<Look, int, int>;
std::map<ElementKey, std::shared_ptr<Texture>>& elements() {
    static std::map<ElementKey, std::shared_ptr<Texture>> drawn;
    return drawn;
}

std::shared_ptr<Texture> elementTexture(Look look, Size size) {
    constexpr size_t kMax = 400;  // with more textures, unused ones are removed; tips and dividers come in many widths
    const ElementStyle& style = elementStyle(look);
    // The width of a stretchable element depends on its ends and not on the box. With ends of 14
    // the texture is 2 * 14 + 16 = 44 wide, and boxes 100 and 300 wide share it.
    const float ends = style.endsAt(size.height), width = ends > 0 ? 2 * ends + 16 : size.width;
    // Whole quarters make lengths usable as a key: 40.1 becomes 160, the same as 40.
    const auto quarters = [](float length) { return static_cast<int>(std::lround(length * 4)); };
    auto& drawn = elements();
    std::shared_ptr<Texture>& texture = drawn[{look, quarters(width), quarters(size.height)}];
    if (texture) return texture;
    const float height = size.height;
    // `style` can be captured by reference because elementStyle() returns an entry of a static
    // table.
    const auto draw = [&style, width, height](Canvas& canvas) { style.draw(canvas, width, height); };
    texture = std::make_shared<Texture>(Texture::Layers{draw}, Size{width, height}, style.margin);
    // This second owner raises the use count of the new texture to 2. Otherwise the next line
    // would erase its entry as unused, and the reference `texture` would dangle.
    const auto made = texture;
    // A count of 1 means that only the map still owns the texture. If nodes use them all, the map
    // stays above the limit.
    if (drawn.size() > kMax) std::erase_if(drawn, [](const auto& entry) { return entry.second.use_count() == 1; });
    return made;
}

}  // namespace

Color Theme::color(std::string_view id) {
    const Color* found = findColor(id);
    return found ? *found : text1;
}
bool Theme::isColorId(std::string_view id) { return findColor(id) != nullptr; }

// Compares with the exact colours of Q2 to Q8. Five pairs are enough, as Q7 repeats Q5 and Q8
// repeats Q6.
Color Theme::painted(Color color) {
    constexpr std::pair<uint32_t, uint32_t> kSofter[] = {
        {0x00FF06, 0x86DD6E}, {0x31CCFF, 0x6CCAF5}, {0x9C00FF, 0xC893FF}, {0xFFB400, 0xFFBA4D}, {0xFE0000, 0xFF7A66}};
    for (const auto& [harsh, soft] : kSofter) {
        if (color == rgb(harsh)) return rgb(soft);
    }
    return color;
}

Theme::QualityColors Theme::quality(int quality) {
    static constexpr QualityColors kQualities[] = {
        {rgb(0xC8BFAE), rgb(0xF3EBDA), rgb(0x3A342D)}, {rgb(0x6BB05A), rgb(0xC8EBB4), rgb(0x1E3A1F)},
        {rgb(0x4C9BD6), rgb(0xBFE2FA), rgb(0x16324A)}, {rgb(0xA86BDD), rgb(0xE2C8FA), rgb(0x341D4D)},
        {rgb(0xDF8434), rgb(0xFFD9AB), rgb(0x4A240D)}, {rgb(0xDB4432), rgb(0xFFC6B4), rgb(0x4E1410)},
        {rgb(0xF0C64A), rgb(0xFFF0B8), rgb(0x56300C)}, {rgb(0xF284AE), rgb(0xFFD9E6), rgb(0x56183A)}};
    // Qualities outside of the range get the nearest entry: 0 gives the first one and 12 the
    // eighth.
    return kQualities[std::clamp(quality, 1, 8) - 1];
}

ThemeBox::ThemeBox(Look look, Size size) : m_look(look) {
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(size == Size{} ? elementStyle(look).size : size);
}

// Keeps the node's size, even if the new look usually has another one.
void ThemeBox::setLook(Look look) {
    if (std::exchange(m_look, look) != look) m_texture = nullptr;
}

void ThemeBox::draw(Renderer& renderer, const DrawState& state) {
    const Rect box = getGround();
    const Size size{box.width, box.height};
    if (size.width <= 0 || size.height <= 0) return;
    // std::exchange() comes first so that the new size is stored even if there is no texture yet.
    // After a change of only the width, a stretchable element gets the same texture from the map
    // again.
    if (std::exchange(m_drawnSize, size) != size || !m_texture) m_texture = elementTexture(m_look, size);
    const float ends = elementStyle(m_look).endsAt(size.height);
    if (ends > 0)
        renderer.drawStretched(state, *m_texture, box, ends, getColor());
    else
        renderer.drawTexture(state, *m_texture, box, getColor());
}

void Field::setArt(const std::string& art) {
    if (std::exchange(m_art, art) != art) m_texture = nullptr;
}

void Field::setImage(const std::string& file) {
    setArt(Art::drawingOf(file));
    m_file = file;
    // Two files can have the same drawing, and then setArt() keeps the old texture. It must go
    // here because the file has changed.
    m_texture = nullptr;
}

void Field::setContentSize(Size size) {
    // The comparison must come before the call of Node, which would make both sizes equal. The
    // landscape is painted for one size and isn't stretched.
    if (size != getContentSize()) m_texture = nullptr;
    Node::setContentSize(size);
}

void Field::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    if (size.width <= 0 || size.height <= 0) return;
    if (!m_texture) m_texture = pictureOf(m_file, Theme::field(m_art, size));
    renderer.drawTexture(state, *m_texture, {0, 0, size.width, size.height}, getColor());
}
