/*
 * Measures a frame of a full battle against its bare SDL calls. A made-up report passes through
 * the battle manager, which must have loaded and prepared it before the scene opens. Then each of
 * the twelve troops is hit, and time stops shortly after, so that the same picture is drawn again
 * and again.
 */
#include <google/protobuf/text_format.h>

#include "Battle/BattleDataManager.h"
#include "Battle/BattleSceneView.h"
#include "Bench.h"
#include "SameCalls.h"
#include "platform/Application.h"
#include "proto/type.pb.h"

// A complex picture of a fight: twelve heroes with sixteen soldiers each, and all of them are hit.

namespace {

msg::MSGReport fullReport() {
    constexpr int kHeroes[] = {10001, 10002, 10003, 10004, 10005, 10006, 10151, 10152, 10163, 10179, 10055, 10053};
    msg::MSGReport report;
    report.set_id(1);
    for (const bool isDefence : {false, true}) {
        auto& side = isDefence ? *report.mutable_defence() : *report.mutable_attack();
        side.set_id(isDefence ? 2 : 1);
        for (int pos = 1; pos <= 6; ++pos) {
            auto& card = *side.add_card_list();
            // The attackers take the first six ids and the defenders the rest: position 1 gets
            // index 0 or index 6.
            card.set_card_type(kHeroes[isDefence ? pos + 5 : pos - 1]);
            card.set_init_pos(pos);
            card.set_force_num(1000 * pos);
            card.set_force_type(1);
        }
    }
    return report;
}

}  // namespace

BENCH(frameOfFullBattle) {
    BattleDataManager& manager = BattleDataManager::instance();
    manager.loadReport(fullReport());
    manager.prepareBattle(false, PlayMode::kStage);
    switchScene<BattleSceneView>();
    Application& application = Application::instance();
    application.frame(0);
    constexpr int kBlow = 1;
    for (const bool isEnemy : {false, true}) {
        for (int pos = 1; pos <= 6; ++pos) {
            TroopsDisplay& view = manager.getPlayer().getTroops(pos, isEnemy)->getView();
            view.addSkillEffect(kBlow, [](int, int) {}, [] {});
            view.showReduceHp(100 * pos, pos == 3);
        }
    }
    // Lets the effects run for 0.2 seconds, so that they are under way. From here on time stands
    // still, or the recorded calls would show another moment than `ours`.
    application.frame(0.2f);
    const auto draw = [] { drawFrame(0); };
    // Draws once before recording, so that work done only for a first frame is in neither side.
    draw();
    return {.name = "a frame of a full battle", .limit = 1.3, .ours = draw, .bare = [calls = callsOf(draw)] {
                for (const auto& call : calls) call();
            }};
}
