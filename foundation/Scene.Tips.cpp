// The functions of Scene that show tips, rewards, notices, errors, delayed dialogs and the paths of nodes.

#include <algorithm>
#include <list>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "OmittedRewards.h"
#include "Scene.h"
#include "Serialize.h"
#include "Setting.h"
#include "UI/EdgeStrips.h"
#include "UI/HelpTips.h"
#include "UI/PopDialogManager.h"
#include "Util/Text.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Device.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutCheck.h"
#include "platform/Log.h"
#include "platform/TypeName.h"

namespace {
Vec center() { return Application::instance().visibleCenter(); }

struct Notice {
    std::string text;
    int priority, style;
};
// These lists lie outside the Scene object, so what waits in them outlasts a change of scene.
// clearShared() empties them.
std::list<Notice> g_notices;
std::list<Scene::DelayDialog> g_delayDialogs;

constexpr float kTipStays = 0.9f;
// The factor stretches all three phases: with 2 and the default stay, the tip fades in for 0.4 s,
// stays for 1.8 s, fades out for 0.4 s and then removes itself. The node must start with opacity
// 0.
Action tipMotion(float factor, float stays = kTipStays) {
    return sequence(fadeIn(0.2f * factor), delay(stays * factor), fadeOut(0.2f * factor), removeSelf());
}
}  // namespace

std::set<int>& omittedRewards() {
    static std::set<int> ids;
    return ids;
}

// One set of functions for all scenes. Each of them may be unset, so the callers test a function
// before they use it.
SceneViews& Scene::views() {
    static SceneViews views;
    return views;
}

void Scene::clearShared() {
    g_notices.clear();
    g_delayDialogs.clear();
    omittedRewards().clear();
    ErrorFlows::clear();
}

// ---------------------------------------------------------------- tips

void Scene::setIsEnableShowTips(bool enable) {
    m_tipsEnabled = enable;
    PopDialogManager::showSoon();
}

// Returns true if the pop-up manager has taken over the call, and then the caller must stop at
// once. Callers pass a function that repeats the whole call. It captures the arguments by value,
// because it runs after the caller has returned, and works on the scene that it is given.
bool Scene::waits(std::function<void(Scene&)> tell) { return PopDialogManager::instance().postpone(std::move(tell)); }

std::shared_ptr<Node> Scene::makeTip(const std::string& text, const std::string& colorId) {
    auto tip = Layout::load("GameScene/NodeUI/Tips");
    tip->setName("Tips");
    auto& content = tip->need<Label>("content");
    content.setRichText(text);
    if (!colorId.empty()) content.setColorId(colorId);
    // The size is read after the text is set, because the frame follows it: a text of 200 x 30
    // gives a tip of 250 x 40.
    const Size size = content.getContentSize();
    tip->setContentSize({size.width + 50, size.height + 10});
    tip->setOpacity(0);
    tip->setTimeScale(std::make_shared<TimeScale>());  // a tip also moves and disappears while a battle is paused
    return tip;
}

Node* Scene::showTips(const std::string& text) {
    // A postponed call is repeated later. In contrast, a tip that arrives within a second of the
    // last one is dropped, and so is a text that is still on the screen.
    if (waits([text](Scene& scene) { scene.showTips(text); }) || m_tipShowing) return nullptr;
    Node* last = nullptr;
    for (const auto& child : getChildren()) {
        // The label of getNodePathByPoint() has the same order, so the search for "content" tells
        // the tips apart from it.
        const auto* shown = child->getLocalZOrder() == kTipOrder ? child->find<Label>("content") : nullptr;
        if (shown && shown->getString() == text) return nullptr;
        if (shown) last = child.get();
    }
    if (last) last->removeFromParent();
    m_tipShowing = true;
    const auto tip = makeTip(text, {});
    // Without a dialog, the tip stops below the middle.
    constexpr float kRise = 100, kBelowMiddle = 80;
    const float end = getAllDialogs().empty() ? kBelowMiddle : 0;
    tip->setAnchorPoint({0.5f, 0.5f});
    // The tip starts 100 below its end and rises. Without a dialog it moves from 180 to 80 below
    // the middle, with a dialog from 100 below to the middle itself.
    tip->setPosition(center() - Vec{0, end + kRise});
    addChild(tip, kTipOrder);
    // The timer belongs to the tip. This works because the tip lives for at least 0.2 + 0.9 + 0.2
    // = 1.3 s, and no other call of showTips() removes it while m_tipShowing is true. If the flag
    // stayed set, no more tips would appear.
    tip->setTimer(1, [this] { m_tipShowing = false; });
    tip->runAction(moveBy(0.6f, {0, kRise}).eased(Ease::BackOut));
    constexpr float kCharacterIsRead = 0.1f;
    const int characters = Text::utf8Len(tip->need<Label>("content").getShownText());
    // Long texts stay longer: 5 characters keep the minimum of 0.9 s, 30 characters stay for 3 s.
    tip->runAction(tipMotion(1, std::max(kTipStays, kCharacterIsRead * static_cast<float>(characters))));
    return tip.get();
}

void Scene::showTipByKey(std::string_view key) { showTips(Serialize::text(key)); }

Node* Scene::showMoneyTips(const std::string& text, const std::string& colorId, float delayFactor) {
    // While tips are off, a money tip is dropped, whereas showReward() queues its rewards for
    // later.
    if (!m_tipsEnabled || waits([=](Scene& scene) { scene.showMoneyTips(text, colorId, delayFactor); })) return nullptr;
    const auto tip = makeTip(text, colorId);
    addEdgeStrip(*this, tip, kDialogOrder);
    tip->runAction(tipMotion(delayFactor));
    return tip.get();
}

// ---------------------------------------------------------------- rewards

Node& Scene::addRewardTip(const RewardItem& reward, int order) {
    auto tip = Layout::load("MenuScene/NodeUI/RewardTips");
    tip->setName("RewardTips");
    // Without this function, the tip shows only the count.
    if (views().itemCell) {
        const SceneViews::ItemCell item = views().itemCell(reward.id);
        item.cell->setScale(0.8f);
        item.cell->setPosition(-83, -45);
        tip->add(item.cell);
        auto& name = tip->need<Label>("name");
        name.setString(item.name);
        name.setColorId("Q" + std::to_string(item.quality));
    }
    tip->need<Label>("count").setString("X " + std::to_string(reward.count));
    tip->setOpacity(0);
    // The list holds the tips weakly. The scene owns them as children, and they end with
    // removeSelf() in showNextReward().
    m_rewardTips.push_back(tip);
    return add(tip, order);
}

// Moves the reward tips just below the dialogs. addDialog() calls this when a dialog with a mask
// opens. Tips that have already gone are skipped.
void Scene::coverRewards() {
    for (const auto& one : m_rewardTips) {
        if (const auto tip = one.lock()) tip->setLocalZOrder(kDialogOrder - 1);
    }
}

void Scene::showReward(const RewardList& given) {
    RewardList rewards = given;
    // Filtered before the list is queued or postponed, because omittedRewards() can change until
    // the rewards are shown.
    std::erase_if(rewards, [](const RewardItem& reward) { return omittedRewards().contains(reward.id); });
    if (!m_tipsEnabled) {  // for example during a prize draw, when the reward would reveal the result
        const auto tell = [rewards]() -> Node* {
            // Uses g_scene instead of `this`, because another scene may be running when the
            // manager calls this.
            g_scene->showReward(rewards);
            return nullptr;
        };
        return PopDialogManager::instance().addPopDialog({.func = tell, .level = DialogLevel::kThrLevel});
    }
    if (waits([rewards](Scene& scene) { scene.showReward(rewards); })) return;
    // One or two rewards fly by as tips, three or more get a panel. An empty list adds no tip, and
    // showNextReward() then ends at once.
    if (rewards.size() > 2) {
        openDialog("UI.RewardPanel", rewards);
        return;
    }
    // If a dialog with a mask opens later, it covers the rewards, see coverRewards().
    for (const RewardItem& reward : rewards) addRewardTip(reward, kDialogOrder).setVisible(false);
    // If a series is already running, its timer also finds the new tips, because they were added
    // invisible. A second start would show the next tip too early.
    if (!m_rewardShowing) showNextReward();
}

void Scene::showNextReward() {
    // Expired tips must go first, because the search below uses the result of lock() without a
    // test.
    std::erase_if(m_rewardTips, [](const auto& tip) { return tip.expired(); });
    const auto next = std::ranges::find_if(m_rewardTips, [](const auto& tip) { return !tip.lock()->isVisible(); });
    // The invisible tips are the queue. The flag stays true for half a second after the last tip
    // has appeared, so a reward that arrives in this time keeps its distance from the one before.
    m_rewardShowing = next != m_rewardTips.end();
    if (!m_rewardShowing) return;
    setTimer(0.5f, [this] { showNextReward(); }, "reward_show");
    Node& tip = *next->lock();
    tip.setVisible(true);
    tip.setScale(4);
    tip.setPosition(center());
    Audio::playEffect("GetItem.mp3");
    // A tip lasts 0.07 + 0.45 + 2 = 2.52 s, but the next one comes after 0.5 s. So several are
    // visible at once, the older ones fading while they rise.
    tip.runAction(sequence(parallel(fadeIn(0.07f), scaleTo(0.07f, 1)), delay(0.45f),
                           parallel(fadeOut(2), moveBy(1.2f, {0, 200}).eased(Ease::BackOut)), removeSelf()));
}

void Scene::showCard(const std::vector<HeroCard>& heroes) {
    if (!m_tipsEnabled || heroes.empty()) return;
    // This happens before the call can be postponed, so that a showReward() right after it already
    // leaves out the heroes with isGot. A hero without isGot is taken off the list again, because
    // an earlier entry would hide his reward.
    for (const HeroCard& hero : heroes) {
        if (hero.isGot)
            omittedRewards().insert(hero.heroId);
        else
            omittedRewards().erase(hero.heroId);
    }
    // The card on the screen stays in m_cards until it is finished. So a list that isn't empty
    // means that a card is showing, and its `finished` will go on to the new ones.
    const bool isShowing = !m_cards.empty();
    if (!isShowing && waits([heroes](Scene& scene) { scene.showCard(heroes); })) return;
    m_cards.insert(m_cards.end(), heroes.begin(), heroes.end());
    if (!isShowing) showNextCard();
}

void Scene::showNextCard() {
    const auto finished = [this] {
        m_cards.erase(m_cards.begin());
        showNextCard();
    };
    if (m_cards.empty()) return;
    // Without a function that makes cards, the list is emptied. Otherwise later calls would take
    // the first card for one that is showing and wait for it.
    if (!views().heroCard) return m_cards.clear();
    addChild(views().heroCard(m_cards.front(), finished), kRewardOrder);
}

// ---------------------------------------------------------------- errors

void Scene::handleErrorCode(const ErrorCode& errorCode, const ErrorOptions& options) {
    logLine("errorCode: " + errorCode.toString());
    constexpr std::pair<std::string_view, int> kCodesOfKeys[] = {{"powerLack", 10703}, {"diamondLack", 3},
                                                                 {"goldLack", 4},      {"hadFamily", 11117},
                                                                 {"foodLack", 11102},  {"copperLack", 11103}};
    ErrorCode error = errorCode;
    // Turns these keys into their numbers, so that "goldLack" is handled like code 4, with the
    // same flow and the same text.
    for (const auto& [key, code] : kCodesOfKeys) {
        if (error.key == key) error = code;
    }
    const ErrorFlows::Flow* flow = error.isKey ? nullptr : ErrorFlows::find(error.code);
    // A flow replaces the tip, but a caller with its own callback takes precedence over the flow.
    if (flow && !options.callback) return (*flow)(*this, options);
    // With neither `nocheck` nor `check`, the callback doesn't run. The tip below appears in any
    // case, unless `notips` is set.
    if (options.callback && (options.nocheck || (options.check && options.check()))) options.callback();
    if (options.notips) return;
    const std::string name = error.toString();
    const std::string* text = Serialize::find(name);
    // An error without a text shows its original key rather than the number it was turned into.
    // The key is escaped because makeTip() sets the text as rich text.
    showTips(text ? *text : Serialize::format("UI_errorCode", Label::escape(errorCode.isKey ? errorCode.key : name)));
}

// ---------------------------------------------------------------- help tips

void Scene::handleHelpTips(Node& node, std::function<std::optional<HelpTip>()> getInfo) {
    // All nodes share this variable. If the held node gets new handlers before the finger is lifted, they can still
    // close the tip.
    static std::weak_ptr<Node> shown;
    // Does nothing if the tip has already gone, because the cast of an empty pointer gives null.
    const auto hide = [](const Touch&) {
        if (const auto dialog = std::dynamic_pointer_cast<Dialog>(shown.lock())) dialog->close();
    };
    node.setTouch({
        .onEnded = hide,
        .onBegan =
            [&node, getInfo = std::move(getInfo), hide](const Touch& touch) {
                // Asked at each touch, so the tip shows the current state. Without a tip, the
                // handler returns false and leaves an earlier tip open.
                std::optional<HelpTip> tip = getInfo();
                if (!tip) return false;
                // There is only one `shown`, so the earlier tip has to close before the new one
                // takes its place.
                hide(touch);
                if (!tip->node) tip->node = &node;
                // Weak, because the node can disappear while the tip is still open.
                const std::weak_ptr<Node> beside = tip->node->weak_from_this();
                Dialog* dialog =
                    tip->open ? tip->open(beside) : &g_scene->openDialog<HelpTips>({.text = tip->text, .node = beside});
                if (!dialog) return true;
                // The tip closes when the finger is lifted or the mouse leaves the node, not at the next touch.
                dialog->removeTouch();
                shown = dialog->weak_from_this();
                return true;
            },
        .onCancelled = hide,
        .isSwallow = false,
        .isScale = false,
        .isHint = true,
    });
}

// ---------------------------------------------------------------- notices, voice

void Scene::addNoticeBoard(const std::string& text, int priority, int style) {
    auto place = g_notices.end();
    // Higher priorities come first, and equal ones keep their order of arrival. If 5, 3 and 0 are
    // waiting, a new 3 goes between the old 3 and the 0. A priority of 0 or less goes to the end.
    if (priority > 0) {
        place = g_notices.begin();
        while (place != g_notices.end() && place->priority >= priority) ++place;
    }
    g_notices.insert(place, {text, priority, style});
    showNextNotice();
}

void Scene::showNextNotice() {
    // Called when a notice is added, when a board has finished and when the scene has removed a
    // dialog, so a notice that had to wait gets another chance.
    constexpr float kSoon = 0.5f;
    // The board needs nodes of the scene, which exist only when the scene has loaded.
    if (isLoading()) return setTimer(kSoon, [this] { showNextNotice(); }, "notice");
    // While a dialog is open, the notice waits, because it would cover the title and the tabs of the dialog.
    if (!m_notice.expired() || g_notices.empty() || !views().noticeBoard || !getAllDialogs().empty()) return;
    if (waits([](Scene& scene) { scene.showNextNotice(); })) return;
    // Taken from the list only after all conditions are met. A notice that has to wait therefore
    // stays in its place, and a postponed call finds it there, or one that has moved ahead of it.
    const Notice notice = g_notices.front();
    g_notices.pop_front();
    const auto board = views().noticeBoard(notice.text, notice.style, [this] {
        if (const auto shown = m_notice.lock()) shown->removeFromParent();
        // Must be empty before the next call, which returns early while m_notice still points to a
        // board.
        m_notice.reset();
        showNextNotice();
    });
    m_notice = board;
    addChild(board, kDialogOrder);
}

void Scene::showVoiceState(int state) {
    const auto shown = m_voice.lock();
    if (state == 0) {
        if (shown) shown->removeFromParent();
        m_voice.reset();
    } else if (views().voiceState) {
        // The function gets the present sign, or null, and can return the same one for the new
        // state. That sign is already a child of the scene and mustn't be added again.
        const auto sign = views().voiceState(shown, state);
        if (sign == shown) return;
        sign->setPosition(center());
        addChild(sign, kVoiceOrder);
        m_voice = sign;
    }
}

// ---------------------------------------------------------------- delayed dialogs

void Scene::addDelayDialog(DelayDialog dialog) {
    // Each name waits only once: a second dialog with the same name is dropped, and the first
    // keeps its argument. For dialogs given by path the name is the class without its folder.
    for (const DelayDialog& waiting : g_delayDialogs) {
        if (waiting.name == dialog.name) return;
    }
    g_delayDialogs.push_back(std::move(dialog));
}

void Scene::addDelayDialog(const std::string& path, const nlohmann::json& argument, std::string scene) {
    addDelayDialog(
        {Registry::nameOf(path), [path, argument](Scene& s) { s.openDialog(path, argument); }, std::move(scene)});
}

bool Scene::hasDelayDialog() { return !g_delayDialogs.empty(); }

void Scene::checkDelayDialog() {
    if (g_delayDialogs.empty()) return;
    // A copy, because pop_front() destroys the element. It leaves the list before open() runs, so
    // that code called from there finds only the remaining dialogs.
    const DelayDialog dialog = g_delayDialogs.front();
    g_delayDialogs.pop_front();
    // A dialog meant for another scene has left the list too and isn't opened. An empty name fits
    // any scene.
    if (dialog.scene.empty() || dialog.scene == getName()) dialog.open(*this);
}

// ---------------------------------------------------------------- node paths

namespace {
Node* topmostTouch(Node& node, Vec point) {
    const auto& children = node.getChildren();
    // Goes from the last child to the first, so that the later of two overlapping siblings wins. A
    // child that takes touches itself is returned before its own children are searched, and an
    // invisible one is skipped with everything in it.
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        if (!(*child)->isVisible()) continue;
        if ((*child)->hasTouch() && (*child)->isTouched(point)) return child->get();
        if (Node* found = topmostTouch(**child, point)) return found;
    }
    return nullptr;
}
}  // namespace

Node* Scene::getNodePathByPoint(Vec point) {
    const Node* node = topmostTouch(*this, point);
    if (!node) return nullptr;
    const std::string path = node->getPath();
    Device::setClipboard(path);
    // The path can end at a list, which contains the touched row.
    const Node* drawn = findTouched(*this, point, *this);
    if (!drawn) drawn = node;
    // The search upwards ends at the scene at the latest, because a Scene is a View, too.
    const Node* view = drawn;
    while (!dynamic_cast<const View*>(view)) view = view->getParent();
    std::string text = path + "\n" + typeName(typeid(*view)) + "\n" + Registry::fileOf(*drawn);
    while (drawn && drawn->getLayoutName().empty()) drawn = drawn->getParent();
    if (drawn) text += "\ndata/layouts/" + drawn->getLayoutName() + ".xml";
    auto label = std::make_shared<Label>(text, Label::Style{.color = "R0", .outline = 1.7f});
    // The label is on the side of the node that has enough room. If neither side has, the text is wrapped.
    const Vec place = node->worldBox().getCenterXY();
    const float width = label->getContentSize().width, room = getContentSize().width;
    // With a room of 1000, a text of 400 goes to the left of x = 700 and to the right of x = 300.
    // A text of 800 at x = 300 fits on neither side and is wrapped at 700.
    const bool isLeft = width < place.x;
    if (!isLeft && place.x + width > room) label->setTextWidth(room - place.x);
    label->setAnchorPoint({isLeft ? 1.f : 0.f, 0});
    // The label stands on this point, so its height is subtracted to keep its top on the screen.
    label->setPosition(place.x, std::min(place.y, getContentSize().height - label->getContentSize().height));
    return &add(label, kTipOrder);
}

void Scene::addGetNodePathListener() {
    if (m_pathListener || !g_setting.isDebug) return;
    const auto showPath = [this](const Touch& touch) {
        if (const auto last = m_pathLabel.lock()) last->removeFromParent();
        Node* label = getNodePathByPoint(touch.location);
        if (label) m_pathLabel = label->weak_from_this();
        return label != nullptr;
    };
    // Touches aren't swallowed, so the buttons still react while their paths are shown.
    m_pathListener = Application::instance().input().addListener({.onBegan = showPath, .isSwallow = false}, -1);
}
bool Scene::removeGetNodePathListener() {
    if (const auto last = m_pathLabel.lock()) last->removeFromParent();
    Application::instance().input().removeListener(m_pathListener);
    // Returns true if the listener was active. The 0 lets addGetNodePathListener() register a new
    // one.
    return std::exchange(m_pathListener, 0) != 0;
}
