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

// The ground of every dialog: lacquer with hills at its foot.
class Panel : public ThemeBox {
public:
    explicit Panel(Size size = {});
};

// The dark ground behind lists and groups. One that holds a list ends below its last row, where the panel shows again;
// without any row there is none. What lies in it keeps its place.
class Tray : public ThemeBox {
public:
    explicit Tray(Size size = {}) : ThemeBox(Look::Tray, size) {}
    Rect getGround() const override;
};

// A ground that is drawn for its whole size, whatever that is.
class DrawnGround : public Node {
public:
    using Paint = std::function<void(Canvas& canvas, Size size)>;
    // `key`: what the picture depends on beside its size. `margin`: how far it reaches beyond the box.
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

// A framed picture of painted land beside texts; with a plate, what is written below it stands on its dark foot.
class Painting : public DrawnGround {
public:
    explicit Painting(const std::string& art = "field-tall", float plate = 0);  // how high it is
};

// A dark stage in the colour of a quality, on which something shines: rays come from there.
class Shine : public DrawnGround {
public:
    // `from`: how far down the light is, 0 to 1.
    explicit Shine(int quality = 5, float from = 0.5f);
    void setQuality(int quality);

private:
    const float m_from;
};

// The tall card of a tier, a grade or a pledge, framed in the colour of its quality.
class Crest : public DrawnGround {
public:
    struct Style {
        float from = 0.33f;    // how far down the light is, 0 to 1
        std::string art = "";  // painted land at its top, `land` high
        float land = 0;
    };
    explicit Crest(int quality, Style style);
    void setQuality(int quality, bool isShining = false);  // rays come from the light

private:
    const Style m_style;
};

// Old stone, which carries what is chosen or learned, with jade in its cracks. What lies on it are its children.
class Slab : public DrawnGround {
public:
    struct Style {
        float crack = 0;     // from the top so far to the right, and one from the foot so far to the left; 0: none
        int scrolls = 0;     // of clouds: 1 along the top, 2 along the foot as well
        float light = 0.5f;  // where the rays of a chosen one come from
    };
    explicit Slab(Style style);
    void setChosen(bool chosen);

private:
    const Style m_style;
};

// The common track of a few short choices, which are TabButtons.
class Segments : public Flow {
public:
    Segments() : Flow(Kind::Row, 0) {}

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    const std::shared_ptr<ThemeBox> m_track = std::make_shared<ThemeBox>(Look::SegmentTrack);
};

// Shown while a list is empty: a boat that waits, its Label `text`, what is missing, and `note`, what would help. The
// list is the one that it was given by name, else the first one beside it, or in a tray beside it; without one it shows
// until the code hides it.
class EmptyState : public Node {
public:
    explicit EmptyState(std::string text = {}, std::string note = {}, std::string list = {});
    void onEnter() override;
    void update(float dt) override;

private:
    const std::string m_listName;
    std::weak_ptr<ScrollView> m_list;
};

// The ground of a row in a ranking, with the place at its left: ribbons and their metals for the first three, a rim
// for one's own.
class RankRow : public Node {
public:
    // `middle`: how far from its left the place stands.
    explicit RankRow(int place = 0, bool isMine = false, float middle = 38);
    void setPlace(int place, bool isMine = false);  // 0: none yet, shown as "-"
    void setContentSize(Size size) override;

private:
    const float m_middle;
    std::shared_ptr<ThemeBox> m_ground;
    std::shared_ptr<Node> m_ribbon;
    std::shared_ptr<Label> m_number;
};
