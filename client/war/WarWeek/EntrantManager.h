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

// The applications for the player's team in the emperor war may have changed; used by red dots.
inline constexpr Event<> king_war_change{"king_war_change"};

// These functions only say that something has changed. Observers read the new data from EntrantManager.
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
    virtual void onKingWarApplyTeamRequest(int64_t /*teamId*/) {}  // the player has applied to join the team
    virtual void onKingWarDisposeApplyReply() {}  // the applications for the player's team have changed
    virtual void onKingWarTeamChange(int64_t /*teamId*/) {}

protected:
    ~EntrantObserver() = default;
};

// The weekly wars outside of the fights: the legion war (军团战), the rescue war (勤王战) and the emperor war (皇帝战).
// The manager calculates their phases and stores their registrations and results.
class EntrantManager : public BaseModel<EntrantObserver>, public Singleton<EntrantManager>, private FamilyObserver {
public:
    EntrantManager();
    ~EntrantManager() override;

    // --- phases. A play type is a row of PlayTypeConfig: one weekly date of a war.
    struct ButtonInfo {
        int playType = 0;
        KingWarBtnState state = KingWarBtnState::kNotStart;
        int64_t endTime = 0;  // end of the phase; 0 until the game server has sent its opening date
        std::string text;     // name of the phase
    };
    static ButtonInfo getButtonInfo(int playType);
    static int selectPlayType(GameMapType mapType);  // the play type that is running or comes next; 0 if there is none
    // Returns when the phase kInFight begins this week, even if this time has passed. The map opens then, and the
    // fights can begin later (WarMap::getFightTime()). With kFinish, returns the end of the fights. From one minute
    // after this end, the result is the same time next week.
    static int64_t getFightTime(GameMapType mapType, EntrantState phase = EntrantState::kInFight);
    static std::string getFightDay(const PlayTypeConfig& run);  // for example "周二20:00"
    // Returns the week before the preview of the first war on this server, for the event book (事件簿).
    static std::pair<int64_t, int64_t> getEventBookPreviewTime(GameMapType mapType);

    // Returns true if the player is in a legion. Otherwise, it shows a tip that he needs one.
    static bool hasFamilyEntrant();

    // --- the legion war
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
    // True if the player leads a team that has applications, and the registration is still running.
    bool isKingWarApplyRedDot();
    bool isJoinKingWar();  // true if this war keeps the player from entering ranked matches

private:
    template <class Data>
    static Data& dataOfCurrentRun(std::unique_ptr<Data>& held, GameMapType mapType);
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
