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

// The player's beasts or their positions may have changed.
inline constexpr Event<> god_beast_change{"god_beast_change"};

enum class GodBeastManagerTabType {
    kLv = 1,
    kStar = 2
};

struct GodBeastObserver {
    virtual void onGetInfor() {}                       // the server has sent the player's beasts
    virtual void onGetUpdateBeast(int /*beastId*/) {}  // the server has sent the beast's values; they can be unchanged
    virtual void onGetUpLv(int /*beastId*/) {}         // the level or the stars have risen
    virtual void onGetModifyBeast(int /*beastId*/) {}  // the beast has a new position; 0: a position is now empty
    virtual void onGetMadeBeast() {}                   // the player has a new beast

protected:
    ~GodBeastObserver() = default;
};

// The mythical beasts (神兽): all kinds, the player's own beasts, and their positions. Positions count from 1.
class GodBeastManager : public BaseModel<GodBeastObserver>, public Singleton<GodBeastManager> {
public:
    GodBeastManager();

    // onGetInforRequest() and onGetUpdateBeastRequest() only load data. They don't block touches.
    void onGetInforRequest();
    void onGetUpdateBeastRequest(int beastId);
    void onGetUpLvRequest(int beastId);
    void onGetUpStarRequest(int beastId);
    void onGetModifyBeastRequest(int beastId, int pos);  // beast 0 clears the position
    void onGetMadeBeastRequest(int beastId);

    const GameBeast* getBeast(int beastId) const;                           // null if the id is not a beast
    const std::vector<int>& getAllHaveBeastsId() const { return m_owned; }  // in the order of the server, new ones last
    std::vector<int> getAllHaveBeastsIdWithSort() const;                    // the best first
    bool isHaveBeast(int beastId) const;
    bool isGotHero(int beastId) const { return isHaveBeast(beastId); }

    static int getMaxPos();
    static int getPosLevelLimit(int pos = 1);  // lord level that opens the position
    int isHavePos(int beastId) const;  // position of the beast, 0 if it has none; for beast 0 the first empty position
    const GameBeast* getBeastPos(int pos) const;  // null if the position is empty
    bool hasIdleBeast() const;                    // true if one of the player's beasts has no position
    bool canDeploy() const;                       // true if the player can put an idle beast into an empty position

    // The items that raise the level of a beast, and the experience that each gives.
    static std::vector<std::pair<int, int>> getLvUpNeed();
    static int64_t getMyAllExp();        // experience that the bag's items for beast levels give
    AttributeMap getCurentAtrr() const;  // what the deployed beasts give to each hero
    // True if the player can raise the level (or the stars) of a deployed beast now.
    bool isHaveRed(GodBeastManagerTabType type = GodBeastManagerTabType::kLv) const;

    // Removes the beasts from a line-up, which is a list of type ids or of messages with the field card_type.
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

    // Shows the figure of a beast as the only child of `parent`. If the figure is there already, its animation
    // continues.
    void createEffectCharacter(Node& parent, int beastId, float size = 1) const;

private:
    void onGetInforReply(const msg::msgs14300& reply);
    void onGetModifyBeastReply(const msg::msgs14303& reply);
    void onGetMadeBeastReply(const msg::msgs14305& reply);
    void onGetNewBeastReply(const msg::msgs14306& push);
    // Returns true if the level or the stars of a beast that the player already had have risen.
    bool setBeastInfo(const msg::msgmonster& info);
    void updateBeast(const msg::msgmonster& info);
    bool gain(int beastId);
    void notifyChange();

    std::map<int, GameBeast> m_beasts;
    std::vector<int> m_owned;
    std::map<int, int> m_places;  // beast ids by position
};
