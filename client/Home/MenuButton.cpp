/*
 * Decides which menu buttons show, from level, tutorial, red dot and audit state. MenuBtnHelper
 * walks the OpenLevelConfig rows and hangs a button on each layout node it finds; on entering, a
 * button subscribes to its sources, and red dot and tutorial changes lead back to refresh().
 * s_instance is the helper made last, through which the static lookups find a button by the last
 * part of its name.
 */
#include "Home/MenuButton.h"

#include <nlohmann/json.hpp>

#include "Player/GamePlayer.h"
#include "Player/PlayerTables.h"
#include "Scene.h"
#include "Setting.h"
#include "Util/NodeUtil.h"

REGISTER_VIEW(MenuButton, "Home.MenuButton");

namespace {
// "a.b" gives "b". Without a dot, npos + 1 wraps to 0 and the whole name is returned.
std::string lastPart(const std::string& path) { return path.substr(path.rfind('.') + 1); }
}  // namespace

void MenuButton::onEnter() {
    // The config must be set before the button enters; without one it subscribes to nothing.
    if (!m_config) return;
    initTouchEvent();
    observe(MenuBtnStore::instance());
    if (m_config->guide_id > 0) observe(GuideManager::instance());
    if (!isAuditHidden()) addCustomListener();
    refresh();
}

bool MenuButton::isAuditHidden() const { return isAuditVersion() && m_config->audit == 1; }

// True once the tutorial has reached the button's step, or when no tutorial is running.
bool MenuButton::isGuided() const {
    const GuideManager& guide = GuideManager::instance();
    return m_config->guide_id > 0 && (!guide.isInGuide() || guide.getGuideStep() >= m_config->guide_id);
}

// A negative value in the table means that there is no default.
std::optional<bool> MenuButton::getDefaultVisible() const {
    return m_config->visible < 0 ? std::nullopt : std::optional(m_config->visible > 0);
}
std::optional<bool> MenuButton::getRedDotValue() const {
    return MenuBtnStore::instance().getRedDotValue(lastPart(m_config->name));
}

// The order is the precedence: audit hides even a guided button, and the tutorial shows one below
// its open_level. After that only a button with both a red dot and a default can be hidden: with
// visible 0 it stays away until the store reports true.
bool MenuButton::getCurVisible() const {
    if (isAuditHidden()) return false;
    if (isGuided()) return true;
    if (GamePlayer::instance().getLevel() < m_config->open_level) return false;
    const auto otherwise = getDefaultVisible();
    return m_config->reddot <= 0 || !otherwise || getRedDotValue().value_or(*otherwise);
}

void MenuButton::setButtonVisible(bool visible) {
    button().setVisible(visible);
    // A button with a red dot gets the effect only when the dot is on; with neither a stored value
    // nor a default it counts as off.
    refreshEffect(visible && (m_config->reddot <= 0 || getRedDotValue().value_or(getDefaultVisible().value_or(false))));
}

void MenuButton::refreshEffect(bool visible) {
    const auto effect = m_effect.lock();
    // Nothing to do when the effect is already in the wanted state, so repeated refreshes don't
    // stack effects.
    if (m_config->effect.empty() || visible == (effect != nullptr)) return;
    if (effect) return effect->removeFromParent();
    const auto added = createEffect(m_config->effect, {.isLoop = true});
    const Size size = button().getContentSize();
    added->setPosition(size.width / 2, size.height / 2);
    button().addChild(added);
    m_effect = added;
}

void MenuButton::onRedDotChange(const std::string& name, std::optional<bool>) {
    if (m_config->reddot > 0 && name == lastPart(m_config->name)) refresh();
}
void MenuButton::onGuideNextStep(int) { refresh(); }

// ---------------------------------------------------------------- all of an overlay

MenuBtnHelper::MenuBtnHelper(Node& layout) {
    s_instance = this;
    const int scene = g_scene ? static_cast<int>(g_scene->getType()) : 0;
    for (const OpenLevelConfig& row : OpenLevelConfig::rows()) {
        // Rows with scence 0 count in any scene; the others need the running scene and a priority
        // above 0.
        if (row.scence != 0 && (row.scence != scene || row.priority <= 0)) continue;
        Node* node = layout.find(row.name);
        if (!node) continue;  // a smaller overlay
        const Registry::Entry* own = row.uiclass.name.empty() ? nullptr : Registry::find(row.uiclass.name);
        auto button = own ? std::dynamic_pointer_cast<MenuButton>(own->make(nullptr)) : nullptr;
        // Covers rows without a class of their own, and classes that are unknown or no MenuButton.
        if (!button) button = create<MenuButton>();
        button->setConfig(row);
        // A plain pointer: the layout node holds the button. Of two rows with the same last part,
        // the later one is found.
        m_buttons[lastPart(row.name)] = button.get();
        node->addChild(button);
    }
}

MenuBtnHelper::~MenuBtnHelper() {
    // A newer helper may have taken the place already, and must keep it when the older one goes.
    if (s_instance == this) s_instance = nullptr;
}

void MenuBtnHelper::refresh() {
    for (const auto& [name, button] : m_buttons) button->refresh();
}

MenuButton* MenuBtnHelper::getButtonByName(const std::string& name) {
    if (!s_instance) return nullptr;
    const auto found = s_instance->m_buttons.find(name);
    return found == s_instance->m_buttons.end() ? nullptr : found->second;
}

// Sets the button visible without asking getCurVisible(), so level and audit don't count here.
void MenuBtnHelper::forceOpen(int id) {
    const OpenLevelConfig* row = OpenLevelConfig::find(id);
    if (MenuButton* button = row ? getButtonByName(lastPart(row->name)) : nullptr) button->setButtonVisible(true);
}
