/*
 * Animates an ore cart on an endless round trip between the two points in m_args. init calls ride
 * once for each way, which adds a hidden skeleton with the matching animation and returns a
 * function that starts the trip. The repeated sequence calls these two functions in turn, so both
 * skeletons are reused in every round.
 */
#include "LegionWar/YunKuangView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/Skeleton.h"

namespace {

struct Direction {
    const char* action;
    bool isMirrored = false;
};

// Returns the animation for one of eight directions. The first points to the right, and the others follow
// anticlockwise.
Direction directionOf(Vec way) {
    // Maps angles to eighths of a turn: straight up gives 2 and "shang", straight down gives -2,
    // which adding 8 turns into 6 and "xia".
    constexpr int kParts = 8;
    constexpr Direction kDirections[kParts] = {{"zuo", true}, {"xieshang", true}, {"shang"}, {"xieshang"},
                                               {"zuo"},       {"xiexia"},         {"xia"},   {"xiexia", true}};
    const float turn = std::atan2(way.y, way.x) / (2 * std::numbers::pi_v<float>)*kParts;
    return kDirections[(static_cast<int>(std::ceil(turn - 0.5f)) + kParts) % kParts];
}

}  // namespace

void YunKuangView::init() {
    View::init();
    constexpr float kSpeed = 50, kRest = 1;
    const float time = Vec::getDistance(m_args.hole, m_args.city) / kSpeed;
    runAction(repeatForever(sequence(call(ride("", m_args.hole, m_args.city, time)), delay(time + kRest),
                                     call(ride("2", m_args.city, m_args.hole, time)), delay(time + kRest))));
}

std::function<void()> YunKuangView::ride(const std::string& suffix, Vec from, Vec to, float time) {
    constexpr float kScale = 1.25f;
    constexpr float kAtCity = 1.3f;  // seconds that it takes to pass the city's name; the cart is invisible there
    const Direction direction = directionOf(to - from);
    Skeleton& cart = add(std::make_shared<Skeleton>("YunKuang"));
    cart.setMirrored(direction.isMirrored);
    cart.setScale(kScale);
    cart.play(direction.action + suffix, true);
    cart.setVisible(false);
    // On the way to the city the cart is hidden for the last 1.3 seconds, on the way back for the
    // first.
    const float begin = from == m_args.city ? kAtCity : 0, shown = std::max(0.f, time - kAtCity);
    return [&cart, from, to, time, begin, shown] {
        cart.setPosition(from);
        cart.runAction(moveTo(time, to));
        cart.runAction(sequence(delay(begin), show(), delay(shown), hide()));
    };
}
