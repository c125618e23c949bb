#pragma once

#include "Battle/BattleDataManager.h"
#include "LoadingScene.h"
#include "platform/Texture.h"
#include "proto/type.pb.h"

// The way to the battlefield. It takes a fight report apart, a step a frame, and starts the fight once the battle scene
// is there. Features go this way with StageFight, which hears the end for them.
class BattleLoadingScene : public LoadingScene {
public:
    struct Args {
        std::shared_ptr<const msg::MSGReport> report;
        BattleDataManager::Attributes attackers, defenders;  // of the heroes, where the reply has them
        PlayMode playMode = PlayMode::kStage;
        int bgId = 1;                            // the battlefield
        bool isImmediate = true;                 // the fight goes on from the present moment; else from its beginning
        BattleQueue attackQueue;                 // in a war: the armies of the attacking side, the first one fights now
        std::vector<PendingBattle> nextBattles;  // that follow, in play modes with several reports
    };
    // Of a reply with a report and, in some, the attributes of the heroes; or with several reports, which are fought
    // one after another.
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
    void loadFinish() override;  // the battle scene takes over
    using Reports = google::protobuf::RepeatedPtrField<msg::MSGReport>;
    using Sides = google::protobuf::RepeatedPtrField<msg::msgfightplayer>;
    // `players`: who takes part, also those who have no fight of their own.
    static void queueReports(Args& args, const Reports& reports, const Sides& players);

    const Args m_args;
    std::shared_ptr<Texture> m_ground;  // of the battlefield: it is large, so it is painted here
};
