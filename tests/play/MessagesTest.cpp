#include "tests/play/PlayTest.h"

namespace {

using MessagesTest = PlayTest;

/// What a message still has to set off happens once, whatever takes its place or closes it.
TEST_F(MessagesTest, NoAnswerIsLost) {
    Person::FoundClub(folder);
    Person person({folder});
    GoHome(person);
    int first = 0, second = 0;
    const auto begin = [&] {
        first = second = 0;
        Hub().OpenPopupMessage("Bought", [&] { first++; });
        person.Wait(0.5f);
    };
    const auto expect = [&](int one, int two) {
        person.Wait(1);
        EXPECT_EQ(std::pair(first, second), std::pair(one, two));
        EXPECT_FALSE(PopUpController::IsAnyOpen());
    };
    begin();
    Hub().OpenPopupMessageYesNo("The connection was lost. Again?", [&] { second++; });
    person.Tap("txtYesNo_Yes");
    expect(1, 1);

    begin();
    person.Tap("bottomButtonBuilt");  // can't be reached
    person.Wait(0.5f);
    EXPECT_TRUE(person.Sees("messagePopup"));
    Hub().bottomButtonBuilt->Set(true);  // the town closes whatever lies over it
    expect(1, 0);

    Hub().OpenPopupMessageYesNo("Sell him?", [&] { second++; });
    person.Wait(0.5f);
    PopUpController::CloseAllPopup();
    expect(1, 0);
}

}  // namespace
