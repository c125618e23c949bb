/*
 * Runs what the smithy's jobs have in common, while derived classes supply the accepted items,
 * preview, duration and requests. A change of the slots calls onSlotsChanged() and then refresh(),
 * which derives the state from the job and the slots and updates buttons, time and preview from
 * it. The sum of the materials' qualities feeds both duration and preview. While a countdown
 * animation runs, m_isRunningAnimate keeps refreshTime() from touching the time label.
 */
#include "Smithy/TerrBlackSmithJobNode.h"

#include <algorithm>
#include <cmath>

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Action.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

namespace {

// Shows the items in the cells above the fire, and hides the remaining cells.
void hang(Node& row, const RewardList& items) {
    // The cells are numbered from 1, and the loop ends at the first number without a cell. Items
    // beyond the last cell aren't shown.
    for (size_t i = 0; Node* cell = row.find("cell" + std::to_string(i + 1)); ++i) {
        cell->setVisible(i < items.size());
        if (i >= items.size()) continue;
        const auto count = items[i].count > 1 ? std::optional(items[i].count) : std::nullopt;
        cell->need<ItemNode>("item").initItem(items[i].id, count);
    }
}

// The filter for automatic filling: inscription books are left for the player to choose.
bool isMaterial(const BaseItemModel& item) { return !item.isInscriptionBooks(); }

}  // namespace

void TerrBlackSmithJobNode::init() {
    m_slots.init(m_page.need("itemtipslist"), m_slotCount,
                 {.accepts = [this](const BaseItemModel& item, size_t slot) { return accepts(item, slot); },
                  .choose = [this](size_t slot) { m_slots.choose(slot, m_page); },
                  .changed =
                      [this] {
                          // The hook of the derived class comes first, so that refresh() already
                          // shows what it has changed.
                          onSlotsChanged();
                          refresh();
                      },
                  .takesUnits = true});
    Node& work = m_page.need("ronghe");
    work.need("accerlate").onTap([this] { startAccerlate(); });
    work.need("finish").onTap([this] { finishPoly(); });
    work.need("pickup").onTap([this] { pickup(); });
    work.need<Label>("tips").setString(getText("hint"));
    work.need<Button>("poly").setString(getText("start"));
    m_page.need<Label>("yulan.itemlist.extra").setString(getText("extra"));
}

std::string TerrBlackSmithJobNode::getText(const std::string& name) const { return Serialize::text(m_key + name); }

// Counts only slots 0 to 2, as a later slot holds no material. With slots 0, 1 and 3 filled the
// count is 2, so the result is false.
bool TerrBlackSmithJobNode::hasMaterials() const {
    const std::vector<size_t> filled = m_slots.getSlots(true);
    return std::ranges::count_if(filled, [](size_t slot) { return slot < kMaterials; }) == kMaterials;
}

PolyState TerrBlackSmithJobNode::getState() const {
    if (m_job.isRunning()) return PolyState::kUpdating;
    // Neither running nor free means that the job is over and its result hasn't been picked up.
    // The two states below therefore occur only with a free job.
    if (!m_job.isFree()) return PolyState::kFinish;
    return getRefusal().empty() ? PolyState::kPrepare : PolyState::kNotBegin;
}

// A job that isn't free is summed from its own item ids, because the slots are empty by then.
// Otherwise the items are looked up in the bag, and an empty slot adds 0. Qualities 3, 4 and 5
// give 12.
int TerrBlackSmithJobNode::getQuality() const {
    int sum = 0;
    if (!m_job.isFree()) {
        for (const int id : m_job.getPolyingitemList()) sum += ItemUtil::getQuality(id);
        return sum;
    }
    for (size_t slot = 0; slot < kMaterials; ++slot) {
        if (const auto item = DepotManager::instance().getItemByUid(m_slots.get(slot))) sum += item->getQuality();
    }
    return sum;
}

// ---------------------------------------------------------------- display

void TerrBlackSmithJobNode::refresh() {
    // The materials of a running job aren't in the bag any more, so their slots must be empty.
    if (!m_job.isFree() && !m_slots.getUids().empty()) return m_slots.clear();
    // Not reached when slots had to be cleared above: that branch relies on the slots' changed
    // callback to call refresh() again.
    refreshStateUI();
    refreshTime();
    refreshPreviewUI();
}

void TerrBlackSmithJobNode::refreshStateUI() {
    const PolyState state = getState();
    const bool isRunning = state == PolyState::kUpdating, isDone = state == PolyState::kFinish;
    const bool isWaiting = !isRunning && !isDone, isReady = state == PolyState::kPrepare;
    m_page.need("lit").setVisible(isRunning);
    m_page.need("itemtipslist").setVisible(isWaiting);
    RewardList work;
    for (const int id : getWorkItems()) work.emplace_back(id, 1);
    // An empty list hides all cells, so work and result are never visible together.
    hang(m_page.need("work"), isRunning ? work : RewardList());
    hang(m_page.need("result"), isDone ? m_job.getReslut() : RewardList());

    Node& job = m_page.need("ronghe");
    // If all materials are in their slots but the job can't begin, this text says what is missing.
    job.need<Label>("ronghebiaoti")
        .setString(state == PolyState::kNotBegin && hasMaterials()
                       ? getRefusal()
                       : getText("state" + std::to_string(static_cast<int>(state))));
    job.need<Label>("ronghetime").setString(isRunning ? Serialize::text("Smith_left") : getText("time"));
    // Without a running job, a duration makes sense only once all three materials are chosen.
    for (const char* child : {"ronghetime", "rhtime"})
        job.need(child).setVisible(isRunning || (isWaiting && hasMaterials()));
    job.need("jindutiao").setVisible(isRunning);
    job.need("tips").setVisible(isWaiting);
    job.need("quickput").setVisible(isWaiting);
    job.need("poly").setVisible(isWaiting);
    // A running job shows exactly one of these two buttons: paying to finish is offered only when
    // a master can't shorten the job.
    job.need("accerlate").setVisible(isRunning && canAccerlate());
    job.need("finish").setVisible(isRunning && !canAccerlate());
    job.need("pickup").setVisible(isDone);
    onTapIf(
        job.need<Button>("quickput"), [this] { return getAutoFillRefusal(); },
        [this] { m_slots.autoFill(isMaterial); });
    job.need<Button>("poly").setKind(isReady ? Button::Kind::Primary : Button::Kind::Secondary);
    onTapIf(job.need<Button>("poly"), [this] { return getRefusal(); }, [this] { startPoly(); });
}

void TerrBlackSmithJobNode::refreshTime() {
    // The countdown owns the label until it ends. If the job has stopped running in the meantime,
    // the code below ends the animation and clears the flag.
    if (m_isRunningAnimate && m_job.isRunning()) return;
    m_page.need("ronghe.rhtime").stopAllActions();
    m_isRunningAnimate = false;
    const int64_t whole = getTotalTime(getQuality());
    // The remaining time is limited to the whole duration, in case the clocks of server and client differ slightly.
    showTime(m_job.isFree() ? whole : std::min(m_job.getLeftTime(), whole));
}

void TerrBlackSmithJobNode::showTime(int64_t left) {
    Node& job = m_page.need("ronghe");
    job.need<Label>("rhtime").setString(formatTime("H:M:S", left));
    if (!m_job.isRunning()) return;
    const auto total = static_cast<float>(getTotalTime(getQuality()));
    // The elapsed share, rounded up so that the bar moves at once. With 600 s in all and 450 s
    // left it is 25; with 599 s left it is 1. A total of 0 would divide by zero.
    job.need<ProgressBar>("jindutiao").setPercent(total > 0 ? std::ceil(100 * (total - float(left)) / total) : 0);
    // The price comes from the job itself and not from `left`, so during the countdown it already
    // matches the shortened time.
    showPrice(job.need<Button>("finish"), {ItemId::kDiamond, m_job.getCostByLeftTime()});
}

void TerrBlackSmithJobNode::playAccAnimation(int64_t leftBefore) {
    constexpr float kTime = 3;
    if (!m_job.isRunning()) return;
    // Set before the countdown begins, so that a refresh in between doesn't stop it.
    m_isRunningAnimate = true;
    showTime(leftBefore);
    ViewUtil::runCountDownAction(
        m_page.need<Label>("ronghe.rhtime"), {.startNum = leftBefore, .endNum = m_job.getLeftTime(), .interval = kTime},
        [this](Label&, int64_t left) { showTime(left); },
        [this] {
            // Must be cleared before refresh(), or refreshTime() would return early while the job
            // is running.
            m_isRunningAnimate = false;
            refresh();
        });
}

void TerrBlackSmithJobNode::refreshPreviewUI() {
    Node& preview = m_page.need("yulan");
    const bool isShown = showsPreview();
    preview.need("tips").setVisible(!isShown);
    preview.need("itemlist").setVisible(isShown);
    if (!isShown) return;
    auto [outcomes, extra] = getPreview(getQuality());
    constexpr size_t kCells = 4;
    // Fills a short list with empty outcomes, whose item id 0 hides their cells, and cuts a longer
    // one to four. The fifth cell is for the extra outcome.
    outcomes.resize(kCells);
    for (size_t i = 0; i < kCells; ++i) showOutcome(preview.need("itemlist.need" + std::to_string(i + 1)), outcomes[i]);
    showOutcome(preview.need("itemlist.need5"), extra);
}

// Shows a possible result with its chance. If the chance has changed, its text lights up for a moment.
void TerrBlackSmithJobNode::showOutcome(Node& place, const Outcome& outcome) {
    constexpr const char *kLit = "lit", *kGold = "A2";
    // Must be read before setVisible(), as the old visibility decides whether a changed chance is
    // news.
    const bool wasShown = place.isVisible();
    place.setVisible(outcome.itemId > 0);
    if (outcome.itemId == 0) return;
    place.need<ItemNode>("item").initItem(outcome.itemId);
    auto& chance = place.need<Label>("num");
    // An unchanged chance returns before stopAllActions(), so a refresh doesn't cut short a text
    // that is still lit.
    if (chance.getString() == outcome.chance) return;
    const bool isNews = wasShown && !chance.getString().empty();
    chance.setString(outcome.chance);
    // Stops the pending change of colour from an earlier update, which would end the new highlight
    // too soon.
    chance.stopAllActions();
    chance.setColorId(isNews ? kLit : kGold);
    if (isNews) chance.runAction(sequence(delay(0.3f), call([&chance] { chance.setColorId(kGold); })));
}

// ---------------------------------------------------------------- taps

std::string TerrBlackSmithJobNode::getAutoFillRefusal() const {
    // Checked first, so that full slots get their own message instead of the one about having no
    // suitable items.
    if (hasMaterials()) return Serialize::text("recycle_slots_full");
    return m_slots.canAutoFill(isMaterial) ? "" : getText("none");
}

// Covers only the materials. A job that needs more, such as a drawing, has to override this, and
// getState() and the start button then follow it.
std::string TerrBlackSmithJobNode::getRefusal() const { return hasMaterials() ? "" : Serialize::text("Smith_lacking"); }

// Passes the uids in slot order and checks nothing itself, so the three slots must be filled.
// Slots after the materials aren't included.
void TerrBlackSmithJobNode::startPoly() {
    std::vector<int64_t> uids;
    for (size_t slot = 0; slot < kMaterials; ++slot) uids.push_back(m_slots.get(slot));
    start(uids);
}

// Asks again at the tap, because the button shows the state of the last refresh.
void TerrBlackSmithJobNode::startAccerlate() {
    if (canAccerlate()) accerlate();
}

void TerrBlackSmithJobNode::finishPoly() {
    // Paying is possible only while the job runs and no master can shorten it, the same condition
    // that shows the button.
    if (!m_job.isRunning() || canAccerlate()) return;
    // The job may end while the player is still deciding, so a test that it is running is passed
    // along with the price.
    GamePlayer::instance().costDiamond({.cost = m_job.getCostByLeftTime(),
                                        .okHandler = [this] { finish(); },
                                        .title = Serialize::text("Smith_finishTitle"),
                                        .desc = Serialize::text("Smith_finish"),
                                        .check = [this] { return m_job.isRunning(); }});
}
