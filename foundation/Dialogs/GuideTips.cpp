#include "Dialogs/GuideTips.h"

#include <nlohmann/json.hpp>

#include "platform/Application.h"
#include "platform/Label.h"

REGISTER_DIALOG(GuideTips, "Dialogs.GuideTips");

void from_json(const nlohmann::json& json, GuideTips::Args& args) { args.text = json.at("stepInfo").value("text", ""); }

void GuideTips::initNode() {
    constexpr float kRest = 0.5f;
    const Rect visible = Application::instance().visibleRect();
    m_csNode->setAnchorPoint({0, 0.5f});
    m_csNode->setPosition(visible.x, visible.getCenterXY().y);
    need<Label>("text").setRichText(m_args.text);
    setTimer(kRest, [this] { m_canClose = true; });
}
