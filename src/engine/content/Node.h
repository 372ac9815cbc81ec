#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/records/Value.h"

namespace engine {

// An object as it is written in a template, with all that it takes from other templates.
struct Node {
    std::string name;
    std::string used;        // the template that it is made from, if any
    Value::Members members;  // components and what belongs to the object itself
    std::vector<Node> children;

    // A member that stands for a whole object, as `use` does, but one that a function writes out from the member's value:
    //     static const Node::ShortForm form("map", &WriteMap);
    struct ShortForm {
        ShortForm(std::string member, std::function<Value(const Value&)> writeOut);
    };

    // `file` is named when something is wrong.
    static Node Parse(const std::string& name, const Value& written, const std::string& file);
    // A template's node by its key. Throws when there is no such.
    static Node OfTemplate(const std::string& key);

    static bool IsComponent(const std::string& member) { return !member.empty() && member[0] >= 'A' && member[0] <= 'Z'; }
    // A component's value as an object: a bare value belongs to its first field.
    static Value Fields(const std::string& component, const Value& written);

private:
    void Change(Node change);
    void ChangeMember(const std::string& member, Value value);
    Node* Child(std::string_view path);
    Node* FindDeep(std::string_view wanted);
    bool Remove(std::string_view path);
};

}  // namespace engine
