#include "platform/Theme.h"

#include <cmath>
#include <map>
#include <tuple>

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "platform/ThemeElements.h"

namespace {

struct NamedColor {
    const char* id;
    uint32_t rgb;
};
constexpr NamedColor kColors[] = {
    {"A0", 0xF1E7D3},        {"A1", 0x9FDDB4},     {"A2", 0xF4CE7A},        {"A3", 0xD9B49C},
    {"A4", 0xB7C7D6},        {"A5", 0xD8B981},     {"A6", 0x9CCBEA},        {"A7", 0x9BE38A},
    {"R0", 0xFF7A66},        {"B1", 0x8CC8F5},     {"G2", 0x9BE38A},        {"GreenAttr", 0x9BE38A},
    {"Gray", 0xA89A84},      {"Study1", 0xA89A84}, {"New1", 0xE9DCC0},      {"New2", 0xF6E3B0},
    {"New3", 0xC3B59D},      {"New4", 0xD9A98C},   {"New5", 0xF3DFB4},      {"New6", 0xD8C9AC},
    {"New7", 0xF4CE7A},      {"New8", 0xADB9C2},   {"New9", 0x9BE38A},      {"New10", 0xF5A36C},
    {"New11", 0xFF9C88},     {"New12", 0xE3D16E},  {"New13", 0xE2D6C0},     {"New14", 0xB4E4EA},
    {"New17", 0x8FE0B8},     {"New18", 0xCDBBF5},  {"New19", 0xFFC98A},     {"New21", 0xC9BBA2},
    {"Peak1", 0xF4CE7A},     {"Peak2", 0xC3B59D},  {"PetPhase1", 0x7FD6C2}, {"PetPhase2", 0xE0ABF0},
    {"PetPhase5", 0xFF9CC8}, {"Q1", 0xFFFFFF},     {"Q2", 0x00FF06},        {"Q3", 0x31CCFF},
    {"Q4", 0x9C00FF},        {"Q5", 0xFFB400},     {"Q6", 0xFE0000},        {"Q7", 0xFFB400},
    {"Q8", 0xFE0000},
};

const Color* findColor(std::string_view id) {
    static const std::map<std::string, Color, std::less<>> colors = [] {
        std::map<std::string, Color, std::less<>> all;
        for (const auto& [name, value] : kColors) {
            all[name] = rgb(value);
            if (name[0] == 'Q') all[std::string("Q") + name] = rgb(value);  // "QQ5" is another id of "Q5"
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
    const float ends = style.endsAt(size.height), width = ends > 0 ? 2 * ends + 16 : size.width;
    const auto quarters = [](float length) { return static_cast<int>(std::lround(length * 4)); };
    auto& drawn = elements();
    std::shared_ptr<Texture>& texture = drawn[{look, quarters(width), quarters(size.height)}];
    if (texture) return texture;
    const float height = size.height;
    const auto draw = [&style, width, height](Canvas& canvas) { style.draw(canvas, width, height); };
    texture = std::make_shared<Texture>(Texture::Layers{draw}, Size{width, height}, style.margin);
    const auto made = texture;
    if (drawn.size() > kMax) std::erase_if(drawn, [](const auto& entry) { return entry.second.use_count() == 1; });
    return made;
}

}  // namespace

Color Theme::color(std::string_view id) {
    const Color* found = findColor(id);
    return found ? *found : Palette::text1;
}
bool Theme::isColorId(std::string_view id) { return findColor(id) != nullptr; }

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
    return kQualities[std::clamp(quality, 1, 8) - 1];
}

ThemeBox::ThemeBox(Look look, Size size) : m_look(look) {
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(size == Size{} ? elementStyle(look).size : size);
}

void ThemeBox::setLook(Look look) {
    if (std::exchange(m_look, look) != look) m_texture = nullptr;
}

void ThemeBox::draw(Renderer& renderer, const DrawState& state) {
    const Rect box = getGround();
    const Size size{box.width, box.height};
    if (size.width <= 0 || size.height <= 0) return;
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
    m_texture = nullptr;
}

void Field::setContentSize(Size size) {
    if (size != getContentSize()) m_texture = nullptr;
    Node::setContentSize(size);
}

void Field::draw(Renderer& renderer, const DrawState& state) {
    const Size size = getContentSize();
    if (size.width <= 0 || size.height <= 0) return;
    if (!m_texture) m_texture = pictureOf(m_file, Theme::field(m_art, size));
    renderer.drawTexture(state, *m_texture, {0, 0, size.width, size.height}, getColor());
}
