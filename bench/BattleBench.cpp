#include <google/protobuf/text_format.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "Battle/BattleDataManager.h"
#include "Bench.h"
#include "platform/Files.h"
#include "proto/type.pb.h"

// A player can open a fight that has already begun. Then the client must play the fight up to the current time before
// it shows the first frame, so this must be fast.

namespace {

void playWithoutScreen(const msg::MSGReport& report) {
    BattleDataManager& manager = BattleDataManager::instance();
    manager.loadReport(report);
    manager.prepareBattle(false, PlayMode::kStage);
    manager.startBattle();
    constexpr double kFrame = 1 / 60.0;
    for (int frames = 0; manager.isInBattle(); ++frames) {
        if (frames > 60 * 600) throw std::logic_error("the fight does not end");
        manager.getPlayer().update(kFrame);
    }
}

}  // namespace

BENCH(fightWithoutScreen) {
    const auto report = std::make_shared<msg::MSGReport>();
    google::protobuf::TextFormat::ParseFromString(Files::read("fights/siege.txt").value(), report.get());
    const std::chrono::duration<double> length(report->end_time() - report->start_time());
    return {.name = "a fight without a screen, against a thousandth of its time",
            .limit = 1,
            .ours = [report] { playWithoutScreen(*report); },
            .bare = [length] { std::this_thread::sleep_for(length / 1000); }};
}
