/*
 * Draws a small mirror picture with a centred sign on it and registers it as the layout element
 * MirrorDisc. The constructor builds both child nodes once, and show() then restyles them for the
 * given character and state, so it can be called again at a later change. The scale is fixed at
 * construction.
 */
#include "Lord/MirrorDisc.h"

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement mirrorDiscElement("MirrorDisc", [](LayoutElement& e) {
    const auto state = e.choice<MirrorDisc::State>("state", {"closed", "open", "complete"}, MirrorDisc::State::Open);
    // The layout gives the size in units of the node, the constructor wants a factor of 72: size
    // 36 becomes scale 0.5.
    return std::make_shared<MirrorDisc>(e.text("character"), state, e.number("size", 72) / 72);
});

MirrorDisc::MirrorDisc(std::string character, State state, float scale) : m_scale(scale) {
    constexpr float kWidth = 72;
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({kWidth * scale, kWidth * scale});
    m_mirror = std::make_shared<Art>("mirror-small");
    m_sign = std::make_shared<Label>();
    addChild(m_mirror);
    addChild(m_sign);
    m_sign->setName("text");
    m_mirror->setPlacement({});
    m_sign->setPlacement({});
    show(character, state);
}

void MirrorDisc::show(const std::string& character, State state) {
    // The first byte decides, so "12" counts as a number. The test for empty must come first,
    // because front() on an empty string is undefined.
    const bool isNumber = !character.empty() && character.front() >= '0' && character.front() <= '9';
    m_mirror->setArt({state == State::Closed ? "mirror-small-off" : "mirror-small",
                      state == State::Complete ? "E2AE54/FFE9B0/9A6420" : "", m_scale});
    m_sign->setStyle({.font = isNumber ? Font::SB : Font::K,
                      .size = (isNumber ? 26 : 30) * m_scale,
                      .color = state == State::Complete ? "cinnabar0"
                               : state == State::Open   ? "paleGold"
                                                        : "text3"});
    m_sign->setString(character);
}
