#pragma once

#include "Battle/BattleDataManager.h"
#include "LoadingScene.h"
#include "platform/Texture.h"
#include "proto/type.pb.h"

// The loading screen before a fight. It reads the report, loads the picture of the battlefield, and starts the fight
// when the battle scene has been created. Features use StageFight, which opens this scene and calls the feature when
// the fight ends.
class BattleLoadingScene : public LoadingScene {
public:
    struct Args {
        std::shared_ptr<const msg::MSGReport> report;
        // Additional attributes of the heroes, if the reply contains them.
        BattleDataManager::Attributes attackers, defenders;
        PlayMode playMode = PlayMode::kStage;
        int bgId = 1;      // id of the battlefield, see BattleSceneConfig
        std::string land;  // see StageFight::in()
        // True: skips what happened before the current server time. False: shows the fight from its first action.
        bool isImmediate = true;
        // The armies of the attacking side, if there are several, including the one that fights now.
        BattleQueue attackQueue;
        std::vector<PendingBattle> nextBattles;  // fights that are shown after this one
    };
    // Creates the arguments from a server reply. The reply contains one report, or several reports that are shown one
    // after another.
    template <class Reply>
    static Args argsOf(const Reply& reply, PlayMode playMode, int bgId = 1, bool isImmediate = true) {
        Args args{.playMode = playMode, .bgId = bgId, .isImmediate = isImmediate};
        if constexpr (requires { reply.report(); })
            args.report = std::make_shared<const msg::MSGReport>(reply.report());
        if constexpr (requires { reply.report_list(); }) {
            Sides players;
            if constexpr (requires { reply.fight_player(); }) players = reply.fight_player();
            if (!args.report || args.report->id() == 0) queueReports(args, reply.report_list(), players);
        }
        if constexpr (requires { reply.attack_list(); }) args.attackers = reply.attack_list();
        if constexpr (requires { reply.defence_list(); }) args.defenders = reply.defence_list();
        return args;
    }

    static BattleArmy armyOf(const msg::msgfightplayer& side);

    explicit BattleLoadingScene(Args args) : m_args(std::move(args)) {}
    void init() override;

private:
    void loadFinish() override;  // opens the battle scene
    using Reports = google::protobuf::RepeatedPtrField<msg::MSGReport>;
    using Sides = google::protobuf::RepeatedPtrField<msg::msgfightplayer>;
    // `players` are the lords of the attacking side. Those without a report of their own are added at the end of the
    // queue.
    static void queueReports(Args& args, const Reports& reports, const Sides& players);

    const Args m_args;
    std::shared_ptr<Texture> m_ground;  // picture of the battlefield; loaded before the battle scene opens
};
