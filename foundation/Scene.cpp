/*
 * Opens, stacks and closes dialogs and switches between scenes. Scenes and dialogs both own lists
 * of dialogs, so the dialogs form a tree that the search and the masks walk through. openDialog()
 * creates a dialog through the Registry, and addDialog() puts it into the list and the scene
 * graph, then opens it or postpones that during an announcement. removerDialog() takes it out
 * again and refreshes the masks. g_scene is the current scene; switchScene() sets it once the new
 * scene has been created.
 */
#include "Scene.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "platform/Application.h"
#include "platform/Log.h"

Scene* g_scene = nullptr;

void tellNotOpen(std::string_view path) {
    logLine("no such screen yet: " + std::string(path));
    if (g_scene) g_scene->showTips(Serialize::text("UI_notOpen"));
}

// ---------------------------------------------------------------- dialogs

const DialogOwner& DialogOwner::ownerOf(const Dialog& dialog) { return dialog; }

Dialog* DialogOwner::openDialog(std::string_view path, const nlohmann::json& argument) {
    // A copy, because delayTime has to be taken out before the rest reaches the Args of the
    // dialog. {"delayTime": 0.5} becomes {}, which counts as no argument.
    nlohmann::json fields = argument;
    float delayTime = 0;  // an argument that all dialogs have
    if (fields.is_object()) {
        delayTime = fields.value("delayTime", 0.f);
        fields.erase("delayTime");
    }
    const Registry::Entry* entry = Registry::find(path);
    // The cast gives null for a path that belongs to a scene or a view, so it ends in the same
    // message as an unknown path.
    auto dialog = entry ? std::dynamic_pointer_cast<Dialog>(entry->make(fields)) : nullptr;
    if (!dialog) {
        tellNotOpen(path);
        return nullptr;
    }
    Dialog* opened = dialog.get();
    addDialog(std::move(dialog), delayTime);
    return opened;
}

Dialog* DialogOwner::openDialog(std::string_view path) { return openDialog(path, nlohmann::json()); }

void DialogOwner::addDialog(std::shared_ptr<Dialog> dialog, float delayTime) {
    Dialog& opened = *dialog;
    std::shared_ptr<Dialog> earlier;
    if (!opened.isMultDialog) {
        for (const auto& other : m_dialogs) {
            const Dialog& standing = *other;
            if (typeid(standing) == typeid(opened)) earlier = other;
        }
    }
    m_dialogs.push_back(dialog);
    opened.m_owner = this;
    EventDispatcher::instance().dispatcher(add_dialog, ownerNode().getName());
    // This can run much later, after an announcement. So it holds the dialog weakly, checks that
    // it still has an owner and isn't closing, and determines the order only now.
    const auto open = [held = std::weak_ptr(dialog), delayTime] {
        const auto waiting = held.lock();
        if (!waiting || !waiting->m_owner || waiting->isClosing()) return;
        waiting->setLocalZOrder(waiting->m_owner->orderOf(*waiting));
        waiting->open(delayTime);
    };
    ownerNode().addChild(std::move(dialog), kDialogOrder);
    if (g_scene && opened.m_mask) g_scene->coverRewards();
    // During an announcement, a dialog that opens on the scene without a tap stays invisible until the announcement has
    // closed. Dialogs with `stays`, for example after a lost connection, open immediately.
    const bool isOnScene = &ownerNode() == g_scene;
    // Remembers the visibility from before the wait, so that a dialog that was already hidden
    // doesn't appear because of it.
    const auto openLater = [open, held = opened.weak_from_this(), isVisible = opened.isVisible()](Scene&) {
        if (const auto waiting = held.lock()) waiting->setVisible(isVisible);
        open();
        if (g_scene) g_scene->refreshMasks();
    };
    if (isOnScene && !opened.stays && PopDialogManager::instance().postpone(openLater))
        opened.setVisible(false);
    else
        open();
    // Closed only when the new dialog is in the list. If the list were empty in between,
    // showNextNotice() could start a notice under the new dialog.
    if (earlier) earlier->close();
    if (g_scene) g_scene->refreshMasks();
    onDialogOpened();
}

int DialogOwner::orderOf(const Dialog& dialog) {
    // The special orders apply only to direct children of the scene. A dialog inside another one
    // is drawn with its parent.
    if (&ownerNode() != g_scene) return kDialogOrder;
    if (dialog.isAboveAll) return kQuestionOrder;
    // Dialogs that the player opens during an announcement are drawn above it, and so are the dialogs that he opens
    // from there.
    const bool isAbove = std::ranges::any_of(m_dialogs, [](const auto& other) {
        return other->getLocalZOrder() == kAnnouncementOrder && !other->isClosing();
    });
    return isAbove || dialog.isAnnouncement || PopDialogManager::instance().isAnnouncement() ? kAnnouncementOrder
                                                                                             : kDialogOrder;
}

bool DialogOwner::refreshMasks(bool isCovered) const {
    // Goes from the newest dialog to the oldest and asks the nested ones first, because they lie
    // above their owner. If A and then B are open and B is dark, B shows its mask and A hides its
    // own, so the background isn't darkened twice.
    for (auto dialog = m_dialogs.rbegin(); dialog != m_dialogs.rend(); ++dialog) {
        isCovered = ownerOf(**dialog).refreshMasks(isCovered);
        (*dialog)->showMask(!isCovered);
        isCovered |= (*dialog)->isDark();
    }
    return isCovered;
}

Dialog* DialogOwner::getDialog(std::string_view className) const {
    for (const auto& dialog : m_dialogs) {
        if (dialog->getName() == className) return dialog.get();
        // Searches in depth: the dialogs inside one dialog come before its next sibling.
        if (Dialog* nested = ownerOf(*dialog).getDialog(className)) return nested;
    }
    return nullptr;
}

Dialog* DialogOwner::getTopDialog() const { return m_dialogs.empty() ? nullptr : m_dialogs.back().get(); }

bool DialogOwner::removerDialog(Dialog& dialog) {
    // The result is false if the dialog was no longer in the list, so a second removal can be told
    // apart from the first.
    const bool wasOpen = std::erase_if(m_dialogs, [&](const auto& held) { return held.get() == &dialog; }) > 0;
    if (g_scene) g_scene->refreshMasks();
    return wasOpen;
}

DialogOwner& dialogOwnerOf(Node& node) {
    for (Node* around = &node; around; around = around->getParent()) {
        if (auto* owner = dynamic_cast<DialogOwner*>(around)) return *owner;
    }
    // Needs a current scene if neither the node nor a parent of it owns dialogs.
    return *g_scene;
}

// ---------------------------------------------------------------- scene

Scene::Scene() { setContentSize(Application::instance().visibleSize()); }
Scene::~Scene() {
    // When the old scene is destroyed, g_scene can already point to the new one, which must stay
    // set.
    if (g_scene == this) g_scene = nullptr;
}

void Scene::closeAllDialog() {
    // A copy of the list: closing the last dialog can open a delayed dialog, which must stay open.
    const auto dialogs = getAllDialogs();
    for (auto dialog = dialogs.rbegin(); dialog != dialogs.rend(); ++dialog) {
        if ((*dialog)->stays) continue;
        (*dialog)->close();
        // Calls the base function, so that resumeGame() and showNextNotice() don't run from here
        // for each dialog. If close() has already removed the dialog, nothing is left to erase.
        DialogOwner::removerDialog(**dialog);
    }
}

void Scene::leaveTopDialog() {
    if (isTouchLocked() || !isShowHeroCardFinish()) return;
    Dialog* top = nullptr;
    // Goes down the tree: at each level it picks the visible dialog with the highest order, then
    // continues among the dialogs inside it. With equal orders the later one wins. `top` ends as
    // the innermost dialog, or null if none is visible.
    for (const DialogOwner* owner = this; owner;) {
        const DialogOwner* above = nullptr;
        for (const auto& dialog : owner->getAllDialogs()) {
            if (dialog->isVisible() && (!above || dialog->getLocalZOrder() >= top->getLocalZOrder()))
                above = top = dialog.get();
        }
        owner = above;
    }
    if (!top) return onEscape();
    // A dialog that doesn't accept taps stays open, and onEscape() isn't called either.
    if (top->acceptsTaps()) top->tapClose();
}

bool Scene::removerDialog(Dialog& dialog) {
    // Stops at a dialog that has already been removed, so the game is resumed only once for each.
    if (!DialogOwner::removerDialog(dialog)) return false;
    resumeGame();
    showNextNotice();
    return true;
}

void Scene::lockTouch() { Application::instance().input().lock(); }
void Scene::unlockTouch() {
    Application::instance().input().unlock();
    EventDispatcher::instance().dispatcher(touch_unlocked);
}
bool Scene::isTouchLocked() const { return Application::instance().input().isLocked(); }

void Scene::onExit() {
    View::onExit();
    // The listener captures this scene and would otherwise be called after the scene has gone.
    Application::instance().input().removeListener(m_pathListener);
}

void Scene::fixBackgroundScreen(Node* background) {
    if (!background && m_csNode) background = find("bg");
    // Cancels the height scale: with 0.8 the background gets 1.25, and the product is 1.
    if (background) background->setScale(1 / AppCofing::heightScale);
}

void switchScene(std::function<std::shared_ptr<Node>()> factory) {
    Application::instance().switchScene([factory = std::move(factory)] {
        // This must happen before the new scene is created, because the new scene may lock touches itself.
        if (g_scene) g_scene->unlockTouch();
        auto node = factory();
        // Set only after the factory has returned, so the constructor of the new scene still finds
        // the previous one in g_scene.
        if (auto* scene = dynamic_cast<Scene*>(node.get())) g_scene = scene;
        // Some pop-ups may be waiting for this scene.
        PopDialogManager::showSoon();
        return node;
    });
}

void switchScene(std::string_view path, const nlohmann::json& argument) {
    const Registry::Entry* entry = Registry::find(path);
    if (!entry || entry->kind != Registry::Kind::Scene) return tellNotOpen(path);
    // The pointer can be kept until the switch, because entries are never removed from the
    // registry's map and a std::map doesn't move its elements.
    switchScene([entry, argument] { return entry->make(argument); });
}

void switchScene(std::string_view path) { switchScene(path, nlohmann::json()); }
