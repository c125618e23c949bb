#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Scene.h"
#include "TabView.h"

class Dialog;

// Events of all dialogs, for example for the red dots.
inline constexpr Event<std::string> add_dialog{"add_dialog"};  // class name of the scene or dialog on which it opens
inline constexpr Event<Dialog*> dialog_open{"dialog_open"};
inline constexpr Event<Dialog*> dialog_close{"dialog_close"};

// Base class of all dialogs. A dialog has a layout, sounds, and animations for opening and closing. A dark mask blocks
// touches on everything below. Dialogs have their own clock, so they can also open while a battle is paused.
//
//   class ConfirmPanel : public Dialog {
//   public:
//       struct Args { std::string text; std::function<void()> okHandler; FIELDS(text); };
//       explicit ConfirmPanel(Args args) : m_args(std::move(args)) { fileName = "UI/ConfirmPanel"; }
//   protected:
//       void initNode() override;                               // need("ok").onTap(...); observe(...); refresh();
//   };
//   REGISTER_DIALOG(ConfirmPanel, "UI.ConfirmPanel");           // in the .cpp file
//   g_scene->openDialog<ConfirmPanel>({.text = "...", .okHandler = [this] { sell(); }});
//
// A dialog that is opened only by its module path needs no header: the whole class can be in the .cpp file.
class Dialog : public TabView, public DialogOwner {
public:
    Dialog();
    ~Dialog() override;
    void init() override;
    void onExit() override;
    void setContentSize(Size size) override;

    // Closes the dialogs that were opened from this one, the top one first, and then this dialog.
    void close();
    bool isOpen() const { return m_isOpen; }
    bool isClosing() const { return m_isClosing; }
    // False while the dialog fades in.
    bool hasAppeared() const { return getOpacity() == 255 && (!m_csNode || m_csNode->getOpacity() == 255); }
    // False for a moment after this dialog or another one has opened, see ClickGuard.
    bool acceptsTaps() const;
    // Called for the key Escape. Taps what closes the dialog, for example the ×. If a menu or a drawer is open in the
    // dialog, only this menu or drawer is closed.
    void tapClose();
    void addOpenCallBack(std::function<void()> callback) { m_openCallbacks.push_back(std::move(callback)); }
    void addCloseCallback(std::function<void(Dialog&)> callback) { m_closeCallbacks.push_back(std::move(callback)); }

    // The constructor of a derived class can set the following fields. `fileName` is the layout, which is loaded before
    // initNode(). A tap on its child `close` closes the dialog.
    std::string fileName;
    std::string openSound = "Open_Ui.mp3", closeSound = "Close_Ui.mp3";
    std::string openAnimation, closeAnimation;  // names of animations in the layout; empty: the usual ones
    float maskOpacity = 180;
    bool noMask = false;
    bool isQuickExit = false;     // a tap outside the frame closes the dialog
    bool isMultDialog = false;    // several dialogs of this class can be open
    bool isAnnouncement = false;  // fills the screen; pop-ups and tips wait, see PopDialogManager
    bool isAboveAll = false;      // is drawn above other dialogs, for example a question
    bool isQuestion = false;      // closes at midnight, and with the dialog below it, which has asked it
    bool isBesideNode = false;    // is beside a certain node, and closes when the size of the screen changes
    bool stays = false;           // prevents a change of the scene; closeAllDialog() doesn't close the dialog

protected:
    // These functions run once, in this order, when the dialog is created. initNode() fills the nodes, observes
    // managers and requests data. A class can also observe managers in initListener(), for example if its derived
    // classes override initNode(). If there may be nothing to show, override onEnter() and close the dialog there.
    virtual void initNode() {}
    virtual void initListener() {}
    // Called when the player taps the dark mask, or presses Escape in a dialog without a ×.
    virtual void onTouchMask(const Touch&) {}
    // The question that Escape asks before it closes the dialog, if the × also leaves a team, for example. Empty: no
    // question.
    virtual std::string getLeaveQuestion() const { return {}; }
    virtual Rect getQuickRect() const;  // the frame for isQuickExit, in screen coordinates
    virtual void onOpen();
    virtual void runOpenAnimation();   // must call onOpen()
    virtual void runCloseAnimation();  // must remove the dialog at its end
    // For a button such as "OK" below a reward, which only closes the dialog: quick clicks on it do no harm.
    void closeWith(std::string_view button);

    View& ownerNode() override { return *this; }

private:
    friend class DialogOwner;
    void open(float delayTime);
    void closeQuestion() const;
    void onClose();
    void onTapMask(const Touch& touch);
    float getFittingScale() const;
    bool isDark() const { return m_mask && maskOpacity > 0 && isVisible(); }
    void showMask(bool shown);
    void fadeMask();

    Node* m_mask = nullptr;
    // The animations of the dialog itself run on this node, so that stopAllActions() in a derived class doesn't stop
    // them.
    std::shared_ptr<Node> m_animator;
    DialogOwner* m_owner = nullptr;
    Size m_layoutSize;  // as in the file; the content can change the size of the layout
    bool m_isOpen = false, m_isClosing = false, m_showsMask = true;
    std::vector<std::function<void()>> m_openCallbacks;
    std::vector<std::function<void(Dialog&)>> m_closeCallbacks;
};
