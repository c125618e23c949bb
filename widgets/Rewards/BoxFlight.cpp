/*
 * Adds a box sprite with an effect behind it to the scene, at the visible centre. The box waits
 * for the duration of the effect's action, moves to the target, reports its arrival and removes
 * itself.
 */
#include "Rewards/BoxFlight.h"

#include "Scene.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"

void flyBox(int quality, Node& target, float factor, std::function<void()> done) {
    constexpr const char* kEffect = "XinGongNeng";
    constexpr const char* kAction = "animation2";
    const auto box = std::make_shared<Sprite>("MenuScene/boxLock" + std::to_string(quality) + ".png");
    box->setPosition(Application::instance().visibleCenter());
    g_scene->addChild(box, kRewardOrder);
    const auto effect = createEffect(kEffect, {.action = kAction});
    const Size size = box->getContentSize();
    effect->setPosition(size.width / 2, size.height / 2);
    box->addChild(effect, -1);
    const auto arrive = [weak = target.weak_from_this(), done = std::move(done)] {
        if (!weak.expired() && done) done();
    };
    // The destination is read once, now, so the box doesn't follow a target that moves later. A
    // factor of 0.5 shortens the flight to 0.3 seconds.
    box->runAction(sequence(delay(effect->getDuration(kAction)),
                            moveTo(0.6f * factor, target.worldBox().getCenterXY()).eased(Ease::SineIn), call(arrive),
                            removeSelf()));
}
