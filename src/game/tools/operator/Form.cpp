/*
 * Turns the text typed into a tool's fields into checked values, and failures into sentences an
 * operator can read. The parsers and checks throw a Mistake at the first wrong value. Code that
 * runs them inside MistakeOf gets that message back, or an empty string when the whole read went
 * through. The checks of IDs rest on the name lookups, which go to the game's tables.
 */
#include "game/tools/operator/Form.h"

#include "engine/text/Texts.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"

namespace game::Form {

namespace {
// Asks Has before it indexes, so an ID without a row gives an empty name. CheckMinion and
// CheckEquipment take that empty name as the sign of a missing row, so a row whose Name is empty
// is refused too.
template <class Row> std::string NameIn(const IdTable<Row>& rows, int id) { return rows.Has(id) ? rows[id]->Name : ""; }
}  // namespace

std::string MistakeOf(const std::function<void()>& read) {
    try {
        read();
        return {};
    } catch (const Mistake& mistake) {
        // Another kind of exception is not caught here and goes on to the caller.
        return mistake.what();
    }
}

bool IsBlank(std::string_view text) { return text.find_first_not_of(" \t") == std::string_view::npos; }

bool IsKey(std::string_view text) {
    // The parameter is unsigned so that bytes of UTF-8 text above 0x7F don't turn negative where
    // char is signed, and pass for control characters.
    const auto isControl = [](unsigned char letter) { return letter < ' ' || letter == 0x7F; };
    return !IsBlank(text) && text.find_first_of("/.#$[]") == std::string_view::npos && std::ranges::none_of(text, isControl);
}

const std::string& Key(const std::string& text, const std::string& what) {
    if (!IsKey(text)) throw Mistake(what + " must not be empty or hold any of / . # $ [ ]");
    // This is the caller's own string, not a copy, so the reference must not outlive `text`.
    return text;
}

int Whole(const std::string& text, const std::string& what, int least) {
    const std::optional<int> number = ParseInt(text);
    if (!number) throw Mistake(what + " is no whole number");
    if (*number < least) throw Mistake(Format("{0} must be {1} or more", what, least));
    return *number;
}

DateTime Date(const std::string& text, const std::string& what) {
    const std::optional<DateTime> date = DateTime::Parse(text);
    if (!date) throw Mistake(what + " is no date such as 2026-03-01");
    return *date;
}

void CheckMinion(int id) {
    if (MinionName(id).empty()) throw Mistake("There is no minion " + ToText(id));
}

void CheckEquipment(int id, int rarity) {
    if (EquipmentName(id).empty()) throw Mistake("There is no item " + ToText(id));
    if (rarity < 0 || rarity > static_cast<int>(Equipment::Rare::Mythic)) throw Mistake("The rarity must be 0 to 4");
}

std::string HeroName(int id) { return NameIn(Tables::Get<HeroDatabase>()->datas, id); }
std::string MinionName(int id) { return NameIn(Tables::Get<MinionDatabase>()->datas, id); }
std::string EquipmentName(int id) { return NameIn(Tables::Get<EquipmentDatabase>()->data, id); }

std::string Reason(const services::Answer& answer) {
    if (answer.code == services::PERMISSION_DENIED) return "Refused: this account is not an operator's";
    return answer.NoConnection() ? "The server did not answer" : answer.message;
}

}  // namespace game::Form
