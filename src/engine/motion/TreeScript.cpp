#include "engine/motion/TreeScript.h"

#include "engine/content/Content.h"

namespace engine {

namespace {
const ContentType<TreeScript> trees("trees");

using Node = TreeScript::Node;
Node NodeFrom(const Value& written, int& count);

// "WalkToTarget(5, 2.5)", "SetBool('Rage', true)", or "!HasTarget" for the opposite.
Node TaskFrom(const std::string& text, int& count) {
    Node node;
    node.index = count++;
    if (text.starts_with('!')) {
        node.kind = Node::Kind::Invert;
        node.children.push_back(TaskFrom(text.substr(1), count));
        return node;
    }
    const std::size_t open = text.find('(');
    node.task = text.substr(0, open);
    if (open == std::string::npos) return node;
    if (!text.ends_with(')')) throw std::runtime_error("a bracket is missing in " + text);
    std::string arguments = "[" + text.substr(open + 1, text.size() - open - 2) + "]";
    std::replace(arguments.begin(), arguments.end(), '\'', '"');
    node.arguments = Value::Parse(arguments).Items();
    return node;
}

void AddChildren(Node& node, const Value& written, int& count) {
    if (!written.IsArray()) {
        node.children.push_back(NodeFrom(written, count));
        return;
    }
    for (const Value& child : written.Items()) node.children.push_back(NodeFrom(child, count));
    if (node.children.empty()) throw std::runtime_error("a branch of the tree is empty");
}

void Renumber(Node& node, int& count) {
    node.index = count++;
    for (Node& child : node.children) Renumber(child, count);
}

// Another tree as a branch.
Node UsedTree(const std::string& key, int& count) {
    const std::shared_ptr<TreeScript> used = Content::Get<TreeScript>(key);
    if (!used) throw std::runtime_error("there is no tree " + key);
    Node branch = used->root;
    Renumber(branch, count);
    return branch;
}

Node NodeFrom(const Value& written, int& count) {
    if (written.IsText()) return TaskFrom(written.Text(), count);
    if (const Value* key = written.Find("use")) return UsedTree(key->Text(), count);
    Node node;
    node.index = count++;
    if (written.IsArray()) {
        node.kind = Node::Kind::Sequence;
        AddChildren(node, written, count);
        return node;
    }
    constexpr std::pair<const char*, Node::Kind> KINDS[] = {{"sequence", Node::Kind::Sequence},
                                                            {"selector", Node::Kind::Selector},
                                                            {"parallel", Node::Kind::Parallel},
                                                            {"repeat", Node::Kind::Repeat},
                                                            {"invert", Node::Kind::Invert}};
    for (const auto& [name, kind] : KINDS) {
        const Value* children = written.Find(name);
        if (!children) continue;
        node.kind = kind;
        const bool one = kind == Node::Kind::Repeat || kind == Node::Kind::Invert;  // a list is a sequence there
        if (one) node.children.push_back(NodeFrom(*children, count));
        else AddChildren(node, *children, count);
        if (const Value* times = written.Find("times")) node.times = static_cast<int>(times->Whole());
        return node;
    }
    throw std::runtime_error("a branch is a sequence, selector, parallel, repeat or invert");
}
}  // namespace

void TreeScript::Describe(Fields& f) {
    Value written;
    f("root", written);
    if (!f.Reading()) return;
    nodeCount = 0;
    root = NodeFrom(written, nodeCount);
}

// A file is the root itself.
bool TreeScript::Expand(const Value& written, Value& whole) {
    if (written.IsObject() && written.Find("root")) return false;
    whole = Value(Value::Members{{"root", written}});
    return true;
}

}  // namespace engine
