/*
 * Draws a stage as a constellation, with stars joined by threads, and reports taps by place.
 * starsOf turns a hero's record into one Star per position, and show() applies these to the nodes
 * that load() has taken from the stage's layout. m_threads and m_areLit run parallel to the star
 * nodes, so index i means node i + 1 in all of them. showStar needs no chart and also serves
 * single stars elsewhere.
 */
#include "Awakening/StarChart.h"

#include <cmath>

#include "Hero/Hero.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "platform/DrawnNodes.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "shared/heroes/HeroAwak.h"

namespace {
const Layout::NewElement starChartElement("StarChart", [](LayoutElement& e) {
    auto chart = create<StarChart>();
    const int stage = e.integer("stage", 1);
    // Sample stars for a chart that no code will fill.
    if (!e.isFilledByCode()) chart->show(stage, {{100, true}, {100, true}, {60, true, true}, {20, true}});
    return chart;
});

constexpr float kThread = 100;  // length of the line in the pictures `thread` and `thread-off`
}  // namespace

std::vector<StarChart::Star> StarChart::starsOf(const Hero& hero, int stage) {
    const HeroAwak& rules = hero.getAwake();
    const AwakeData& data = hero.getAwakeData();
    std::vector<Star> stars = starsOf(hero, stage, false);
    bool hasNext = false;
    for (size_t i = 0; i < stars.size(); ++i) {
        const int id = rules.getParagraphInfor(stage)->paragraph_array[i], max = HeroAwak::getStarMaxLevel(id);
        Star& star = stars[i];
        if (max > 0)
            star.percent = 100.f * static_cast<float>(rules.getStarLevel(data, stage, id)) / static_cast<float>(max);
        star.isOpen = rules.isStarUnlock(data, stage, id);
        // Marks just the first star that is open and unfinished. The exchange comes last in the
        // condition, so finished or shut stars don't use up the mark: with 100, 40 and 0 percent,
        // all open, it goes to the second.
        star.isNext = star.isOpen && star.percent < 100 && !std::exchange(hasNext, true);
    }
    return stars;
}

std::vector<StarChart::Star> StarChart::starsOf(const Hero& hero, int stage, bool areLit) {
    const auto row = hero.getAwake().getParagraphInfor(stage);
    return std::vector<Star>(row ? row->paragraph_array.size() : 0, Star{areLit ? 100.f : 0.f, areLit});
}

StarChart::StarChart() {
    constexpr float kDial = 368;
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({kDial, kDial});
}

void StarChart::load(int stage) {
    // Showing the same stage again keeps the nodes, and with them the threads' present state.
    if (std::exchange(m_stage, stage) == stage) return;
    removeAllChildren();
    m_threads.clear();
    Layout::loadInto(*this, "MenuScene/NodeUI/WakeStars" + std::to_string(stage));
    const Node* before = nullptr;
    for (int place = 1; Node* star = find("star" + std::to_string(place)); ++place) {
        star->onTap([this, place] {
            if (m_handler) m_handler(place);
        });
        auto thread = std::make_shared<Art>("thread-off");
        // The first star has no thread leading to it. Its picture is still stored, though not
        // added, so that the indexes match.
        if (before) {
            const Vec from = before->getPosition(), way = star->getPosition() - from;
            thread->setPosition(from);
            // The picture is stretched to the distance: 150 between two stars gives a scale of
            // 1.5.
            thread->setScaleX(std::hypot(way.x, way.y) / kThread);
            // From radians to degrees, with the sign turned: a way of (100, 100) gives -45.
            thread->setRotation(-std::atan2(way.y, way.x) * 180 / kPi);
            addChild(thread, -1);
        }
        m_threads.push_back(std::move(thread));
        before = star;
    }
    // Matches the `thread-off` picture that each thread starts with.
    m_areLit.assign(m_threads.size(), false);
}

void StarChart::show(int stage, const std::vector<Star>& stars) {
    constexpr float kLighting = 0.35f;
    load(stage);
    for (size_t i = 0; i < m_threads.size(); ++i) {
        // Places without data are drawn as a default Star.
        const Star star = i < stars.size() ? stars[i] : Star();
        showStar(need("star" + std::to_string(i + 1)), star);
        // Threads that haven't changed are skipped, or each refresh would make them fade in again.
        if (m_areLit[i] == star.isOpen) continue;
        m_areLit[i] = star.isOpen;
        m_threads[i]->setArt({star.isOpen ? "thread" : "thread-off", ""});
        m_threads[i]->setOpacity(0);
        m_threads[i]->runAction(fadeIn(kLighting));
    }
}

void StarChart::showStar(const Node& node, const Star& star) {
    // Being full outweighs the other flags. Exactly one of `full`, `next`, `open` and `shut` is
    // visible; `on`, `off` and the ring belong to open, unfinished stars.
    const bool isFull = star.percent >= 100, isGrowing = star.isOpen && !isFull;
    node.need("full").setVisible(isFull);
    node.need("next").setVisible(isGrowing && star.isNext);
    node.need("open").setVisible(isGrowing && !star.isNext);
    node.need("shut").setVisible(!isFull && !star.isOpen);
    node.need("on").setVisible(isGrowing && star.percent > 0);
    node.need("off").setVisible(isGrowing && star.percent <= 0);
    auto& ring = node.need<ProgressRing>("ring");
    ring.setVisible(isGrowing);
    ring.setPercent(star.percent);
}
