#include "Match/ShengZhiPanel.h"

#include "Util/NodeUtil.h"

REGISTER_DIALOG(ShengZhiPanel, "Match.ShengZhiPanel");

void ShengZhiPanel::initNode() {
    const auto decree =
        createEffect("ShengZhi", {.listener = {.onAnimationComplete = [this] { leave(); },
                                               .onAnimationEvent = [this](const auto&) { rest(true); }}});
    Node& middle = add(std::make_shared<Node>(), -1);
    middle.setPlacement({});
    m_decree = &middle.add(decree);
    need("button").onTap([this] { rest(false); });
    rest(m_decree->countEvents(m_decree->getAction()) == 0);
}

// If `rests` is true, stops the animation of the decree and shows the text with the button. Otherwise hides them and
// lets the animation run.
void ShengZhiPanel::rest(bool rests) {
    m_decree->setFrozen(rests);
    m_csNode->setVisible(rests);
    Node& button = need("button");
    button.stopAllActions();
    if (rests) button.runAction(repeatForever(sequence(scaleTo(1, 1.1f), scaleTo(1, 1))));
}

void ShengZhiPanel::leave() {
    if (g_scene->getType() == SceneType::kHomeScene)
        g_scene->closeAllDialog();
    else
        switchScene("Home.MenuScene");
}
