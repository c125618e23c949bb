#pragma once

#include <optional>

#include "Buildings/TerrBuild.h"
#include "Smithy/TerrBlackSmithPolyInfo.h"
#include "proto/Fuwen.names.h"
#include "proto/Hero.names.h"
#include "proto/type.pb.h"
#include "shared/territory/TerrSmithTables.h"

// A master who is hired for some time. During this time, the state of the queue is kUpdating.
class TerrBlackSmithWorker : public TerrQueue {
public:
    using TerrQueue::TerrQueue;
    Found<WorkerPriceConfig> getConfig() const { return WorkerPriceConfig::find(getId()); }
    void hireUntil(int64_t endTime) { setPeriod(0, endTime); }
    bool isEmpty() const override { return !isUpdating(); }
    void removeAllObjects() override { setPeriod(0, 0); }
    bool needBuy() const override { return false; }
};

// The numbers of the smithy's tabs, which are also those of its jobs.
namespace LordEquipMakePanelTabName {
inline constexpr int kSkillCombine = 1, kMingWenMake = 2;
}

struct TerrBlackSmithObserver {
    virtual void onPloyFortuneChange(int /*old*/, int /*fortune*/) {}
    virtual void onHirePolymerization() {}  // the number of times that a master can still help has changed
    virtual void onPloyAccerlate(int /*queueId*/, int64_t /*leftBefore*/) {}
    virtual void onBegAccerlate() {}      // the player has asked for help
    virtual void onGetBuildHelpInfo() {}  // the server has sent the lists of helpers and of lords who need help
    virtual void onPolyHelpOne() {}
    virtual void onPolyHelpAll() {}

protected:
    ~TerrBlackSmithObserver() = default;
};

// The groups that the player can ask for help. Also the values of msg::helpinfo::type.
enum class SmithHelp {
    kFriend = 1,
    kLegion = 2
};

// The smithy (铁匠铺). It fuses skill books and makes inscriptions, one job of each kind at a time. A higher fortune
// (运势) makes good results more likely. Elixirs and the help of other lords raise the fortune. Masters shorten a job.
class TerrBuildingTieJiangPu : public TerrBuild, public TerrQueueObserver {
public:
    TerrBuildingTieJiangPu(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);
    static TerrBuildingTieJiangPu& get();
    Observers<TerrBlackSmithObserver>& forge() { return m_forge; }

    TerrBlackSmithPolyInfo& getPolyInfo() { return m_fusion; }
    TerrBlackSmithMWenPolyInfo& getMwPolyInfo() { return m_inscription; }
    const TerrBlackSmithWorker& getWorker() const { return m_worker; }
    int getHireNpcTime() const { return m_fusionHelps; }  // how often the master of fusions can still help
    int getHireNpcTimeForEquip() const { return m_inscriptionHelps; }
    bool canPolyAccerlate() const { return m_fusionHelps > 0 && m_fusion.canAccerlate(); }
    bool canEquipAccerlate() const { return m_inscriptionHelps > 0 && m_inscription.canAccerlate(); }

    // --- fortune
    int getFortune() const { return m_fortune.value_or(0); }
    bool isFullFortune() const { return getFortune() >= LuckyConfig::rows().back().max_num; }
    struct Elixir {
        // `bought` is the number of purchases today. `price` is the price of one elixir in the next purchase, or 0 if
        // no more purchases are possible today.
        int bought = 0, price = 0;
    };
    Elixir getFortuneItemInfo(const LuckyItemConfig& elixir) const;

    // --- help
    using HelpList = std::vector<msg::helpinfo>;
    struct SentHelp {
        int sent = 0, max = 0;
    };
    SentHelp getSentHelpTime() const { return {m_sentHelps, TerrPolyMaxBegTime}; }
    int64_t getLeftSendCDTime() const;  // seconds left of the waiting time after a request for help
    const HelpList& getReceiveHelpList() const { return m_received; }
    const HelpList& getNeedHelpList() const { return m_needed; }

    // --- on the map
    std::optional<FuncItem> getFuncQueueItem() const override;
    void onFunctionEvent(int queueId) override;
    bool hasEmptyFuncQueue() const override;
    int getHelpListCount() const override { return static_cast<int>(m_needed.size()); }
    void onHelpFuncionEvent() override;
    std::shared_ptr<TerrBuildView> createView() const override;
    Dialog* request(TerrBuildRequestMode mode = TerrBuildRequestMode::kOther) override;

    // --- requests
    void onGetPloyInfoRequest() const;  // requests all data of the smithy
    void onGetHelpInfoRequest() const;
    void onPolymerizeRequest(const std::vector<int64_t>& uids);
    void onPickupResultRequest();
    void onFinishPolyRequest();
    void onPloyAccerlateRequest();
    void onBuyHireTimesRequest(int offer);
    void onHirePolymerizationRequest(int id);
    void onToMakeEquip(const std::vector<int64_t>& uids, int64_t drawing);
    void onPickUpResultRequestForEquip();
    void onQuickGetMWen();
    void onCheckHireInfo();
    void onBuyHireTimesRequestForEquip(int offer);
    void onUseFortuneItemRequest(int64_t uid, int count, int itemId);
    void onBuyFortuneItemRequest(int itemId, int count);
    void onBegAccerlateRequest(SmithHelp from);
    void onHelpForAccerlationRequest(const msg::helpinfo& asker);
    void onPolyHelpAllRequest();

    void onQueueInfoChanged(int queueId) override;
    void onQueueUpdateEnd(int queueId) override;

private:
    void setFortune(int fortune);
    void setHelps(int& helps, int count);
    void onPickupResultReply(const msg::msgs10426& reply);
    void onGetPloyInfoReply(const msg::msgs10429& reply);
    void onPloyAccerlateReply(const msg::msgs10431& reply);
    void onGetHelpInfoReply(const msg::msgs10432& reply);
    void onPickUpResultReplyForEquip(const msg::msgs10455& reply);
    void onCheckHireInfoReply(const msg::msgs10457& reply);
    void updateInscription(const msg::alabaster_mix_msg& record);
    void collectInscription();
    void showInscription(int itemId);

    Observers<TerrBlackSmithObserver> m_forge;
    TerrBlackSmithPolyInfo m_fusion{LordEquipMakePanelTabName::kSkillCombine};
    TerrBlackSmithMWenPolyInfo m_inscription{LordEquipMakePanelTabName::kMingWenMake};
    TerrBlackSmithWorker m_worker{1};
    int m_fusionHelps = 0, m_inscriptionHelps = 0;
    bool m_collectsInscription = false;  // collect the inscription automatically when the job ends
    std::optional<int> m_fortune;
    std::map<int, int> m_boughtElixirs;  // number of purchases today, by elixir
    int m_sentHelps = 0;
    int64_t m_lastHelpSent = 0;
    HelpList m_received, m_needed;
    msg::helpinfo m_helped;  // the lord whom the player helped last; stored, because the reply may not contain him
};
