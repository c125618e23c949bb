/*
 * Draws one chapter of the map and passes taps on its stages and boxes to the callbacks in Info.
 * The work is split in two: build creates the nodes once, and refresh sets their looks from
 * GameStageManager as often as needed. The two find each other's nodes by name, such as "stage3",
 * "box1" or "star1", so these names must agree. Positions are given from the top of the page and
 * are turned round when the nodes are placed.
 */
#include "Campaign/StagePage.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Campaign/GameStageManager.h"
#include "Campaign/StageRoad.h"
#include "Elements/Marks.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

constexpr Size kPage{880, 438};

// The positions of the cities, from the page's upper left corner, and their pictures.
struct Place {
    Vec foot;
    const char* city;
    float height;  // in relation to the width
};
// Every other city stands low or high on the page, from left to right, which gives the road its
// zigzag.
constexpr std::array<Place, 10> kRoad{{{{72, 324}, "city-barracks", 0.62f},
                                       {{152, 204}, "city-tower", 1.1f},
                                       {{234, 328}, "city-store", 0.6f},
                                       {{316, 192}, "city-barracks", 0.62f},
                                       {{400, 324}, "city-tower", 1.1f},
                                       {{482, 198}, "city-store", 0.6f},
                                       {{574, 316}, "city-main", 1.12f},
                                       {{662, 186}, "city-barracks", 0.62f},
                                       {{732, 324}, "city-tower", 1.1f},
                                       {{798, 196}, "city-store", 0.6f}}};
// The index counts from 1 and wraps round: 10 gives the last place, and 11 the first one again.
const Place& placeOf(int index) { return kRoad[static_cast<size_t>(index - 1) % kRoad.size()]; }
// If a chapter has more stages than kRoad, its cities are closer together.
Vec footOf(int index, size_t stages) {
    // Height and picture still come from kRoad; only x is spread evenly between the first and the
    // last city. With 19 stages, stage 10 stands at 72 + 726 * 9 / 18 = 435. More than ten stages
    // also means that the divisor can't be zero.
    Vec foot = placeOf(index).foot;
    if (stages > kRoad.size())
        foot.x = std::lerp(kRoad.front().foot.x, kRoad.back().foot.x,
                           static_cast<float>(index - 1) / static_cast<float>(stages - 1));
    return foot;
}

}  // namespace

StagePage::StagePage(Info info) : m_info(std::move(info)) {
    setContentSize(kPage);
    setAnchorPoint({0.5f, 0.5f});
}

void StagePage::build() {
    // A second call does nothing, so StagePanel can call this at every turn. The flag must be set
    // before the end of this method, where refresh would otherwise return at once.
    if (std::exchange(m_isBuilt, true)) return;
    Layout::loadInto(*this, "MenuScene/NodeUI/StageContent");
    need<Art>("land").setArt({landOf(m_info.chapterId)});
    const GameChapter* chapter = GameStageManager::instance().getChapter(m_info.chapterId, m_info.type);
    for (const GameStage* stage : chapter->getStages()) {
        const std::shared_ptr<Node> node = Layout::load("MenuScene/NodeUI/StageNode");
        const Vec foot = footOf(stage->getChapterIndex(), chapter->getStages().size());
        constexpr float kFoot = 100;
        const Size size = node->getContentSize();
        node->setName("stage" + std::to_string(stage->getChapterIndex()));
        node->setAnchorPoint({0.5f, 0.5f});
        // Node coordinates grow upwards, so y is subtracted from the page's height. The city's
        // foot ends up kFoot below the upper edge of the node, whatever the node's height: a foot
        // at 324 lies at 438 - 324 = 114, and the upper edge at 214.
        node->setPosition(foot.x, kPage.height - foot.y + kFoot - size.height / 2);
        node->need("selet").setTouch({
            .onEnded =
                [this, stage](const Touch&) {
                    // Asks for the lock at the time of the tap, so a stage that has been unlocked
                    // since then needs no new handler.
                    if (const auto lock = stage->isLock())
                        g_scene->showTips(lock.reason);
                    else
                        m_info.onStage(*stage);
                },
            .isScale = false,
        });
        need("stages").addChild(node);
    }
    for (int level = RewardLevel::kFirstStarLv; level <= RewardLevel::kThirdStarLv; ++level) {
        auto box = std::make_shared<Chest>(level + 3, Chest::State::Closed, 38.f);
        box->setName("box" + std::to_string(level));
        box->onTap([this, level] { m_info.onBox(level); });
        auto limit = std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 16});
        limit->setName("star" + std::to_string(level));
        limit->setAnchorPoint({1, 0.5f});
        need("processBG").addChild(limit);
        need("processBG").addChild(box);
        // A tap on the number of stars counts as a tap on the box beside it.
        box->addTouchArea(*limit);
    }
    need("lock.cover").onTap([this] {
        const GameChapter* chapter = GameStageManager::instance().getChapter(m_info.chapterId, m_info.type);
        g_scene->showTips(chapter->isLock().reason);
    });
    refresh();
}

void StagePage::refresh() {
    // StagePanel refreshes all of its pages, including those that haven't been built and have no
    // nodes yet.
    if (!m_isBuilt) return;
    const GameStageManager& campaign = GameStageManager::instance();
    const GameChapter& chapter = mustExist(campaign.getChapter(m_info.chapterId, m_info.type));
    // Uses the campaign of this page and not the selected one.
    const GameStage* next = campaign.set(m_info.type).getNextStage();
    int won = 0;
    std::vector<Vec> feet;
    for (const GameStage* stage : chapter.getStages()) {
        won += stage->getStarLv() > 0;
        refreshStage(need("stages.stage" + std::to_string(stage->getChapterIndex())), *stage, stage == next);
        feet.push_back(footOf(stage->getChapterIndex(), chapter.getStages().size()));
    }
    need<Sprite>("road").setTexture(StageRoad::picture(kPage, feet, won));
    refreshBoxes(chapter);
    const GameStage::Lock lock = chapter.isLock();
    need("lock").setVisible(lock.isLocked);
    need<Label>("lock.reason").setString(lock.reason);
}

void StagePage::refreshStage(Node& node, const GameStage& stage, bool isNext) {
    const bool isWon = stage.getStarLv() > 0, isLocked = stage.isLock().isLocked;
    // At most one stage per campaign is highlighted, and none if the next stage is locked, for
    // example.
    const bool isCalling = isNext && !isWon && !isLocked;
    const Place& place = placeOf(stage.getChapterIndex());
    const float scale = isCalling ? 1 : 0.78f, width = 96 * scale;
    auto& city = node.need<Art>("city");
    city.setArt({place.city, isCalling ? "BC4029" : isLocked ? "8A8272" : "34806A", scale});
    city.setOpacity(isLocked ? 204 : 255);
    node.need("ring").setVisible(isCalling);

    auto& number = node.need<Label>("stage");
    number.setString(stage.getNumber());
    number.setColorId(isCalling ? "paleGold" : isLocked ? "Gray" : "A2");
    auto& title = node.need<Label>("title");
    title.setString(stage.getName());
    title.setColorId(isCalling ? "lit" : isLocked ? "Gray" : "A0");
    auto& plate = node.need<ThemeBox>("plate");
    plate.setLook(isCalling ? Look::Tag : Look::Plate);
    // Needs the final texts, because the width of the plate is the sum of both labels and a
    // margin. Keep it after the two setString calls.
    plate.setContentSize({number.getContentSize().width + title.getContentSize().width + 27, 26});

    constexpr float kFoot = 31;  // height of the city's foot above the lower edge of the node
    Node& stars = node.need("stars");
    stars.setVisible(isWon);
    // Places the stars just above the roof, which depends on the picture. A won "city-tower" is 96
    // * 0.78 = 74.9 wide and 82.4 high, so the stars are at 31 + 82.4 + 11 = 124.4.
    stars.setPositionY(kFoot + width * place.height + 11);
    for (int star = 1; star <= 3; ++star)
        stars.need("star1" + std::to_string(star)).setVisible(star <= stage.getStarLv());
    node.need("lock").setVisible(isLocked);
    node.need("tongguan").setVisible(stage.isPassed());
}

void StagePage::refreshBoxes(const GameChapter& chapter) {
    Node& foot = need("processBG");
    // At least 1, because share divides by it. The label below still shows the real maximum, even
    // if it is 0.
    const int stars = chapter.getTotalStar(), max = std::max(chapter.getMaxStar(), 1);
    foot.need<Label>("star.test")
        .setRichText("<A2>" + std::to_string(stars) + "<New3>/" + std::to_string(chapter.getMaxStar()));
    const auto share = [max](int count) { return static_cast<float>(count) / static_cast<float>(max); };
    foot.need<ProgressBar>("bar").setPercent(share(stars) * 100);
    const Rect bar = foot.need("bar").getBoundingBox();
    for (int level = RewardLevel::kFirstStarLv; level <= RewardLevel::kThirdStarLv; ++level) {
        constexpr float kHeight = 42;
        const int limit = chapter.getRewardStarLimit(level);
        // A box stands where the bar will be when its limit is reached, but at least 22 before the
        // end. With a bar from 100 to 400 and a maximum of 30, limit 10 gives 200, and limit 30
        // gives 378 instead of 400.
        const float x = std::min(bar.x + bar.width * share(limit), bar.x + bar.width - 22);
        auto& box = foot.need<Chest>("box" + std::to_string(level));
        // Taken is tested first, since a box that has been taken normally has enough stars too and
        // would look ready again.
        box.setState(chapter.isStarRewardReceived(level) ? Chest::State::Taken
                     : chapter.starIsEnough(level)       ? Chest::State::Ready
                                                         : Chest::State::Closed);
        box.setPosition(x, kHeight);
        auto& text = foot.need<Label>("star" + std::to_string(level));
        text.setString("★" + std::to_string(limit));
        text.setColorId(chapter.starIsEnough(level) ? "A2" : "New3");
        text.setPosition(x - 25, kHeight);
    }
}
