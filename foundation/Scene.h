#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "ErrorCode.h"
#include "Registry.h"
#include "RewardItem.h"
#include "View.h"

class Dialog;

// Base class of everything on which a dialog can open: the scene, or another dialog. A dialog closes together with the
// dialog on which it was opened.
class DialogOwner {
public:
    // Opens a dialog on top of this scene or dialog. If a dialog of the same class is already open here, it closes,
    // unless the class sets `isMultDialog`.
    template <class D>
    D& openDialog(typename D::Args arguments = {}) {
        float delayTime = 0;
        if constexpr (requires { arguments.delayTime; }) delayTime = arguments.delayTime;
        auto dialog = createWith<D>(std::move(arguments));
        D& opened = *dialog;
        addDialog(std::move(dialog), delayTime);
        return opened;
    }
    // Opens a dialog by its module path, for example for tables and pop-ups. If there is no such dialog, the function
    // returns null and the player sees a tip that the feature isn't open yet.
    Dialog* openDialog(std::string_view path, const nlohmann::json& argument);
    Dialog* openDialog(std::string_view path);

    // Returns the first open dialog of this class, or null. The search includes dialogs that were opened from other
    // dialogs.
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
    // Called when a dialog closes. Removes it from the list of open dialogs. Returns false if it wasn't in the list.
    virtual bool removerDialog(Dialog& dialog);

protected:
    ~DialogOwner() = default;
    virtual View& ownerNode() = 0;
    virtual void onDialogOpened() {}
    void addDialog(std::shared_ptr<Dialog> dialog, float delayTime);

private:
    static const DialogOwner& ownerOf(const Dialog& dialog);
    // Returns the SceneOrder of a dialog that opens now.
    int orderOf(const Dialog& dialog);
    // Shows the topmost dark mask of the open dialogs and hides the others. If `isCovered` is true, a dialog above them
    // already has a dark mask, and all are hidden. Returns true if a dark mask is visible.
    bool refreshMasks(bool isCovered = false) const;
    std::vector<std::shared_ptr<Dialog>> m_dialogs;
};

// The drawing order of a scene's children: higher values are drawn above lower ones. Maps, battles and their overlays
// are below the dialogs.
enum SceneOrder {
    kDialogOrder = 3,
    kAnnouncementOrder = 998,
    kRewardOrder = 999,
    kVoiceOrder = 1000,
    kQuestionOrder = 1001,
    kWaitOrder = 99999,
    kTipOrder = 100000
};

// Returns the dialog that contains the node, or the running scene. If a new dialog calls functions of a view, open it
// on the owner of this view. Then it closes together with the dialog that contains the view.
DialogOwner& dialogOwnerOf(Node& node);

enum class SceneType {
    kNone = 0,
    kHomeScene = 1,
    kWorldScene = 2,
    kLoadingScene = 3,
    kLegionScene = 4,
    kResueScene = 5,
};

// Sent by Scene::unlockTouch().
inline constexpr Event<> touch_unlocked{"touch_unlocked"};

struct HeroCard {
    int heroId = 0;
    bool isGot = false;  // the player already has this hero: the card becomes fragments
};

// The content of a tip for Scene::handleHelpTips().
struct HelpTip {
    std::string text;
    Node* node = nullptr;  // the tip appears beside this node; null: beside the touched node
    // Opens another dialog beside the node instead of showing the text.
    std::function<Dialog*(std::weak_ptr<Node> node)> open;
};

// Functions that create views for the scene. The features set them when the program starts, because foundation/ can't
// use client/.
struct SceneViews {
    using Finished = std::function<void()>;
    struct ItemCell {
        std::shared_ptr<Node> cell;
        std::string name;
        int quality = 0;
    };
    std::function<ItemCell(int itemId)> itemCell;
    std::function<std::shared_ptr<Node>(const HeroCard&, Finished)> heroCard;
    std::function<std::shared_ptr<Node>(const std::string& text, int style, Finished)> noticeBoard;
    // Returns the sign for voice recording: the existing one with the new state, or a new one if `sign` is null.
    std::function<std::shared_ptr<Node>(std::shared_ptr<Node> sign, int state)> voiceState;
};

// Base class of all scenes. Features use the running scene, g_scene, to open dialogs and to show tips, rewards and
// errors.
class Scene : public View, public DialogOwner {
public:
    Scene();
    ~Scene() override;

    SceneType getType() const { return m_type; }
    void setType(SceneType type) { m_type = type; }

    // True while the scene is loading. Pop-ups wait until this has finished.
    virtual bool isLoading() const { return false; }
    // pauseGame() is called when a dialog opens on the scene and when an error has been logged, resumeGame() when a
    // dialog of the scene closes. Dialogs that open on another dialog don't count.
    virtual void pauseGame() {}
    virtual void resumeGame() {}

    void closeAllDialog();
    // Called for the key Escape. Leaves the topmost dialog, see Dialog::tapClose().
    void leaveTopDialog();
    virtual void onEscape() {}  // called for Escape if no dialog is open
    bool removerDialog(Dialog& dialog) override;

    // --- tips, rewards and errors
    // Shows a short text that rises towards the middle of the screen, for example as the answer to a tap. The new tip
    // is dropped if the last one is less than a second old, or if a tip with the same text is still visible.
    Node* showTips(const std::string& text);
    void showTipByKey(std::string_view key);  // shows the text with this key
    // Shows a message at the lower edge of the screen, where it covers little, for example an amount that the player
    // has gained. Several messages can be visible at once.
    Node* showMoneyTips(const std::string& text, const std::string& colorId = {}, float delayFactor = 1);
    // Shows one or two rewards as flying pictures, one after another. More rewards open a panel.
    void showReward(const RewardList& rewards);
    // Adds the tip of a reward to the scene. It is invisible until the caller animates it.
    Node& addRewardTip(const RewardItem& reward, int order);
    // Moves flying rewards below the dialogs. Called when a dialog with a mask opens.
    void coverRewards();
    // Shows the cards of heroes that the player has received, one after another.
    void showCard(const std::vector<HeroCard>& heroes);
    bool isShowHeroCardFinish() const { return m_cards.empty(); }
    // Call this function with false while an animation runs, for example of a draw, so that nothing reveals its result.
    // Meanwhile, rewards and pop-ups wait, while hero cards and the messages of showMoneyTips() are dropped. The tips
    // of showTips() still appear.
    void setIsEnableShowTips(bool enable);
    bool isEnableShowTips() const { return m_tipsEnabled; }
    // Tells the player about an error: shows its text, or calls the function that ErrorFlows has for the code.
    virtual void handleErrorCode(const ErrorCode& errorCode, const ErrorOptions& options = {});
    // Shows a tip while a finger presses the node or the mouse rests on it. `getInfo` can return nothing if there is no
    // tip.
    static void handleHelpTips(Node& node, std::function<std::optional<HelpTip>()> getInfo);
    // Adds a notice that scrolls across the screen. Notices are shown one at a time, those with the highest priority
    // first. Waiting notices remain when the scene changes.
    void addNoticeBoard(const std::string& text, int priority = 0, int style = 0);
    void showVoiceState(int state);  // shows the sign for voice recording; 0 hides it

    // --- dialogs that wait for the home screen or the world map
    struct DelayDialog {
        std::string name;  // usually the class name of the dialog; a second entry with this name is dropped
        std::function<void(Scene&)> open;
        std::string scene;  // if set, the dialog opens only on this scene and is dropped on another
    };
    template <class D>
    static void addDelayDialog(typename D::Args arguments = {}, std::string scene = {}) {
        addDelayDialog(
            {Registry::nameOf(typeid(D)), [arguments](Scene& s) { s.openDialog<D>(arguments); }, std::move(scene)});
    }
    static void addDelayDialog(const std::string& path, const nlohmann::json& argument, std::string scene = {});
    static void addDelayDialog(DelayDialog dialog);
    static bool hasDelayDialog();
    void checkDelayDialog();  // opens the first waiting DelayDialog

    // While touches are locked, the game ignores them. Locks aren't counted: a single unlockTouch() ends them all.
    void lockTouch();
    void unlockTouch();
    bool isTouchLocked() const;

    // Shows the path of the touched node, as roads write it, the class of its view, and the source and layout files of
    // its screen. Also copies the path to the clipboard. Returns the label, or null if there is no node. If the setting
    // isDebug is on, the key F1 adds a listener that does this for each touch, or removes it.
    Node* getNodePathByPoint(Vec point);
    void addGetNodePathListener();
    bool removeGetNodePathListener();  // returns false if there was no listener

    // Scales a background picture of the size AppCofing::screenSize to the height of the screen. Without an argument,
    // the function scales the node "bg".
    void fixBackgroundScreen(Node* background = nullptr);

    void onExit() override;
    static SceneViews& views();
    // Deletes what the scenes share: dialogs and notices that wait, and the ErrorFlows. Called before a restart and at
    // the end of the client.
    static void clearShared();

protected:
    View& ownerNode() override { return *this; }
    void onDialogOpened() override { pauseGame(); }

private:
    // During an announcement, returns true and calls `tell` afterwards, see PopDialogManager::postpone().
    static bool waits(std::function<void(Scene&)> tell);
    std::shared_ptr<Node> makeTip(const std::string& text, const std::string& colorId);
    void showNextReward();
    void showNextCard();
    void showNextNotice();

    SceneType m_type = SceneType::kNone;
    bool m_tipsEnabled = true, m_tipShowing = false, m_rewardShowing = false;
    // Includes tips that no longer exist. Tips that wait for their turn are invisible.
    std::vector<std::weak_ptr<Node>> m_rewardTips;
    std::vector<HeroCard> m_cards;
    std::weak_ptr<Node> m_notice, m_voice, m_pathLabel;
    int m_pathListener = 0;
};

// The running scene. It is null before the first scene and during a restart.
extern Scene* g_scene;

// Shows a tip that the feature isn't open yet. Called for a dialog, scene or page that doesn't exist yet, because
// buttons and tables can already name it.
void tellNotOpen(std::string_view path);

// Replaces the running scene at the end of the frame, also if the new scene has the same class.
void switchScene(std::function<std::shared_ptr<Node>()> factory);
template <class S>
void switchScene(typename S::Args arguments = {}) {
    switchScene([arguments = std::move(arguments)] { return std::shared_ptr<Node>(createWith<S>(arguments)); });
}
// Opens a scene by its module path. If there is no such scene, the player sees a tip that the feature isn't open yet.
void switchScene(std::string_view path, const nlohmann::json& argument);
void switchScene(std::string_view path);
