#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/Node.h"

// Layouts are XML files under data/layouts: "UI/ConfirmPanel" or "UI/ConfirmPanel.csb" is
// data/layouts/UI/ConfirmPanel.xml. A layout says what a thing is; the theme knows how it is drawn.
//
//   <Layout w="560" h="300">
//     <Panel name="bg"/>
//     <TitleBar key="ui_confirm_title" centered="1"/>
//     <CloseButton name="close"/>
//     <Label name="content" top="84" size="20" wrap="480" align="center"/>
//     <Row gap="32" bottom="24">
//       <Button name="cancel" key="ui_cancel"/>
//       <Button name="ok" key="ui_ok" kind="primary"/>
//     </Row>
//   </Layout>
//
// Place. A node is centred in its parent on each axis, unless `left`, `right`, `top` or `bottom` gives the
// distance of its box from that edge; two opposite edges stretch it. `dx` and `dy` (upwards) shift it from there.
// In a layout of size 0, such as a tip, everything lies around the centre.
// All elements take: name w h left right top bottom dx dy anchor="0.5 0.5" scale rotation opacity z hidden="1"
// gray="1" clip="1".
//
// Groups: Node; Row, Column (gap, align="start|center|end") and Grid (columns, gap) place their children one
// after another and are as large as these; they have no name and do not count in paths.
//
// Words: Label (text or key, font="K|S|SB", size, color, wrap, align, outline, rich="1", lineHeight), Heading.
// A fixed word for the player is a `key` of data/texts; `text` is for samples that code replaces.
// Frames: Panel, TitleBar (text/key, centered), Tray, ListRow, Tip, Divider, Strip, Plate, Shelf, Mask,
// ColorLayer (color, opacity), EmptySlot.
// Touch: Button (text/key, kind="primary|secondary|quiet"), CloseButton, RoundButton (kind="plus|minus|left|
// right|up|down|help"), Tab and SideTab (text/key), CheckBox (text/key), Slider, Input (hint key, length, password),
// EntryButton (character, key, tile="feature|activity|system", radius).
// Data: Bar (kind="jade|life|time", percent), ScrollView (direction, gap), PageView, Image (file, and what
// stands in for it: missing="item:令:6 | portrait:关:5 | word:开始 | landscape | ..."), Star (on), RedDot.
//
// Movement: <Timeline name="start" time="0.3"><Track node="bg" property="scale|opacity|x|y|rotation" from="0.9"
// to="1" begin="0" end="0.3" ease="BackOut"/></Timeline>.
namespace Layout {

// A new tree, its root being a plain node.
std::shared_ptr<Node> load(std::string_view fileName);
// The same, into a node that exists: the root's size and children become its own.
void loadInto(Node& root, std::string_view fileName);
bool exists(std::string_view fileName);

// Plays a timeline of the layout that `root` was loaded from, once. Without a name: the whole of it. A missing
// timeline ends at once, and its end is reported all the same, in the next frame.
void play(Node& root, std::string_view timeline, std::function<void()> onEnd = nullptr, bool loop = false,
          float speed = 1);

// What turns a `key` into the text of the player's language.
void setTexts(std::function<std::string(const std::string& key)> lookup);

// A feature's own element: registered once, used in every layout.
using Maker = std::function<std::shared_ptr<Node>(const std::function<std::string(const char*)>& attribute)>;
void addElement(std::string name, Maker maker);

}  // namespace Layout

// Places its children one after another; unnamed, so it does not count in paths. Hidden children take no room.
class Flow : public Node {
public:
    enum class Kind {
        Row,
        Column,
        Grid
    };
    enum class Align {
        Start,
        Center,
        End
    };
    explicit Flow(Kind kind, float gap = 8, int columns = 1, Align align = Align::Center)
        : m_kind(kind), m_gap(gap), m_columns(columns), m_align(align) {}
    // After children came, went, changed their size or their visibility.
    void arrange();

private:
    Kind m_kind;
    float m_gap;
    int m_columns;
    Align m_align;
};
