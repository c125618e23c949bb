#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/Flow.h"
#include "platform/Theme.h"

class Canvas;
class Label;
class ScrollView;
class Sprite;

// The background of most dialogs: dark lacquer with hills at the bottom.
class Panel : public ThemeBox {
public:
    explicit Panel(Size size = {});
};

// The dark background behind lists and groups. If the tray contains a vertical list, the background ends below the last
// row, and it is invisible while the list is empty. The size of the node and the positions of its children don't
// change.
class Tray : public ThemeBox {
public:
    explicit Tray(Size size = {}) : ThemeBox(Look::Tray, size) {}
    Rect getGround() const override;
};

// A background that is drawn by code, in any size.
class DrawnGround : public Node {
public:
    using Paint = std::function<void(Canvas& canvas, Size size)>;
    // `key` identifies the picture in the cache, together with the size: it must contain everything else that changes
    // the picture. `margin` is the space that the picture needs around the box.
    DrawnGround(std::string key, Paint paint, Size size = {}, float margin = 0);
    void setContentSize(Size size) override;

protected:
    void setPaint(std::string key, Paint paint);

private:
    std::string m_key;
    Paint m_paint;
    const float m_margin;
    std::shared_ptr<Sprite> m_ground;
};

// A framed landscape. `plate` is the height of a dark area at the bottom for a text; 0 for none.
class Painting : public DrawnGround {
public:
    explicit Painting(const std::string& art = "field-tall", float plate = 0);
};

// A dark background for a reward or another special object, in the colour of its quality. Rays of light start halfway
// between its left and right edge.
class Shine : public DrawnGround {
public:
    // `from` is the vertical position of the light: 0 is the top, 1 the bottom.
    explicit Shine(int quality = 5, float from = 0.5f);
    void setQuality(int quality);

private:
    const float m_from;
};

// A tall card with a frame in the colour of a quality, for example for a tier or a grade.
class Crest : public DrawnGround {
public:
    struct Style {
        float from = 0.33f;    // vertical position of the rays; 0: top, 1: bottom
        std::string art = "";  // name of a landscape at the top, whose height is `land`
        float land = 0;
    };
    explicit Crest(int quality, Style style);
    void setQuality(int quality, bool isShining = false);  // isShining: draws rays of light

private:
    const Style m_style;
};

// An old stone slab with jade in its cracks, for example behind things that the player can choose or learn.
class Slab : public DrawnGround {
public:
    struct Style {
        // Position of the crack at the top, as a share of the width; 0: no cracks. The crack at the bottom is equally
        // far from the right edge.
        float crack = 0;
        int scrolls = 0;     // rows of clouds; 1: at the top, 2: also at the bottom
        float light = 0.5f;  // horizontal position of the rays that a chosen slab shows, as a share of the width
    };
    explicit Slab(Style style);
    void setChosen(bool chosen);

private:
    const Style m_style;
};

// A common background for a few short options. Its children are TabButtons.
class Segments : public Flow {
public:
    Segments() : Flow(Kind::Row, 0) {}

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const std::shared_ptr<ThemeBox> m_track = std::make_shared<ThemeBox>(Look::SegmentTrack);
};

// A picture of a boat that is shown while a list is empty, with two Labels: `text` says what is missing, and `note`
// what the player can do. `list` is the name of the list. Without a name, the first list next to this node is used,
// also one in a tray. If there is no list, the node is visible until code hides it.
class EmptyState : public Node {
public:
    explicit EmptyState(std::string text = {}, std::string note = {}, std::string list = {});
    void onEnter() override;
    void update(float dt) override;

private:
    const std::string m_listName;
    std::weak_ptr<ScrollView> m_list;
};

// The background of a row in a ranking, with the rank at the left. The first three ranks have ribbons in gold, silver
// and bronze, and the player's own row has a frame.
class RankRow : public Node {
public:
    // `middle` is the distance from the left edge to the middle of the number.
    explicit RankRow(int place = 0, bool isMine = false, float middle = 38);
    void setPlace(int place, bool isMine = false);  // place 0: no rank yet, shown as "-"
    void setContentSize(Size size) override;

private:
    const float m_middle;
    std::shared_ptr<ThemeBox> m_ground;
    std::shared_ptr<Node> m_ribbon;
    std::shared_ptr<Label> m_number;
};
