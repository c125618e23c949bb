/*
 * Builds a scrolling map once and afterwards updates its nodes. initNode places a view and a patch
 * of mist for each chapter, named after the chapter id, and refresh finds them again by these
 * names. The panel first draws what the manager already holds, then asks the server for the state;
 * the answer comes back through onChallengeState. A tap goes to openChapter, which refuses a
 * closed chapter and remembers an open one. markNext moves the highlight and the scroll position
 * when the next chapter changes.
 */
#include "Stories/ChallengeMapPanel.h"

#include <algorithm>

#include "Campaign/DailyChallenges.h"
#include "Campaign/StageRoad.h"
#include "Elements/Marks.h"
#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "Stories/ChallengeBoxPanels.h"
#include "Stories/ChallengeChapterPanel.h"
#include "UI/HelpTips.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(ChallengeMapPanel, "Stage.ChallengeMapPanel");

namespace {

constexpr float kStep = 186, kFirst = 96, kHeight = 540;
constexpr float kFeet[] = {286, 386, 266, 388, 276};
// Chapters stand 186 apart, and their heights repeat after five. Chapter 1 is at (96, 286), and
// chapter 6 at (96 + 5 * 186, 286) = (1026, 286). The id must be at least 1, since id - 1 becomes
// an index.
Vec footOf(int chapterId) {
    return {kFirst + kStep * static_cast<float>(chapterId - 1), kFeet[static_cast<size_t>(chapterId - 1) % 5]};
}

constexpr StageRoad::Tree kTrees[] = {{200, 200, 1, false},   {216, 208, 0.8f, false}, {372, 256, 1, true},
                                      {388, 264, 0.8f, true}, {560, 448, 1, false},    {742, 240, 1, true},
                                      {758, 248, 0.8f, true}, {930, 430, 1, false},    {1120, 210, 1, false},
                                      {1310, 256, 1, true},   {1500, 440, 1, false},   {1690, 220, 1, true}};

}  // namespace

ChallengeMapPanel::ChallengeMapPanel(Args args) : m_args(args) {
    fileName = "MenuScene/NodeUI/TeamWarMap";
    maskOpacity = 255;
}

void ChallengeMapPanel::initNode() {
    const auto& chapters = ChallengeStageManager::instance().getChapters();
    // Leaves the same margin after the last chapter as before the first: ten chapters give 192 + 9
    // * 186 = 1866. This fits footOf as long as the ids run from 1 without gaps.
    const float width = kFirst * 2 + kStep * static_cast<float>(chapters.size() - 1);
    auto map = std::make_shared<Node>();
    map->setContentSize({width, kHeight});
    // The background picture is repeated over the whole length of the road.
    constexpr float kScale = 1.36f, kLand = 880 * kScale;
    bool isMirrored = false;  // every second picture is mirrored, so that the edges fit together
    for (float x = 0; x < width; x += kLand, isMirrored = !isMirrored) {
        auto& land = map->add(std::make_shared<Art>(Art::Picture{"chapter", "", kScale}));
        land.setMirrored(isMirrored);
        // A mirrored picture extends to the left of its position, so it is placed at its right
        // edge. The second picture covers the stretch from 1196.8 to 2393.6 and is therefore
        // placed at 2393.6.
        land.setPosition(isMirrored ? x + kLand : x, kHeight + 28);
    }
    auto& road = map->add(std::make_shared<Sprite>());
    road.setName("road");
    road.setPosition(width / 2, kHeight / 2);
    for (const auto& [id, chapter] : chapters) {
        const std::shared_ptr<Node> view = Layout::load("MenuScene/NodeUI/TeamWarMap1");
        const Vec foot = footOf(id);
        view->setName("chapter" + std::to_string(id));
        view->setAnchorPoint({0.5f, 0});
        // The y of a foot counts down from the top of the map, hence the subtraction: chapter 1
        // gets 540 - 286 - 50 = 204.
        view->setPosition(foot.x, kHeight - foot.y - 50);
        view->need<Label>("chapterNode.zhangjie").setString(std::to_string(id));
        // Without a known hero the face stays as the layout has it.
        if (const int hero = chapter->getHero()) showHeroPortrait(view->need<Sprite>("chapterNode.face"), hero);
        view->need("chapterNode").onTap([this, id] { openChapter(id); });
        map->addChild(view, 1);
        auto& mist = map->add(std::make_shared<Art>(Art::Picture{"haze", "", 1.6f}));
        mist.setName("mist" + std::to_string(id));
        mist.setPosition(foot.x, kHeight - foot.y);
    }
    // refresh and markNext reach the chapter views through this pointer, so it must be set before
    // the first refresh.
    m_map = map.get();
    need<ScrollView>("scrollView").pushNode(map);

    need("closebg").onTap([this] { close(); });
    need("Box").onTap([this] { openDialog<ChallengeTurnDayPanel>(); });
    need("Box1").onTap([this] { openDialog<ChallengeTimesRewardPanel>(); });
    need("addbg").onTap([] { ChallengeStageManager::instance().askMoreChallenges(); });
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("Stage_ChallengeMap_1"));
    refresh();
    // Observing starts before the request goes out, so that the answer finds this panel among the
    // observers.
    observe(ChallengeStageManager::instance());
    ChallengeStageManager::instance().onGetStateInfoRequest();
}

void ChallengeMapPanel::onOpen() {
    Dialog::onOpen();
    const GameChallengeChapter* first = ChallengeStageManager::instance().getChapter(1);
    // When chapter 1 is closed, the player's level is too low, and the tip names the level he
    // needs. In that case lastchapter is ignored.
    if (first && !first->isOpen())  // no chapter is open yet
        g_scene->showTips(Serialize::format("Stage_chapterLevel", first->getLockLevel()));
    else if (m_args.lastchapter)
        openDialog<ChallengeChapterPanel>({.chapterId = ChallengeStageManager::instance().getLastChapter()});
}

void ChallengeMapPanel::openChapter(int id) {
    ChallengeStageManager& manager = ChallengeStageManager::instance();
    const GameChallengeChapter& chapter = mustExist(manager.getChapter(id));
    if (!chapter.isOpen())
        return void(g_scene->showTips(Serialize::format("Stage_chapterLevel", chapter.getLockLevel())));
    // Remembered in the manager because this panel is gone after a fight. The map that opens then
    // reads it in onOpen.
    manager.setLastChapter(id);
    openDialog<ChallengeChapterPanel>({.chapterId = id});
}

// Runs for the first display and again after every notification, so it sets both outcomes of each
// condition, such as hiding a view as well as showing it.
void ChallengeMapPanel::refresh() {
    const ChallengeStageManager& manager = ChallengeStageManager::instance();
    const GameChallengeChapter* next = manager.maxChapter();
    std::vector<Vec> feet;
    for (const auto& [id, chapter] : manager.getChapters()) {
        feet.push_back(footOf(id));
        Node& view = m_map->need("chapter" + std::to_string(id));
        // Mist covers the chapters that aren't open yet.
        view.setVisible(chapter->isOpen());
        m_map->need("mist" + std::to_string(id)).setVisible(!chapter->isOpen());
        view.need<Label>("number").setString(std::to_string(chapter->getTotalStar()) + "/" +
                                             std::to_string(chapter->getMaxStar()));
        refreshRedDot(view.need("chapterNode"), chapter->isCanReward());
    }
    if (next) markNext(next->getId());
    // The road picture is drawn anew from the feet in chapter order. The number passed with them
    // is one less than the id of the next chapter: 2 when chapter 3 is next.
    m_map->need<Sprite>("road").setTexture(
        StageRoad::picture(m_map->getContentSize(), feet, next ? next->getId() - 1 : 0, kTrees));
    need<Label>("name").setRichText(challengesLeftText(manager.getChallengeTimes()));
    // The button for buying challenges appears once none are left.
    need("addbg").setVisible(manager.getChallengeTimes() <= 0);
    const auto show = [this](const char* box, const char* number, const ChallengeStageManager::Boxes& boxes,
                             int count) {
        // The chest and the colour of the count follow the same flag, so a ready chest and a
        // highlighted number appear together.
        need<Chest>(box).setState(boxes.isCanReward ? Chest::State::Ready : Chest::State::Closed);
        need<Label>(number).setRichText((boxes.isCanReward ? "<A2>" : "<A0>") + std::to_string(count) + "<New3>/" +
                                        std::to_string(boxes.nextGoal));
    };
    show("Box", "number", manager.getStarBoxes(), manager.getTotalStar());
    show("Box1", "number1", manager.getDailyBoxes(), manager.getChallengedTimes());
}

void ChallengeMapPanel::markNext(int chapterId) {
    // Stores the new id and compares the old one. Without this return, every notification would
    // restart the animations and pull the map away from where the player has scrolled.
    if (const int old = std::exchange(m_next, chapterId); old == chapterId) return;
    for (const auto& [id, chapter] : ChallengeStageManager::instance().getChapters()) {
        Node& view = m_map->need("chapter" + std::to_string(id));
        Node &pin = view.need("chapterNode"), &ring = view.need("yuan");
        pin.stopAllActions();
        ring.stopAllActions();
        // The bounce moves by relative steps, so an animation stopped halfway leaves the pin
        // displaced. Putting it back first keeps these offsets from adding up.
        pin.setPosition(pin.getPlacedPosition());
        ring.setScale(1);
        if (id != chapterId) continue;
        pin.runAction(repeatForever(sequence(moveBy(0.5f, {0, -10}), moveBy(0.5f, {0, 10}))));
        ring.runAction(repeatForever(sequence(scaleTo(0.5f, 0.8f), scaleTo(0.5f, 1))));
    }
    auto& list = need<ScrollView>("scrollView");
    // At least 1, so that a map no wider than the view doesn't cause a division by zero.
    const float seen = list.getContentSize().width, rest = std::max(m_map->getContentSize().width - seen, 1.f);
    // Puts the chapter at 70% of the visible width. With a view of 960 and a map of 1866, chapter
    // 6 at x = 1026 gives (1026 - 672) / 906, about 39%. The clamp holds chapters near the ends at
    // 0 or 100.
    list.scrollToPercent(std::clamp((footOf(chapterId).x - seen * 0.7f) / rest, 0.f, 1.f) * 100);
}
