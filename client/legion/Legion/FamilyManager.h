#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Pause.h"
#include "Base/Singleton.h"
#include "Legion/FamilyModel.h"
#include "proto/Chat.names.h"
#include "proto/Group.names.h"
#include "proto/Group1.names.h"

struct FamilyObserver {
    // The player has entered a legion, or is in none any more. What a manager keeps of the old one it forgets here.
    virtual void onGetFamilyInfoChange(bool /*hasFamily*/) {}
    virtual void onGetMyFamilyInfo() {}    // the record of the player's legion has come anew
    virtual void onMyFamilyChange() {}     // something about it is different, be it by such a record or otherwise
    virtual void onGetAllFamilyInfo() {}   // the list of all legions, or for which of them the player has applied
    virtual void onFamilySettingDone() {}  // it was founded or renamed, or has a new declaration
    virtual void onFamilyUpgrade() {}
    virtual void onFamilySendMail() {}
    virtual void onGetSendInherit() {}

protected:
    ~FamilyObserver() = default;
};

// Something about the player's legion is different: for red dots.
inline constexpr Event<> family_change{"family_change"};

// Where the player's last visit to the legion's shop is kept.
inline constexpr const char* kFamilyShopVisitFile = "FamilyStoreTabRedDotLastClickTime";

// The player's legion, and the way into one.
class FamilyManager : public BaseModel<FamilyObserver>, public Singleton<FamilyManager> {
public:
    FamilyManager();

    bool hasFamily() const { return m_familyId > 0; }
    int64_t getMyFamilyId() const { return m_familyId; }
    // Null without a legion, and until its record has come.
    const FamilyModel* getMyFamily() const { return m_family ? &*m_family : nullptr; }
    std::string getMyFamilyName() const { return m_family ? m_family->getName() : ""; }
    int64_t getMyFamilyFunds() const { return m_family ? m_family->getFunds() : 0; }
    // Null as long as that is.
    const FamilyMemberModel* getMySelfMemeberInfo() const { return m_family ? m_family->getSelfMemberInfo() : nullptr; }
    FamilyTitle getMySelfTitle() const;
    bool checkMySelfTitlePower(FamilyPower power) const;
    // Changes the player's legion, if he has one, and tells everybody.
    void changeFamily(const std::function<void(FamilyModel&)>& change);
    // Asks for its record, quietly; nothing happens while an answer is awaited.
    void onGetMyFamilyInfoRequest();

    // --- the way into one
    const std::vector<FamilySimpleModel>& getFamilyList() const { return m_families; }
    bool hasMoreFamilies() const { return m_hasMoreFamilies; }
    void onGetAllFamilyInfoRequest();  // the next page
    void clearFamilyList();
    bool isInRequestList(int64_t familyId) const { return m_applied.contains(familyId); }
    void onSubmitApplyingRequest(int64_t familyId);
    void onJoinFamilyQuicklyRequest();
    void onCreateFamilyRequest(const std::string& name, const std::string& description);
    // An invitation that stands in the chat.
    void openInvitePanel(const nlohmann::json& record);
    // Whether this player was ever in a legion, on this device.
    bool wasInFamily() const;

    // --- running it
    void onApplyApprovalRequest(int64_t roleId, bool isAccepted);
    void onMemberKickOffRequest(int64_t roleId);  // oneself: leaves
    void onMengZhuQuitRequest();                  // dissolves it
    void onMemberAppointRequest(int64_t roleId, FamilyTitle title);
    void onSubmitApplyFilterRequest(const msg::msgc12108& setting);
    void onFamilyRenameRequest(const std::string& name);
    void onFamilyUpgradeRequest();
    void onFamilySendMailRequest(const std::string& title, const std::string& content);
    void onGetSendInheritRequest();

    // --- giving and taking
    int getDonateTimes() const { return m_donateTimes; }  // today
    bool donationRewardHasReceive(int boxId) const { return m_donateBoxes.contains(boxId); }
    void onFamilyDonateRequest(int kind);
    void onDonateRewardRequest(int boxId);
    void onFamilyBonusRequest();

    Pause mailPause{300}, callPause{kFamilyInviteSendApplyCD};  // letters to all members, calls for new ones

private:
    void load();
    void setFamily(int64_t familyId);  // 0: none any more
    void notifyChange();

    void onGetFamilyInfoChangeNotify(const msg::msgs12109& push);
    void onGetMyFamilyInfoReply(const msg::msgs12102& reply);
    void onMemberChangeNotify(const msg::msgs12113& push);
    void onChat(const msg::msgs10800& push);
    void onGetAllFamilyInfoReply(const msg::msgs12100& reply);
    void onSubmitApplyingReply(const msg::msgs12103& reply);
    void onJoinFamilyQuicklyReply(const msg::msgs12112& reply);
    void onApplyApprovalReply(const msg::msgs12105& reply);
    void onMemberKickOffReply(const msg::msgs12106& reply);
    void onMengZhuQuitReply(const msg::msgs12133& reply);
    bool isQuitRefused(int errorCode);
    void onMemberAppointReply(const msg::msgs12107& reply);
    void onSubmitApplyFilterReply(const msg::msgs12108& reply);
    void onFamilyRenameReply(const msg::msgs12110& reply);
    void onFamilyDonateReply(const msg::msgs12118& reply);
    void onDonateRewardReply(const msg::msgs12153& reply);

    int64_t m_familyId = 0;
    std::optional<FamilyModel> m_family;
    bool m_isLoading = false, m_loadsAgain = false;
    bool m_isQuitting = false;  // by his own wish: the answer is awaited

    std::vector<FamilySimpleModel> m_families;
    bool m_hasMoreFamilies = true;
    std::set<int64_t> m_applied;

    int m_donateTimes = 0;
    std::set<int> m_donateBoxes;
};
