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
    // By module path, for tables, queues and the tutorial. Without such a dialog the player is told that the feature is
    // not open yet.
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
    int orderOf(const Dialog& dialog);  // for one that opens now
    // Only the topmost dialog darkens what lies below. True when one of these does.
    bool refreshMasks(bool isCovered = false) const;
    std::vector<std::shared_ptr<Dialog>> m_dialogs;
};

// Who lies above whom among a scene's children. Maps, battles and their overlays lie below the dialogs.
enum SceneOrder {
    kDialogOrder = 3,
    kAnnouncementOrder = 998,
    kRewardOrder = 999,
    kVoiceOrder = 1000,
    kQuestionOrder = 1001,
    kWaitOrder = 99999,
    kTipOrder = 100000
};

// The nearest dialog around a view, else the scene. What calls back into the view is opened there: it can't outlive it.
DialogOwner& dialogOwnerOf(Node& node);

enum class SceneType {
    kNone = 0,
    kHomeScene = 1,
    kWorldScene = 2,
    kLoadingScene = 3,
    kLegionScene = 4,
    kResueScene = 5,
};

// The touch is free again, whoever freed it.
inline constexpr Event<> touch_unlocked{"touch_unlocked"};

struct HeroCard {
    int heroId = 0;
    bool isGot = false;  // owned already: the card turns into pieces
};

// What a press-and-hold tip shows.
struct HelpTip {
    std::string text;
    Node* node = nullptr;  // beside which; by default the node that is held
    // Opens another dialog beside the node, in place of the text.
    std::function<Dialog*(std::weak_ptr<Node> node)> open;
};

// Views of features that the scene base shows for everybody. The feature adds them at its start.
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
    // Makes the voice-recording sign, or changes the one that is there.
    std::function<std::shared_ptr<Node>(std::shared_ptr<Node> sign, int state)> voiceState;
};

// Base of every scene, and the road from every feature to the screen: dialogs, tips, rewards, errors.
class Scene : public View, public DialogOwner {
public:
    Scene();
    ~Scene() override;

    SceneType getType() const { return m_type; }
    void setType(SceneType type) { m_type = type; }

    // While it builds itself behind its cover, pop-ups wait.
    virtual bool isLoading() const { return false; }
    // Called after a dialog has opened, and by the error hook; and after one has closed.
    virtual void pauseGame() {}
    virtual void resumeGame() {}

    void closeAllDialog();
    // The key Escape: as if the × of the dialog that lies over all others were tapped.
    void leaveTopDialog();
    virtual void onEscape() {}  // while no dialog is open
    bool removerDialog(Dialog& dialog) override;

    // --- what the player is told
    // What answers a tap: a short text that rises to the middle. One a second: what comes sooner is dropped.
    Node* showTips(const std::string& text);
    void showTipByKey(std::string_view key);  // the player's text of that name
    // What comes unasked, or counts a gain: at the lower edge, where it covers nothing, several at once.
    Node* showMoneyTips(const std::string& text, const std::string& colorId = {}, float delayFactor = 1);
    // One or two rewards fly out, after those that still do; more open a panel.
    void showReward(const RewardList& rewards);
    // What flies out, still unseen, for those who let it fly in their own way.
    Node& addRewardTip(const RewardItem& reward, int order);
    // What opens lies above those that still fly, also where it opens from another dialog.
    void coverRewards();
    // Cards of new heroes, one after another.
    void showCard(const std::vector<HeroCard>& heroes);
    bool isShowHeroCardFinish() const { return m_cards.empty(); }
    // Draws switch it off while they play: it holds back hero cards, changes of currencies and items, and the
    // expedition's rewards.
    void setIsEnableShowTips(bool enable);
    bool isEnableShowTips() const { return m_tipsEnabled; }
    // The one place where a failure becomes something that the player sees.
    virtual void handleErrorCode(const ErrorCode& errorCode, const ErrorOptions& options = {});
    // A tip while a finger rests on the node. `getInfo` may have none.
    static void handleHelpTips(Node& node, std::function<std::optional<HelpTip>()> getInfo);
    // Scrolling notices, one at a time; higher priorities first. They outlive the scene.
    void addNoticeBoard(const std::string& text, int priority = 0, int style = 0);
    void showVoiceState(int state);  // 0: none

    // --- dialogs to open when the player is back on a scene
    struct DelayDialog {
        std::string name;  // of its class; one of each waits
        std::function<void(Scene&)> open;
        std::string scene;  // on this one only; elsewhere it is dropped
    };
    template <class D>
    static void addDelayDialog(typename D::Args arguments = {}, std::string scene = {}) {
        addDelayDialog(
            {Registry::nameOf(typeid(D)), [arguments](Scene& s) { s.openDialog<D>(arguments); }, std::move(scene)});
    }
    static void addDelayDialog(const std::string& path, const nlohmann::json& argument, std::string scene = {});
    static void addDelayDialog(DelayDialog dialog);
    void checkDelayDialog();  // opens the first that waits

    // While locked no touch reaches the game. A flag, not a counter.
    void lockTouch();
    void unlockTouch();
    bool isTouchLocked() const;

    // The path of the touched node, as tables name it, on screen and in the clipboard, and below it the file that its
    // screen is written in; null without one. The listener shows them at every touch, in debug builds.
    Node* getNodePathByPoint(Vec point);
    void addGetNodePathListener();
    bool removeGetNodePathListener();  // false when there was none

    // Fits a background picture of the reference size to the screen's height.
    void fixBackgroundScreen(Node* background = nullptr);

    void onExit() override;
    static SceneViews& views();
    // What lasts longer than a scene: delayed dialogs and notices. A restart forgets them.
    static void clearShared();

protected:
    View& ownerNode() override { return *this; }
    void onDialogOpened() override { pauseGame(); }

private:
    // During a great moment it is told afterwards.
    static bool waits(std::function<void(Scene&)> tell);
    std::shared_ptr<Node> makeTip(const std::string& text, const std::string& colorId);
    void showNextReward();
    void showNextCard();
    void showNextNotice();

    SceneType m_type = SceneType::kNone;
    bool m_tipsEnabled = true, m_tipShowing = false, m_rewardShowing = false;
    std::vector<std::weak_ptr<Node>> m_rewardTips;  // some may be gone; those that wait for their turn are hidden
    std::vector<HeroCard> m_cards;
    std::weak_ptr<Node> m_notice, m_voice, m_pathLabel;
    int m_pathListener = 0;
};

// The running scene; null only before the first one and while the client restarts.
extern Scene* g_scene;

// Buttons and tables name features that are still to come: the player is told that this one is not open yet.
void tellNotOpen(std::string_view path);

// The running scene leaves, then the new one is made and entered, between frames. Switching to the running scene builds
// it anew.
void switchScene(std::function<std::shared_ptr<Node>()> factory);
template <class S>
void switchScene(typename S::Args arguments = {}) {
    switchScene([arguments = std::move(arguments)] { return std::shared_ptr<Node>(createWith<S>(arguments)); });
}
// By module path; for a scene that is still to come see openDialog().
void switchScene(std::string_view path, const nlohmann::json& argument);
void switchScene(std::string_view path);
