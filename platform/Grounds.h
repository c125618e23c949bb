#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/Flow.h"
#include "platform/Theme.h"

class Canvas;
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
