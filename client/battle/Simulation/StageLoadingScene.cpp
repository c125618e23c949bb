#include <google/protobuf/text_format.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "Fight/StageFight.h"
#include "Serialize.h"
#include "platform/Files.h"

namespace {

// Shows the result of a recorded fight as a tip and then returns home.
struct RecordedFight : Singleton<RecordedFight> {
    StageFight fight{[](const StageFight::Result& result) {
        g_scene->showTipByKey(result.isWin ? "Battle_won" : "Battle_lost");
        g_scene->setTimer(2, [] { switchScene("Home.MenuScene"); });
    }};
};

}  // namespace

// Shows a recorded fight from data/fights/, for developers and tests. Afterwards the game returns home.
//
//   tools/road Stage.StageLoadingScene '{"report": "duel"}'
class StageLoadingScene : public Scene {
public:
    using Args = BattleLoadingScene::Args;
    explicit StageLoadingScene(Args args) : m_args(std::move(args)) {}
    void onEnter() override {
        Scene::onEnter();
        const bool isWin =
            m_args.report && m_args.report->state() == static_cast<int64_t>(BattleResult::kAttackerVictory);
        RecordedFight::instance().fight.start(m_args, {.isWin = isWin});
    }

private:
    const Args m_args;
};

// Example: {"report": "siege", "mode": 3, "bgId": 2, "land": "night"}. `mode` is a PlayMode.
static void from_json(const nlohmann::json& argument, BattleLoadingScene::Args& args) {
    const std::string file = "fights/" + argument.value("report", "duel") + ".txt";
    const auto text = Files::read(file);
    auto report = std::make_shared<msg::MSGReport>();
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, report.get()))
        throw std::runtime_error(file + " is no fight report");
    args.report = report;
    args.playMode = static_cast<PlayMode>(argument.value("mode", static_cast<int>(PlayMode::kStage)));
    args.bgId = argument.value("bgId", 1);
    args.land = argument.value("land", "");
    args.isImmediate = false;
}

REGISTER_SCENE(StageLoadingScene, "Stage.StageLoadingScene");
