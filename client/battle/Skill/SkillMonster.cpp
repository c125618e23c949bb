/*
 * Shows a beast for the length of its skill. work() fades in a figure made of the beast, its
 * entrance and its strike effect, waits for the entrance, and then plays the hits like any other
 * skill. When these are over, the figure fades out and removes itself.
 */
#include "Skill/SkillMonster.h"

#include "Battle/BattlePlayer.h"
#include "Beasts/GameBeast.h"
#include "Util/NodeUtil.h"

void SkillMonster::work(const ActionPtr& action) {
    constexpr float kEntrance = 1.2f, kFade = 0.3f;
    BattlePlayer& player = getTroops().getPlayer();
    // This stays null if there is no effect layer. The hits are played at the same time as usual,
    // only without the beast.
    std::shared_ptr<Node> figure;
    if (Node* layer = player.getEffectLayer()) {
        layer->addChild(figure = createFigure());
        figure->setOpacity(0);
        figure->runAction(fadeIn(kFade));
    }
    player.after(kEntrance, held([this, action, figure] {
                     doWork(action, false, [figure] {
                         // The removal comes last in the sequence, because the figure must stay in
                         // the scene until it has faded out.
                         if (figure) figure->runAction(sequence(fadeOut(kFade), removeSelf()));
                     });
                 }));
}

// The first event of the beast's animation plays the effect of its entrance. Each further event plays the effect of a
// hit.
std::shared_ptr<Node> SkillMonster::createFigure() const {
    constexpr Vec kPlace{400, 200}, kStrike{130, 30};
    constexpr int kSecondField = 2;
    const auto row = MythicalAnimalsAttributeConfig::find(getTroops().getHeroId());
    const bool isMirrored = getTroops().isEnemy();

    Vec place = kPlace;
    // An offset of (10, -20) moves the beast from (400, 200) to (410, 180) and its strike to (540,
    // 210). Without a row, the beast stands at the default place.
    if (row) {
        const auto& [x, y] =
            getTroops().getPlayer().getMapInfoId() == kSecondField ? row->fight_offset2 : row->fight_offset;
        place = place + Vec{static_cast<float>(x), static_cast<float>(y)};
    }
    auto figure = std::make_shared<Node>();
    const auto add = [&](const std::string& name, Vec at, int order) {
        const auto part = std::make_shared<Skeleton>(name);
        part->setMirrored(isMirrored);
        part->setPosition(at);
        figure->addChild(part, order);
        return part;
    };
    // Adds the effect's own offset from its config row, if it has one, to the given place.
    const auto addEffect = [&](const std::string& name, Vec at, int order) {
        const auto effect = EffectConfig::find(name);
        return add(name, effect ? at + Vec{effect->offset.x, effect->offset.y} : at, order);
    };
    const auto entrance = addEffect("SS_ChuXian", place, 100);
    const auto strike = addEffect(row ? row->effect : "SS_JiuWei1", place + kStrike, 0);
    const auto beast = add(row ? GameBeast::figureOf(row->id, row->action) : "SS_JiuWeiHu", place, 101);
    // `figure` owns these effects, so weak pointers are enough.
    beast->setListener({
        .onAnimationEvent =
            [next = std::weak_ptr(entrance), strike = std::weak_ptr(strike)](const std::string&) mutable {
                // `next` keeps pointing to the strike after the first event, so three events play
                // the entrance once and the strike twice.
                if (const auto effect = next.lock()) effect->play();
                next = strike;
            },
    });
    beast->play();
    return figure;
}
