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
    virtual void onGetInfor() {}  // all of it is new
    virtual void onUpPosLv() {}
    virtual void onUpPosBreak() {}
    virtual void onOneKeyBreak() {}                                // several positions have risen
    virtual void onModifyLordEquip(int64_t /*uid*/) {}             // what is worn now; 0: a piece was taken off
    virtual void onModifyLordEquipInScription(int64_t /*uid*/) {}  // the same of an inscription
    virtual void onEquipUp() {}                                    // a worn piece has turned into a better one

protected:
    ~LordEquipObserver() = default;
};

// The lord's own equipment: the positions where he wears it, and the inscriptions that are set into them. All of it
// makes every hero stronger.
class LordEquipManager : public BaseModel<LordEquipObserver>, public Singleton<LordEquipManager> {
public:
    LordEquipManager();

    void onGetInforRequest();
    void onUpPosLvRequest(int pos);
    void onUpPosBreakRequest(int pos);
    void onOneKeyBreakRequest();  // strengthens all positions as far as it goes
    // Of both, 0 takes off what is there.
    void onModifyLordEquipRequest(int pos, int64_t uid);
    void onModifyLordEquipInScriptionRequest(int64_t uid, int pos, int slot);
    void onEquipUpRequest(int64_t uid);
    void onMwenLockRequest(int64_t uid);  // locks an inscription, or unlocks it

    // Nobody knows what the lord wears before the first overview.
    bool hasInfor() const { return m_hasInfor; }
    static bool isOpen();
    const std::map<int, GameLordEquipPos>& getPositions() const { return m_positions; }
    const GameLordEquipPos* getPos(int pos) const;
    bool isWorn(int64_t uid) const;
    bool isInscriptionSet(int64_t uid) const;
    // The lord's equipment that lies in the bag, the best first; of one position, or of all.
    std::vector<std::shared_ptr<BaseItemModel>> getAllEquipBagItem(int pos = 0) const;
    // What he should put on, by position, so that the strongest heroes gain the most by all that he wears then.
    std::map<int, int64_t> getBetterEquips() const;
    // Positions whose pieces he should advance: those that he can pay together and that give the most so.
    std::set<int> getAdvances() const;
    // As long as no other piece follows.
    bool losesByAdvance(int pos) const;
    bool losesByWearing(const LordEquipConfig& piece) const;

    int getStrengthenLv() const;       // of the bonus for the levels of all positions together
    AttributeMap getLordAttr() const;  // what the equipment gives to every hero, and what its inscriptions do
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
    std::vector<int> m_wornIds;  // items of what is worn and set, as the heroes know them
    bool m_hasInfor = false;
};
