#include "platform/Theme.h"

#include "platform/Renderer.h"

Color Theme::color(std::string_view) { return rgb(0xF1E7D3); }
bool Theme::isColorId(std::string_view id) { return id == "A0"; }
Color Theme::painted(Color color) { return color; }
Theme::QualityColors Theme::quality(int) { return {}; }
std::shared_ptr<Texture> Theme::itemPicture(ItemShape, int, std::string_view) { return nullptr; }
std::shared_ptr<Texture> Theme::itemFrame(int) { return nullptr; }
std::shared_ptr<Texture> Theme::portrait(std::string_view, int, float) { return nullptr; }
std::shared_ptr<Texture> Theme::heroCard(std::string_view, int, Country, Size) { return nullptr; }
std::shared_ptr<Texture> Theme::entryButton(Tile, std::string_view, float) { return nullptr; }
std::shared_ptr<Texture> Theme::banner(std::string_view, Country, float, bool) { return nullptr; }
std::shared_ptr<Texture> Theme::building(float, bool) { return nullptr; }
std::shared_ptr<Texture> Theme::city(float) { return nullptr; }
std::shared_ptr<Texture> Theme::landscape(Size) { return nullptr; }
std::shared_ptr<Texture> Theme::effectRing() { return nullptr; }
std::shared_ptr<Texture> Theme::currency(std::string_view) { return nullptr; }

ThemeBox::ThemeBox(Look look, Size size) : m_look(look) {
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(size);
}
void ThemeBox::draw(Renderer& renderer, const DrawState& state) {
    renderer.fillRect(state, {0, 0, getContentSize().width, getContentSize().height}, rgb(0x302720));
}
