/*
 * Turns the sights of a map into textures with boxes once, in the constructor, and draws them in
 * the given order. Both lists share the textures, and each draw loads one from m_missing until
 * that list is empty.
 */
#include "WarMap/SightsView.h"

#include <algorithm>

#include "platform/Renderer.h"

SightsView::SightsView(const std::vector<WarGround::Sight>& sights) {
    for (const auto& [picture, place] : sights) {
        // Drawings of all sizes share a texture.
        const auto texture = Art::texture({.name = picture.name, .isMirrored = picture.isMirrored});
        if (!texture) continue;
        if (std::ranges::find(m_missing, texture) == m_missing.end()) m_missing.push_back(texture);
        // The origin is a share of the drawing's size: 0.5 across puts its middle over the place.
        const Vec origin = Art::originOf(picture.name, picture.isMirrored);
        const float width = texture->size().width * picture.scale, height = texture->size().height * picture.scale;
        m_sights.emplace_back(texture, Rect{place.x - origin.x * width, place.y - origin.y * height, width, height});
    }
}

void SightsView::draw(Renderer& renderer, const DrawState& state) {
    if (!m_missing.empty()) {
        renderer.load(*m_missing.back());
        m_missing.pop_back();
    }
    for (const auto& [texture, box] : m_sights) renderer.drawTexture(state, *texture, box);
}
