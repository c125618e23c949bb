#pragma once

#include "View.h"

class Skeleton;

// Ore carts between a hole and a city, for ever: a full one goes there, an empty one comes back.
class YunKuangView : public View {
public:
    struct Args {
        Vec hole, city;  // on the map
        bool isSmall = false;
    };
    explicit YunKuangView(Args args) : m_args(args) {}
    void init() override;
    bool isSmall() const { return m_args.isSmall; }

private:
    std::function<void()> ride(const std::string& suffix, Vec from, Vec to, float time);
    const Args m_args;
};
