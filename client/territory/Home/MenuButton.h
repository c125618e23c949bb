#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <vector>

#include "Home/MenuBtnStore.h"
#include "Unlocks/GuideManager.h"
#include "View.h"

struct OpenLevelConfig;

// Decides whether a button of the home screen or a map is visible and what it opens, according to its row in
// OpenLevelConfig. The object is an invisible child of the button's node. If a button needs more, its feature derives a
// class, registers it as a view and names it in the row. Further values there are the Args of the class:
//
//   "uiclass": {"name": "EntrantBtn", "map_type": 2}
class MenuButton : public View, public MenuBtnObserver, public GuideObserver {
public:
    void setConfig(const OpenLevelConfig& row) { m_config = &row; }
    int getId() const;  // id of the row in OpenLevelConfig
    void onEnter() override;
    // True if the tutorial or the lord's level has unlocked the button. In the second case, some features hide their
    // button while they have nothing to show.
    bool getCurVisible() const;
    void setButtonVisible(bool visible);  // during a store's review of the app, some buttons stay hidden
    void refresh() { setButtonVisible(getCurVisible()); }
    // True if the button is visible, or would be if it weren't in a closed drawer.
    bool isOffered() const { return m_isOffered; }
    void setFolded(bool folded);
    // Returns the seconds until the activity ends, or kStays if it doesn't end. If there isn't enough space, buttons
    // that return 0 are preferred, then those with a red dot, and then those with lower values.
    virtual int64_t getLeftTime() const { return kStays; }
    static constexpr int64_t kStays = std::numeric_limits<int64_t>::max();
    Node& button() const { return *getParent(); }

    // Shows that a feature is new: after `wait` seconds, the button's icon appears in the middle of the screen and
    // flies to its place.
    void newBtnAnimation(float wait = 0, std::function<void()> done = nullptr);
    // Shows war boxes of these qualities one after another. Each box appears in the middle of the screen and flies into
    // the button.
    void playSequenceAnimation(std::vector<int> boxes, float factor = 1, std::function<void()> done = nullptr);
    bool isPlaying() const { return m_isPlaying; }  // taps are ignored during the animation

    void onRedDotChange(const std::string& name, std::optional<bool> value) override;
    void onGuideNextStep(int entry) override;

protected:
    virtual void initTap();
    virtual void addCustomListener() {}  // not called while a store's review hides the button
    virtual std::optional<bool> getDefaultVisible() const;
    // Despite its name, this function says whether the feature wants to show its button. Without a value,
    // getDefaultVisible() decides.
    virtual std::optional<bool> getRedDotValue() const;
    // Shows or hides the button. Without a value, getDefaultVisible() decides. A button that is locked or has no
    // default stays as it is.
    void onRefreshRedDot(std::optional<bool> value);
    // For the event handlers of derived classes: runs the handler only if the button is unlocked and its row has a
    // `reddot`.
    void refreshByEventHandler(const std::function<void()>& handler);

private:
    bool isAuditHidden() const;
    bool isGuided() const;  // the tutorial has reached the button or is over; false without a guide_id
    bool isOpen() const;

    const OpenLevelConfig* m_config = nullptr;
    bool m_isPlaying = false, m_isOffered = true, m_isFolded = false;
};

// Creates the buttons of a screen from OpenLevelConfig, by group and priority. On the home screen, a button without a
// node in the layout is added to the first unnamed Flow of its group, for example a Row, or to the last one if the
// button has a layout of its own. Other screens leave it out.
class MenuBtnHelper {
public:
    explicit MenuBtnHelper(Node& layout);
    ~MenuBtnHelper();
    MenuBtnHelper(const MenuBtnHelper&) = delete;
    MenuBtnHelper& operator=(const MenuBtnHelper&) = delete;

    // Updates which buttons are visible. New buttons fly in one after another, when no dialog is open.
    void refresh();
    // Both functions use the buttons of the screen that was created last. getButtonByName() returns null if there is no
    // such button.
    static void forceOpen(int id);
    static MenuButton* getButtonByName(const std::string& name);

private:
    void bringNew();

    std::map<std::string, MenuButton*> m_buttons;
    std::vector<MenuButton*> m_new;
    inline static MenuBtnHelper* s_instance = nullptr;
};
