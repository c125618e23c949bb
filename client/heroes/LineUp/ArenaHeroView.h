#pragma once

#include <cstdint>

#include "platform/Node.h"

class Hero;

// A small hero card for line-ups.
class ArenaHeroView : public Node {
public:
    struct Info {
        int64_t id = 0;
        int level = 0, star = 0;  // `star` contains stars and phases in one number
        int heroId = 0;           // 0: an empty card
        bool awake = false;
        int quality = 0;  // 0: as in HeroConfig
    };
    static Info infoOf(const Hero* hero);  // null: an empty card
    ArenaHeroView() : ArenaHeroView(Info()) {}
    explicit ArenaHeroView(const Info& info) : m_info(info) {}
    void init() override;
    void setModel(const Info& info);
    const Info& getModel() const { return m_info; }

private:
    Info m_info;
};
