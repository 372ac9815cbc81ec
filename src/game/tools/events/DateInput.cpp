#include "game/tools/events/DateInput.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/tools/operator/Form.h"

namespace game {

REGISTER(DateInput);

void DateInput::OnCreate() {
    const int thisYear = DateTime::UtcNow().Year();
    year->options = {ToText(thisYear), ToText(thisYear + 1)};
    year->SelectQuietly(0);
    for (const Ref<TextField>& input : {month, day})
        input->ended.Add(this, [input](const std::string& text) {
            if (text.size() == 1 && ParseInt(text)) input->text = "0" + text;
        });
}

DateTime DateInput::Read(const std::string& what) const {
    const int y = *ParseInt(year->options.at(static_cast<std::size_t>(year->Selected())));
    const int m = ParseInt(month->text).value_or(0), d = ParseInt(day->text).value_or(0);
    if (m < 1 || m > 12 || d < 1 || d > DateTime::DaysInMonth(y, m)) throw Form::Mistake(what + " is no day of the calendar");
    return {y, m, d};
}

void DateInput::Show(const DateTime& date) {
    std::vector<std::string>& years = year->options;
    const std::string wanted = ToText(date.Year(), "0000");
    const auto place = std::ranges::lower_bound(years, wanted);
    const int index = static_cast<int>(place - years.begin());
    if (place == years.end() || *place != wanted) years.insert(place, wanted);
    year->SelectQuietly(index);
    month->text = date.Format("MM");
    day->text = date.Format("dd");
}

void DateInput::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(year, month, day);
}

}  // namespace game
