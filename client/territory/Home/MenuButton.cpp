/*
 * Creates the menu buttons of a screen from the rows of OpenLevelConfig and keeps their visibility
 * up to date. MenuBtnHelper finds or creates a node for each suitable row and attaches a
 * MenuButton, which controls this parent node. Level, tutorial and the values in MenuBtnStore are
 * combined in getCurVisible(), and setButtonVisible() applies the result. Buttons that appear
 * during a later refresh of the helper stay transparent until the dialog queue lets them fly in.
 */
#include "Home/MenuButton.h"

#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Rewards/BoxFlight.h"
#include "Scene.h"
#include "Setting.h"
#include "UI/PopDialogManager.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Record.h"
#include "platform/Application.h"
#include "platform/Flow.h"
#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/lord/PlayerTables.h"

REGISTER_VIEW(MenuButton, "Home.MenuButton");

namespace {
std::string lastPart(const std::string& path) { return path.substr(path.rfind('.') + 1); }
}  // namespace

void MenuButton::onEnter() {
    // The row must be set before the object enters the scene. Otherwise the button gets no tap
    // handler and observes nothing.
    if (!m_config) return;
    initTap();
    observe(MenuBtnStore::instance());
    if (m_config->guide_id > 0) observe(GuideManager::instance());
    if (!isAuditHidden()) addCustomListener();
    refresh();
}

int MenuButton::getId() const { return m_config->id; }

bool MenuButton::isAuditHidden() const { return isAuditVersion() && m_config->audit == 1; }

// With a guide_id of 12, the result is false at step 11 and true from step 12 on. It stays true
// after the tutorial, so such a button no longer depends on open_level.
bool MenuButton::isGuided() const {
    const GuideManager& guide = GuideManager::instance();
    return m_config->guide_id > 0 && (!guide.isInGuide() || guide.getGuideStep() >= m_config->guide_id);
}

// A negative `visible` in the row means that there is no default, 0 means hidden, and a positive
// number means shown.
std::optional<bool> MenuButton::getDefaultVisible() const {
    return m_config->visible < 0 ? std::nullopt : std::optional(m_config->visible > 0);
}
std::optional<bool> MenuButton::getRedDotValue() const {
    return MenuBtnStore::instance().getRedDotValue(lastPart(m_config->name));
}

bool MenuButton::isOpen() const { return isGuided() || GamePlayer::instance().getLevel() >= m_config->open_level; }

bool MenuButton::getCurVisible() const {
    if (isGuided()) return true;
    if (!isOpen()) return false;
    const auto usual = getDefaultVisible();
    // The stored value counts only if the row has a `reddot` and a default. With `reddot` 1 and
    // `visible` 0, an unlocked button stays hidden until its feature sends true.
    return m_config->reddot <= 0 || !usual || getRedDotValue().value_or(*usual);
}

void MenuButton::setButtonVisible(bool visible) {
    // All changes of visibility by the rules pass through here, so the store's review overrides
    // even forceOpen().
    visible = visible && !isAuditHidden();
    // A button that appears again isn't folded. ActivityButtons then decides whether it belongs in the drawer.
    if (std::exchange(m_isOffered, visible) != visible) m_isFolded = false;
    button().setVisible(visible && !m_isFolded);
    // The effect needs a reason to attract attention: the stored value, or else the default, must
    // be true. Rows without a `reddot` show it whenever the button is offered.
    const bool hasSomething = m_config->reddot <= 0 || getRedDotValue().value_or(getDefaultVisible().value_or(false));
    if (!m_config->effect.empty()) refreshEffect(button(), m_config->effect, visible && hasSomething);
}

void MenuButton::onRefreshRedDot(std::optional<bool> value) {
    const auto usual = getDefaultVisible();
    // Passing m_isOffered keeps the visibility but still updates the effect, which depends on the
    // stored value.
    setButtonVisible(isOpen() && usual ? value.value_or(*usual) : m_isOffered);
}

void MenuButton::setFolded(bool folded) {
    m_isFolded = folded;
    // Leaves m_isOffered unchanged, so that isOffered() still reports a button that is only folded
    // away.
    button().setVisible(m_isOffered && !folded);
}

void MenuButton::refreshByEventHandler(const std::function<void()>& handler) {
    if (m_config->reddot > 0 && isOpen()) handler();
}

void MenuButton::onRedDotChange(const std::string& name, std::optional<bool> value) {
    // Features send the short name, while the row contains the whole path of the node, so only its
    // last part is compared.
    if (name == lastPart(m_config->name)) refreshByEventHandler([&] { onRefreshRedDot(value); });
}
// Refreshes only buttons that the tutorial has unlocked. A refresh could hide others that forceOpen() has shown.
void MenuButton::onGuideNextStep(int) {
    if (isGuided()) refresh();
}

void MenuButton::initTap() {
    if (m_config->opens.empty()) return;
    ViewUtil::makeDoor(button(), m_config->opens);
    // makeDoor() must come first, because its handler is copied and wrapped here. The wrapper
    // ignores taps during an animation and on a button that is still transparent because it waits
    // to fly in.
    TouchHandler door = *button().getTouch();
    door.onEnded = [this, open = std::move(door.onEnded)](const Touch& touch) {
        if (!m_isPlaying && button().getOpacity() > 0) open(touch);
    };
    button().setTouch(std::move(door));
}

// ---------------------------------------------------------------- animations

namespace {
constexpr const char* kNewFeature = "XinGongNeng";
constexpr const char* kNewFeatureAction = "animation2";
}  // namespace

// Without an icon, or if an animation is already running, the function returns early and `done`
// isn't called.
void MenuButton::newBtnAnimation(float wait, std::function<void()> done) {
    Node* icon = button().find("icon");
    if (!icon) return;
    if (std::exchange(m_isPlaying, true)) return button().setOpacity(255);  // the button already has an animation
    constexpr float kTime = 0.85f;
    const Vec home = icon->getPosition();
    const auto showRest = [this, icon](float opacity) {  // for the name and the red dots, which don't fly with the icon
        for (const auto& child : button().getChildren()) {
            if (child.get() != icon) child->setOpacity(opacity);
        }
    };
    button().setOpacity(0);
    const auto begin = [this, icon, showRest] {
        // The icon's position is relative to the button, so the middle of the screen must be
        // converted. The icon is moved before the button becomes opaque, so that it doesn't flash
        // at its usual place.
        icon->setPosition(button().convertToNodeSpace(Application::instance().visibleCenter()));
        showRest(0);
        button().setOpacity(255);
        const auto effect = createEffect(kNewFeature, {.action = kNewFeatureAction});
        effect->setPosition(icon->getPosition());
        button().addChild(effect, -1);
        effect->runAction(sequence(delay(effect->getDuration(kNewFeatureAction)), removeSelf()));
    };
    // This effect is created only to read its duration, which both sequences below need before
    // `begin` creates the visible one.
    const float shown = createEffect(kNewFeature)->getDuration(kNewFeatureAction);
    // Both sequences must keep the same timing. If `wait` is 1 and the effect lasts 1.5 seconds,
    // the icon appears at 1, starts to fly at 2.5 and arrives at 3.35, when the name and the red
    // dots return.
    runAction(sequence(delay(wait), call(begin), delay(shown + kTime), call([this, showRest, done = std::move(done)] {
                           showRest(255);
                           m_isPlaying = false;
                           if (done) done();
                       })));
    icon->runAction(sequence(delay(wait + shown), moveTo(kTime, home).eased(Ease::SineIn)));
}

// Takes the first box and passes the rest to the next call, which flyBox() triggers. For {2, 4},
// the third call gets an empty list, so it allows taps again and runs `done`.
void MenuButton::playSequenceAnimation(std::vector<int> boxes, float factor, std::function<void()> done) {
    m_isPlaying = !boxes.empty();
    if (boxes.empty()) {
        if (done) done();
        return;
    }
    const int quality = boxes.front();
    boxes.erase(boxes.begin());
    flyBox(quality, button(), factor,
           [this, boxes, factor, done = std::move(done)] { playSequenceAnimation(boxes, factor, done); });
}

// ---------------------------------------------------------------- all buttons of a screen

namespace {

// Codes 10 to 12 stand for pairs of scenes and 0 for every scene. Any other code is compared with
// the number of the SceneType, so renumbering that enum would change which rows match.
bool isOnScene(int code, SceneType scene) {
    constexpr int kEvery = 0, kHomeAndWorld = 10, kHomeAndLegion = 11, kWorldAndLegion = 12;
    const bool isHome = scene == SceneType::kHomeScene, isWorld = scene == SceneType::kWorldScene,
               isLegion = scene == SceneType::kLegionScene;
    switch (code) {
        case kEvery: return true;
        case kHomeAndWorld: return isHome || isWorld;
        case kHomeAndLegion: return isHome || isLegion;
        case kWorldAndLegion: return isWorld || isLegion;
        default: return code == static_cast<int>(scene);
    }
}

// Returns the buttons of this screen by group and priority. Rows after a gap in the ids are ignored.
std::map<std::pair<int, int>, const OpenLevelConfig*> buttonsOf(SceneType scene) {
    std::map<std::pair<int, int>, const OpenLevelConfig*> places;
    int id = 1;
    for (; const auto row = OpenLevelConfig::find(id); ++id) {
        if (!isOnScene(row->scence, scene)) continue;
        // The reference is null for a new place. If two rows share a place, the one with the
        // higher id replaces the other.
        const OpenLevelConfig*& place = places[{row->group, row->priority}];
        if (place) logLine("two menu buttons have the same group and priority: " + place->note + " and " + row->note);
        place = row;
    }
    // With rows 1, 2 and 4, the loop stops at 3, which isn't greater than the number of rows, so
    // the gap is logged. Without a gap, it stops one past that number.
    if (id <= std::ssize(OpenLevelConfig::rows()))
        logOnce("OpenLevelConfig has no row " + std::to_string(id) + ", so the buttons of later rows are missing");
    return places;
}

// Searches unnamed children in depth and skips named ones with everything inside them. If
// `isRound` is true, the first Flow found is kept, otherwise a later one replaces it. The result
// is null if there is none.
Flow* groupFor(const Node& holder, bool isRound) {
    Flow* group = nullptr;
    for (const auto& child : holder.getChildren()) {
        if (!child->getName().empty() || (group && isRound)) continue;
        if (auto* flow = dynamic_cast<Flow*>(child.get()))
            group = flow;
        else if (Flow* inner = groupFor(*child, isRound))
            group = inner;
    }
    return group;
}

// Returns null if the layout doesn't contain the button's group.
Node* makeNode(const Node& layout, const OpenLevelConfig& row) {
    // The path without its last part leads to the holder: for "a.b.c", the group is searched in
    // "a.b" and the new node is named "c".
    const Node* holder = layout.find(row.name.substr(0, row.name.rfind('.')));
    Flow* group = holder ? groupFor(*holder, row.layout.empty()) : nullptr;
    if (!group) return nullptr;
    constexpr int kActivities = 3;
    constexpr float kRadius = 25, kActivityRadius = 23;
    const bool isActivity = row.group == kActivities;
    std::shared_ptr<Node> node;
    if (row.layout.empty())
        node = std::make_shared<EntryButton>(isActivity ? Theme::Tile::Activity : Theme::Tile::Feature, row.character,
                                             row.note, isActivity ? kActivityRadius : kRadius);
    else
        node = Layout::load(row.layout);
    node->setName(lastPart(row.name));
    return &group->add(node, row.priority);
}

// Falls back to a plain MenuButton if the row names no class, the name isn't registered, or the
// registered view isn't a MenuButton. The remaining keys become the arguments, or a null value if
// there are none.
std::shared_ptr<MenuButton> makeButton(const nlohmann::json& uiclass) {
    const Registry::Entry* own = uiclass.is_object() ? Registry::find(Record::textOr(uiclass, "name")) : nullptr;
    if (!own) return create<MenuButton>();
    nlohmann::json arguments = uiclass;
    arguments.erase("name");
    auto button = std::dynamic_pointer_cast<MenuButton>(own->make(arguments.empty() ? nlohmann::json() : arguments));
    return button ? button : create<MenuButton>();
}

}  // namespace

MenuBtnHelper::MenuBtnHelper(Node& layout) {
    s_instance = this;
    const SceneType scene = g_scene ? g_scene->getType() : SceneType::kNone;
    int lastGroup = 0, next = 1;
    for (const auto& [place, row] : buttonsOf(scene)) {
        const auto [group, priority] = place;
        if (std::exchange(lastGroup, group) != group) next = 1;
        // With priorities 1, 2 and 4, `next` stays 3 and the row with 4 is skipped. The loop must
        // go on, because other groups may follow.
        if (priority != next) continue;  // a group ends at the first missing priority
        // Counts the row even if it gets no node below, so a button that the layout lacks doesn't
        // end its group.
        ++next;
        Node* node = layout.find(row->name);
        // Only the home screen creates missing buttons. Maps have only the buttons that their layout contains.
        if (!node && scene == SceneType::kHomeScene) node = makeNode(layout, *row);
        if (!node) continue;
        node->setLocalZOrder(priority);
        const auto button = makeButton(row->uiclass);
        // Must come before addChild() and refresh(), because both can use the row.
        button->setConfig(*row);
        // The map holds plain pointers. The buttons belong to their nodes, so they must not be
        // used after the layout is gone.
        m_buttons[lastPart(row->name)] = button.get();
        node->addChild(button);
        button->refresh();  // hides the button immediately if necessary, so that it takes no space
    }
}

MenuBtnHelper::~MenuBtnHelper() {
    // When the interface is created again, the new helper may already be registered before the old
    // one is destroyed. It must then stay registered.
    if (s_instance == this) s_instance = nullptr;
}

void MenuBtnHelper::refresh() {
    for (const auto& [name, button] : m_buttons) {
        const bool wasShown = button->getParent()->isVisible();
        button->refresh();
        if (wasShown || !button->getParent()->isVisible()) continue;
        // Hides the button until its animation but lets it keep its space. One without an icon
        // stays opaque, because newBtnAnimation() would return without showing it.
        if (button->getParent()->find("icon")) button->getParent()->setOpacity(0);
        m_new.push_back(button);
    }
    if (m_new.empty()) return;
    PopDialogManager::instance().addPopDialog({
        .name = "Home.NewButtons",
        .func = []() -> Node* {
            // Uses the current helper instead of capturing `this`, because the interface may have
            // been created again before the queue runs this. Null is returned because there is no
            // dialog to show.
            if (s_instance) s_instance->bringNew();
            return nullptr;
        },
        .onlyone = true,
        .bCheck = true,
    });
}

void MenuBtnHelper::bringNew() {
    constexpr float kInterval = 1;
    float wait = 0;
    // Empties the list first, so that no button flies in again next time. Three buttons start
    // after 0, 1 and 2 seconds.
    for (MenuButton* button : std::exchange(m_new, {})) {
        button->newBtnAnimation(wait);
        wait += kInterval;
    }
}

MenuButton* MenuBtnHelper::getButtonByName(const std::string& name) {
    if (!s_instance) return nullptr;
    return findIn(s_instance->m_buttons, name);
}

// Shows the button without asking getCurVisible(), so a later refresh() can hide it again. Nothing
// happens if the id has no row or this screen lacks the button.
void MenuBtnHelper::forceOpen(int id) {
    const auto row = OpenLevelConfig::find(id);
    if (MenuButton* button = row ? getButtonByName(lastPart(row->name)) : nullptr) button->setButtonVisible(true);
}
