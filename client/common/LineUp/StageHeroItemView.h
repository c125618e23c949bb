#pragma once

#include <cstdint>
#include <functional>

#include "Hero/HeroCardNode.h"

// A hero's card in line-ups and pickers: HeroCardNode's, with troops and awakening. It can be tapped, and can carry a
// button that takes him out.
//
//   auto card = create<StageHeroItemView>(heroId);
//   card->setCancelHandler([this, pos](int) { removeHero(pos); });
//
// In layouts: <LineUpHero name="card"/>
class StageHeroItemView : public HeroCardNode {
public:
    // How many men he leads: in a march fewer than he could. A maximum of 0 isn't shown.
    struct Troops {
        int64_t hp = 0, maxHp = 0;
    };
    using Handler = std::function<void(int heroId)>;

    explicit StageHeroItemView(int heroId = 0);
    StageHeroItemView(int heroId, Troops troops);
    void init() override;

    void setModel(int heroId);  // with all the men that he can lead
    void setModel(int heroId, Troops troops);
    void setModel(const Hero* hero);                 // one of a preview; null: an empty place
    void setModel(const Info& hero, Troops troops);  // another lord's
    int getHeroId() const { return getInfo().heroId; }
    void setCancelHandler(Handler handler);
    void setSelectHandler(Handler handler);

private:
    void showHero(const Hero* hero, Troops troops);
    void showState(const Hero* hero, Troops troops);  // null: his awakening isn't known
    int m_heroId;
    Troops m_troops;
};
