#pragma once

#include <cstdint>

#include "platform/Node.h"

class Hero;

// The card of a hero in line-ups and lists, with level, stars and fight power. In a layout:
//   <HeroCard name="hero" id="10051" level="45" stars="3" power="286400"/>
class HeroCardNode : public Node {
public:
    struct Info {
        int heroId = 0;  // 0: an empty place
        int level = 0, stars = 0;
        int64_t power = 0;  // 0: not shown
        int quality = 0;    // 0: the quality in HeroConfig
    };
    HeroCardNode() : HeroCardNode(Info()) {}
    explicit HeroCardNode(const Info& info) : m_info(info) {}
    // Uses another layout. It must have the same nodes, and can have more.
    explicit HeroCardNode(const char* layout) : m_layout(layout) {}
    void init() override;
    void show(const Info& info);
    void show(const Hero* hero);  // null: an empty place
    const Info& getInfo() const { return m_info; }

private:
    const char* m_layout = "GameScene/NodeUI/HeroCard";
    Info m_info;
};
