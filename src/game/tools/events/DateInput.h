#pragma once

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// A day: its year from a list, its month and day typed.
class DateInput : public Component {
public:
    Ref<Dropdown> year;
    Ref<TextField> month, day;

    DateTime Read(const std::string& what) const;  // throws a Form::Mistake for a day that doesn't exist
    void Show(const DateTime& date);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
