/*
 * Fills the hint with its text and starts the half-second timer; until it fires, onTouchMask()
 * ignores taps.
 */
#include "Dialogs/GuideTips.h"

#include <nlohmann/json.hpp>

#include "platform/Label.h"

REGISTER_DIALOG(GuideTips, "Dialogs.GuideTips");

void GuideTips::initNode() {
    constexpr float kRest = 0.5f;
    m_csNode->setAnchorPoint({0, 0.5f});
    m_csNode->setPlacement({.left = 0});
    need<Label>("text").setRichText(m_args.stepInfo.text);
    setTimer(kRest, [this] { m_canClose = true; });
}
