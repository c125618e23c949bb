/*
 * Lets tips about rewards or a hero's soldiers float up in the middle of the screen and fade. The
 * scene's flag for tips serves as a lock: both functions return if it is off, otherwise turn it
 * off, and the last tip of the series turns it on again.
 */
#include "Expedition/ExpeditionTips.h"

#include "Scene.h"
#include "Serialize.h"
#include "platform/Action.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Label.h"

static void letFly(Node& tip, float wait, bool isLast) {
    tip.setPosition(Application::instance().visibleCenter() - Vec{0, 90});
    // The lock is released when the last tip appears, not when it is removed, so a new series can
    // start while that tip is still fading.
    tip.runAction(sequence(delay(wait), call([isLast] {
                               Audio::playEffect("GetItem.mp3");
                               if (isLast) g_scene->setIsEnableShowTips(true);
                           }),
                           fadeIn(0.14f), delay(1), parallel(fadeOut(2), moveBy(1, {0, 90}).eased(Ease::BackOut)),
                           removeSelf()));
}

void showRewardInExp(const RewardList& rewards) {
    // An empty list has to return before the flag is cleared, because no tip would set it again.
    if (!g_scene->isEnableShowTips() || rewards.empty()) return;
    g_scene->setIsEnableShowTips(false);
    // Tip i waits i seconds: three rewards appear after 0, 1 and 2 seconds, and the third releases
    // the lock.
    for (size_t i = 0; i < rewards.size(); ++i)
        letFly(g_scene->addRewardTip(rewards[i], kRewardOrder), static_cast<float>(i), i + 1 == rewards.size());
}

void showHeroInfoInExp(int heroId, int64_t deltaHp) {
    if (!g_scene->isEnableShowTips()) return;
    g_scene->setIsEnableShowTips(false);
    Node& tip = g_scene->addRewardTip({heroId, 0}, kRewardOrder);
    auto& name = tip.need<Label>("name");
    // A negative number brings its own sign: 300 becomes "+300", -300 stays "-300", and 0 gets no
    // sign.
    name.setString(Serialize::format("UI_troops", (deltaHp > 0 ? "+" : "") + std::to_string(deltaHp)));
    name.setColorId(deltaHp < 0 ? "R0" : "A7");
    tip.need("count").setVisible(false);
    letFly(tip, 0, true);
}
