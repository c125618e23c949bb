#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Beasts/GameBeast.h"
#include "proto/Monster.names.h"

class Node;

// The beasts, their positions, or what can be done with them has changed.
inline constexpr Event<> god_beast_change{"god_beast_change"};

enum class GodBeastManagerTabType {
    kLv = 1,
    kStar = 2
};

struct GodBeastObserver {
    virtual void onGetInfor() {}                       // all are new
    virtual void onGetUpdateBeast(int /*beastId*/) {}  // its values have come, changed or not
    virtual void onGetUpLv(int /*beastId*/) {}         // its level or stars have risen: for effects
    virtual void onGetModifyBeast(int /*beastId*/) {}  // it stands at another position; 0: one was taken off
    virtual void onGetMadeBeast() {}                   // there is one more

protected:
    ~GodBeastObserver() = default;
};

// The mythical beasts: all kinds, which of them the player has, and who stands where. Positions count from 1.
class GodBeastManager : public BaseModel<GodBeastObserver>, public Singleton<GodBeastManager> {
public:
    GodBeastManager();

    // These two ask for what is shown, without locking the screen.
    void onGetInforRequest();
    void onGetUpdateBeastRequest(int beastId);
    void onGetUpLvRequest(int beastId);
    void onGetUpStarRequest(int beastId);
    void onGetModifyBeastRequest(int beastId, int pos);  // 0 takes off who stands there
    void onGetMadeBeastRequest(int beastId);

    const GameBeast* getBeast(int beastId) const;                           // of all kinds; null for what is no beast
    const std::vector<int>& getAllHaveBeastsId() const { return m_owned; }  // as they came
    std::vector<int> getAllHaveBeastsIdWithSort() const;                    // the best first
    bool isHaveBeast(int beastId) const;
    bool isGotHero(int beastId) const { return isHaveBeast(beastId); }

    static int getMaxPos();
    static int getPosLevelLimit(int pos = 1);     // the lord's level that opens it
    int isHavePos(int beastId) const;             // where it stands, 0 for nowhere; of 0: the first empty position
    const GameBeast* getBeastPos(int pos) const;  // null for an empty one
    bool hasIdleBeast() const;                    // that stands nowhere yet
    bool canDeploy() const;                       // one of these, and a position is open and empty

    static std::vector<std::pair<int, int>> getLvUpNeed();  // what they eat, and the experience that each gives
    static int64_t getMyAllExp();                           // of all that the bag has of it
    AttributeMap getCurentAtrr() const;                     // what the deployed beasts give to every hero
    // Whether a deployed beast can rise.
    bool isHaveRed(GodBeastManagerTabType type = GodBeastManagerTabType::kLv) const;

    // A line-up without its beasts: type ids, or a report's cards.
    template <class List>
    std::vector<typename List::value_type> removeListBeastId(const List& cards) const {
        std::vector<typename List::value_type> heroes;
        for (const auto& card : cards) {
            int64_t typeId = 0;
            if constexpr (requires { card.card_type(); })
                typeId = card.card_type();
            else
                typeId = card;
            if (!getBeast(static_cast<int>(typeId))) heroes.push_back(card);
        }
        return heroes;
    }

    // Shows a beast's figure, so much larger or smaller, as the only child of a node. One that is there already goes on
    // as it was.
    void createEffectCharacter(Node& parent, int beastId, float size = 1) const;

private:
    void onGetInforReply(const msg::msgs14300& reply);
    void onGetModifyBeastReply(const msg::msgs14303& reply);
    void onGetMadeBeastReply(const msg::msgs14305& reply);
    void onGetNewBeastReply(const msg::msgs14306& push);
    // Gives whether it has risen.
    bool setBeastInfo(const msg::msgmonster& info);
    void updateBeast(const msg::msgmonster& info);
    bool gain(int beastId);
    void notifyChange();

    std::map<int, GameBeast> m_beasts;
    std::vector<int> m_owned;
    std::map<int, int> m_places;  // beasts by position
};
