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
    // Called when the player has joined or left a legion, and after the login if he is in one. Managers should delete
    // their data of the old legion here.
    virtual void onGetFamilyInfoChange(bool /*hasFamily*/) {}
    virtual void onGetMyFamilyInfo() {}    // the server has sent the data of the player's legion
    virtual void onMyFamilyChange() {}     // the FamilyModel of the player's legion has changed
    virtual void onGetAllFamilyInfo() {}   // the list of all legions has changed, or the player's requests to join
    virtual void onFamilySettingDone() {}  // the legion was founded or renamed, or has new settings
    virtual void onFamilyUpgrade() {}
    virtual void onFamilySendMail() {}
    virtual void onGetSendInherit() {}

protected:
    ~FamilyObserver() = default;
};

// Sent together with FamilyObserver::onMyFamilyChange(). Red dots listen to this event.
inline constexpr Event<> family_change{"family_change"};

// The file that stores when the player last visited the legion's shop.
inline constexpr const char* kFamilyShopVisitFile = "FamilyStoreTabRedDotLastClickTime";

// The player's legion (军团): its data, and the requests to join, manage and support it.
class FamilyManager : public BaseModel<FamilyObserver>, public Singleton<FamilyManager> {
public:
    FamilyManager();

    bool hasFamily() const { return m_familyId > 0; }
    int64_t getMyFamilyId() const { return m_familyId; }
    // Null if the player has no legion, or until the server has sent its data.
    const FamilyModel* getMyFamily() const { return m_family ? &*m_family : nullptr; }
    std::string getMyFamilyName() const { return m_family ? m_family->getName() : ""; }
    int64_t getMyFamilyFunds() const { return m_family ? m_family->getFunds() : 0; }
    // Can be null, like getMyFamily().
    const FamilyMemberModel* getMySelfMemeberInfo() const { return m_family ? m_family->getSelfMemberInfo() : nullptr; }
    FamilyTitle getMySelfTitle() const;
    bool checkMySelfTitlePower(FamilyPower power) const;
    // Changes the player's legion and notifies all observers. Does nothing while getMyFamily() returns null.
    void changeFamily(const std::function<void(FamilyModel&)>& change);
    // Requests the legion's data without blocking touches. Does nothing while a reply is still missing.
    void onGetMyFamilyInfoRequest();

    // --- joining a legion
    const std::vector<FamilySimpleModel>& getFamilyList() const { return m_families; }
    bool hasMoreFamilies() const { return m_hasMoreFamilies; }
    void onGetAllFamilyInfoRequest();  // the next page
    void clearFamilyList();
    bool isInRequestList(int64_t familyId) const { return m_applied.contains(familyId); }
    void onSubmitApplyingRequest(int64_t familyId);
    void onJoinFamilyQuicklyRequest();
    void onCreateFamilyRequest(const std::string& name, const std::string& description);
    // Opens the invitation from a chat message, or shows why the player can't accept it.
    void openInvitePanel(const nlohmann::json& record);
    // True if the player was ever in a legion. This is stored only on this device.
    bool wasInFamily() const;

    // --- managing the legion
    void onApplyApprovalRequest(int64_t roleId, bool isAccepted);
    void onMemberKickOffRequest(int64_t roleId);  // with the player's own id, he leaves the legion
    void onMengZhuQuitRequest();                  // the leader dissolves the legion
    void onMemberAppointRequest(int64_t roleId, FamilyTitle title);
    void onSubmitApplyFilterRequest(const msg::msgc12108& setting);
    void onFamilyRenameRequest(const std::string& name);
    void onFamilyUpgradeRequest();
    void onFamilySendMailRequest(const std::string& title, const std::string& content);
    void onGetSendInheritRequest();

    // --- donations and dividend
    int getDonateTimes() const { return m_donateTimes; }  // today
    bool donationRewardHasReceive(int boxId) const { return m_donateBoxes.contains(boxId); }
    void onFamilyDonateRequest(int kind);
    void onDonateRewardRequest(int boxId);
    void onFamilyBonusRequest();

    // Pauses between two mails to all members, and between two calls for new members.
    Pause mailPause{300}, callPause{kFamilyInviteSendApplyCD};

private:
    void load();
    void setFamily(int64_t familyId);  // 0: no legion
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
    bool m_isQuitting = false;  // the player has asked to leave, and the reply is still missing

    std::vector<FamilySimpleModel> m_families;
    bool m_hasMoreFamilies = true;
    std::set<int64_t> m_applied;

    int m_donateTimes = 0;
    std::set<int> m_donateBoxes;
};
