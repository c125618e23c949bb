#pragma once

#include <memory>
#include <set>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Expedition/ExpeditionChapter.h"
#include "Expedition/ExpeditionUtil.h"
#include "Fight/StageFight.h"
#include "Rewards/RewardBox.h"

inline constexpr Event<> expedition_changed{"expedition_changed"};  // its state has come from the server

struct ExpeditionObserver {
    virtual void onGetExpeditionInfo() {}  // all of it may be another
    virtual void onChallengeLevel() {}     // the fight begins
    virtual void onJumpNextChapter() {}    // what the next one is like follows
    virtual void onUseExpItem(int /*itemId*/) {}
    virtual void onSyncSlotInfo() {}  // a hero has lost or won men
    virtual void onPickupAchieveReward() {}
    // Events.
    virtual void onGetEventInfo(const ExpeditionEventId&) {}   // what there is to it
    virtual void onQuestionEvent(const ExpeditionEventId&) {}  // a question was answered
    virtual void onCaveEvent(const ExpeditionEventId&) {}      // the cave was explored
    virtual void onRemoveEvent() {}

protected:
    ~ExpeditionObserver() = default;
};

// The expedition into the relics: a chapter after the other, one hero against one guard, and whoever lost men lacks
// them in the next fight. Where a guard has fallen there may be something to find.
class ExpeditionManager : public BaseModel<ExpeditionObserver>, public Singleton<ExpeditionManager> {
public:
    ExpeditionManager();

    const ExpeditionChapter* getCurChapter() const { return m_chapter.get(); }  // null before the server has told it
    const ExpeditionEvent* getEvent(const ExpeditionEventId& id) const;         // null once it is gone
    // Who still stands comes first, the strongest of them before all. `asSeen`: who stood when the player looked last.
    std::vector<ExpeditionHeroSlot> getSlotList(bool asSeen = false) const;
    const ExpeditionHeroSlot* getSlot(int64_t heroUid) const;  // null for who can't go
    const std::vector<ExpeditionItem>& getItemUseInfo() const { return m_items; }

    // What a hero had when the player looked last; after seeHp() that is what he has.
    double getSeenHp(int64_t heroUid) const;
    void seeHp();

    int getNpcKilledCount() const { return m_npcKilledCount; }
    std::vector<RewardBox> getAchieveList() const;
    bool canAchievePickup() const;

    // Guards of this chapter whose clouds have drifted apart before the player's eyes.
    bool hasFinRecord(int levelId) const;
    void recordFin(int levelId);

    // --- requests; a level is named by its row, the boss by 0
    void onGetExpeditionInfoRequest();
    void onChallengeLevelRequest(int64_t heroUid, int levelId);
    void onJumpNextChapterRequest();
    void onUseExpItemRequest(int itemId, int64_t target);
    void onPickupAchieveRewardRequest(int id);
    void onGetEventInfoRequest(const ExpeditionEventId& event);
    void onDialogEventRequest(const ExpeditionEventId& event, bool isAccepted);
    void onQuestionEventRequest(const ExpeditionEventId& event, int questionId, int option);
    void onCaveEventRequest(const ExpeditionEventId& event, int64_t heroUid);
    void onPickupCaveRewardRequest(const ExpeditionEventId& event);
    void onBuyExpStoreItemRequest(const ExpeditionEventId& event, int position);
    void onPickStorePrizeRequest(const ExpeditionEventId& event, int prizeId);
    void onOpenTreasureBoxRequest(const ExpeditionEventId& event, int box);

private:
    void onGetExpeditionInfoReply(const msg::msgs14900& reply);
    void onChallengeLevelReply(const msg::msgs14901& reply);
    void onJumpNextChapterReply(const msg::msgs14902& reply);
    void onUseExpItemReply(const msg::msgs14903& reply);
    void onDialogEventReply(const msg::msgs14911& reply);
    void onQuestionEventReply(const msg::msgs14912& reply);
    void onCaveEventReply(const msg::msgs14913& reply);
    void onPickupCaveRewardReply(const msg::msgs14914& reply);
    void onBuyExpStoreItemReply(const msg::msgs14915& reply);
    void onPickStorePrizeReply(const msg::msgs14916& reply);
    void onOpenTreasureBoxReply(const msg::msgs14917& reply);
    void onPickupAchieveRewardReply(const msg::msgs14919& reply);
    void onSyncSlotInfoReply(const msg::msgs14920& reply);

    ExpeditionEvent* findEvent(const ExpeditionEventId& id) { return m_chapter ? m_chapter->getEvent(id) : nullptr; }
    void setContent(const ExpeditionEventId& id, ExpeditionEventContent content);
    void removeEvent(const ExpeditionEventId& id);
    void noteHp(const ExpeditionHeroSlot& slot);
    void showResult(const StageFight::Result& result);

    std::unique_ptr<ExpeditionChapter> m_chapter;
    std::vector<ExpeditionHeroSlot> m_slotList;  // as the server lists them
    std::map<int64_t, double> m_seenHp;
    std::vector<ExpeditionItem> m_items;
    int m_npcKilledCount = 0;
    std::set<int> m_claimed;                  // achievements
    std::set<std::pair<int, int>> m_records;  // chapters and levels
    bool m_isOfferAccepted = false;

    int m_curLevelId = 0;
    double m_shareSent = 1;     // of his men, with whom the hero went: the server may tell his losses before the fight
    bool m_isFighting = false;  // from the request to the result
    StageFight m_fight;
};
