/*
 * Declares the home scene, which loads in tasks and observes the player to keep its labels
 * current.
 */
#pragma once

#include "LoadingScene.h"
#include "Player/GamePlayer.h"

// The home of the player.
class MenuScene : public LoadingScene, public PlayerObserver {
public:
    void init() override;
    bool removerDialog(Dialog& dialog) override;
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override;

protected:
    void loadFinish() override;

private:
    void refreshPlayer();
};
