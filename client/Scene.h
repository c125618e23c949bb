#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "Registry.h"
#include "View.h"

class Dialog;

// Where dialogs are opened: the scene, or a dialog that then owns them.
class DialogOwner {
public:
    // Opens a dialog over this one. An open dialog of the same class closes, unless the class allows several.
    template <class D>
    D& openDialog(typename D::Args arguments = {}) {
        float delayTime = 0;
        if constexpr (requires { arguments.delayTime; }) delayTime = arguments.delayTime;
        auto dialog = createWith<D>(std::move(arguments));
        D& opened = *dialog;
        addDialog(std::move(dialog), delayTime);
        return opened;
    }
    // By module path, for tables, queues and the tutorial; null when there is no such dialog.
    Dialog* openDialog(std::string_view path, const nlohmann::json& argument);
    Dialog* openDialog(std::string_view path);

    // The first open dialog of a class, by the class's name, nested ones included.
    Dialog* getDialog(std::string_view className) const;
    template <class D>
    D* getDialog() const {
        for (const auto& dialog : m_dialogs) {
            if (D* found = dynamic_cast<D*>(dialog.get())) return found;
            if (D* found = ownerOf(*dialog).template getDialog<D>()) return found;
        }
        return nullptr;
    }
    Dialog* getTopDialog() const;
    const std::vector<std::shared_ptr<Dialog>>& getAllDialogs() const { return m_dialogs; }
    // A dialog that closes takes itself off the list.
    virtual bool removerDialog(Dialog& dialog);

protected:
    ~DialogOwner() = default;
    virtual View& ownerNode() = 0;
    virtual void onDialogOpened() {}
    void addDialog(std::shared_ptr<Dialog> dialog, float delayTime);

private:
    static const DialogOwner& ownerOf(const Dialog& dialog);
    std::vector<std::shared_ptr<Dialog>> m_dialogs;
};

enum class SceneType {
    kNone = 0,
    kHomeScene = 1,
    kWorldScene = 2,
    kLoadingScene = 3,
    kLegionScene = 4,
    kResueScene = 5,
};

// Base of every scene, and the road from every feature to the screen: dialogs, tips, rewards, errors.
class Scene : public View, public DialogOwner {
public:
    Scene();
    ~Scene() override;

    SceneType getType() const { return m_type; }
    void setType(SceneType type) { m_type = type; }

    // Called after a dialog has opened, and by the error hook; and after one has closed.
    virtual void pauseGame() {}
    virtual void resumeGame() {}

    void closeAllDialog();
    bool removerDialog(Dialog& dialog) override;

    // While locked no touch reaches the game. A flag, not a counter.
    void lockTouch();
    void unlockTouch();
    bool isTouchLocked() const;

protected:
    View& ownerNode() override { return *this; }
    void onDialogOpened() override { pauseGame(); }

private:
    SceneType m_type = SceneType::kNone;
};

// The running scene; null only before the first one and while the client restarts.
extern Scene* g_scene;

// The scene is made and entered between frames. Switching to the running scene builds it anew.
void switchScene(std::function<std::shared_ptr<Node>()> factory);
template <class S>
void switchScene(typename S::Args arguments = {}) {
    switchScene([arguments = std::move(arguments)] { return std::shared_ptr<Node>(createWith<S>(arguments)); });
}
void switchScene(std::string_view path, const nlohmann::json& argument);
void switchScene(std::string_view path);
