#pragma once

#include "Academy/TerrTechnManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

class TerrTechnItemView;

// The academy's technologies, layer by layer. Layers that are out of reach are shown up to the first.
class TerrTechnPanel : public Dialog, public TerrTechnObserver, public PlayerObserver {
public:
    TerrTechnPanel() { fileName = "MenuScene/NodeUI/TerrTechnMain"; }
    void onGetTechnInfoChange() override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;

    // Brings it into view, if that takes any scrolling.
    bool showTechnBy(const TerrTechn& techn, float time);

protected:
    void initNode() override {
        refresh();
        observe(TerrTechnManager::instance());
        observe(GamePlayer::instance());
    }

private:
    void refresh();
    std::vector<TerrTechnItemView*> m_lines;
};
