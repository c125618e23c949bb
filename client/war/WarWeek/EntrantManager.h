#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Legion/FamilyManager.h"
#include "WarWeek/WarData.h"
#include "proto/KingWarSignUp.names.h"
#include "proto/LegionMap1.names.h"

class KingWarData;
class LegionWarData;
class RescueWarData;
struct PlayTypeConfig;

inline constexpr Event<> king_war_change{"king_war_change"};  // teams of the emperor war, for red dots

// Whoever hears a notice asks the manager for the war's data again.
struct EntrantObserver {
    // --- the legion war
    virtual void onLegionWarInfoReply() {}
    virtual void onLegionWarResponseReply() {}
    virtual void onLegionWarResultReply() {}

    // --- the rescue war
    virtual void onRescueInfoReply() {}
    virtual void onRescueResponseReply() {}
    virtual void onRescueResultReply() {}
    virtual void onRescueAreaRankReply() {}

    // --- the emperor war
    virtual void onKingWarInfoReply() {}
    virtual void onKingWarResultNotify() {}
    virtual void onKingWarApplyTeamRequest(int64_t /*teamId*/) {}  // the player has asked to join it
    virtual void onKingWarDisposeApplyReply() {}                   // who wants to join the player's team
    virtual void onKingWarTeamChange(int64_t /*teamId*/) {}

protected:
    ~EntrantObserver() = default;
};

// The wars between legions before and after the fighting: their weeks, who signs up, how they ended.
class EntrantManager : public BaseModel<EntrantObserver>, public Singleton<EntrantManager>, private FamilyObserver {
public:
    EntrantManager();
    ~EntrantManager() override;

    // --- the week. A play type is a row of PlayTypeConfig: one weekly run of one war.
    struct ButtonInfo {
        int playType = 0;
        KingWarBtnState state = KingWarBtnState::kNotStart;
        int64_t endTime = 0;  // 0 while nobody knows when the server opened
        std::string text;     // the state's name
    };
    static ButtonInfo getButtonInfo(int playType);
    static int selectPlayType(GameMapType mapType);  // that runs, else comes next; 0 for no war
    // When this week's fighting begins, also once it has; with kFinish when it ends next.
    static int64_t getFightTime(GameMapType mapType, EntrantState phase = EntrantState::kInFight);
    static std::string getFightDay(const PlayTypeConfig& run);  // "周二20:00"
    // The week before the first run on this server, for the event book.
    static std::pair<int64_t, int64_t> getEventBookPreviewTime(GameMapType mapType);

    // The player is in a legion; else he is told that he needs one.
    static bool hasFamilyEntrant();

    // --- the legion war. What no tap asks for goes out without holding the touch.
    LegionWarData& getLegionWarData();
    void onLegionWarInfoRequest();
    void onLegionWarResponseRequest();

    // --- the rescue war
    RescueWarData& getRescueWarData();
    void onRescueInfoRequest();
    void onRescueResponseRequest();
    void onRescueAreaRankRequest();

    // --- the emperor war
    KingWarData& getKingWarData();
    void onKingWarInfoRequest();
    void onKingWarApplyTeamRequest(int64_t teamId);
    void onKingWarDisposeApplyRequest(int64_t roleId, bool agree);
    void onKingWarInviteTeamRequest(int64_t roleId);
    void onKingWarAgreeInviteRequest(int64_t teamId);
    void onKingWarKickOutTeamRequest(int64_t roleId);
    void onKingWarEnterRequest();
    bool isKingWarApplyRedDot();  // somebody wants to join the player's team
    bool isJoinKingWar();         // the player fights in it, so he can't in a ranked match

private:
    template <class Data>
    static Data& currentRun(std::unique_ptr<Data>& held, GameMapType mapType);
    void onGetFamilyInfoChange(bool hasFamily) override;

    void onLegionWarInfoReply(const msg::msgs13517& reply);
    void onLegionWarResponseReply(const msg::msgs13518& reply);
    void onLegionWarResultReply(const msg::msgs13519& reply);
    void onLegionWarSettlementNotify(const msg::msgs13071& push);

    void listenRescueWar();
    void onRescueResponseReply(const msg::msgs13515& reply);

    void listenKingWar();
    void onKingWarInfoReply(const msg::msgs13520& reply);
    void onKingWarResultNotify(const msg::msgs13521& push);
    void onKingWarApplyTeamReply(const msg::msgs13522& reply);
    void onKingWarDisposeApplyReply(const msg::msgs13523& reply);
    void onKingWarInviteTeamPushNotify(const msg::msgs13525& push);
    void onKingWarAgreeInviteReply(const msg::msgs13526& reply);
    void onKingWarKickOutTeamReply(const msg::msgs13527& reply);
    void onKingWarEnterReply(const msg::msgs13528& reply);

    std::unique_ptr<LegionWarData> m_legionWarData;
    std::unique_ptr<RescueWarData> m_rescueWarData;
    std::unique_ptr<KingWarData> m_kingWarData;
};

inline KingWarData& emperorWar() { return EntrantManager::instance().getKingWarData(); }
