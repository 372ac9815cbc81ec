#include "engine/views/widgets/Dropdown.h"

#include "engine/Engine.h"
#include "engine/drawing/Screen.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/layout/Container.h"
#include "engine/views/widgets/ScrollView.h"

namespace engine {

namespace {
REGISTER(Dropdown);
constexpr int ABOVE_EVERYTHING = 30000;
}  // namespace

void Dropdown::SelectQuietly(int index) {
    if (index < 0 || index >= static_cast<int>(options.size())) return;
    selected = index;
    SetText(options[static_cast<std::size_t>(index)]);
}

void Dropdown::Select(int index) {
    const int before = selected;
    SelectQuietly(index);
    if (selected != before) changed.Invoke(selected);
}

void Dropdown::OnCreate() {
    Button::OnCreate();
    SelectQuietly(selected);
}

void Dropdown::Clicked() {
    if (IsOpen()) Close();
    else Open();
    Button::Clicked();
}

// A cover over the whole screen that closes the list, and the list beside the field, on the side with more room.
void Dropdown::Open() {
    if (IsOpen() || options.empty()) return;
    const Ref<Object> cover = Object::Create(object->name + " options");
    list = cover;
    cover->AddComponent<Canvas>()->order = ABOVE_EVERYTHING;
    const Ref<Button> outside = cover->AddComponent<Button>();
    outside->click.Add(Ref<Entity>(this), [this] { Close(); });

    const Box field = rect->ScreenBox();
    const bool below = field.min.y > Screen::Height() - field.max.y;
    const float rowHeight = std::max(field.Size().y * 0.9f, 60.f);
    const float height =
        std::min(rowHeight * static_cast<float>(options.size()) + 24, (below ? field.min.y : Screen::Height() - field.max.y) - 20);
    const Ref<Image> frame = Object::Create("frame", cover)->AddComponent<Image>();
    frame->style = "options";
    frame->rect->SetAnchors({0, 0}, {0, 0});
    frame->rect->SetPivot({0, below ? 1 : 0});
    frame->rect->SetSize({field.Size().x, height});
    frame->rect->SetPosition({field.min.x, below ? field.min.y - 6 : field.max.y + 6});

    const Ref<Object> scrolled = Object::Create("scroll", frame->object);
    Object::Create("content", scrolled)->AddComponent<Column>();
    const Ref<ScrollView> scroll = scrolled->AddComponent<ScrollView>();
    scroll->rect->SetAnchor("fill");
    scroll->rect->SetMargin(glm::vec4(12));
    for (int i = 0; i < static_cast<int>(options.size()); ++i) {
        const Ref<Button> option = Object::Create("option" + std::to_string(i), scroll->content->object)->AddComponent<Button>();
        option->style = i == selected ? "option selected" : "option";
        option->SetText(options[static_cast<std::size_t>(i)]);
        option->rect->SetHeight(rowHeight);
        option->click.Add(Ref<Entity>(this), [this, i] {
            Close();
            Select(i);
        });
    }
    cover->GetComponent<Rect>()->LayOut();
}

void Dropdown::Close() {
    Destroy(list);
    list = nullptr;
}

void Dropdown::OnDisable() {
    Button::OnDisable();
    Close();
}

std::string Dropdown::ReadOut() { return selected < static_cast<int>(options.size()) ? options[static_cast<std::size_t>(selected)] : ""; }

void Dropdown::Describe(Fields& f) {
    FIELDS(options);
    Button::Describe(f);
    FIELDS(selected, changed);
}

}  // namespace engine
