/*
 * Shows a campaign as a row of pages, one per reachable chapter, with tabs for the two campaigns.
 * The constructor chooses the campaign, initNode the first chapter, and buildPages creates the
 * pages; onTurn then fills in the page that is shown and its neighbours. The current page is the
 * only record of the current chapter, so titles, arrows, visits and red dots are all derived from
 * it through getChapter. Changes of stars, boxes or the player's level lead to refresh, which
 * rebuilds the pages only if their number has changed.
 */
#include "Campaign/StagePanel.h"

#include <algorithm>

#include "Campaign/StageConfirmPanel.h"
#include "Campaign/StagePage.h"
#include "Campaign/StageVisitHeroPanel.h"
#include "Campaign/StarBoxPreview.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Pictures/ThemePeople.h"
#include "Player/DayEvents.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Palette.h"
#include "platform/Random.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "shared/heroes/HeroTables.h"
#include "shared/lord/PlayerAttr.h"

REGISTER_DIALOG(StagePanel, "Stage.StagePanel");

namespace {

// Draws a speech bubble whose point is on the left.
std::shared_ptr<Texture> speech(Size size) {
    return picture(keyOf("speech", size.width, size.height), size, 3, [size](Canvas& c) {
        constexpr float kPoint = 10;
        // Called twice: first for the shadow, which lies 2 lower, then for the bubble itself. In
        // the opposite order, the shadow would cover the bubble.
        const auto outline = [&](float down) {
            c.newPath();
            c.roundBox(kPoint, down, size.width - kPoint, size.height, 6);
            c.moveTo(kPoint, size.height / 2 + 7 + down);
            c.lineTo(0, size.height / 2 + down);
            c.lineTo(kPoint, size.height / 2 - 7 + down);
        };
        outline(2);
        c.fill({Palette::ink, 0.3f});
        outline(0);
        c.fillVerticalGradient(0, size.height, {Palette::paper0, Palette::paper1});
    });
}

// Both conditions must hold: the age of the server in days and the player's level.
bool isEliteOpen() {
    const GamePlayer& player = GamePlayer::instance();
    return player.getOpenServerDays() >= HeroManager::getRefineOpenServerDays() &&
           player.getLevel() >= HeroManager::getRefineOpenLevel();
}

}  // namespace

StagePanel::StagePanel(Args args) : m_args(args) {
    GameStageManager& campaign = GameStageManager::instance();
    // A type of 0 keeps the campaign that was selected last. The selection is stored in
    // GameStageManager because its requests depend on it.
    if (args.type > 0) campaign.setStageType(static_cast<Type>(args.type));
    m_type = campaign.getStageType();
    // With `box`, switches to the other campaign if only that campaign has a star box that the player can take.
    const Type other = m_type == Type::kCopyStage ? Type::kMliteStage : Type::kCopyStage;
    if (args.box && !campaign.getBoxChapter(m_type) && campaign.getBoxChapter(other)) {
        m_type = other;
        campaign.setStageType(other);
    }
    fileName = "MenuScene/NodeUI/StoryStageMain";
}

void StagePanel::initNode() {
    GameStageManager& campaign = GameStageManager::instance();
    m_pageView = &need<PageView>("PageView");
    // Set before buildPages, so that turns are handled from the first page on.
    m_pageView->setTurnHandler([this](int index) { onTurn(index); });
    for (const Type type : {Type::kCopyStage, Type::kMliteStage}) {
        const int key = static_cast<int>(type);
        m_tabs.addTabButton(key, need("tab" + std::to_string(key)), [this, type] { return selectTab(type); }, false);
    }
    m_tabs.lightTabButton(static_cast<int>(m_type));
    need("closedi").onTap([this] { close(); });
    need("left").onTap([this] { m_pageView->scrollToPage(m_pageView->getCurrentPage() - 1); });
    need("right").onTap([this] { onNextChapter(); });
    need("buyvigorbutton").onTap([] { g_scene->handleErrorCode("powerLack", {.notips = true}); });
    need("visitNode.touxiangbg").onTap([this] {
        g_scene->openDialog<StageVisitHeroPanel>({.chapterId = getChapter()->getId()});
    });
    // The first choice that yields a chapter wins: the chapter of the last fight, one with a star
    // box, the chapter of the next stage and finally chapter 1. With `lastchapter`, `box` has no
    // influence here.
    const GameChapter* chapter = m_args.lastchapter ? campaign.getLastChapter()
                                 : m_args.box       ? campaign.getBoxChapter(m_type)
                                                    : nullptr;
    if (!chapter) chapter = campaign.getNextBattleChapter();
    buildPages(chapter ? chapter->getId() : 1);
    refreshVigor();
    // Observers and listeners come after buildPages, because the refresh methods read the current
    // page, which must exist by then.
    observe(GameStageManager::instance());
    observe(GamePlayer::instance());
    listen(stage_star_changed, &StagePanel::refresh);
    listen(day_counts_changed, &StagePanel::refreshMarks);
}

// Returns false if the elite campaign is still closed. Nothing has changed by then, so the old
// campaign stays selected and its pages stay in place.
bool StagePanel::selectTab(Type type) {
    if (type == Type::kMliteStage && !isEliteOpen()) {
        g_scene->showTips(Serialize::format("Stage_StagePanel_1", HeroManager::getRefineOpenServerDays(),
                                            HeroManager::getRefineOpenLevel()));
        return false;
    }
    m_type = type;
    GameStageManager::instance().setStageType(type);
    const GameChapter* chapter = GameStageManager::instance().getNextBattleChapter();
    buildPages(chapter ? chapter->getId() : 1);
    return true;
}

// --- pages

// Counts the chapters up to the first one that isn't cleared yet.
int StagePanel::getPageCount() const {
    int count = 0;
    for (const auto& [id, chapter] : GameStageManager::instance().set(m_type).getChapters()) {
        // A chapter counts if the one before it has been passed. With chapters 1 and 2 passed and
        // 3 in progress, chapter 4 ends the loop and the result is 3.
        if (chapter->getPreChapter() && !chapter->getPreChapter()->isPassAllStages()) break;
        ++count;
    }
    return count;
}

// m_pages holds plain pointers to pages that are handed to the page view, so both lists are
// cleared and filled together. The new pages stay empty until onTurn builds them.
void StagePanel::buildPages(int chapterId) {
    m_pageView->clear();
    m_pages.clear();
    int index = 0;
    for (const auto& entry : GameStageManager::instance().set(m_type).getChapters()) {
        if (std::ssize(m_pages) == getPageCount()) break;
        const int id = entry.first;
        // Ends up at the last page whose id isn't above chapterId. With pages for chapters 1 to 3,
        // chapterId 5 opens page index 2. If no id is low enough, the first page is shown.
        if (id <= chapterId) index = static_cast<int>(m_pages.size());
        auto page = create<StagePage>(StagePage::Info{
            .chapterId = id,
            .type = m_type,
            .onStage =
                [this](const GameStage& stage) {
                    GameStageManager::instance().setLastChapter(stage.getChapterId());
                    openDialog<StageConfirmPanel>({.stageId = stage.getId(), .type = m_type});
                },
            .onBox =
                [this, id](int level) {
                    openDialog<StarBoxPreview>({.chapterId = id, .rewardLv = level, .type = m_type});
                    if (GameStageManager::instance().getChapter(id, m_type)->isStarRewardReceived(level))
                        g_scene->showTipByKey("reward_have_recieved");
                }});
        page->setName("pageNode" + std::to_string(id - 1));
        m_pages.push_back(page.get());
        m_pageView->addPage(page);
    }
    m_pageView->scrollToPage(index, 0);
    // Called directly, so the page is built and the titles are set without waiting for the player
    // to turn a page.
    onTurn(index);
}

// Builds three pages at most, which spares the cost of creating all chapters when the map opens.
// The current page is also refreshed, because it may have been built long before.
void StagePanel::onTurn(int index) {
    // The neighbouring pages are visible while the player turns the page.
    for (int i = std::max(index - 1, 0); i <= index + 1 && i < static_cast<int>(m_pages.size()); ++i)
        m_pages[static_cast<size_t>(i)]->build();
    m_pages[static_cast<size_t>(index)]->refresh();
    const GameChapter& chapter = *getChapter();
    need<Label>("title.text").setString(chapter.getTitle());
    need<Label>("chaptername").setString(chapter.getName());
    need("left").setVisible(chapter.getPreChapter() != nullptr);
    need("right").setVisible(chapter.getNexChapter() != nullptr);
    refreshVisitNode();
}

// Page numbers match positions in the map of chapters, since buildPages adds the pages in that
// order from the first chapter on. There must be at least one page.
const GameChapter* StagePanel::getChapter() const {
    const auto& chapters = GameStageManager::instance().set(m_type).getChapters();
    return std::next(chapters.begin(), m_pageView->getCurrentPage())->second.get();
}

void StagePanel::refresh() {
    // Passing the last stage of a chapter makes one more chapter reachable, for example 4 pages
    // instead of 3. The id is read before buildPages clears the pages, so the player stays at the
    // same chapter.
    if (getPageCount() != static_cast<int>(m_pages.size())) return buildPages(getChapter()->getId());
    for (StagePage* page : m_pages) page->refresh();
    refreshVisitNode();
}

void StagePanel::onNextChapter() {
    // The right arrow is visible whenever a next chapter exists, even if it has no page yet. This
    // check tells the player why he can't go there.
    if (!getChapter()->isPassAllStages()) return g_scene->showTipByKey("please_clear_chapter");
    m_pageView->scrollToPage(m_pageView->getCurrentPage() + 1);
}

void StagePanel::onStarRewardChanged(int, int) { refresh(); }

// --- the player

void StagePanel::refreshVigor() {
    need<Label>("vigor").setString(std::to_string(GamePlayer::instance().getPower()) + "/" +
                                   std::to_string(GamePlayer::kMaxPower));
}

void StagePanel::onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) {
    if (attrId == PlayerAttr::power) refreshVigor();
    if (attrId == PlayerAttr::level) refresh();  // a chapter may have opened
}

// --- visits

void StagePanel::refreshVisitNode() {
    Node& node = need("visitNode");
    const GameChapter& chapter = *getChapter();
    const auto& heroes = chapter.getVisitHeroList();
    node.setVisible(m_type == Type::kCopyStage && !heroes.empty());
    // Called before the early return, because arrows and tabs need their marks in chapters without
    // heroes and in the elite campaign too.
    refreshMarks();
    if (!node.isVisible()) return;
    // Shows the first hero who isn't the player's yet, or the first of the list if he has them
    // all.
    const auto next = std::ranges::find(heroes, false, &GameChapter::VisitHero::isMine);
    if (const auto hero = HeroConfig::find((next == heroes.end() ? heroes.front() : *next).heroId)) {
        auto& portrait = node.need<Sprite>("touxiangbg");
        portrait.setImage(getHeroIcon(hero->icon), Theme::portrait(personOf(*hero), 60));
    }

    const bool isAhead = !chapter.isPassAllStages() && chapter.hasVisitHeroList();
    const GameChapter* previous = chapter.getPreChapter();
    const bool isWaiting = previous && previous->isPassAllStages() && previous->preHaveNotVisited();
    auto& word = node.need<Label>("word");
    auto& frame = node.need<Sprite>("duihuakuang");
    // The bubble gets one chance in the life of the panel. Later refreshes leave it alone, so they
    // neither restart its fading nor change its text.
    if (std::exchange(m_hasSpoken, true)) return;
    word.setVisible(isAhead || isWaiting);
    frame.setVisible(word.isVisible());
    // If both messages apply, chance decides between them; if only one does, it is used.
    const bool speaksOfThis = isAhead && (!isWaiting || randomBetween(0, 2) < 2);
    word.setString(speaksOfThis ? Serialize::format("Stage_visitAhead", chapter.getTitle())
                                : Serialize::text("Stage_visitWaiting"));
    // Measured after the text has been set, since the bubble is drawn to fit it, with 34 more in
    // width and 14 more in height.
    const Size size = word.getContentSize();
    frame.setTexture(speech({size.width + 34, size.height + 14}));
    frame.setAnchorPoint({0, 0.5f});
    frame.setPosition(64, node.getContentSize().height / 2);
    for (Node* part : {static_cast<Node*>(&word), static_cast<Node*>(&frame)})
        part->runAction(sequence(delay(2), fadeTo(3, 0), hide()));
}

// Updates the red dots of the arrows and tabs, the padlock of the elite campaign, and the effect for a free visit.
void StagePanel::refreshMarks() {
    const GameStageManager& campaign = GameStageManager::instance();
    need("tab2.suo").setVisible(!isEliteOpen());
    refreshEffect(need("visitNode.touxiangbg"), "TiXing", campaign.isCanFreeVisitHero());
    const int here = getChapter()->getId();
    const auto& chapters = campaign.set(m_type).getChapters();
    const auto isWaiting = [](const auto& entry) { return entry.second->isCanReward(); };
    // Leaves out the shown chapter on both sides, as its boxes can be seen on the page. At chapter
    // 3, the left arrow stands for chapters 1 and 2, and the right one for 4 and above, including
    // chapters without a page.
    refreshRedDot(need("left"), std::any_of(chapters.begin(), chapters.lower_bound(here), isWaiting));
    refreshRedDot(need("right"), std::any_of(chapters.upper_bound(here), chapters.end(), isWaiting));
    for (const Type type : {Type::kCopyStage, Type::kMliteStage})
        refreshRedDot(need("tab" + std::to_string(static_cast<int>(type))), campaign.isCanReward(type));
}

void StagePanel::onVisitHero(const StageVisit&) {
    // Renews only the marks, after a short delay. The portrait changes at the next
    // refreshVisitNode.
    setTimer(0.3f, [this] { refreshMarks(); });
}
