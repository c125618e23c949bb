#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Scene.h"
#include "TabView.h"

class Dialog;

// Events of every dialog, which the tutorial and the red dots watch.
inline constexpr Event<std::string> add_dialog{"add_dialog"};  // the owner's class name
inline constexpr Event<Dialog*> dialog_open{"dialog_open"};
inline constexpr Event<Dialog*> dialog_close{"dialog_close"};

// Base of every panel: a dark mask that blocks what lies below, sounds, an opening and a closing animation. It lives on
// a clock of its own, so it also opens over a battle that is paused.
//
//   class ConfirmPanel : public Dialog {
//   public:
//       struct Args { std::string text; std::function<void()> okHandler; FIELDS(text); };
//       explicit ConfirmPanel(Args args) : m_args(std::move(args)) { fileName = "UI/ConfirmPanel"; }
//   protected:
//       void initNode() override;                               // need("ok").onTap(...); observe(...); refresh();
//   };
//   REGISTER_DIALOG(ConfirmPanel, "UI.ConfirmPanel");           // in the .cpp
//   g_scene->openDialog<ConfirmPanel>({.text = "...", .okHandler = [this] { sell(); }});
//
// One that nobody opens by its class, only by its path, needs no header: it is one .cpp that reads from top to bottom.
class Dialog : public TabView, public DialogOwner {
public:
    Dialog();
    ~Dialog() override;
    void init() override;
    void onExit() override;

    // Closes the dialogs on this one first, from the top, then itself.
    void close();
    bool isOpen() const { return m_isOpen; }
    bool isClosing() const { return m_isClosing; }
    // A moment after it came up: the second of two quick taps on what opened it is not meant for it.
    bool acceptsTaps() const;
    // Does what a tap on its × does or, where none is shown, one beside the frame.
    void tapClose();
    void addOpenCallBack(std::function<void()> callback) { m_openCallbacks.push_back(std::move(callback)); }
    void addCloseCallback(std::function<void(Dialog&)> callback) { m_closeCallbacks.push_back(std::move(callback)); }

    // What the class sets in its constructor.
    std::string fileName;  // its layout, loaded before initNode(); a tap on the child `close` closes the dialog
    std::string openSound = "Open_Ui.mp3", closeSound = "Close_Ui.mp3";
    std::string openAnimation, closeAnimation;  // timelines of the layout; without one the theme's motion
    float maskOpacity = 180;
    bool noMask = false;
    bool isQuickExit = false;     // a tap beside the frame closes it
    bool isMultDialog = false;    // several of the class may be open
    bool isAnnouncement = false;  // has the screen to itself: what comes by itself waits, see PopDialogManager
    bool isAboveAll = false;      // a question or a call that covers whatever the scene shows
    bool stays = false;           // neither another scene nor closeAllDialog() takes it away: only a new start leads on

protected:
    // Run once when the dialog is made, in this order. initNode() also observes and asks for what the dialog shows;
    // initListener() does so in a base whose dialogs have nodes of their own. One that may find nothing to show closes
    // in onEnter().
    virtual void initData() {}
    virtual void initNode() {}
    virtual void initListener() {}
    // Runs when the dialog has opened.
    virtual void initTouchEvent() {}
    virtual void onTouchMask(const Touch&) {}
    // What the key Escape asks before it taps a × that leaves more than the dialog. Empty: nothing.
    virtual std::string getLeaveQuestion() const { return {}; }
    virtual Rect getQuickRect() const;  // on the screen
    virtual void onOpen();
    virtual void runOpenAnimation();   // ends with onOpen()
    virtual void runCloseAnimation();  // ends with the removal

    View& ownerNode() override { return *this; }

private:
    friend class DialogOwner;
    void open(float delayTime);
    void onClose();
    void onTapMask(const Touch& touch);
    void setGuarded(bool guarded);
    bool isDark() const { return m_mask && maskOpacity > 0 && isVisible(); }
    void showMask(bool shown);
    void fadeMask();

    Node* m_mask = nullptr;
    // Lies over everything and runs the dialog's own motion, which no stopAllActions() of its class ends.
    std::shared_ptr<Node> m_guard;
    DialogOwner* m_owner = nullptr;
    bool m_isOpen = false, m_isClosing = false, m_showsMask = true;
    std::vector<std::function<void()>> m_openCallbacks;
    std::vector<std::function<void(Dialog&)>> m_closeCallbacks;
};
