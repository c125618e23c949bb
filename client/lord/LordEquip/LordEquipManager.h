#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "LordEquip/GameLordEquipPos.h"
#include "proto/Bag.names.h"
#include "proto/Fuwen.names.h"

class BaseItemModel;

inline constexpr Event<> lord_quip_change{"lord_quip_change"};

struct LordEquipObserver {
    virtual void onGetInfor() {}  // all data was replaced
    virtual void onUpPosLv() {}
    virtual void onUpPosBreak() {}
    virtual void onOneKeyBreak() {}                                // positions have new levels
    virtual void onModifyLordEquip(int64_t /*uid*/) {}             // `uid` is now worn; 0: a piece was taken off
    virtual void onModifyLordEquipInScription(int64_t /*uid*/) {}  // `uid` is now set; 0: an inscription was taken out
    virtual void onEquipUp() {}                                    // the item id of a worn piece has changed (升阶)

protected:
    ~LordEquipObserver() = default;
};

// The lord's own equipment (宝甲): the positions where he wears it, and the inscriptions in its slots. All of it
// strengthens every hero.
class LordEquipManager : public BaseModel<LordEquipObserver>, public Singleton<LordEquipManager> {
public:
    LordEquipManager();

    void onGetInforRequest();
    void onUpPosLvRequest(int pos);
    void onUpPosBreakRequest(int pos);
    void onOneKeyBreakRequest();  // strengthens all positions as far as possible
    // For the next two functions, uid 0 takes off the piece or takes out the inscription.
    void onModifyLordEquipRequest(int pos, int64_t uid);
    void onModifyLordEquipInScriptionRequest(int64_t uid, int pos, int slot);
    void onEquipUpRequest(int64_t uid);
    void onMwenLockRequest(int64_t uid);  // locks or unlocks an inscription

    // False until the server has sent the equipment for the first time.
    bool hasInfor() const { return m_hasInfor; }
    static bool isOpen();
    const std::map<int, GameLordEquipPos>& getPositions() const { return m_positions; }
    const GameLordEquipPos* getPos(int pos) const;
    bool isWorn(int64_t uid) const;
    bool isInscriptionSet(int64_t uid) const;
    // Returns the lord's equipment in the bag that he doesn't wear, the highest quality first. Position 0 returns the
    // pieces for all positions.
    std::vector<std::shared_ptr<BaseItemModel>> getAllEquipBagItem(int pos = 0) const;
    // Returns the uids of the pieces that the lord should put on, by position, so that the strongest heroes gain fight
    // power. Empty if no such change has been found.
    std::map<int, int64_t> getBetterEquips() const;
    // Returns the positions whose pieces should be advanced (升阶), so that the strongest heroes gain fight power. The
    // lord can pay for all of them together.
    std::set<int> getAdvances() const;
    // True if the heroes lose fight power when only this piece is advanced, for example because a suit bonus is lost.
    bool losesByAdvance(int pos) const;
    bool losesByWearing(const LordEquipConfig& piece) const;  // the same for putting on a piece

    int getStrengthenLv() const;       // level of the bonus that depends on the levels of all positions (强化共鸣)
    AttributeMap getLordAttr() const;  // what every hero gets from the equipment, without the inscriptions
    AttributeMap getInscriptionAttr() const;

private:
    void onGetInforReply(const msg::msgs10459& reply);
    void onModifyLordEquipReply(const msg::msgs10448& reply);
    void onModifyLordEquipInScriptionReply(const msg::msgs10447& reply);
    void onOneKeyBreakReply(const msg::msgs10458& reply);
    void followBag();
    void notifyHeroes(bool isGain = true);
    template <class Method, class... Args>
    void notifyChange(Method method, const Args&... args);
    std::vector<int> getWornIds() const;

    std::map<int, GameLordEquipPos> m_positions;
    std::vector<int> m_wornIds;  // item ids of the worn pieces and inscriptions at the last update of the heroes
    bool m_hasInfor = false;
};
