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

// Actions at court, with their numbers in the messages. Each value has two names, except for the unused kType5. Use the
// second ones.
enum class OfficialSearchType {
    kType1 = 1,
    kType2 = 2,
    kType3 = 3,
    kType4 = 4,
    kType5 = 5,
    kType6 = 6,
    kType7 = 7,
    kType8 = 8,
    kConfer = kType1,    // confer an office
    kDismiss = kType2,   // dismiss the holder of an office
    kHandOver = kType3,  // hand over the throne
    kSalary = kType4,    // collect the salary
    kBow = kType6,       // bow before the emperor or a prince
    kGift = kType7,      // give a gift
    kJail = kType8
};

// How the emperor got the throne.
enum class OfficialReign {
    kemperorNew = 1,  // his team won the emperor war
    kemperorOld = 2   // the emperor before him handed it over
};

struct OfficialObserver {
    virtual void onGetOfficialInfo() {}  // any data of the court may have changed
    virtual void onModifyOfficial(OfficialSearchType /*done*/) {}
    virtual void onGetGift() {}
    virtual void onGetReward(OfficialSearchType /*done*/) {}
    virtual void onModifyPrison() {}
    virtual void onHitPrison(int /*cell*/) {}
    // `found` is null if the search found nobody or the server refused it.
    virtual void onSearchPlayer(const msg::msgmember* /*found*/, OfficialSearchType /*purpose*/) {}
    virtual void onRefreshPrisson() {}  // prisoners were added or released

protected:
    ~OfficialObserver() = default;
};

// Sent after an update of the court's data, for red dots and for views that don't observe the manager.
inline constexpr Event<> official_change{"official_change"};

// The emperor's court (皇宫): the emperor, the officials and the prisoners, and what the player can still do there
// today.
class OfficialManager : public BaseModel<OfficialObserver>, public Singleton<OfficialManager> {
public:
    OfficialManager();

    // --- requests
    void onGetOfficialInfoRequest();  // requests all data of the court, without blocking touches
    void onModifyCountryNameRequest(const std::string& name);
    void onModifyOfficialRequest(OfficialSearchType kind, int64_t roleId, int office = OfficialType::kNone);
    void onGetGiftRequest(int giftId, int64_t roleId, const std::string& name);
    void onGetRewardRequest(OfficialSearchType kind, int office = OfficialType::kNone);
    void onModifyPrisonRequest(int cell, int64_t roleId);
    void onHitPrisonRequest(int cell);
    // Beats a prisoner for diamonds. Does nothing while the client waits for the result of the last purchase.
    void onGetBuyHitTimeRequest(int cell);
    // Searches for a lord by name. If the name is invalid, shows a tip instead.
    void onSearchRequest(OfficialSearchType purpose, const std::string& name);

    // --- the player's own office
    const GameOfficialPosition& getPowerData() const { return m_power; }
    int getMyPower() const { return m_power.getId(); }
    bool myIsEmpty() const { return getMyPower() == OfficialType::kNone; }
    bool myIsEmperor() const { return getMyPower() == OfficialType::kEmperor; }
    bool myIsQinWang() const { return getMyPower() == OfficialType::kWuWang || getMyPower() == OfficialType::kWenWang; }

    // --- the emperor and his country
    const msg::msgemperor& getCountryInfor() const { return m_country; }
    std::string getCountryName() const;  // the current name; empty without an emperor
    // True for 24 hours after `time`, the moment when a new name was proclaimed.
    static bool checkCountryNameIsEffect(int64_t time);
    // Shows a notice about a new name of the country or a new emperor, once for each. Returns false if there is no
    // news.
    bool showEditPanel();

    // --- offices
    struct Powers {
        std::map<int, msg::msgmember> offices;  // by office; role_id is 0 if the office is vacant
        // Members of the player's legion; empty if neither the emperor nor a prince belongs to it.
        std::vector<msg::msgmember> members;
    };
    Powers getAllPower(std::optional<OfficialSearchType> purpose = {}) const;
    // Returns the holder of an office. The entry has role_id 0 if the office is vacant. Returns null if the server
    // hasn't sent the office.
    const msg::msgmember* getPowerWithOfficialId(int office) const;
    msg::msgmember getPowerWithPlayerId(int64_t roleId) const;  // an entry with id 0 if he holds no office
    const msg::msgmember* getHolder(int office) const;          // null if vacant or not sent yet
    bool isHaveKing(int office) const { return getHolder(office) != nullptr; }
    bool isHaveEmperor() const { return isHaveKing(OfficialType::kEmperor); }

    // --- gifts
    // Gifts that the player can still give. If he isn't emperor or prince, these are the emperor's gifts.
    const std::vector<msg::msgitemreward>& getGiftList() const { return m_gifts; }
    const char* getGiftRefusal() const;  // key of the text why the player can't give a gift; null if he can
    // Gifts that were given in this emperor's reign.
    const std::vector<msg::msgrewardrecord>& getRecordList() const { return m_giftRecords; }
    // True if the lord hasn't received a gift in this emperor's reign.
    static bool checkHaveGift(int rewardTimes) { return rewardTimes == 0; }

    // --- what the player can still do today
    bool isCanSalary() const { return m_salaryTimes > 0; }
    bool isCanWork() const;  // the player can still bow before somebody; false without an emperor
    bool isCanWork(int office) const;
    int getWorkTimes() const;                       // bows left today, without vacant offices
    int getLeftHits() const { return m_leftHits; }  // free beatings left today
    bool getIsCanHit() const { return m_leftHits > 0; }
    int getHitCount() const { return m_hitCount; }  // beatings today, including bought ones

    // --- the prison
    const msg::msgprisoner* getPrisonWithPrisonId(int cell) const;  // null if the cell is empty
    static bool checkIsOnPrison(const msg::msgprisoner& prisoner);
    bool isHavePrison() const;
    // True if there is a prisoner and the player has a free beating left today.
    bool isHitWaiting() const { return getIsCanHit() && isHavePrison(); }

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
    std::map<int64_t, msg::msgprisoner> m_prisoners;  // by role id
    std::vector<msg::msgitemreward> m_gifts;
    std::vector<msg::msgrewardrecord> m_giftRecords;
    std::map<int, int> m_worshipTimes;  // bows left today, by office
    int m_salaryTimes = 0, m_hitCount = 0, m_leftHits = 0;
    bool m_isBuyingHit = false;
    SecondTick m_tick{[this] { freePrisoners(); }};
};
