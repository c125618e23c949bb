/*
 * Lets the player place up to five runes in slots, shows the chance and the resulting rune, and
 * plays the outcome. BagSlots asks canTake() about items and reports changes to refresh(). make()
 * only sends the uids. The reply comes through RuneManager to onRuneMake(), which starts the
 * animation, and finish() clears the slots and shows the result when the ring's animation ends.
 * The slots must stay filled until the reply, because onRuneMake() reads them to place the
 * effects.
 */
#include "Rune/RuneMakePanel.h"

#include <algorithm>
#include <cmath>

#include "Item/ItemNode.h"
#include "Metadatas/ArgConfig.h"
#include "Rune/RunePreviewPanel.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/DrawnNodes.h"
#include "platform/Widgets.h"
#include "proto/Runestone.pb.h"
#include "shared/heroes/RuneTables.h"

REGISTER_DIALOG(RuneMakePanel, "Rune.RuneMakePanel");

namespace {
constexpr size_t kSlots = 5;
std::string nameOf(size_t slot) { return "slot" + std::to_string(slot + 1); }
}  // namespace

void RuneMakePanel::initNode() {
    m_slots.init(*m_csNode, kSlots,
                 {.accepts = [this](const BaseItemModel& item, size_t) { return canTake(item); },
                  .choose = [this](size_t slot) { m_slots.choose(slot, *this); },
                  .changed = [this] { refresh(); }});
    need("auto").onTap([this] { autoFill(); });
    need("make").onTap([this] { make(); });
    need("preview").onTap([this] { openDialog<RunePreviewPanel>(); });
    need("result").onTap([this] {
        if (const int result = getResult()) openDialog<RuneInfoPanel>({.runeId = result});
    });
    need("melting").onTap([] {
        // The reward is requested only at or above the cap. Below it, the tap just names the cap.
        if (RuneManager::getMeltingValue() >= RuneManager::getMeltingCap())
            RuneManager::instance().onGetRuneMakeValueRewardRequest();
        else
            g_scene->showTips(Serialize::format("rune_melting_wait", RuneManager::getMeltingCap()));
    });
    HelpTips::explainOnTap(need("help"), Serialize::text("Awake_RuneMake_1"));
    // Blocks touches during the animation.
    need("shield").onTap([] {});
    refresh();
    refreshMelting();
    observe(RuneManager::instance());
    // Needed for itemUpdate(): a change in the bag can change whether the auto button has anything
    // to add.
    observe(DepotManager::instance());
}

int RuneMakePanel::getQuality() const {
    const auto uids = m_slots.getUids();
    // canTake() keeps the slots to one quality, so the first rune is enough. A uid that the bag no
    // longer has gives 0, just like empty slots.
    const auto rune = uids.empty() ? nullptr : DepotManager::instance().getItemByUid(uids.front());
    return rune ? rune->getQuality() : 0;
}

// A rune of the next quality has the next id.
int RuneMakePanel::getResult() const {
    const auto uids = m_slots.getUids();
    // If the last rune has id 3012, the result is 3013. canTake() keeps out runes of the highest
    // quality, for which there is no next one.
    const auto rune = uids.empty() ? nullptr : DepotManager::instance().getItemByUid(uids.back());
    return rune ? rune->getId() + 1 : 0;
}

bool RuneMakePanel::canTake(const BaseItemModel& item) const {
    // Empty slots accept any quality below the maximum, and the first rune then fixes it: with a
    // rune of quality 3 in the slots, one of quality 4 is refused.
    const int quality = getQuality();
    return item.isRune() && !item.isEquipped() && item.getQuality() < RuneManager::kMaxQuality &&
           (quality == 0 || item.getQuality() == quality);
}

void RuneMakePanel::refresh() {
    const size_t count = m_slots.getUids().size();
    // `radio` is a fraction, so 0.35 is shown as 35. Without a row for this number of runes the
    // chance shows as 0.
    const auto chance = RuneProbabilityConfig::find(count);
    need<Label>("chance").setRichText(
        Serialize::format("equip_StrengthNode_1_c", std::lround(100 * (chance ? chance->radio : 0))));
    for (size_t slot = 0; slot < kSlots; ++slot)
        need("channel" + std::to_string(slot + 1)).setVisible(m_slots.get(slot) != 0);
    const int result = getResult();
    need("result").setVisible(result > 0);
    if (result > 0) need<ItemNode>("result.item").initItem(result);
    refreshAuto();
    need<Button>("make").setKind(m_slots.isFull() ? Button::Kind::Primary : Button::Kind::Secondary);
    // make() still checks for empty slots itself and answers with a tip.
    need<Button>("make").setEnabledLook(count > 0);
}

// If more runes can be added, the button for filling the slots is highlighted, because only five runes always succeed.
void RuneMakePanel::refreshAuto() {
    const bool isFull = m_slots.isFull();
    need<Button>("auto").setKind(isFull ? Button::Kind::Secondary : Button::Kind::Primary);
    // With full slots the button keeps its enabled look, and autoFill() answers the tap with a
    // tip.
    need<Button>("auto").setEnabledLook(isFull || m_slots.canAutoFill());
}

void RuneMakePanel::refreshMelting() {
    const int64_t value = RuneManager::getMeltingValue(), cap = RuneManager::getMeltingCap();
    Node& melting = need("melting");
    melting.need<Label>("value").setString(std::to_string(value));
    // A value of 250 with a cap of 200 would give 125, so the bar is limited to 100. A cap of 0
    // gives an empty bar instead of a division by zero.
    melting.need<ProgressBar>("bar").setPercent(cap > 0 ? std::min(100.f, 100.f * float(value) / float(cap)) : 0);
    const auto rewards = ArgConfig::getPairs("rune_melting_max_return_item");
    auto& item = melting.need<ItemNode>("item");
    if (!rewards.empty()) item.initItem(rewards.front().first, rewards.front().second);
    // At the cap the item stops taking touches, which leaves the tap to `melting` and its claim.
    item.setTouchEnable(value < cap);
    createBoxEffect(value >= cap, item);
}

// Shows a light that moves from a slot to the ring.
void RuneMakePanel::flow(size_t slot) {
    struct Way {
        Vec bend1, bend2, end;
    };
    // Offsets from the light's start for slots 0, 1 and 2, from the outside to the middle.
    constexpr Way kWays[] = {
        {{0, 67}, {71, 89}, {158, 89}}, {{0, 38}, {30, 50}, {66, 50}}, {{0, 10}, {0, 20}, {0, 31}}};
    const bool isRight = slot > kSlots / 2;
    // The right side mirrors the left: slot 3 takes way 1 and slot 4 takes way 0, both with x
    // negated.
    const Way& way = kWays[isRight ? kSlots - 1 - slot : slot];
    const auto turned = [isRight](Vec v) { return Vec{isRight ? -v.x : v.x, v.y}; };
    Node& holder = need(nameOf(slot));
    auto& light = holder.add(std::make_shared<MovingLight>(10));
    light.setPosition(holder.getContentSize().width / 2, holder.getContentSize().height);
    light.runAction(sequence(bezierBy(0.45f, turned(way.bend1), turned(way.bend2), turned(way.end)), removeSelf()));
}

void RuneMakePanel::autoFill() {
    if (m_slots.isFull()) return g_scene->showTipByKey("recycle_slots_full");
    // Uses the quality of the runes in the slots. If the slots are empty, uses the lowest quality in the bag.
    const auto bag = RuneManager::instance().getAllHaveBagRunesWithSort(false);
    int quality = getQuality();
    if (quality == 0 && !bag.empty())
        quality = (*std::ranges::min_element(bag, {}, &BaseItemModel::getQuality))->getQuality();
    std::vector<int64_t> runes;
    for (const auto& rune : bag) {
        // For the highest quality the list stays empty, so the tip below appears.
        if (rune->getQuality() == quality && quality < RuneManager::kMaxQuality) runes.push_back(rune->getUid());
    }
    std::vector<size_t> slots = m_slots.getSlots(true);
    // Runes in the slots are still in the bag and count here too. With two slots filled and only
    // two matching runes, there is nothing to add.
    if (runes.size() <= slots.size()) return g_scene->showTipByKey("equip_AscendNode_3_c");
    const std::vector<size_t> empty = m_slots.getSlots(false);
    slots.insert(slots.end(), empty.begin(), empty.end());
    // Assigns the filled slots anew before the empty ones. `runes` may begin with runes that are
    // already placed, so filling only the empty slots from it could use one rune twice. With two
    // filled slots and four runes, four slots are set.
    for (size_t i = 0; i < std::min(runes.size(), slots.size()); ++i) m_slots.put(slots[i], runes[i]);
}

void RuneMakePanel::make() {
    const std::vector<int64_t> uids = m_slots.getUids();
    if (uids.empty()) return g_scene->showTipByKey("rune_make_empty");
    Audio::playEffect("Skill_Hua.mp3");
    // The second sound follows after one second, whether or not the reply has arrived.
    runAction(sequence(delay(1), call([] { Audio::playEffect("Build_MakeOver.mp3"); })));
    RuneManager::instance().onRuneMakeRequest(uids);
}

// When this reply arrives, the combined runes are no longer in the bag.
void RuneMakePanel::onRuneMake(const msg::msgs10462& made) {
    const bool succeeded = made.result() == 1;
    const int count = made.material_list_size();
    // The reply names the materials, so the row is found without the bag. The first material
    // stands for all of them.
    const auto row = count > 0 ? RuneSynthesisConfig::find(made.material_list(0)) : nullptr;
    RewardList returned;
    if (row && !succeeded) returned = rewardsOf(row->failure);
    // The row holds the return for one rune: 3 of an item for each of 4 runes makes 12.
    for (RewardItem& item : returned) item.count *= count;

    // Keeps the player from changing the slots during the animation; finish() hides the shield
    // again.
    need("shield").setVisible(true);
    const auto middleOf = [](const Node& node) {
        return Vec{node.getContentSize().width / 2, node.getContentSize().height / 2};
    };
    for (const size_t slot : m_slots.getSlots(true)) {
        flow(slot);
        Node& node = need(nameOf(slot));
        playEffect(node, "FSHC_Icon", middleOf(node), {}, 1);
    }
    Node& ring = need("ring");
    // The callback runs after this method has returned, so it holds copies of the outcome instead
    // of the reply.
    playEffect(ring, "FSHC_HeCheng", middleOf(ring),
               {.listener = {.onAnimationComplete = [this, succeeded, returned] { finish(succeeded, returned); }}}, 1);
}

void RuneMakePanel::finish(bool succeeded, const RewardList& returned) {
    need("shield").setVisible(false);
    m_slots.clear();
    // RuneManager raised the value before onRuneMake(), but this method shows it only now,
    // together with the outcome.
    refreshMelting();
    g_scene->showTipByKey(succeeded ? "depot_MainUI_1_c" : "depot_MainUI_2_c");
    if (!returned.empty()) g_scene->showReward(returned);
}
