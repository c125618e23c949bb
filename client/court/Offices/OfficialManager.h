#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Offices/GameOfficialPosition.h"
#include "proto/OfficialPosition.pb.h"

// What is done at court, as the messages number it.
enum class OfficialSearchType {
    kType1 = 1,  // confer an office
    kType2 = 2,  // dismiss its holder
    kType3 = 3,  // hand over the throne
    kType4 = 4,  // collect the salary
    kType5 = 5,
    kType6 = 6,  // bow
    kType7 = 7,  // give a gift
    kType8 = 8   // jail
};

// How the emperor came to the throne.
enum class OfficialReign {
    kemperorNew = 1,  // he won the war
    kemperorOld = 2   // it was handed to him
};

struct OfficialObserver {
    virtual void onGetOfficialInfo() {}  // all may be different
    virtual void onModifyOfficial(OfficialSearchType /*done*/) {}
    virtual void onGetGift() {}
    virtual void onGetReward(OfficialSearchType /*done*/) {}
    virtual void onModifyPrison() {}
    virtual void onHitPrison(int /*cell*/) {}
    // Null when nobody was found; then the purpose says nothing.
    virtual void onSearchPlayer(const msg::msgmember* /*found*/, OfficialSearchType /*purpose*/) {}
    virtual void onRefreshPrisson() {}  // there are others in prison, or fewer

protected:
    ~OfficialObserver() = default;
};

// Anything about it: for red dots, and for who shows a little of everything.
inline constexpr Event<> official_change{"official_change"};

// The emperor's court: who reigns, who holds an office, who sits in prison, and what of it is left to the player today.
class OfficialManager : public BaseModel<OfficialObserver>, public Singleton<OfficialManager> {
public:
    OfficialManager();

    // --- requests
    void onGetOfficialInfoRequest();  // all of it, quietly
    void onModifyCountryNameRequest(const std::string& name);
    void onModifyOfficialRequest(OfficialSearchType kind, int64_t roleId, int office = OfficialType::kType0);
    void onGetGiftRequest(int giftId, int64_t roleId, const std::string& name);
    void onGetRewardRequest(OfficialSearchType kind, int office = OfficialType::kType0);
    void onModifyPrisonRequest(int cell, int64_t roleId);
    void onHitPrisonRequest(int cell);
    void onGetBuyHitTimeRequest(int cell);  // a blow for its price, one at a time
    // By name; what can't be one is refused here.
    void onSearchRequest(OfficialSearchType purpose, const std::string& name);

    // --- the player's own office
    const GameOfficialPosition& getPowerData() const { return m_power; }
    int getMyPower() const { return m_power.getId(); }
    bool myIsEmpty() const { return getMyPower() == OfficialType::kType0; }
    bool myIsEmperor() const { return getMyPower() == OfficialType::kType1; }
    bool myIsQinWang() const { return getMyPower() == OfficialType::kWuWang || getMyPower() == OfficialType::kWenWang; }

    // --- the emperor and his country
    const msg::msgemperor& getCountryInfor() const { return m_country; }
    std::string getCountryName() const;                  // as it is today; empty without an emperor
    static bool checkCountryNameIsEffect(int64_t time);  // a name proclaimed then is new today
    // Tells of a new name or a new emperor, each once. True when there was something to tell.
    bool showEditPanel();

    // --- offices
    struct Powers {
        std::map<int, msg::msgmember> offices;  // who holds them, by office
        std::vector<msg::msgmember> members;    // the player's legion, if it holds a high office
    };
    Powers getAllPower(std::optional<OfficialSearchType> purpose = {}) const;
    const msg::msgmember* getPowerWithOfficialId(int office) const;  // role_id 0: vacant; null: unknown
    msg::msgmember getPowerWithPlayerId(int64_t roleId) const;       // office 0 when he holds none
    const msg::msgmember* getHolder(int office) const;               // null: vacant, or unknown
    bool isHaveKing(int office) const { return getHolder(office) != nullptr; }
    bool isHaveEmperor() const { return isHaveKing(OfficialType::kType1); }

    // --- gifts
    const std::vector<msg::msgitemreward>& getGiftList() const { return m_gifts; }  // left to give
    const char* getGiftRefusal() const;  // a text that says why the player can't give one; null when he can
    const std::vector<msg::msgrewardrecord>& getRecordList() const { return m_giftRecords; }  // given
    static bool checkHaveGift(int rewardTimes) { return rewardTimes == 0; }                   // he may still get one

    // --- what is left today
    bool isCanSalary() const { return m_salaryTimes > 0; }
    bool isCanWork() const;  // bow to anybody
    bool isCanWork(int office) const;
    int getWorkTimes() const;                       // bows, before those whose office is held
    int getLeftHits() const { return m_leftHits; }  // free ones
    bool getIsCanHit() const { return m_leftHits > 0; }
    int getHitCount() const { return m_hitCount; }  // done, bought ones too

    // --- the prison
    const msg::msgprisoner* getPrisonWithPrisonId(int cell) const;  // null when the cell is empty
    static bool checkIsOnPrison(const msg::msgprisoner& prisoner);
    bool isHavePrison() const;
    bool isHitWaiting() const { return getIsCanHit() && isHavePrison(); }  // a free one, and somebody to get it

    bool isHaveRedDot() const;

private:
    void onGetOfficialInfoReply(const msg::msgs13300& reply);
    void onModifyCountryNameReply(const msg::msgs13301& reply);
    void onModifyOfficialReply(const msg::msgs13302& reply);
    void onGetGiftReply(const msg::msgs13303& reply);
    void onGetRewardReply(const msg::msgs13304& reply);
    void onModifyPrisonReply(const msg::msgs13305& reply);
    void onHitPrisonReply(const msg::msgs13306& reply);
    void onSearchReply(const msg::msgs13307& reply);
    void onRefreshPrisson(const msg::msgs13309& push);
    using MemberList = google::protobuf::RepeatedPtrField<msg::msgmember>;
    using PrisonerList = google::protobuf::RepeatedPtrField<msg::msgprisoner>;
    void setOfficialList(const MemberList& members);
    void setPrisoners(const PrisonerList& prisoners);
    void freePrisoners();
    void notifyPrisoners();

    GameOfficialPosition m_power;
    msg::msgemperor m_country;
    std::vector<msg::msgmember> m_officials;
    std::map<int64_t, msg::msgprisoner> m_prisoners;  // by role
    std::vector<msg::msgitemreward> m_gifts;
    std::vector<msg::msgrewardrecord> m_giftRecords;
    std::map<int, int> m_worshipTimes;  // left today, by office
    int m_salaryTimes = 0, m_hitCount = 0, m_leftHits = 0;
    bool m_isBuyingHit = false;
    SecondTick m_tick{[this] { freePrisoners(); }};
};
