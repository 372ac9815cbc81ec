#pragma once

#include <functional>
#include <vector>

#include "engine/views/widgets/ScrollView.h"

namespace engine {

// A scrolling list of any length: only as many items exist as are seen, and they are filled anew as they come into
// view. The item is the child named "item" of the content, or of the list itself; it is used as the template.
//
//     cards->Fill(owned.size(), [this](Object& item, int index) { item.GetComponent<Card>()->Show(owned[index]); });
class List : public ScrollView {
public:
    using Show = std::function<void(Object& item, int index)>;

    Ref<Object> item;
    int columns = 1;
    float gap = 0;         // units between two items
    glm::vec4 padding{0};  // left, top, right, bottom

    // Replaces all entries at once; stays where it is scrolled to, as far as there are entries.
    void Fill(int count, Show show);
    void SetCount(int count);  // with the function from before
    int Count() const { return count; }

    std::vector<Ref<Object>> VisibleItems() const;  // by index
    Ref<Object> ItemAt(int index) const;            // none while out of view
    void ScrollTo(int index, bool glide = false);

    void OnCreate() override;
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    struct Shown {
        int index;
        Ref<Object> object;
    };
    void Measure();
    void Update(bool refill);
    void Put(const Ref<Object>& shownItem, int index);

    int count = 0;
    Show show;
    glm::vec2 cell{0};
    glm::vec2 seenScroll{0}, seenSize{0};
    std::vector<Shown> shown;
    std::vector<Ref<Object>> spare;
};

}  // namespace engine
