#pragma once

#include "View.h"

class Skeleton;

// An ore cart that drives back and forth between an ore cave and a city.
class YunKuangView : public View {
public:
    struct Args {
        Vec hole, city;  // positions on the map
        bool isSmall = false;
    };
    explicit YunKuangView(Args args) : m_args(args) {}
    void init() override;
    bool isSmall() const { return m_args.isSmall; }

private:
    std::function<void()> ride(const std::string& suffix, Vec from, Vec to, float time);
    const Args m_args;
};
