/*
 * Shows a picture scaled into the sprite's content size without distortion. A file name is first
 * resolved to a texture, with a drawing as its substitute, and the texture then sets the content
 * size unless a fixed size has been chosen. Drawing derives the scale anew each time from the two
 * sizes.
 */
#include "platform/Sprite.h"

#include <algorithm>
#include <utility>

#include "platform/Art.h"
#include "platform/Log.h"
#include "platform/Renderer.h"
#include "platform/Theme.h"

static void logMissing(const std::string& file) {
    if (!file.empty()) logOnce("no picture: " + file);
}

std::shared_ptr<Texture> pictureOf(const std::string& file, std::shared_ptr<Texture> drawing) {
    const std::string other = drawing ? "" : Art::drawingOf(file);
    if (!other.empty()) drawing = Theme::drawing(other);
    // Without a space, find() returns npos and substr() keeps the whole name.
    return TextureCache::get(file.substr(0, file.find(' ')), drawing);
}

Sprite::Sprite() { setAnchorPoint({0.5f, 0.5f}); }
Sprite::Sprite(const std::string& file) : Sprite() { setImage(file); }
Sprite::Sprite(std::shared_ptr<Texture> texture) : Sprite() { setTexture(std::move(texture)); }

void Sprite::setImage(const std::string& file, std::shared_ptr<Texture> drawing) {
    m_file = file;
    setTexture(pictureOf(file, std::move(drawing)));
}

void Sprite::setTexture(std::shared_ptr<Texture> texture) {
    m_texture = std::move(texture);
    if (m_texture && !m_fixed) setContentSize(m_texture->size());
}

void Sprite::setFixedSize(Size size) {
    m_fixed = true;
    setContentSize(size);
}

void Sprite::cover(Size size) {
    m_covers = true;
    setFixedSize(size);
}

void Sprite::draw(Renderer& renderer, const DrawState& state) {
    if (!m_texture) return logMissing(m_file);
    const Size room = getContentSize(), own = m_texture->size();
    const float across = room.width / own.width, down = room.height / own.height;
    // A 200 x 100 picture in a 100 x 100 room has the ratios 0.5 and 1. Fitting takes 0.5 and
    // leaves 25 units free above and below; covering takes 1, so left becomes -50.
    const float scale = m_covers ? std::max(across, down) : std::min(across, down);
    const float width = own.width * scale, height = own.height * scale;
    const float left = (room.width - width) / 2, bottom = (room.height - height) / 2;
    renderer.drawTexture(state, *m_texture,
                         {m_flipped ? left + width : left, bottom, m_flipped ? -width : width, height}, getColor());
}
