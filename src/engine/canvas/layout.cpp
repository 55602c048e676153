/*
 * Computes sizes and positions in rounds. `Collect` flattens the hierarchy into an array with
 * parents before children; `Arrange` runs backwards through it to learn what each node wants, then
 * forwards to place it, one axis after the other. `Settle` tells subscribers in between and starts
 * another round when sizes have changed, up to a limit. Whatever the subscribers do, the array is
 * collected again before it is next read.
 */
#include "engine/canvas/layout.h"

#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/role.h"

namespace {

// `parent` is -1 for the node where collecting began. `size` is what the node has, `wanted` what
// it asks for along the axis at hand.
struct Node {
    Rect* rect;
    int parent, end;  // behind the last one below it
    vec2 size, wanted;
    const LayoutElement* element = nullptr;
    const LayoutGroup* group = nullptr;
    Label* label = nullptr;
    IAfterLayout* listener = nullptr;
};

// All active objects that have a size at all, parents first: most signs over people are shrunk to nothing. The memory
// stays from frame to frame.
class Nodes {
public:
    void Collect(const SceneObject& object, int parent, vec2 size) {
        // Nodes are reached by index, not by reference, because the recursion appends to the
        // vector and may move them.
        int index = int(nodes.size());
        nodes.push_back({Rect::Of(object), parent, 0, size, size});
        for (const Ref<Behaviour>& behaviour : object.Behaviours()) {
            Role role = RoleOf(*behaviour);
            if (!behaviour->Running()) {
                if (role != Role::Canvas) continue;
                // The canvas is off: its node is taken back. Its children have not been collected
                // yet, so it is the last one.
                nodes.resize(index);
                return;
            }
            if (role == Role::LayoutElement) nodes[index].element = static_cast<LayoutElement*>(behaviour.Get());
            else if (role == Role::LayoutGroup) nodes[index].group = static_cast<LayoutGroup*>(behaviour.Get());
            else if (role == Role::Label) nodes[index].label = static_cast<Label*>(behaviour.Get());
            else if (role == Role::AfterLayout) nodes[index].listener = dynamic_cast<IAfterLayout*>(behaviour.Get());
            if (role == Role::LayoutGroup) hasGroups = true;
        }
        for (const Ref<SceneObject>& child : object.Children())
            if (const Rect* rect = Rect::Of(*child); rect && child->Active() && child->Scale() != vec3(0))
                Collect(*child, index, size * (rect->anchorMax - rect->anchorMin) + rect->sizeDelta);
        // A leaf ends at its own index plus 1. For a root 0 with children 1 and 3, and 2 below 1,
        // the ends are 4, 3, 3 and 4.
        nodes[index].end = int(nodes.size());
    }
    void Clear() {
        nodes.clear();
        hasGroups = false;
    }
    void Arrange() {
        // Without groups, the sizes found while collecting are already final.
        if (!hasGroups) return;
        for (int axis : {0, 1}) {  // widths first: the height of a text depends on them
            // Children have higher indexes, so going backwards they are known before their parent
            // adds them up; going forwards, a parent has its final size before its children use
            // it.
            for (int i = int(nodes.size()); i-- > 0;) nodes[i].wanted[axis] = Wanted(i, axis);
            for (int i = 0; i < int(nodes.size()); i++) Place(i, axis);
        }
    }
    std::vector<Node> nodes;

private:
    template <class Visit>
    void EachChild(int index, Visit visit) const {
        // Jumps from each child over everything below it, and so visits direct children only.
        for (int child = index + 1; child < nodes[index].end; child = nodes[child].end) visit(child);
    }
    bool InGroup(int index, int axis) const {
        int parent = nodes[index].parent;
        return parent >= 0 && nodes[parent].group && int(nodes[parent].group->axis) == axis;
    }
    // Three children of 100 with a spacing of 10 and 5 at each end make 330.
    float Content(int index, int axis) const {
        const LayoutGroup& group = *nodes[index].group;
        float length = group.before + group.after;
        int count = 0;
        EachChild(index, [&](int child) {
            length += nodes[child].wanted[axis];
            count++;
        });
        return length + group.spacing * float(std::max(count - 1, 0));
    }
    float Wanted(int index, int axis) const {
        const Node& node = nodes[index];
        bool ownGroup = node.group && int(node.group->axis) == axis;
        // Outside a group along this axis the anchors rule; only a group that fits its content
        // asks for something else.
        if (!InGroup(index, axis)) return ownGroup && node.group->fitToContent ? Content(index, axis) : node.size[axis];
        const Label* label = node.label;
        float wanted = node.element ? node.element->preferred[axis] : -1;
        // `preferred` goes first, then the text, then the content of its own group. The height of
        // a text uses `size.x`, which the pass over the widths has already settled.
        if (wanted < 0 && label) wanted = axis == 0 ? label->PreferredWidth() : label->PreferredHeight(node.size.x);
        else if (wanted < 0 && ownGroup) wanted = Content(index, axis);
        if (node.element) wanted = std::max(wanted, node.element->minimum[axis]);
        // Still below 0 means that nothing was set: the node keeps its size.
        return wanted < 0 ? node.size[axis] : wanted;
    }
    void Place(int index, int axis) {
        Node& node = nodes[index];
        // In a rebuild, the first node has no parent in the array but may have one in the scene. A
        // rectangle without any parent keeps its size.
        const Rect* above = node.parent >= 0 ? nodes[node.parent].rect : node.rect->Parent();
        if (above) {
            float parent = node.parent >= 0 ? nodes[node.parent].size[axis] : above->Size()[axis];
            float span = node.rect->anchorMax[axis] - node.rect->anchorMin[axis];
            bool fits = node.group && int(node.group->axis) == axis && node.group->fitToContent;
            // The anchors already give a part of the size, and `sizeDelta` is the rest: 120
            // wanted, in a parent of 200 with a span of 0.5, leaves 20.
            if (fits || InGroup(index, axis)) node.rect->sizeDelta[axis] = node.wanted[axis] - parent * span;
            node.size[axis] = parent * span + node.rect->sizeDelta[axis];
        }
        if (!node.group || int(node.group->axis) != axis) return;
        float length = node.size[axis], used = node.group->before;
        // Must come before the children are placed, as it overwrites what they want.
        if (node.group->evenly) Share(index, axis);
        EachChild(index, [&](int at) {
            const Node& child = nodes[at];
            Rect& rect = *child.rect;
            // `low` is the left or bottom edge. Y points up, so a column counts down from the top:
            // in a length of 500, the first child of 100 starts at 400.
            float size = child.wanted[axis], low = axis == 0 ? used : length - used - size;
            // The position is that of the pivot relative to the anchor. In a length of 300, a
            // child of 100 at `low` 50 with its pivot at 0.5 gets 100 with anchors at 0, and -50
            // with anchors at 0.5.
            rect.position[axis] = low + rect.pivot[axis] * size -
                                  length * glm::mix(rect.anchorMin[axis], rect.anchorMax[axis], rect.pivot[axis]);
            used += size + node.group->spacing;
        });
    }
    // A length of 340 with 10 at each end and a spacing of 10 leaves 300, so 100 for each of three
    // children. Without children the division is never reached.
    void Share(int index, int axis) {
        const LayoutGroup& group = *nodes[index].group;
        int count = 0;
        EachChild(index, [&](int) { count++; });
        float free = nodes[index].size[axis] - group.before - group.after - group.spacing * float(count - 1);
        EachChild(index, [&](int child) { nodes[child].wanted[axis] = free / float(count); });
    }
    bool hasGroups = false;
};

constexpr int mostRounds = 4;

}  // namespace

// Subscribers may change or destroy whatever they like, so after they have spoken the objects are collected anew.
void Layout::Settle(const Rect* only) {
    static Nodes nodes;
    static std::vector<Ref<Behaviour>> spare;
    // Keeps the rectangle in memory while subscribers run. It may still lose its place on its
    // object; then `collect` finds nothing.
    Ref<const Rect> alive(only);
    auto collect = [&] {
        nodes.Clear();
        if (only) {
            if (Rect::Of(only->Owner()) == only) nodes.Collect(only->Owner(), -1, only->Size());
            return;
        }
        for (const Canvas* canvas : Canvas::Roots())
            nodes.Collect(canvas->Owner(), -1, Rect::Of(canvas->Owner())->Size());
    };
    // Lists everyone first and calls them afterwards, since a call may start a layout that refills
    // `nodes`. The references keep alive those whom an earlier call destroys; those no longer
    // running are passed over.
    auto tell = [&](auto wants, auto call) {
        std::vector<Ref<Behaviour>> told = std::exchange(spare, {});  // who is told may start a layout of its own
        for (const Node& node : nodes.nodes)
            if (Behaviour* one = wants(node)) told.push_back(Ref(one));
        for (size_t i = 0; i < told.size(); i++)
            if (told[i]->Running()) call(*told[i]);
        bool any = !told.empty();
        told.clear();
        spare = std::move(told);
        return any;
    };
    for (int round = 0; round < mostRounds; round++) {
        collect();
        auto changedText = [](const Node& node) { return node.label && node.label->HasNews() ? node.label : nullptr; };
        if (tell(changedText, [](Behaviour& label) { static_cast<Label&>(label).TellNews(); })) collect();
        nodes.Arrange();
        auto resized = [](const Node& node) {
            return node.rect->watched && node.rect->told != node.size ? node.rect : nullptr;
        };
        bool again = tell(resized, [](Behaviour& behaviour) {
            Rect& rect = static_cast<Rect&>(behaviour);
            // Read afresh, since an earlier subscriber may have changed it, and noted before
            // publishing, so that a change made by the subscriber counts as new.
            rect.told = rect.Size();
            rect.onResize.Publish(rect.told);
        });
        // Listeners after the layout have to wait for a round in which no watched size has
        // changed.
        if (again) continue;
        // The cast leads from the interface across to the behaviour; for a node without a listener
        // it gives null, which `tell` leaves out.
        auto listens = [](const Node& node) { return dynamic_cast<Behaviour*>(node.listener); };
        // `|=` doesn't cut short, so every listener is called even after one has asked for another
        // round.
        tell(listens, [&](Behaviour& behaviour) { again |= dynamic_cast<IAfterLayout&>(behaviour).AfterLayout(); });
        if (!again) return;
    }
    if (only) return;
    Log::Warning("The layout has not settled after {} rounds: somebody changes a size when told of one.", mostRounds);
}

void Layout::Run() { Settle(nullptr); }
void Layout::Rebuild(const Rect& rect) { Settle(&rect); }
