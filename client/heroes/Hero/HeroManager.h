#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Fates/FateInfo.h"
#include "Hero/Hero.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Saint/SaintInfo.h"
#include "Skills/HeroPsvSkill.h"
#include "proto/herotype.names.h"

class TerrBuild;

// The arguments of these events are hero types.
inline constexpr Event<> array_change{"array_change"};
inline constexpr Event<int> deputy_changed{"deputy_changed"};  // the argument is the primary hero
inline constexpr Event<int> hero_equip_changed{"hero_equip_changed"};
inline constexpr Event<> update_hero_state{"update_hero_state"};
inline constexpr Event<std::vector<int>> add_hero{"add_hero"};
// Sent by calcSaintFightPower(), which is called after most changes of the heroes. The saint power, the saint level and
// its boxes may have changed.
inline constexpr Event<> saint_change{"saint_change"};

struct HeroObserver {
    // The hero's attributes, fight power or equipment have changed. Views that show a hero override this function. Most
    // of the other functions report a certain reply of the server.
    virtual void onValuesChanged(int /*heroId*/) {}
    virtual void onHeroInfoChanged(int /*heroId*/) {}
    virtual void onAddHero(int /*heroId*/) {}
    virtual void onObtainHero(const std::vector<int>& /*heroIds*/) {}
    virtual void onUpgradeLevel(int /*heroId*/) {}
    virtual void onUpgradeStarLv(int /*heroId*/) {}
    virtual void onUpgradeQuality(int /*heroId*/) {}
    virtual void onDeputyChanged(int /*heroId*/) {}
    virtual void onEquipChanged(int /*heroId*/) {}
    virtual void onUpdateHeroState() {}
    virtual void onAddAttrPoint(int /*heroId*/) {}
    virtual void onClearAttrPoint(int /*heroId*/) {}
    virtual void onTrainSoilder(int /*heroId*/, int /*type*/) {}
    virtual void onUpPhaseSoilder(int /*heroId*/, int /*type*/) {}
    virtual void onAttachSoilder(int /*heroId*/, int /*type*/) {}
    virtual void onUpdateSoilderAttr() {}
    virtual void onExchangePiece(int /*pieceId*/, int /*count*/) {}
    virtual void onHeroReset(int /*heroId*/) {}
    virtual void onClearHeroResetTime() {}
    // Passive skills. `pos` is the slot.
    virtual void onEquipPsvSkill(int /*heroId*/, int /*pos*/) {}
    virtual void onUnlockPsvSolt(int /*heroId*/, int /*pos*/) {}
    virtual void onTransPsvSkill(int /*sourceId*/, int /*targetId*/) {}
    virtual void onResetPsvSkillSlot(int /*heroId*/) {}
    virtual void onGetHeroPsvScore(int64_t /*score*/) {}
    virtual void onLockPsvSkill(int /*heroId*/) {}  // a slot was locked: its skill stays when the hero learns a new one
    virtual void onUnlockPsvSkill(int /*heroId*/) {}
    virtual void onGetSaintHeroInfo() {}
    virtual void onUpgradeSaintLev() {}
    virtual void onPickupSaintLevReward() {}
    virtual void onSaintHeroInfoChange(int64_t /*old*/, int64_t /*power*/) {}
    virtual void onSaintStrongPowerChange(int64_t /*old*/, int64_t /*power*/) {}
    virtual void onGetUpdateStarLevel(bool /*succeeded*/) {}
    virtual void onGetAwake() {}
    virtual void onGetForceAwake(int /*heroId*/) {}
    // A fate has gained a level. `fateId` is 0 if the client doesn't know this fate of the hero.
    virtual void onActFateivate(int /*heroId*/, int /*fateId*/) {}
    virtual void onRefineMergeReply(int /*itemId*/) {}
    virtual void onRefineWearReply(int /*heroId*/) {}
    virtual void onRefineUpgradeReply(int /*heroId*/) {}
    virtual void onRefineOneKeyWearReply(int /*heroId*/) {}
    virtual void onRefineChanged() {}
    virtual void onTacticsChanged() {}
    virtual void onTacticsUpgradeStarReply(int64_t /*itemUid*/) {}

protected:
    ~HeroObserver() = default;
};

// Stores the player's heroes and sends most requests about them. There are also Hero objects for types that the player
// doesn't own, because getHero() creates them.
class HeroManager : public BaseModel<HeroObserver>, public Singleton<HeroManager> {
public:
    HeroManager();

    // --- heroes
    // Returns the hero of this type, even if the player doesn't own him. Returns null for 0. For an unknown type, logs
    // an error and returns null.
    Hero* getHero(int heroId);
    Hero* getHeroByUid(int64_t uid) const;  // null if the player has no hero with this uid
    Hero* ownedHero(int64_t uid) const;     // like getHeroByUid(), but logs an error if there is no such hero
    bool isGotHero(int heroId) const;
    int getHeroGotCount() const { return static_cast<int>(m_byUid.size()); }
    const std::map<int, std::unique_ptr<Hero>>& getAllHero() const { return m_heroes; }
    std::vector<Hero*> getNotDeputyHeros() const;
    using Selector = std::function<bool(const Hero&)>;
    // Returns the player's heroes, those with the highest quality first, and the stronger ones first within a quality.
    std::vector<Hero*> getAllHeroGotWithSort(const Selector& selector = nullptr) const;
    std::vector<int> getHeroList(bool showsDeputies = true) const;  // types; deputies follow their primary hero
    bool isRedHero(int heroId);                                     // true for the highest quality
    static std::unique_ptr<GameFetter> createFetter(int heroId, int fetterId);
    HeroPsvSkill* getPsvSkill(int skillId);  // null if the id is not a passive skill

    // --- power
    SaintInfo& getSaintInfo() { return m_saintInfo; }
    FateInfo& getFateInfo() { return m_fateInfo; }
    // Call this function after heroes have changed. It informs the observers about the changed heroes and updates the
    // saint power. If `isGain` is false, the player doesn't see a message about the change of his fight power. This is
    // for bonuses that existed before the login.
    void calcSaintFightPower(bool isGain = true);
    int64_t getStrongestPower() const { return m_saintInfo.getStrongestPower(); }
    // The fight power that these attributes have without a hero.
    static double getAttrKeyFightPower(const AttributeMap& attrs);

    // --- bonuses that reach many heroes
    // Call this function when the bonuses of a source have changed. The first call for each source after the login
    // doesn't show a message about the change of fight power.
    void update(const HeroSource& source, bool isGain = true);
    // Call this function when the bonuses that this hero gives to other heroes may have changed.
    void share(const Hero& giver);
    AttributeMap getSharedAttr(const HeroSource& source, int country) { return m_shared[&source].getAttr(country); }
    HeroAnswers& answers() { return m_answers; }
    void updateFateAttr(int heroId);
    void updateSoilderAttr(int type);  // called when the barracks of a troop type have a new level
    void updateAllSoilderAttr();

    // --- settings of the player, stored on this device
    bool isShowDeputy() const { return m_flags.isShowDeputy; }
    bool isShowEquip() const { return m_flags.isShowEquip; }
    bool isMultiUpgrade() const { return m_flags.isMultiUpgrade; }
    void setIsShowDeputy(bool isOn) { setFlag(m_flags.isShowDeputy, isOn); }
    void setIsShowEquip(bool isOn) { setFlag(m_flags.isShowEquip, isOn); }
    void setIsMultiUpgrade(bool isOn) { setFlag(m_flags.isMultiUpgrade, isOn); }

    // --- unlocked features
    bool isDeputyFuncOpen() const;
    bool isSoilderFuncOpen() const;
    bool isSkillFuncOpen() const;  // if false, SkillTabNode shows a note; the tab is never locked
    bool isFateFuncOpen() const;
    bool isRefineFuncOpen() const;
    static int getRefineOpenServerDays();
    static int getRefineOpenLevel();
    static std::string getRefineLockTips();
    static std::string getResetLockTips();  // empty if heroes can be reset

    // --- counters and prices
    int getLeftAttrPointClearTime() const { return m_freeWashes; }
    bool isHeroResetFree() const { return m_freeResets > 0; }
    int getHeroResetTimes() const { return m_paidResets; }
    int getHeroResetCost() const;
    int getLeftTransFreeTimes() const;
    int getNextPsvSkillTransCost() const;
    int getHasResetPassvieSkillTimes() const { return m_soltResets; }
    int64_t getHeroPsvScore() const { return m_psvScore; }

    // --- requests
    // Most requests about a hero check whether the player owns him. If not, a tip appears and nothing is sent.
    // Positions count from 1. In onUpdateDeputyRequest() and onUpdateEquipRequest(), the id 0 clears the position.
    void onGetHeroGotInfoRequest();
    void onUpgradeLevelRequest(int heroId);
    void onUpgradeMultiLevelRequest(int heroId);
    void onUpgradeStarLvRequest(int heroId);
    void onUpgradeQualityRequest(int heroId);
    void onUpdateDeputyRequest(int heroId, int pos, int deputyId);
    void onUpdateEquipRequest(int heroId, int pos, int64_t equipUid);
    void onEquipFabaoRequest(int64_t heroUid, int64_t fabaoUid);
    void onTakeOffFabaoRequest(int64_t heroUid, int64_t fabaoUid);
    void onAddAttrPointRequest(int heroId, const std::array<int, 4>& points);
    void onClearAttrPointRequest(int heroId);
    void onTrainSoilderRequest(int64_t heroUid, int type);
    void onMultiTrainSoilderRequest(int64_t heroUid, int type, int times);
    void onUpPhaseSoilderRequest(int64_t heroUid, int type);
    void onAttachSoilderRequest(int64_t heroUid, int type, int awakeForce = 0);
    void onExchangePiecesRequest(int heroId, int count);
    void onResetHeroRequest(int heroId);
    void onUpdateHeroStateRequest();

    void onEquipPsvSkillRequest(int bookId, int64_t heroUid, int lockedPos = 0);
    void onUnlockPsvSoltRequest(int64_t heroUid, int pos);
    void onTransPsvSkillRequest(int64_t sourceUid, int64_t targetUid);
    void onResetPsvSkillSlotRequest(int64_t heroUid);
    void onGetHeroPsvScoreRequest();
    void onGetSaintHeroInfoRequest();
    void onUpgradeSaintLevRequest(int levels = 1);
    void onPickupSaintLevRewardRequest(int boxId);
    void onGetCardAwakeInfoRequest(int64_t heroUid);
    void onGetUpdateStarLevelRequest(int64_t heroUid, int starId, int successRate);
    void onGetAwakeRequest(int64_t heroUid);
    void onGetForceAwakeRequest(int64_t heroUid, int type);
    void onActivateFateRequest(int fateId, int64_t heroUid);
    void onRefineMergeRequest(int itemId);
    void onRefineWearRequest(int heroId, int itemId, int pos);
    void onRefineUpgradeRequest(int heroId);
    void onRefineOneKeyWearRequest(int heroId);
    void onTacticsWearRequest(int64_t itemUid, int64_t heroUid, int pos);
    void onTacticsOneKeyWearRequest(const std::array<int64_t, 5>& itemUids, int64_t heroUid);
    void onTacticsUpgradeStarRequest(int64_t itemUid);
    void onTacticsUpgradeSlotRequest(int64_t heroUid);

private:
    struct Flags {
        bool isShowDeputy = false, isShowEquip = false, isMultiUpgrade = false;
    };
    void setFlag(bool& flag, bool isOn);

    // If the check has failed, shows the reason to the player.
    bool passes(const HeroCheck& check) const;
    bool isOwned(const Hero* hero) const;
    // Sends a request about a hero and fills in his uid with `setUid`. If the player doesn't own him, shows a tip
    // instead, because the uid would be 0.
    template <class Request>
    void sendFor(const Hero* hero, void (Request::*setUid)(int64_t), Request request = {}) {
        if (!isOwned(hero)) return;
        (request.*setUid)(hero->getUid());
        Socket::instance().sendAndLock(request);
    }

    // Handles the replies about one hero. `uid` reads the hero's uid from the reply. The handler isn't called if the
    // player doesn't own this hero.
    template <class Reply, class Handler>
    void onHeroReply(int64_t (Reply::*uid)() const, Handler handler) {
        listenReply<Reply>([this, uid, handler](const Reply& reply) {
            if (Hero* hero = ownedHero((reply.*uid)())) handler(*hero, reply);
        });
    }
    Hero* heroOf(const msg::msghero& card);  // the hero in a reply, found by his type or else by his uid

    void listenToCards();
    void listenToGrowth();
    void listenToTroops();
    void listenToStates();
    void listenToSkills();
    void listenToSaint();
    void listenToAwakening();
    void listenToRefinement();
    void listenToTactics();

    Hero* listedHero(const msg::msghero& card);
    void updateHeroWithInfo(const msg::msghero& card);
    bool obtainHero(const msg::msghero& card);  // true if the player didn't own the hero yet
    void setState(int64_t heroUid, int64_t state, int64_t cityId);
    void notifyChanges();
    void handOut();

    void onDayPassNotify();
    void onRefreshAfterLevelUp(const PlayerAttrChange& change);

    HeroAnswers m_answers;
    std::set<const HeroSource*> m_heard;  // sources for which update() was called since the login
    std::map<const HeroSource*, SharedAttr> m_shared;
    std::set<const HeroSource*> m_sharedAnew;  // sources whose shared bonuses the heroes haven't received yet
    // True while the server's list of all heroes is read. Meanwhile, share() doesn't update the other heroes. They are
    // updated together after the last hero.
    bool m_isListing = false;
    FateInfo m_fateInfo;
    std::map<int, std::unique_ptr<Hero>> m_heroes;
    std::map<int64_t, Hero*> m_byUid;  // only the player's heroes
    std::map<int, std::unique_ptr<HeroPsvSkill>> m_psvSkills;
    SaintInfo m_saintInfo;
    Flags m_flags;
    int m_freeWashes = 0, m_freeResets = 0, m_paidResets = 0, m_transfers = 0, m_soltResets = 0;
    int64_t m_psvScore = 0;
    // True from a request until its reply. These requests don't lock touches, so the flags prevent a second one.
    bool m_isUpgrading = false, m_isTraining = false, m_isAskingSaint = false;
};
