/*
 * Converts the reports of a server reply into the arguments of a fight, then loads that fight and
 * hands over to the battle scene. queueReports() fills the arguments, and the tasks of init() only
 * read them. Those tasks give the report, the queues and the following fights to BattleDataManager
 * and load the battlefield picture. The replay starts later, through the handler passed in
 * loadFinish().
 */
#include "Battle/BattleLoadingScene.h"

#include <algorithm>

#include "Battle/BattleSceneView.h"
#include "Battle/TroopsPlace.h"
#include "Player/GamePlayer.h"
#include "platform/Application.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"

BattleArmy BattleLoadingScene::armyOf(const msg::msgfightplayer& side) {
    return {.id = BattleSide::of(side).armyId,
            .ownerId = side.id(),
            .isOur = side.id() == GamePlayer::instance().getPlayerID(),
            .name = side.name(),
            .totalHp = side.force_num_init()};
}

void BattleLoadingScene::queueReports(Args& args, const Reports& reports, const Sides& players) {
    if (reports.empty()) return;
    args.report = std::make_shared<const msg::MSGReport>(reports[0]);
    for (const msg::MSGReport& report : reports) {
        if (report.has_attack()) args.attackQueue.push_back(armyOf(report.attack()));
    }
    for (const msg::msgfightplayer& player : players) {
        const BattleArmy army = armyOf(player);
        // Compared by army id, so an army that already came from a report is not queued twice.
        if (!std::ranges::count(args.attackQueue, army.id, &BattleArmy::id)) args.attackQueue.push_back(army);
    }
    for (int i = 1; i < reports.size(); ++i) {
        // Each following fight gets the queue without the armies that fought before it: with
        // armies 1, 2, 3, 4, fight 1 gets 2, 3, 4 and fight 2 gets 3, 4. Reports without an
        // attacker can make the queue shorter than i; the limit then gives an empty queue.
        const auto done = std::min<std::ptrdiff_t>(i, std::ssize(args.attackQueue));
        args.nextBattles.push_back({.reportId = reports[i].id(),
                                    .defenceQueue = {armyOf(reports[i].defence())},
                                    .attackQueue = {args.attackQueue.begin() + done, args.attackQueue.end()},
                                    .report = std::make_shared<const msg::MSGReport>(reports[i])});
    }
}

void BattleLoadingScene::init() {
    LoadingScene::init();
    addTask([this] {
        static const msg::MSGReport nothing;
        const msg::MSGReport& report = m_args.report ? *m_args.report : nothing;
        logLine("battle: report " + std::to_string(report.id()) + ", result " + std::to_string(report.state()));
        BattleDataManager::instance().loadReport(report, m_args.attackers, m_args.defenders);
    });
    addTask([this] {
        m_ground = pictureOf(TroopsPlace::sceneOf(m_args.bgId).image.fileIn(m_args.land));
        Renderer* renderer = Application::instance().renderer();
        if (m_ground && renderer) renderer->load(*m_ground);
    });
    addTask([this] {
        auto& manager = BattleDataManager::instance();
        manager.setAttackQueue(m_args.attackQueue);
        for (const PendingBattle& next : m_args.nextBattles) manager.addBattleForWarfare(next);
        manager.prepareBattle(m_args.isImmediate, m_args.playMode, m_args.bgId);
    });
}

void BattleLoadingScene::loadFinish() {
    switchScene<BattleTestSceneView>(
        {.initHandler = [] { BattleDataManager::instance().startBattle(); }, .land = m_args.land});
}
