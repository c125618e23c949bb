#include "Territory/TerrRobberView.h"

#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "platform/Skeleton.h"

REGISTER_VIEW(TerrRobberView, "Territory.TerrRobberView");

void TerrRobberView::init() {
    View::init();
    Skeleton& figure = add(std::make_shared<Skeleton>(m_robber.isBoss ? "BuBing3" : "HuangJinJun"));
    figure.play("animation", true);
    setContentSize(figure.getContentSize());
    setAnchorPoint({0.5f, 0});
    figure.setPosition(getContentSize().width / 2, 0);
    // The map can still be dragged from here.
    setTouch({.onEnded =
                  [this](const Touch&) {
                      g_scene->openDialog(m_robber.isBoss ? "TerrBossRobberPanel" : "TerrRobberPanel",
                                          {{"id", m_robber.id}});
                  },
              .isSwallow = false,
              .name = m_robber.isBoss ? "BossRobber" : "robber"});
}
