#pragma once

#include <cstdint>
#include <functional>

#include "Hero/HeroCardNode.h"

// The card of a hero in line-ups and in hero selection dialogs. In addition to HeroCardNode, it shows the hero's
// soldiers and his awakening. It can have a button that removes the hero.
//
//   auto card = create<StageHeroItemView>(heroId);
//   card->setCancelHandler([this, pos](int) { removeHero(pos); });
//
// In layouts: <LineUpHero name="card"/>
class StageHeroItemView : public HeroCardNode {
public:
    // The hero's soldiers, or his load when ore is transported. If `maxHp` is 0, the maximum isn't shown.
    struct Troops {
        int64_t hp = 0, maxHp = 0;
    };
    using Handler = std::function<void(int heroId)>;

    explicit StageHeroItemView(int heroId = 0);
    StageHeroItemView(int heroId, Troops troops);
    void init() override;

    void setModel(int heroId);  // shows the hero with his maximum of soldiers
    void setModel(int heroId, Troops troops);
    void setModel(const Hero* hero);                 // null: an empty place
    void setModel(const Info& hero, Troops troops);  // shows these data, without an awakening
    int getHeroId() const { return getInfo().heroId; }
    void setCancelHandler(Handler handler);
    void setSelectHandler(Handler handler);

private:
    void showHero(const Hero* hero, Troops troops);
    void showState(const Hero* hero, Troops troops);  // null: no awakening is shown
    int m_heroId;
    Troops m_troops;
};
