/*
 * Taps the buttons of one screen in turn and demands a visible answer: a popup or a warning text.
 * The list of buttons is collected once, before the first tap, so the screen must be back in its
 * resting state after each round. The local function closes whatever opened, and the wait at the
 * end of the loop confirms it.
 */
namespace Tests.ScreensTests;

public class ScreenButtonTests : ScreenTestBase
{
    [Theory]
    [InlineData("GameplayScreen", 7)]
    [InlineData("MetaScreen", 11)]
    public void EveryButtonOpensAPopupOrShowsAMessageWithoutStoppingTheGame(string screen, int minButtonCount)
    {
        RestartWithChangedSave(user => user.Level = 12);
        Tap(screen == "MetaScreen" ? "HomeButton" : MiddleCell);
        var buttons = Node
            .Root.FindDescendant(screen)!
            .GetComponentsInChildren<Button>(activeOnly: true)
            .FindAll(button => button.Node.Name is not ("HomeButton" or "PlayButton" or "SellButtonController"))
            .FindAll(button => !button.Node.Path.Contains("TaskStripArea") && !button.Node.Path.Contains("BoosterArea"));
        // Without a minimum, the loop would pass even if it found no buttons.
        Assert.True(buttons.Count >= minButtonCount, $"Only {buttons.Count} buttons show");

        foreach (var button in buttons)
        {
            // Tapping the centre of this very button avoids a search by name, which could find a
            // namesake.
            Game.Tap(Camera.WorldToScreen(button.Node.WorldRect.Center));
            Game.RunFor(0.3f);
            Assert.True(PopupManager.IsAnyPopupActive() || CountWarningTexts() > 0, $"{button.Node.Path} does not answer");
            CloseWhatTheButtonOpened();
            // A warning text that still shows would count as the answer of the next button.
            Game.RunUntil(() => CountWarningTexts() == 0 && !PopupManager.IsAnyPopupActive() && Game.AcceptsInput);
        }

        void CloseWhatTheButtonOpened()
        {
            // A popup may ignore the key while it is still opening.
            WaitUntilIdle();
            if (PopupManager.IsAnyPopupActive())
                Game.PressKey(Key.Escape);
            WaitUntilIdle();
            // The calendar shows the day's gift when it closes.
            while (Game.PopupName == nameof(RewardPresentationPopup))
                Tap("RewardPresentationPopup/ContinueButton");
            if (IsVisible("PrizeWheelPopup/CloseButton"))
                Tap("PrizeWheelPopup/CloseButton");
        }
    }

    private static int CountWarningTexts() => Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true).Count;
}
