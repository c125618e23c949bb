#pragma once

#include "Academy/TerrTechnManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

class TerrTechnItemView;

// The academy's dialog (太学院), which lists the technologies by layer. The list has at least three layers and
// otherwise ends with the first layer that is completely locked.
class TerrTechnPanel : public Dialog, public TerrTechnObserver, public PlayerObserver {
public:
    TerrTechnPanel() { fileName = "MenuScene/NodeUI/TerrTechnMain"; }
    void onGetTechnInfoChange() override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override;

    // Scrolls to the technology. Returns false if the whole list fits on the page.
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
