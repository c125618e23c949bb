#pragma once

#include <memory>
#include <string>

#include "platform/Theme.h"

class Art;
class Label;

// A row with a caption at the left and a value at the right: the Labels `caption` and `value`.
//
//   need<Fact>("hall").show("9级", mansion.getLevel() >= 9);
class Fact : public Node {
public:
    enum class Kind {
        Line,  // without a background
        Row,
        Condition,  // with a tick if the condition is met, otherwise with a cross
        Time        // with a clock, for a duration
    };
    explicit Fact(Kind kind = Kind::Line, const std::string& caption = {}, const std::string& value = {});

    void setValue(const std::string& value);
    void setValueColor(const std::string& id);
    void setMet(bool isMet);  // colours the value; a row with a mark also shows a tick or a cross
    void show(const std::string& value, bool isMet) {
        setValue(value);
        setMet(isMet);
    }
    // Adds the button `go` at the right. It is visible while the condition isn't met.
    void addGotoButton(const std::string& text);
    // Like addGotoButton(), but with an existing button, which must lie over the right end of the row.
    void setGotoButton(Node& button);

    // In a row that is higher than 50, a long caption is wrapped.
    void setContentSize(Size size) override;

private:
    std::shared_ptr<Art> m_mark;
    std::shared_ptr<Label> m_caption, m_value;
    std::shared_ptr<Node> m_gotoButton;
};

// A row that compares two values, for example before and after an upgrade: the Labels `caption`, `before` and `after`.
class Growth : public Node {
public:
    explicit Growth(const std::string& caption = {}, const std::string& before = {}, const std::string& after = {});
    // If `after` is empty, the row shows a single value without an arrow.
    void show(const std::string& before, const std::string& after);
    void setContentSize(Size size) override;

private:
    std::shared_ptr<Label> m_before, m_after;
    std::shared_ptr<Node> m_arrow;
};

// Covers a row or a card that is done or no longer available: makes it darker, and shows a seal in place of the button.
class Sealed : public ThemeBox {
public:
    explicit Sealed(const std::string& text = {});
    void onEnter() override;
};

// The background of a row in a ranking, with the rank at the left. The first three ranks have ribbons in gold, silver
// and bronze, and the player's own row has a frame.
class RankRow : public Node {
public:
    // `middle` is the distance from the left edge to the middle of the number.
    explicit RankRow(int place = 0, bool isMine = false, float middle = 38);
    // Place 0 means no rank. The player's own row then shows 未上榜, other rows show "-".
    void setPlace(int place, bool isMine = false);
    void setContentSize(Size size) override;

private:
    const float m_middle;
    std::shared_ptr<ThemeBox> m_ground;
    std::shared_ptr<Node> m_ribbon;
    std::shared_ptr<Label> m_number;
};
