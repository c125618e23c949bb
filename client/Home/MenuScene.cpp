/*
 * Builds the home scene in loading tasks, fills it with the player's data and gives waiting
 * dialogs their turn. The tasks depend on their order: the second uses the layout that the first
 * loads. Afterwards player changes arrive through onPlayerAttrChanged() and redraw the labels,
 * while checkDelayDialog() is called from a timer and when the last dialog has gone.
 */
#include "Home/MenuScene.h"

#include "Bag/DepotMainUI.h"
#include "Depot/ItemUtil.h"
#include "UI/PopDialogManager.h"
#include "Util/PlayerPictures.h"
#include "platform/Audio.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_SCENE(MenuScene, "Home.MenuScene");

void MenuScene::init() {
    LoadingScene::init();
    setType(SceneType::kHomeScene);
    addTask([this] { loadLayout("MenuScene/NodeUI/MenuScene"); });
    addTask([this] {
        refreshPlayer();
        m_csNode->need("bag").onTap([this] { openDialog<DepotMainUI>(); });
        observe(GamePlayer::instance());
    });
    addTask([this] {
        setTimer(
            0.2f, [this] { checkDelayDialog(); }, "init_delay_dialog");
    });
}

void MenuScene::loadFinish() {
    LoadingScene::loadFinish();
    Audio::playMusic("Bg_Fengdi.mp3");
    EventDispatcher::instance().dispatcher(menu_scene_enter);
    // Comes last, after the scene has announced that it was entered.
    PopDialogManager::instance().showNext();
}

bool MenuScene::removerDialog(Dialog& dialog) {
    // The base call goes first, so that the test below sees the dialogs without this one.
    const bool wasOpen = Scene::removerDialog(dialog);
    if (getAllDialogs().empty()) checkDelayDialog();
    return wasOpen;
}

// Whichever attribute changed, all labels are written again.
void MenuScene::onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) { refreshPlayer(); }

void MenuScene::refreshPlayer() {
    // There is nothing to write to until the layout task has run.
    if (!m_csNode) return;
    const GamePlayer& player = GamePlayer::instance();
    const auto show = [this](const char* label, const std::string& text) {
        m_csNode->need<Label>(label).setString(text);
    };
    show("player.name", player.getRoleName());
    show("player.level", std::to_string(player.getLevel()));
    // Gold is shortened and diamonds are not: 125000 shows as "12.5万" here and in full below.
    show("gold.value", ItemUtil::formatItemCount(player.getGold()));
    show("diamond.value", std::to_string(player.getDiamond()));
    show("power.value", std::to_string(player.getPower()) + "/" + std::to_string(GamePlayer::kMaxPower));
    setPlayerIconNodeImage(m_csNode->need<Sprite>("player.icon"), player.getIcon());
}
