#pragma once

#include <memory>
#include <string>

#include "platform/Theme.h"

class Art;
class Label;

// A short word on a small background, for example a discount. A Medal is round, and the other backgrounds fit the word.
class TextBadge : public Node {
public:
    enum class Kind {
        Tag,    // a small label, for example a discount or an ally
        Flap,   // usually on an upper corner of another node
        Seal,   // like a stamp: taken, sold out, the legion under a letter
        Medal,  // round, usually with one character
        Plaque  // of bronze, for example for a privilege
    };
    explicit TextBadge(Kind kind, const std::string& text = {});
    void setString(const std::string& text);
    void setContentSize(Size size) override;

private:
    Kind m_kind;
    std::shared_ptr<ThemeBox> m_ground;
    std::shared_ptr<Label> m_label;
};

// A round badge in the colour of a quality, with one character, for example for an office (官职) or the level of a
// troop. Badges with a width of 48 or more show halberds.
class Badge : public Node {
public:
    explicit Badge(int quality = 1, const std::string& character = {}, float radius = 24);
    // `file` is the final picture, see pictureOf(). The character is written on it.
    void show(int quality, const std::string& character, const std::string& file = {});
    void setContentSize(Size size) override;  // scales the badge to this width
    std::shared_ptr<Badge> copy() const;      // returns another badge that looks the same

private:
    void refresh();

    int m_quality = 1;
    std::string m_file;
    std::shared_ptr<Art> m_art;
    std::shared_ptr<Label> m_label;
};

// A treasure chest (宝箱) with rewards.
class Chest : public Node {
public:
    enum class State {
        Closed,
        Ready,  // can be opened; the chest pulsates
        Taken
    };
    explicit Chest(int quality = 5, State state = State::Closed, float width = 48);
    void setState(State state) { show(m_quality, state); }
    void show(int quality, State state);
    void setContentSize(Size size) override;  // scales the chest to this width

private:
    void refresh();

    int m_quality;
    State m_state;
    std::shared_ptr<Art> m_art;
};

// A star in the colour of its level, 1 to 10.
class LevelStar : public Node {
public:
    explicit LevelStar(int level = 1);
    void setLevel(int level);
    void setQuality(int quality);  // for tables that contain the colour
    static int qualityOf(int level);

private:
    std::shared_ptr<Art> m_art;
};
