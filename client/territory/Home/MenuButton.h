#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <vector>

#include "Home/MenuBtnStore.h"
#include "Unlocks/GuideManager.h"
#include "View.h"

struct OpenLevelConfig;

// Decides when a button of an overlay shows, and where it leads, from its row in OpenLevelConfig. It is an unseen child
// of the button's node. A feature whose button needs more derives from it, registers the class as a view and names it
// in the row; what else stands there are the class's Args:
//
//   "uiclass": {"name": "EntrantBtn", "map_type": 2}
class MenuButton : public View, public MenuBtnObserver, public GuideObserver {
public:
    void setConfig(const OpenLevelConfig& row) { m_config = &row; }
    int getId() const;  // of its row
    void onEnter() override;
    // Whether lord and tutorial have come far enough, and its feature has something to show.
    bool getCurVisible() const;
    void setButtonVisible(bool visible);  // hidden from reviewers it stays hidden
    void refresh() { setButtonVisible(getCurVisible()); }
    // It would show, were it not folded away.
    bool isOffered() const { return m_isOffered; }
    void setFolded(bool folded);
    // Seconds until it ends. Where there is no room for all, what ends first goes before what stays.
    virtual int64_t getLeftTime() const { return kStays; }
    static constexpr int64_t kStays = std::numeric_limits<int64_t>::max();
    Node& button() const { return *getParent(); }

    // A new feature: its button comes from the middle of the screen, after `wait` seconds.
    void newBtnAnimation(float wait = 0, std::function<void()> done = nullptr);
    // Boxes of these levels appear in the middle of the screen and fly into the button, one after another.
    void playSequenceAnimation(std::vector<int> boxes, float factor = 1, std::function<void()> done = nullptr);
    bool isPlaying() const { return m_isPlaying; }  // taps wait for the end of it

    void onRedDotChange(const std::string& name, std::optional<bool> value) override;
    void onGuideNextStep(int entry) override;

protected:
    virtual void initTouchEvent();
    virtual void addCustomListener() {}  // not while it is hidden from reviewers
    virtual std::optional<bool> getDefaultVisible() const;
    // Despite its name: whether the button is seen at all. Without a value, as usual.
    virtual std::optional<bool> getRedDotValue() const;
    // Shows or hides the button as its feature says. Without a word from it: as usual.
    void onRefreshRedDot(std::optional<bool> value);
    // For what a derived button hears: runs it once lord and tutorial have come far enough.
    void refreshByEventHandler(const std::function<void()>& handler);

private:
    bool isAuditHidden() const;
    bool isGuided() const;  // the tutorial has reached it, or is over
    bool isOpen() const;

    const OpenLevelConfig* m_config = nullptr;
    bool m_isPlaying = false, m_isOffered = true, m_isFolded = false;
};

// The buttons of one overlay that the table names, in its order. One for which the layout has no place joins the first
// nameless Row or Grid of its group, or the last if it has a layout of its own.
class MenuBtnHelper {
public:
    explicit MenuBtnHelper(Node& layout);
    ~MenuBtnHelper();
    MenuBtnHelper(const MenuBtnHelper&) = delete;
    MenuBtnHelper& operator=(const MenuBtnHelper&) = delete;

    // Buttons that are new since the last time come in one after another, once nothing lies over them.
    void refresh();
    // On the overlay that was made last, if there is one.
    static void forceOpen(int id);
    static MenuButton* getButtonByName(const std::string& name);

private:
    void bringNew();

    std::map<std::string, MenuButton*> m_buttons;
    std::vector<MenuButton*> m_new;
    inline static MenuBtnHelper* s_instance = nullptr;
};
