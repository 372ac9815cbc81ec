#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class SubBox;

// Asks for a rating in the store, or for a word to the makers. After either the player is never asked again.
class RatingViewController : public PopUpViewBase {
public:
    Ref<Object> AskForRatingView;
    Ref<SubBox> LowStarView;
    Ref<Object> FeedbackButton;  // hidden without a support address

    void ShowView(bool askForRating);
    void GoToRating();
    void SendFeedback();

    void Init() override;
    void Describe(Fields& f) override;

private:
    void CloseAsRated();
};

}  // namespace game
