#include "Battle/BattleLoadingScene.h"

#include "Battle/BattleSceneView.h"
#include "Battle/TroopsPlace.h"
#include "platform/Application.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"

// Only the tasks touch the data manager: until this scene runs, it belongs to the battle that is being left.
void BattleLoadingScene::init() {
    LoadingScene::init();
    addTask([this] {
        static const msg::MSGReport nothing;
        const msg::MSGReport& report = m_args.report ? *m_args.report : nothing;
        logLine("battle: report " + std::to_string(report.id()) + ", result " + std::to_string(report.state()));
        BattleDataManager::instance().loadReport(report, m_args.attackers, m_args.defenders);
    });
    addTask([this] {
        m_ground = pictureOf(TroopsPlace::sceneOf(m_args.bgId).image.file);
        Renderer* renderer = Application::instance().renderer();
        if (m_ground && renderer) renderer->load(*m_ground);
    });
    addTask([this] { prepareBattle(); });
}

void BattleLoadingScene::prepareBattle() {
    auto& manager = BattleDataManager::instance();
    manager.setAttackQueue(m_args.attackQueue);
    for (const PendingBattle& next : m_args.nextBattles) manager.addBattleForWarfare(next);
    manager.prepareBattle(m_args.isImmediate, m_args.playMode, m_args.bgId);
}

void BattleLoadingScene::loadFinish() {
    switchScene<BattleTestSceneView>({.initHandler = [] { BattleDataManager::instance().startBattle(); }});
}
