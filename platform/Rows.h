#pragma once

#include <memory>
#include <string>

#include "platform/Theme.h"

class Art;
class Label;

// A caption at the left and its value at the right: the Labels `caption` and `value`.
//
//   need<Fact>("hall").show("9级", mansion.getLevel() >= 9);
class Fact : public Node {
public:
    enum class Kind {
        Line,  // one of several in a tray, without a ground of its own
        Row,
        Condition,  // with a tick, or a cross where it isn't met
        Time        // what something takes
    };
    explicit Fact(Kind kind = Kind::Line, const std::string& caption = {}, const std::string& value = {});

    void setValue(const std::string& value);
    void setValueColor(const std::string& id);
    void setMet(bool isMet);  // only a condition
    void show(const std::string& value, bool isMet) {
        setValue(value);
        setMet(isMet);
    }
    // Leads to what would help, at the row's right while the condition isn't met; called `go`.
    void addHelp(const std::string& text);
    // The same for a button that lies over the row's right end without being part of it.
    void setHelp(Node& button);

    // A higher row has room for a caption of two lines.
    void setContentSize(Size size) override;

private:
    std::shared_ptr<Art> m_mark;
    std::shared_ptr<Label> m_caption, m_value;
    std::shared_ptr<Node> m_help;
};

// A value before and after: the Labels `caption`, `before` and `after`.
class Growth : public Node {
public:
    explicit Growth(const std::string& caption = {}, const std::string& before = {}, const std::string& after = {});
    // At the highest level there is no value to come.
    void show(const std::string& before, const std::string& after);
    void setContentSize(Size size) override;

private:
    std::shared_ptr<Label> m_before, m_after;
    std::shared_ptr<Node> m_arrow;
};

// Lies over a row or card that is done or gone: darker, with a seal at its right.
class Sealed : public ThemeBox {
public:
    explicit Sealed(const std::string& text = {}, float fromRight = 66);
};
