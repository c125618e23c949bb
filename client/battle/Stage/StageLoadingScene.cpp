/*
 * Prepares the loading scene of a stage fight, either from given arguments or from JSON that names
 * a recorded report. For a recorded fight it also adds an observer, which shows the result and
 * then returns to the menu.
 */
#include "Stage/StageLoadingScene.h"

#include <google/protobuf/text_format.h>

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "Serialize.h"
#include "platform/Files.h"

// {"report": "siege", "mode": 3, "bgId": 2}
static void from_json(const nlohmann::json& argument, StageLoadingScene::Args& args) {
    // Every key is optional: an empty object loads fights/duel.txt in stage mode with background
    // 1.
    const std::string file = "fights/" + argument.value("report", "duel") + ".txt";
    const auto text = Files::read(file);
    auto report = std::make_shared<msg::MSGReport>();
    // A missing file and a text that can't be parsed end in the same exception, before `args` is
    // changed.
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, report.get()))
        throw std::runtime_error(file + " is no fight report");
    args.report = report;
    args.playMode = static_cast<PlayMode>(argument.value("mode", static_cast<int>(PlayMode::kStage)));
    args.bgId = argument.value("bgId", 1);
    args.isRecorded = true;
}

REGISTER_SCENE(StageLoadingScene, "Stage.StageLoadingScene");

namespace {

// Nobody else waits for the end of a recorded fight.
class RecordedFight : public BattleObserver, public Singleton<RecordedFight> {
public:
    void onBattleVictory() override { end("Battle_won"); }
    void onBattleFailed() override { end("Battle_lost"); }
    void onBattleSkip(BattleResult result) override {
        // Every result except a victory of the attacker counts as a defeat.
        end(result == BattleResult::kAttackerVictory ? "Battle_won" : "Battle_lost");
    }

private:
    void end(const std::string& word) {
        // The observer is a single shared object, so it has to leave here before the next recorded
        // fight adds it again.
        BattleDataManager::instance().removeObserver(*this);
        g_scene->showTips(Serialize::text(word));
        g_scene->setTimer(2, [] { switchScene("Home.MenuScene"); });
    }
};

// Changes only its own copy, so the caller's arguments keep their value of isImmediate.
StageLoadingScene::Args fromBeginning(StageLoadingScene::Args args) {
    args.isImmediate = false;
    return args;
}

}  // namespace

StageLoadingScene::StageLoadingScene(Args args)
    : BattleLoadingScene(fromBeginning(args)), m_isRecorded(args.isRecorded) {}

void StageLoadingScene::prepareBattle() {
    BattleLoadingScene::prepareBattle();
    if (m_isRecorded) BattleDataManager::instance().addObserver(RecordedFight::instance());
}
