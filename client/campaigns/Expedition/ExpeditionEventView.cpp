#include "Expedition/ExpeditionEventView.h"

#include <nlohmann/json.hpp>

#include "Scene.h"
#include "platform/Sprite.h"

ExpeditionEventView::ExpeditionEventView(const ExpeditionEvent& event, bool isNew)
    : m_id(event.getId()), m_type(event.getType()), m_image(event.getImage()), m_isNew(isNew) {
    fileName = "MenuScene/NodeUI/RuinsMainEvent";
}

void ExpeditionEventView::initNode() {
    need<Sprite>("icon.picture").setImage(m_image);
    need("rays").setVisible(m_isNew);
    need("icon").onTap([this] { open(); });
    constexpr float kTime = 0.9f;
    if (m_isNew)
        need("icon").runAction(repeatForever(
            sequence(moveBy(kTime, {0, 4}).eased(Ease::SineInOut), moveBy(kTime, {0, -4}).eased(Ease::SineInOut))));
}

void ExpeditionEventView::open() const {
    const char* dialog = m_type == ExpEventTarget::kTreasure  ? "Expedition.ExpeditionTreasurePanel"
                         : m_type == ExpEventTarget::kMystery ? "Expedition.ExpeditionEventStorePanel"
                                                              : "Expedition.ExpeditionEventPanel";
    g_scene->openDialog(dialog, {{"level", m_id.level}, {"index", m_id.index}});
}
