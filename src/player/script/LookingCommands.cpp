// The commands that tell what is on the screen and in the scenes.
#include <stdexcept>

#include "engine/Engine.h"
#include "engine/text/Texts.h"
#include "engine/views/input/Finger.h"
#include "engine/views/widgets/Widget.h"
#include "player/script/Script.h"

namespace script {

using namespace engine;

namespace {
std::string Rounded(float value) { return ToText(value, "0.##"); }

// The shapes of a model are left out, but not what it carries.
bool IsShapeOnly(const Object& object) {
    for (const Component* component : object.Components())
        if (component->Type().name != "Part") return false;
    const std::vector<Ref<Object>> children = object.Children();
    return std::all_of(children.begin(), children.end(), [](const Ref<Object>& child) { return IsShapeOnly(*child); });
}

void DescribeObject(std::string& out, const Object& object, std::size_t depth) {
    out += std::string(depth * 2, ' ') + object.name;
    if (!object.ActiveSelf()) {
        out += " (off)\n";
        return;
    }
    std::string components, text;
    bool isWidget = false;
    for (Component* component : object.Components()) {
        const std::string& type = component->Type().name;
        if (type == "Rect") isWidget = true;
        else components += (components.empty() ? ": " : ", ") + type + (component->Enabled() ? "" : " (off)");
        if (Widget* widget = dynamic_cast<Widget*>(component); widget && text.empty()) text = widget->ReadOut();
    }
    out += components;
    if (const glm::vec3 at = object.Position(); !isWidget && at != glm::vec3(0))
        out += " at " + Rounded(at.x) + " " + Rounded(at.y) + " " + Rounded(at.z);
    if (!text.empty()) out += " \"" + ReplaceAll(text, "\n", "\\n") + "\"";
    out += '\n';
    const bool isModel = components.find("Model") != std::string::npos;
    for (const Ref<Object>& child : object.Children())
        if (!isModel || !IsShapeOnly(*child)) DescribeObject(out, *child, depth + 1);
}

std::string DescribeTree(const std::string& name) {
    std::string out;
    if (!name.empty()) {
        const Ref<Object> found = Finger::Find(name);
        if (!found) throw std::runtime_error(Finger::WhyMissing(name));
        DescribeObject(out, *found, 0);
    } else {
        for (int scene = 0; scene < SceneCount(); ++scene)
            for (const Object* root : std::vector<Object*>(RootObjects(scene))) DescribeObject(out, *root, 0);
    }
    if (!out.empty()) out.pop_back();
    return out;
}

void ListWidgets(Words&) {
    for (const Ref<Object>& widget : Finger::Pressable()) {
        const std::string text = ReplaceAll(Finger::Read(widget), "\n", "\\n");
        Print(widget->Path() + (text.empty() ? "" : " \"" + text + "\""));
    }
}

const Command lookingCommands[] = {
    {"tree", [](Words& words) { Print(DescribeTree(words.Text())); }},
    {"widgets", &ListWidgets},
};
}  // namespace

}  // namespace script
