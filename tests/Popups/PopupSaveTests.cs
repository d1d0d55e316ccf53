namespace Tests.PopupsTests;

/// <summary>What the player earns, buys or sets in a popup must be saved before a crash a few seconds later.</summary>
public sealed class PopupSaveTests
{
    [Theory]
    [TakesLong]
    [InlineData("home")]
    [InlineData("board")]
    public void EveryChangeByAButtonOfAPopupIsSaved(string place)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        var tour = game.StartWithAllFeaturesAndGetPopups(place);
        game.User.ChangeGems(5000);
        game.User.SaveBoard();

        var audit = new SaveAudit(game);
        List<string> lost = [];
        foreach (var (name, open) in tour.Where(popup => popup.Name is not ("Quit" or "DeleteAccount")))
        {
            HashSet<string> pressed = ["CloseButton"];
            while (TryPressNextButton(game, open, pressed))
            {
                try
                {
                    audit.CheckSaveFile();
                }
                catch (HeadlessGameException failure)
                {
                    lost.Add($"{name}, {pressed.Last()}: {failure.Message}");
                }
                HastyInputTests.CloseAllPopupsAndReturn(game, place);
            }
        }
        Assert.True(lost.Count == 0, string.Join("\n", lost));
    }

    /// <summary>
    /// The time of a bubble is extended while the player is idle or in a menu. After two idle minutes nothing else changes, so the extended
    /// time itself must cause a save.
    /// </summary>
    [Theory]
    [InlineData("Dart")]
    [InlineData("ShopButton")]
    [InlineData("the clock")]
    public void TheExtendedTimeOfABubbleIsSaved(string cause)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.Start().SetLevelAndBoosters(9, 1);
        const string BubbledItem = "11_4 bubbled";
        const int TenMinutesInMs = 600_000;
        game.PutItem(BubbledItem, 3, 4);
        var bubble = game.FindItem(3, 4)!.Entity;
        var end = bubble.BubbleFinishAtTick += TenMinutesInMs;
        if (cause != "the clock")
            game.Tap(cause);
        game.RunFor(150);
        if (cause == "the clock")
            game.ShiftClock(60);
        else
            game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.True(bubble.BubbleFinishAtTick > end);
        new SaveAudit(game).CheckSaveFile();
    }

    /// <summary>Opens the popup and presses the next button whose name is not in the set. Returns false if there is none.</summary>
    private static bool TryPressNextButton(HeadlessGame game, Action open, HashSet<string> pressed)
    {
        open();
        game.RunFor(1);
        if (PopupManager.FindTopLayerPopup<BasePopup>() is not { } popup)
            return false;
        if (
            HeadlessEngine.GetReachableButtons().FirstOrDefault(node => node.IsSelfOrDescendantOf(popup.Node) && pressed.Add(node.Name))
            is not { } button
        )
            return false;
        game.Tap(Camera.WorldToScreen(button.WorldRect.Center));
        game.RunFor(2);
        if (HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton") != null)
            game.ConfirmPurchase();
        return true;
    }
}
