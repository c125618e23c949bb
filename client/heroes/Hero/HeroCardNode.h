#pragma once

#include <cstdint>

#include "platform/Node.h"

class Hero;

// A hero's card in line-ups and lists: name, country, level, stars and power. In a layout:
//   <HeroCard name="hero" id="10051" level="45" stars="3" power="286400"/>
class HeroCardNode : public Node {
public:
    struct Info {
        int heroId = 0;  // 0: an empty place
        int level = 0, stars = 0;
        int64_t power = 0;  // 0: not shown
        int quality = 0;    // 0: the table's
    };
    HeroCardNode() : HeroCardNode(Info()) {}
    explicit HeroCardNode(const Info& info) : m_info(info) {}
    // Another layout with the same children, and more.
    explicit HeroCardNode(const char* layout) : m_layout(layout) {}
    void init() override;
    void show(const Info& info);
    void show(const Hero* hero);  // null: an empty place
    const Info& getInfo() const { return m_info; }

private:
    const char* m_layout = "GameScene/NodeUI/HeroCard";
    Info m_info;
};
