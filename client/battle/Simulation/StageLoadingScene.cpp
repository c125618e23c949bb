#include <google/protobuf/text_format.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "Battle/BattleLoadingScene.h"
#include "Battle/BattleSceneView.h"
#include "Serialize.h"
#include "platform/Files.h"

// Shows a recorded fight, such as data/fights/duel.txt, to developers and tests. After it one is at home again.
//
//   tools/road Stage.StageLoadingScene '{"report": "duel"}'
class StageLoadingScene : public BattleLoadingScene {
public:
    using BattleLoadingScene::BattleLoadingScene;

protected:
    void loadFinish() override;
};

// {"report": "siege", "mode": 3, "bgId": 2}
static void from_json(const nlohmann::json& argument, BattleLoadingScene::Args& args) {
    const std::string file = "fights/" + argument.value("report", "duel") + ".txt";
    const auto text = Files::read(file);
    auto report = std::make_shared<msg::MSGReport>();
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, report.get()))
        throw std::runtime_error(file + " is no fight report");
    args.report = report;
    args.playMode = static_cast<PlayMode>(argument.value("mode", static_cast<int>(PlayMode::kStage)));
    args.bgId = argument.value("bgId", 1);
    args.isImmediate = false;
}

REGISTER_SCENE(StageLoadingScene, "Stage.StageLoadingScene");

namespace {

// No feature waits for the end of a recorded fight.
class RecordedFight : public View, public BattleObserver {
public:
    void onEnter() override { observe(BattleDataManager::instance()); }
    void onBattleVictory() override { end("Battle_won"); }
    void onBattleFailed() override { end("Battle_lost"); }
    void onBattleSkip(BattleResult result) override {
        end(result == BattleResult::kAttackerVictory ? "Battle_won" : "Battle_lost");
    }

private:
    void end(const std::string& word) {
        g_scene->showTips(Serialize::text(word));
        setTimer(2, [] { switchScene("Home.MenuScene"); });
    }
};

}  // namespace

void StageLoadingScene::loadFinish() {
    switchScene<BattleTestSceneView>({.initHandler = [] {
        g_scene->addChild(create<RecordedFight>());
        BattleDataManager::instance().startBattle();
    }});
}
