#include "platform/Sprite.h"

#include "platform/Renderer.h"

Sprite::Sprite() { setAnchorPoint({0.5f, 0.5f}); }
Sprite::Sprite(const std::string& file) : Sprite() { setImage(file); }
Sprite::Sprite(std::shared_ptr<Texture> texture) : Sprite() { setTexture(std::move(texture)); }

void Sprite::setImage(const std::string& file) {
    m_file = file;
    const auto texture = file.empty() ? nullptr : TextureCache::get(file);
    setTexture(texture ? texture : m_missing);
}

void Sprite::setTexture(std::shared_ptr<Texture> texture) {
    m_texture = std::move(texture);
    if (m_texture && !m_fixed) setContentSize(m_texture->size());
}

void Sprite::setMissing(std::shared_ptr<Texture> texture) {
    const bool isShown = !m_texture || m_texture == m_missing;
    m_missing = std::move(texture);
    if (isShown) setTexture(m_missing);
}

void Sprite::setFixedSize(Size size) {
    m_fixed = true;
    setContentSize(size);
}

void Sprite::draw(Renderer& renderer, const DrawState& state) {
    if (!m_texture) return;
    const Size size = getContentSize();
    const Rect box{m_flipped ? size.width : 0, 0, m_flipped ? -size.width : size.width, size.height};
    renderer.drawTexture(state, *m_texture, box, getColor());
}
