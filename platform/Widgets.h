#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/Input.h"
#include "platform/Label.h"
#include "platform/Node.h"
#include "platform/Theme.h"

class Flow;
class Sprite;

// A button with a text. A disabled button is grey, but it still receives taps, so that it can show the reason.
class Button : public Node {
public:
    enum class Kind {
        Primary,  // for the most important action
        Secondary,
        Quiet  // for less important actions
    };
    explicit Button(std::string text = {}, Kind kind = Kind::Secondary, Size size = {180, 52});

    void setString(const std::string& text);
    const std::string& getString() const { return m_label->getString(); }
    void setKind(Kind kind);
    Kind getKind() const { return m_kind; }
    void setEnabledLook(bool enabled);
    // For a button whose price is shown beside it. With false, the button is grey, because the player can't pay.
    void setPayable(bool payable);
    bool looksEnabled() const { return m_enabled && m_payable; }
    // Shows a price after the text: an icon and an amount. Null as the icon removes the price.
    void setPrice(std::shared_ptr<Texture> icon, const std::string& amount = {});
    void setContentSize(Size size) override;
    // Players click quickly through rewards, and a wrong click there does no harm. So buttons whose caption begins with
    // this text (领取) aren't careful, unless they have a price.
    static void setClaimCaption(std::string caption);
    bool isCareful() const override;
    bool countsEachClick() const override;

private:
    bool hasPrice() const;
    void refresh();
    Kind m_kind;
    bool m_enabled = true, m_payable = true;
    std::shared_ptr<ThemeBox> m_box;
    std::shared_ptr<Flow> m_face;  // contains text, icon and amount
    std::shared_ptr<Label> m_label, m_amount;
    std::shared_ptr<Sprite> m_icon;
};

// The top of a panel. It contains the Label `title`.
class TitleBar : public ThemeBox {
public:
    explicit TitleBar(std::string text = {}, bool isCentered = false);
    void setContentSize(Size size) override;

private:
    std::shared_ptr<Node> m_middle;  // a centred title with a lozenge at each side
};

// A tab. Its child `light` is visible while the tab is selected, `normal` while it isn't.
class TabButton : public Node {
public:
    enum class Kind {
        Top,
        Side,
        Segment  // one of several short choices side by side
    };
    explicit TabButton(std::string text = {}, Kind kind = Kind::Top, Size size = {});
    void setString(const std::string& text);
    void setLight(bool light);
    void setLocked(bool locked);  // shows a padlock
    void setContentSize(Size size) override;

private:
    struct Look {
        std::shared_ptr<Node> node;
        std::shared_ptr<ThemeBox> box;
        std::shared_ptr<Label> label;
    };
    Look makeLook(const char* name, ::Look look, const Label::Style& style, const std::string& text);
    Kind m_kind;
    Look m_light, m_normal;
    std::shared_ptr<ThemeBox> m_padlock;
};

// A round button, for example for a feature on the home screen. Its character is the child `icon`, and the text below
// is the child `caption`.
class EntryButton : public Node {
public:
    EntryButton(Theme::Tile tile, const std::string& character, const std::string& caption, float radius = 25);
    void setLocked(bool locked);

private:
    std::shared_ptr<Node> m_icon, m_padlock;
    std::shared_ptr<Label> m_caption;
};

// A box that looks like a button but has no caption of its own.
class ButtonFace : public ThemeBox {
public:
    using ThemeBox::ThemeBox;
};

// A check box with a text. Its child `gouxuan` is visible while the box is selected, `weigouxuan` while it isn't.
class CheckBox : public Node {
public:
    explicit CheckBox(std::string text = {});
    bool isSelected() const { return m_selected; }
    void setSelected(bool selected);  // doesn't call the handler
    void setHandler(std::function<void(bool)> handler) { m_handler = std::move(handler); }

private:
    bool m_selected = false;
    std::shared_ptr<ThemeBox> m_on, m_off;
    std::function<void(bool)> m_handler;
};

class ProgressBar : public Node {
public:
    enum class Kind {
        Jade,
        Life,
        Time
    };
    explicit ProgressBar(Size size = {250, 14}, Kind kind = Kind::Jade);
    void setKind(Kind kind);
    float getPercent() const { return m_percent; }  // 0 to 100
    void setPercent(float percent);
    // Shows a gain in another colour, from the current percentage to this one.
    void setPlanned(float percent);
    void setMirrored(bool mirrored);  // grows from the right
    void runTo(float percent, float time = 0.35f);
    void setContentSize(Size size) override;

private:
    float m_percent = 0, m_planned = 0;
    bool m_mirrored = false;
    std::shared_ptr<ThemeBox> m_ground, m_fill, m_plan;
    std::shared_ptr<Node> m_edge;
};

class Slider : public Node {
public:
    explicit Slider(Size size = {230, 26});
    float getValue() const { return m_value; }  // 0 to 1
    void setValue(float value);                 // doesn't call the handler
    // Sets the function that is called when the player moves the knob. It receives the new value and returns the value
    // that the slider shall have.
    void setHandler(std::function<float(float)> handler) { m_handler = std::move(handler); }
    void setContentSize(Size size) override;
    // The knob can't go below this value. The bar shows this part in jade and the rest, up to the knob, in gold.
    void setMin(float min);

    bool isDragTarget() const override { return true; }
    bool wantsDrag(const Touch&) const override { return true; }

private:
    void slideTo(Vec world);
    void refresh();
    float m_value = 0, m_min = 0;
    std::function<float(float)> m_handler;
    std::shared_ptr<ProgressBar> m_bar;
    std::shared_ptr<ThemeBox> m_knob;
};

class TextInput : public Node, public Input::TextTarget {
public:
    explicit TextInput(Size size = {240, 40}, std::string hint = {});
    ~TextInput() override;

    const std::string& getString() const { return m_text; }
    void setString(std::string text);  // a click selects a text of one line until the player changes it
    void setHint(std::string hint);
    void setMaxLength(int characters) { m_maxLength = characters; }  // 0: no limit
    void setPassword(bool password);
    void setCentered(bool centered);
    void setChangeHandler(std::function<void(const std::string&)> handler) { m_onChange = std::move(handler); }
    void setReturnHandler(std::function<void()> handler) { m_onReturn = std::move(handler); }
    void focus();
    bool hasFocus() const { return m_hasFocus; }
    void setContentSize(Size size) override;

    void onText(const std::string& text) override;
    void onKey(const std::string& key) override;
    void onFocusLost() override;
    Rect textArea() const override { return worldBox(); }

private:
    void selectLine();
    void focusNext();
    void change(std::string text, size_t caret);
    void refresh(bool selectsAll = false);
    std::string m_text, m_hint;
    size_t m_caret = 0;  // position of the cursor in bytes
    int m_maxLength = 0;
    bool m_isPassword = false, m_isCentered = false, m_hasFocus = false;
    bool m_isAllSelected = false;  // the next typed character replaces the whole text
    bool m_isTyped = false;        // the player has changed the text since the last setString()
    std::function<void(const std::string&)> m_onChange;
    std::function<void()> m_onReturn;
    std::shared_ptr<ThemeBox> m_box;
    std::shared_ptr<Label> m_label;
    std::shared_ptr<ColorLayer> m_caretLine;
};
