/*
 * Turns the XML of a layout into a tree of nodes and moves these nodes with the timelines in the
 * same XML. loadInto() gets the parsed document from fileOf(), gives the root its size and starts
 * buildChildren(), which calls build() for the elements, and build() calls it again one level
 * deeper. A Scope travels along and collects names and touch areas, which are resolved when the
 * elements of the group exist. The root remembers the name of its layout, so that play() can later
 * find the document again. Documents stay in a cache and are shared by all nodes built from them,
 * so building must not change their XML.
 */
#include "platform/Layout.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/Flow.h"
#include "platform/Label.h"
#include "platform/LayoutWidgets.h"
#include "platform/Log.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

namespace {

using NodePtr = std::shared_ptr<Node>;

// Empty until setDoors() is called. build() then skips `opens`, and nodes that already exist get
// no door afterwards.
std::function<void(Node&, const std::string&)> makeDoor;

// Removes the extension: "UI/Confirm.csb" and "UI/Confirm" are the same layout.
std::string bareName(std::string_view fileName) {
    // A dot counts only if no slash follows it, so "v1.2/Confirm" stays whole while
    // "v1.2/Confirm.csb" loses ".csb".
    const size_t dot = fileName.rfind('.');
    const bool hasExtension = dot != std::string_view::npos && fileName.find('/', dot) == std::string_view::npos;
    return std::string(hasExtension ? fileName.substr(0, dot) : fileName);
}

// Reports an error and returns null if the text isn't a valid layout.
std::unique_ptr<LayoutFile> readLayout(const std::string& name, const std::string& text, bool mayBeEmpty) {
    // traverse() returns false as soon as for_each() does. The limit keeps the recursion of
    // build() and buildChildren() shallow, whatever the file contains.
    struct : pugi::xml_tree_walker {
        bool for_each(pugi::xml_node&) override { return depth() < 64; }
    } shallow;
    auto file = std::make_unique<LayoutFile>(LayoutFile{name, text, {}});
    const auto result = file->document.load_string(file->text.c_str());
    const pugi::xml_node root = file->document.document_element();
    // The first fault in this order is reported. After a failed parse the root may be null, but
    // its name is then just an empty string.
    const char* fault = !result                                     ? result.description()
                        : std::string_view(root.name()) != "Layout" ? "the root should be <Layout>"
                        : !mayBeEmpty && !root.first_child()        ? "it is empty"
                        : !file->document.traverse(shallow)         ? "its elements are nested too deeply"
                                                                    : nullptr;
    if (!fault) return file;
    const auto line = 1 + std::count(text.begin(), text.begin() + std::max<ptrdiff_t>(0, result.offset), '\n');
    reportError("layout " + name + ".xml:" + std::to_string(line) + ": " + fault);
    return nullptr;
}

// The cache owns the result, so callers must not delete it. It is null if no text could be used.
LayoutFile* fileOf(std::string_view fileName) {
    static FileCache<std::map<std::string, std::unique_ptr<LayoutFile>>> files;
    const std::string name = bareName(fileName);
    if (const auto known = files->find(name); known != files->end()) return known->second.get();
    // The entry is made before reading. If reading fails, it stays null, and later calls find it
    // and return null without reading or reporting again.
    auto& file = (*files)[name];
    const std::vector<std::string> texts = Files::readAll("layouts/" + name + ".xml");
    // The texts are tried in order until one is valid. Only the last may have an empty root, so an
    // empty file earlier in the list gives way to the next one.
    if (texts.empty()) reportError("no layout " + name);
    // If the layout of an update is damaged, the installed file replaces it.
    for (size_t i = 0; i < texts.size() && !file; ++i) file = readLayout(name, texts[i], i + 1 == texts.size());
    return file.get();
}

// ---------------------------------------------------------------- movement

struct Track {
    // The same order as the words in readTrack(); change both together.
    enum Property {
        Scale,
        Opacity,
        Rotation,
        X,
        Y
    };
    // Weak, because the running action holds a copy of the track. A node that is removed meanwhile
    // is not kept alive, and apply() skips it.
    std::weak_ptr<Node> node;
    Property property;
    float from, to, begin, end;
    Ease curve;
    Vec place;  // the usual position of the node, without an animation

    // Before `begin` the track holds `from`, after `end` it holds `to`. With begin 0.1 and end
    // 0.3, the time 0.2 gives the share 0.5, which the curve then bends.
    void apply(float time) const {
        const auto target = node.lock();
        if (!target) return;
        // A track without duration would divide by zero. It jumps instead: the share is 0 before
        // `end` and 1 from then on.
        const float share = end > begin ? std::clamp((time - begin) / (end - begin), 0.f, 1.f) : time >= end;
        const float value = from + (to - from) * ease(curve, share);
        switch (property) {
            case Scale: return target->setScale(value);
            // Curves such as BackOut go beyond their target for a while, which could lead out of
            // the range 0 to 255.
            case Opacity: return target->setOpacity(std::clamp(value, 0.f, 255.f));
            case Rotation: return target->setRotation(value);
            case X: return target->setPositionX(place.x + value);
            case Y: return target->setPositionY(place.y + value);
        }
    }
};

// If the node is missing, the track stays without one, but its other attributes are still read and
// checked. apply() then does nothing for it.
Track readTrack(LayoutElement e, Node& root, float time) {
    const std::string path = e.text("node");
    Node* node = path.empty() ? &root : root.getChildByName(path);
    if (!node) e.reportProblem("moves \"" + path + "\", which is missing");
    Track track;
    if (node) {
        track.node = node->weak_from_this();
        // The placed position, not the current one: if a timeline starts while another has shifted
        // the node, the shift doesn't add up.
        track.place = node->getPlacedPosition();
    }
    track.property = e.choice<Track::Property>("property", {"scale", "opacity", "rotation", "x", "y"});
    track.from = e.number("from", 0);
    track.to = e.number("to", 0);
    track.begin = e.number("begin", 0);
    track.end = e.number("end", time);
    track.curve = e.choice<Ease>(
        "ease", {"Linear", "SineIn", "SineOut", "SineInOut", "QuadIn", "QuadOut", "QuadInOut", "CubicOut", "ExpoIn",
                 "ExpoOut", "BackIn", "BackOut", "ElasticIn", "ElasticOut", "ElasticInOut", "BounceIn", "BounceOut"});
    e.checkAttributes();
    return track;
}

struct Timeline {
    float time = 0;
    std::vector<Track> tracks;
};

// Used twice: buildChildren() calls it just to report mistakes and drops the result, play() uses
// the tracks. The time is read before the tracks because it is their default `end`.
Timeline readTimeline(const LayoutFile& file, pugi::xml_node xml, Node& root) {
    LayoutElement e(file, xml);
    // The value isn't needed here. Reading it tells checkAttributes() that the attribute is known.
    e.text("name");
    Timeline timeline{e.number("time", 0), {}};
    e.checkAttributes();
    for (const pugi::xml_node track : xml.children()) {
        LayoutElement part(file, track);
        if (part.tag() == "Track")
            timeline.tracks.push_back(readTrack(part, root, timeline.time));
        else
            part.reportProblem("should be a Track");
    }
    return timeline;
}

// Runs a looping timeline. play() removes this node when the next timeline begins.
class Repeater : public Node {};

// ---------------------------------------------------------------- places

constexpr float kLargestScale = 16;
constexpr float kMaxCopies = 200;

// `names` contains the names in a group of elements, which must be unique there. `touched` contains the elements of the
// group that have the attribute `area`.
struct Scope {
    std::set<std::string> names;
    std::vector<std::pair<LayoutElement, Node*>> touched;
};
void buildChildren(const LayoutElement& e, Node& parent, Scope& scope);

// Must run after all children of the group are built, because an area may be an element further
// down in the file. "name office" stands for two areas, and the name of the holder itself is
// allowed, too.
void addTouchAreas(Scope& scope, Node& holder) {
    for (auto& [e, node] : scope.touched) {
        std::istringstream areas(e.text("area"));
        for (std::string name; areas >> name;) {
            if (Node* area = name == holder.getName() ? &holder : holder.getChildByName(name))
                node->addTouchArea(*area);
            else
                e.reportProblem("is touched in \"" + name + "\", which is missing");
        }
    }
}

// If the file gives neither edge of an axis, the element gets its usual place. An element that fills its parent always
// gets both edges.
void completeEdges(std::optional<float>& near, std::optional<float>& far, std::optional<float> ownNear,
                   std::optional<float> ownFar, bool fills) {
    // `near` is left or top, `far` is right or bottom. An element that fills and has only
    // left="414" gets its usual right edge, or 0. Callers pass `fills` as false if the file gives
    // a size, so that the size isn't overridden by stretching.
    if (!near && !far) {
        near = ownNear;
        // Two edges would stretch the element, so one that doesn't fill gets its far edge only if
        // it has no near one.
        if (fills || !near) far = ownFar;
    }
    if (!fills) return;
    if (!near) near = ownNear.value_or(0);
    if (!far) far = ownFar.value_or(0);
}

// Centres an element between its two edges. This is for elements that are as large as their content and therefore can't
// be stretched.
void centerBetween(std::optional<float>& near, std::optional<float>& far, float& shift, float sign) {
    if (!near || !far) return;
    // Left 100 and right 20 shift the centre by 40 to the right. Vertically the sign is -1,
    // because `shift` points upwards: top 100 and bottom 20 move the element 40 down.
    shift += sign * (*near - *far) / 2;
    near.reset();
    far.reset();
}

// With a room of 500, left 20 and right 30, lines break at 450. Then the edge opposite to the
// alignment is dropped, so that the text starts or ends at its own edge. Centred text keeps both.
void wrapBetween(Label& label, Placement& place, float room) {
    if (!place.left || !place.right) return;
    label.setTextWidth(room - *place.left - *place.right);
    if (label.getStyle().align == Label::Align::Left) place.right.reset();
    if (label.getStyle().align == Label::Align::Right) place.left.reset();
}

Placement readPlacement(LayoutElement& e, const LayoutWidget& widget, bool hasWidth, bool hasHeight,
                        const Node& parent) {
    Placement place{e.number("left"),
                    e.number("right"),
                    e.number("top"),
                    e.number("bottom"),
                    {e.number("dx", 0), e.number("dy", 0)}};
    // The order matters: the edges must be complete before a Label takes its width from them, and
    // wrapBetween() must drop an edge before centerBetween() would centre the text between both.
    completeEdges(place.left, place.right, widget.left, widget.right, widget.fillsWidth && !hasWidth);
    completeEdges(place.top, place.bottom, widget.top, widget.bottom, widget.fillsHeight && !hasHeight);
    if (auto* label = dynamic_cast<Label*>(widget.node.get()))
        wrapBetween(*label, place, parent.getContentSize().width);
    if (widget.ownWidth) centerBetween(place.left, place.right, place.shift.x, 1);
    if (widget.ownHeight) centerBetween(place.top, place.bottom, place.shift.y, -1);
    return place;
}

// A Row or Column decides where its children are. It only stretches them if it has a height or a width of its own.
Placement placementInFlow(const Flow& flow, const LayoutWidget& widget, bool hasWidth, bool hasHeight) {
    Placement place;
    if (flow.getBreadth() <= 0) return place;
    const bool isColumn = flow.getKind() == Flow::Kind::Column;
    // Two edges of 0 make build() compute the full breadth as the size.
    if (isColumn && widget.fillsWidth && !hasWidth) place.left = place.right = 0;
    if (!isColumn && widget.fillsHeight && !hasHeight) place.top = place.bottom = 0;
    auto* label = dynamic_cast<Label*>(widget.node.get());
    // A Label with a width of its own keeps it.
    if (isColumn && label && label->getStyle().width == 0) label->setTextWidth(flow.getBreadth());
    return place;
}

// Corrects the position of a scaled element, so that its visible edges have the distances that the file gives. For an
// Art, the distances are those of its origin.
void keepEdges(Placement& place, const Node& node, bool isPainted) {
    // A node is scaled around its anchor. With width 200, scale 0.5 and anchor 0.5, the visible
    // left edge lies 50 too far right, so the shift is -50. A painted node counts as scaled to
    // nothing, which leaves just its anchor, the origin, at the given distance.
    const Size size = node.getContentSize();
    const Vec anchor = node.getAnchorPoint(), scale = isPainted ? Vec{} : Vec{node.getScaleX(), node.getScaleY()};
    const float lessWidth = size.width * (1 - scale.x), lessHeight = size.height * (1 - scale.y);
    if (place.left)
        place.shift.x -= anchor.x * lessWidth;
    else if (place.right)
        place.shift.x += (1 - anchor.x) * lessWidth;
    if (place.bottom)
        place.shift.y -= anchor.y * lessHeight;
    else if (place.top)
        place.shift.y += (1 - anchor.y) * lessHeight;
}

// `order` has an effect only for ordinary parents; lists and pages take their items in the order
// of the file.
void addTo(Node& parent, const NodePtr& node, int order) {
    const std::string name = node->getName();
    if (auto* list = dynamic_cast<ScrollView*>(&parent))
        list->pushNode(node);
    else if (auto* pages = dynamic_cast<PageView*>(&parent))
        pages->addPage(node);
    else
        parent.addChild(node, order);
    if (!name.empty()) node->setName(name);  // pushNode() has given the item another name
}

void build(LayoutElement e, Node& parent, Scope& scope) {
    // If the tag is unknown, the element is skipped with everything inside it.
    const std::optional<LayoutWidget> widget = makeLayoutWidget(e, parent);
    if (!widget) return e.reportProblem("is no element; platform/Layout.h has them all");
    Node& node = *widget->node;
    std::string name = e.text("name", widget->name);
    // Only the element that has `times` itself gets a number. Its children also know their copy,
    // for values such as "a|b|c", but keep their plain names.
    const bool isOneOfMany = !e.text("times").empty();
    if (isOneOfMany && !name.empty()) name += std::to_string(e.copy());
    if (!name.empty() && !scope.names.insert(name).second) e.reportProblem("is the second child called " + name);
    node.setName(name);

    // The size must be set before the children are created, because texts and backgrounds among them need it.
    const auto* flow = dynamic_cast<Flow*>(&parent);
    const bool isFree = !flow && !dynamic_cast<ScrollView*>(&parent) && !dynamic_cast<PageView*>(&parent);
    // Reported for the first copy only, so that there is one message instead of one per copy.
    if (isFree && isOneOfMany && e.copy() == 1)
        e.reportProblem("stands for several, which need a Row, Column or Grid around them");
    const auto width = widget->ownWidth ? std::nullopt : e.number("w");
    const auto height = widget->ownHeight ? std::nullopt : e.number("h");
    Placement place = isFree ? readPlacement(e, *widget, width.has_value(), height.has_value(), parent)
                      : flow ? placementInFlow(*flow, *widget, width.has_value(), height.has_value())
                             : Placement();
    // The breadth can stand for both axes, because placementInFlow() sets the edges of one axis at
    // most.
    const Size room = flow ? Size{flow->getBreadth(), flow->getBreadth()} : parent.getContentSize();
    // Read after the placement, because that may have changed the line width of a Label and with
    // it the size.
    const Size own = node.getContentSize();
    const bool spansWidth = place.left && place.right, spansHeight = place.top && place.bottom;
    // A size in the file wins over the edges. In a parent 900 wide, left 414 and right 0 give 486.
    const Size size{width        ? *width
                    : spansWidth ? room.width - *place.left - *place.right
                                 : own.width,
                    height        ? *height
                    : spansHeight ? room.height - *place.top - *place.bottom
                                  : own.height};
    const bool hasSize = width || height || spansWidth || spansHeight;
    if (auto* image = dynamic_cast<Sprite*>(&node); image && hasSize)
        image->setFixedSize(size);
    else if (size != own)
        node.setContentSize(size);

    if (const auto scale = e.limited("scale", kLargestScale); scale && !widget->isPainted) node.setScale(*scale);
    if (const auto rotation = e.number("rotation")) node.setRotation(*rotation);
    if (const auto opacity = e.number("opacity")) node.setOpacity(*opacity);
    if (e.flag("hidden")) node.setVisible(false);
    if (e.flag("gray")) node.setGray(true);
    node.setClipping(e.flag("clip", node.isClipping()));
    if (const std::string screen = e.text("opens"); !screen.empty() && makeDoor) makeDoor(node, screen);
    const int order = e.integer("z", widget->order);
    // Only noted here, since the named areas may not be built yet.
    if (!e.text("area").empty()) scope.touched.emplace_back(e, &node);
    Scope inner;
    // An element without a name passes on the outer scope, because paths leave it out: its
    // children share their names with its neighbours. `inner` then stays empty, and the next line
    // does nothing.
    buildChildren(e, node, name.empty() ? scope : inner);
    addTouchAreas(inner, node);
    e.checkAttributes();

    // When the content grows, the edge that the layout gives stays in place.
    if (widget->ownWidth || widget->ownHeight)
        node.setAnchorPoint({place.left ? 0 : place.right ? 1 : 0.5f, place.top ? 1 : place.bottom ? 0 : 0.5f});
    // Needed before addTo(), where the parent arranges its children.
    if (!isFree && (spansWidth || spansHeight)) node.setPlacement(place);
    addTo(parent, widget->node, order);
    if (isFree) {
        // Uses the final size, scale and anchor, so it must come after the lines that set them.
        keepEdges(place, node, widget->isPainted);
        node.setPlacement(place);
    }
}

void buildChildren(const LayoutElement& e, Node& parent, Scope& scope) {
    for (const pugi::xml_node child : e.xml().children()) {
        if (child.type() == pugi::node_pcdata) e.reportProblem("holds loose text; words belong into text=\"...\"");
        if (child.type() != pugi::node_element || std::string_view(child.name()) == "Timeline") continue;
        const int times = static_cast<int>(LayoutElement(e.file(), child).limited("times", kMaxCopies).value_or(0));
        // An element without `times` is built once and inherits the copy number of its parent, so
        // that lists of values work at any depth.
        if (times == 0) build({e.file(), child, e.copy()}, parent, scope);
        for (int copy = 1; copy <= times; ++copy) build({e.file(), child, copy}, parent, scope);
    }
    // Timelines are checked only while a file is built for the first time, and after the children,
    // because tracks look up their nodes by name.
    if (e.file().isChecked) return;
    for (const pugi::xml_node timeline : e.xml().children("Timeline")) readTimeline(e.file(), timeline, parent);
}

}  // namespace

void Layout::setDoors(std::function<void(Node&, const std::string&)> make) { makeDoor = std::move(make); }

std::shared_ptr<Node> Layout::load(std::string_view fileName) {
    auto root = std::make_shared<Node>();
    loadInto(*root, fileName);
    return root;
}

// The name is set even if the file is missing. Children that the node already has stay, and the
// new ones are added to them.
void Layout::loadInto(Node& root, std::string_view fileName) {
    root.setLayoutName(bareName(fileName));
    root.setAnchorPoint({0.5f, 0.5f});
    LayoutFile* file = fileOf(fileName);
    if (!file) return;
    const pugi::xml_node xml = file->document.document_element();
    LayoutElement e(*file, xml);
    if (e.flag("screen")) {
        root.fillScreen();
    } else {
        root.setContentSize({e.number("w", 0), e.number("h", 0)});
    }
    e.checkAttributes();
    Scope scope;
    buildChildren(e, root, scope);
    addTouchAreas(scope, root);
    // Set last, so that the timelines at every level of this first build are checked.
    file->isChecked = true;
}

bool Layout::exists(std::string_view fileName) { return Files::exists("layouts/" + bareName(fileName) + ".xml"); }

std::vector<std::string> Layout::images(std::string_view fileName) {
    std::vector<std::string> images;
    const LayoutFile* file = fileOf(fileName);
    if (!file) return images;
    // Finds the attribute at any depth. Values are returned as written: "a|b" for two copies is
    // one entry, and layouts inserted by Include aren't searched.
    for (const auto& found : file->document.select_nodes("//@file")) images.emplace_back(found.attribute().value());
    return images;
}

void Layout::play(Node& root, std::string_view name, std::function<void()> onEnd, bool loop, float speed) {
    const Node* owner = &root;  // the layout that contains the node also contains its timelines
    while (owner->getLayoutName().empty() && owner->getParent()) owner = owner->getParent();
    const LayoutFile* file = owner->getLayoutName().empty() ? nullptr : fileOf(owner->getLayoutName());
    // Searches the whole document, not just the part below `root`. The paths in the tracks start
    // at `root`, however, so callers must pass the element that contains the timeline.
    const pugi::xml_node xml = !file ? pugi::xml_node() : file->document.find_node([name](pugi::xml_node node) {
        return std::string_view(node.name()) == "Timeline" &&
               (name.empty() || name == std::string_view(node.attribute("name").value()));
    });
    // A copy, because removing a child changes the list of the node during the loop.
    const auto children = root.getChildren();
    for (const auto& child : children) {
        if (dynamic_cast<Repeater*>(child.get())) child->removeFromParent();
    }
    // Read anew for each call, so the tracks refer to the nodes that exist now. Without a
    // timeline, the movement has no length and no tracks, but onEnd is still called.
    const Timeline timeline = xml ? readTimeline(*file, xml, root) : Timeline();
    const float time = timeline.time;
    // `speed` changes only the duration: 0.3 at speed 2 takes 0.15. Since t is a share, it is
    // scaled back to the timeline's own time, in which `begin` and `end` are given. `speed` must
    // be above 0.
    const Action movement = tween(time / speed, [timeline](float t) {
        for (const Track& track : timeline.tracks) track.apply(t * timeline.time);
    });
    // The action runs on a child of its own, so removing that child stops the loop without
    // touching other actions of the node. A timeline of length 0 isn't repeated but runs once.
    if (loop && time > 0)
        root.add(std::make_shared<Repeater>()).runAction(repeatForever(movement));
    else
        root.runAction(onEnd ? sequence(movement, call(std::move(onEnd))) : movement);
}
