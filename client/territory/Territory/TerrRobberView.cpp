/*
 * Draws a group of bandits on the map as a ring with three animated figures, and opens the
 * matching dialog when tapped. The isBoss flag selects the skeleton, its tones, the dialog and the
 * name of the touch area.
 */
#include "Territory/TerrRobberView.h"

#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "platform/Art.h"
#include "platform/Skeleton.h"

REGISTER_VIEW(TerrRobberView, "Territory.TerrRobberView");

void TerrRobberView::init() {
    View::init();
    setContentSize({84, 66});
    setAnchorPoint({0.5f, 0});
    add(std::make_shared<Art>(Art::Picture{"ring", "", 0.6f})).setPosition(42, 14);
    // The figures are centred in the width of 84: 24 and 60 lie 18 to either side of 42.
    for (const Vec place : {Vec{24, 14}, Vec{60, 14}, Vec{42, 6}}) {
        Skeleton& man = add(std::make_shared<Skeleton>(m_robber.isBoss ? "BuBing3" : "HuangJinJun"));
        if (m_robber.isBoss) man.setTones("rebel-chiefs");
        man.play("animation", true);
        man.setPosition(place);
    }
    // The map can still be dragged from here.
    setTouch({.onEnded =
                  [this](const Touch&) {
                      // The dialog gets only the id, not this view's copy of the robber.
                      g_scene->openDialog(m_robber.isBoss ? "TerrBossRobberPanel" : "TerrRobberPanel",
                                          {{"id", m_robber.id}});
                  },
              .isSwallow = false,
              .name = m_robber.isBoss ? "BossRobber" : "robber"});
}
