#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/Input.h"
#include "platform/Label.h"
#include "platform/Node.h"
#include "platform/Theme.h"

// A button with a word on it. Disabled is only a look: it still takes taps, so that it can say why not.
class Button : public Node {
public:
    enum class Kind {
        Primary,
        Secondary,
        Quiet
    };  // one primary button a view: the next sensible step
    explicit Button(std::string text = {}, Kind kind = Kind::Secondary, Size size = {180, 52});

    void setString(const std::string& text);
    const std::string& getString() const;
    void setKind(Kind kind);
    void setEnabledLook(bool enabled);
    void setContentSize(Size size) override;

private:
    void refresh();
    Kind m_kind;
    bool m_enabled = true;
    std::shared_ptr<ThemeBox> m_box;
    std::shared_ptr<Label> m_label;
};

// A button of a tab bar: its child `light` shows while it is chosen, `normal` otherwise.
class TabButton : public Node {
public:
    enum class Kind {
        Top,
        Side
    };
    explicit TabButton(std::string text = {}, Kind kind = Kind::Top, Size size = {});
    void setString(const std::string& text);
    void setLight(bool light);
    void setLocked(bool locked);
    void setContentSize(Size size) override;
};

class CheckBox : public Node {
public:
    explicit CheckBox(std::string text = {});
    bool isSelected() const { return m_selected; }
    void setSelected(bool selected);  // calls no handler
    void setHandler(std::function<void(bool)> handler) { m_handler = std::move(handler); }

private:
    bool m_selected = false;
    std::function<void(bool)> m_handler;
};

class ProgressBar : public Node {
public:
    enum class Kind {
        Jade,
        Life,
        Time
    };
    explicit ProgressBar(Size size = {200, 10}, Kind kind = Kind::Jade);
    float getPercent() const { return m_percent; }  // 0 to 100
    void setPercent(float percent);
    void runTo(float percent, float time = 0.35f);

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    Kind m_kind;
    float m_percent = 0;
};

class Slider : public Node {
public:
    explicit Slider(Size size = {230, 26});
    float getValue() const { return m_value; }  // 0 to 1
    // Runs the handler too.
    void setValue(float value);
    // Gets the wanted value and returns the one that the slider keeps.
    void setHandler(std::function<float(float)> handler) { m_handler = std::move(handler); }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    float m_value = 0;
    std::function<float(float)> m_handler;
};

class TextInput : public Node, public Input::TextTarget {
public:
    explicit TextInput(Size size = {240, 40}, std::string hint = {});
    ~TextInput() override;

    const std::string& getString() const { return m_text; }
    void setString(std::string text);
    void setHint(std::string hint);
    void setMaxLength(int characters) { m_maxLength = characters; }
    void setPassword(bool password);
    void setChangeHandler(std::function<void(const std::string&)> handler) { m_onChange = std::move(handler); }
    void setReturnHandler(std::function<void()> handler) { m_onReturn = std::move(handler); }
    void focus();

    void onText(const std::string& text) override;
    void onKey(const std::string& key) override;
    void onFocusLost() override;

private:
    void refresh();
    std::string m_text, m_hint;
    int m_maxLength = 0;  // 0: any
    bool m_isPassword = false, m_hasFocus = false;
    std::function<void(const std::string&)> m_onChange;
    std::function<void()> m_onReturn;
    std::shared_ptr<ThemeBox> m_box;
    std::shared_ptr<Label> m_label;
};
