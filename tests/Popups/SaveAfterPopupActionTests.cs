/*
 * Checks that changes made in popups reach the save file soon after they happen. One test presses
 * the buttons of the popups one by one and lets SaveAudit check the save after each; the others
 * postpone the end of a bubble and check that this alone leads to a save.
 */
namespace Tests.PopupsTests;

/// <summary>What the player earns, buys or sets in a popup must survive a crash a few seconds later.</summary>
public sealed class SaveAfterPopupActionTests
{
    [Theory]
    [SlowTest]
    [InlineData("home")]
    [InlineData("board")]
    public void EveryChangeThatAPopupButtonMakesIsSaved(string screen)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var popups = game.StartWithAllFeaturesAndGetPopups(screen);
        game.User.ChangeGems(5000);
        // Saves the gift of gems before the audit, so that it is not taken for an unsaved change
        // of a popup.
        game.User.SavePlayerData();

        var audit = new SaveAudit(game);
        List<string> unsavedChanges = [];
        string[] popupsThatEndTheGame = ["Quit", "DeleteAccount"];
        foreach (var (name, open) in popups.Where(popup => !popupsThatEndTheGame.Contains(popup.Name)))
        {
            // Names in this set are not pressed, so the close button is left out from the start.
            // Each popup gets a set of its own, because button names can repeat between popups.
            HashSet<string> pressedButtons = ["CloseButton"];
            while (TryPressNextPopupButton(game, open, pressedButtons))
            {
                // Nothing is removed from the set, so in practice its last element is the button
                // added by the call above.
                CheckSaveAfterButton(name, pressedButtons.Last());
                HastyInputTests.CloseAllPopupsAndReturnToScreen(game, screen);
            }
        }
        Assert.True(unsavedChanges.Count == 0, string.Join("\n", unsavedChanges));

        void CheckSaveAfterButton(string popup, string button)
        {
            try
            {
                audit.CheckSaveFile();
            }
            catch (HeadlessGameException failure)
            {
                // Failures are collected instead of ending the test, so one run lists each button
                // whose change was lost.
                unsavedChanges.Add($"{popup}, {button}: {failure.Message}");
            }
        }
    }

    [Theory]
    [InlineData("Dart")]
    [InlineData("ShopButton")]
    public void TheNewEndTimeOfABubbleIsSavedAfterABoosterOrTheShopHasPausedItsCountdown(string buttonToOpen) =>
        AssertNewEndTimeOfBubbleIsSaved(
            actionBeforeTwoIdleMinutes: game => game.Tap(buttonToOpen),
            actionThatPostponesEnd: game => game.PressKey(Key.Escape)
        );

    [Fact]
    public void TheNewEndTimeOfABubbleIsSavedAfterAChangeOfTheClock() =>
        AssertNewEndTimeOfBubbleIsSaved(actionBeforeTwoIdleMinutes: _ => { }, actionThatPostponesEnd: game => game.ShiftClock(60));

    /// <summary>
    /// The countdown of a bubble is paused while a booster or the shop is open. After two idle minutes nothing else changes in the save, so
    /// the postponed end itself must cause the game to save.
    /// </summary>
    private static void AssertNewEndTimeOfBubbleIsSaved(
        Action<HeadlessGame> actionBeforeTwoIdleMinutes,
        Action<HeadlessGame> actionThatPostponesEnd
    )
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.Start().SetPlayerLevelAndBoosters(9, 1);
        const int TenMinutesInMs = 600_000,
            MoreThanTwoMinutes = 150;
        game.PutItem($"{ItemCodes.MakeupLevel4} bubbled", 3, 4);
        var bubble = game.FindItem(3, 4)!.Entity;
        // Ten more minutes keep the bubble from ending during the 150 idle seconds. The variable
        // holds the end after this addition, so only a later postponement by the game can exceed
        // it.
        var originalEnd = bubble.BubbleFinishAtTick += TenMinutesInMs;
        actionBeforeTwoIdleMinutes(game);
        game.RunFor(MoreThanTwoMinutes);
        actionThatPostponesEnd(game);
        game.RunFor(1);
        Assert.True(bubble.BubbleFinishAtTick > originalEnd);
        new SaveAudit(game).CheckSaveFile();
    }

    /// <summary>Returns false if every button has been pressed before.</summary>
    private static bool TryPressNextPopupButton(HeadlessGame game, Action openPopup, HashSet<string> pressedButtons)
    {
        // The popup is opened again for each button, because the press before may have closed or
        // changed it.
        openPopup();
        game.RunFor(1);
        if (PopupManager.FindPopupInTopLayer<BasePopup>() is not { } popup)
            return false;
        // Add is both test and record: it returns false for a known name and otherwise stores it.
        // It must come after the check of the popup, or buttons outside would be marked as
        // pressed. FirstOrDefault stops at the first match, so each call adds one name at most.
        if (
            HeadlessEngine
                .GetReachableButtons()
                .FirstOrDefault(node => node.IsSelfOrDescendantOf(popup.Node) && pressedButtons.Add(node.Name))
            is not { } button
        )
            return false;
        game.Tap(Camera.WorldToScreen(button.WorldRect.Center));
        game.RunFor(2);
        // A button that costs real money opens the payment dialog. The purchase must be confirmed
        // for its reward to be part of the check.
        if (HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null)
            game.ConfirmPurchase();
        return true;
    }
}
