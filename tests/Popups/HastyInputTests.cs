/*
 * Plays like an impatient player and checks that nothing is spent or lost by it.
 * AssertHastyInputCostsNothing takes a list of popups for one screen, opens each, lets
 * SwipeOverButtonsAndClosePopup mistreat it, and compares what the player owns before and after.
 * CloseAllPopupsAndReturnToScreen then restores the screen for the next popup. Two more tests tap
 * quickly through a reward presentation above the shop and play the game hastily from the first
 * level to the eighth.
 */
using Tests.BoardWeeksTests;
using Tests.ShopTests;

namespace Tests.PopupsTests;

/// <summary>Swipes, double taps, repeated Escape and impatience must not buy or lose anything.</summary>
public sealed class HastyInputTests
{
    private const float SecondsBetweenHastyInputs = 0.1f;

    [Fact]
    public void SwipesDoubleTapsAndEscapeCostNothingInAnyPopupOnTheHomeScreen()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        AssertHastyInputCostsNothing(game, "home", game.StartWithAllFeaturesAndGetPopups("home"));
    }

    [Fact]
    public void SwipesDoubleTapsAndEscapeCostNothingInAnyPopupOnTheBoard()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        AssertHastyInputCostsNothing(game, "board", game.StartWithAllFeaturesAndGetPopups("board"));
    }

    [Fact]
    public void SwipesDoubleTapsAndEscapeCostNothingInAnyPopupOnAnEventBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // Takes three popups from those of the normal board and adds the shop, which is opened
        // here directly.
        var popups = PopupOpeners
            .GetBoardPopupOpeners(game)
            .Where(popup => popup.Name is "Energy" or "Inventory" or "ItemTree")
            .Append(("Shop", () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true))));
        AssertHastyInputCostsNothing(game, "event board", popups);
    }

    [Fact]
    [SlowTest]
    public void PlayerWhoTapsAsSoonAsThePointerWorksGetsFromLevelOneToLevelEight()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        HeadlessGame.SetPaymentStoreEnabled(true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.Start();
        // From here on, the audit checks the save after every completed frame of the long game
        // below.
        game.FrameCompleted += new SaveAudit(game).CheckItemsAreSavedOnce;
        // Throws if an error is logged, or if the player can't continue.
        new SimulatedPlayer(game, isHasty: true).PlayUntil(() => game.User.Level >= 8);
    }

    private static void AssertHastyInputCostsNothing(HeadlessGame game, string screen, IEnumerable<(string Name, Action Open)> popups)
    {
        // The player gets gems and coins first, because an accidental purchase shows up as a loss
        // only if she can afford it.
        game.User.ChangeGems(500);
        game.User.ChangeCoins(500);

        // Losses are collected and asserted after the loop, so one run names all popups that cost
        // something.
        List<string> losses = [];
        var popupReports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        foreach (var (name, open) in popups)
        foreach (var byKey in new[] { false, true })
        {
            open();
            // Counted after opening, so that only the hasty input can cause a difference.
            var before = GetOwnedCurrencyAndItemCounts(game);
            SwipeOverButtonsAndClosePopup(game, byKey);
            // The counts are compared one by one, and a gain in one does not make up for a drop in
            // another: 600 gems that become 590 are a loss even if the energy has risen.
            if (GetOwnedCurrencyAndItemCounts(game).Zip(before).Any(pair => pair.First < pair.Second))
                losses.Add($"{name}: {string.Join(' ', before)} became {string.Join(' ', GetOwnedCurrencyAndItemCounts(game))}");
            CloseAllPopupsAndReturnToScreen(game, screen);
        }
        Assert.DoesNotContain(popupReports, report => report.PopupDetail == "Give up");
        Assert.True(losses.Count == 0, string.Join("\n", losses));
    }

    /// <param name="chestArtName">The chest that opens in the presentation; null if the reward is shown without a chest.</param>
    [Theory]
    [InlineData(null)]
    [InlineData("gift-box")]
    public void ClosingARewardPresentationWithQuickTapsBuysNothingInTheShopBehindIt(string? chestArtName)
    {
        const int Gems = 100;
        using var game = new ShopTestGame().StartAtLevel(5, gems: Gems);
        game.TapEach("ShopButton");
        // The card must cost gems, since gems are what the test counts. Its button is the target
        // of all taps, first through the presentation and later in the open shop.
        var priceButton = Node
            .Root.GetComponentInChildren<ShopHotSalesSection>()!
            .SlotViews.First(card => card.Slot.PriceType == ShelfSlotPriceType.Gem)
            .PriceButton.Node;
        RewardPresentationOpener.OpenRewardPresentation(
            [RewardEntry.CreateForItem(ItemSetIDs.MakeUp, 1, 1)],
            new() { ChestArtName = chestArtName },
            () => { }
        );
        TapQuicklyUntilPresentationHasClosedAndFadedOut();
        Assert.Equal(Gems, game.User.Gem);
        Assert.Equal(nameof(ShopPopup), game.PopupName);

        // The shop can be seen clearly now, so the same tap buys something.
        game.RunFor(SecondsBetweenHastyInputs);
        // This purchase shows that the taps did aim at a working button; otherwise the unchanged
        // gems above would prove nothing.
        TapPriceButton();
        Assert.True(game.User.Gem < Gems);

        void TapQuicklyUntilPresentationHasClosedAndFadedOut()
        {
            const int TapsDuringFadeOut = 3,
                MaxTaps = 60;
            // Only taps after which the shop is the top popup count toward the three, so they fall
            // into the time when the presentation is fading out. The limit of 60 ends the loop if
            // the presentation never closes.
            for (
                int taps = 0, tapsOnShop = 0;
                tapsOnShop < TapsDuringFadeOut && taps < MaxTaps;
                taps++, game.RunFor(SecondsBetweenHastyInputs)
            )
            {
                TapPriceButton();
                if (game.PopupName == nameof(ShopPopup))
                    tapsOnShop++;
            }
        }

        void TapPriceButton() => game.Tap(Camera.WorldToScreen(priceButton.WorldRect.Center));
    }

    /// <summary>
    /// The last number adds up items on the board, in the inventory and among the active rewards,
    /// so moving one between them is no loss: 20 + 3 + 1 and 19 + 4 + 1 both give 24. Merging two
    /// items does lower it by one.
    /// </summary>
    private static int[] GetOwnedCurrencyAndItemCounts(HeadlessGame game)
    {
        var (save, user) = (game.GameRoot.PlayerSave, game.User);
        return
        [
            user.Gem,
            user.Coin,
            user.Energy,
            user.Boosters.Sum(booster => booster.BoosterCount),
            game.Board.Items.Count() + save.Inventory.InventoryItems.Count + user.ActiveRewards.Count,
        ];
    }

    private static void SwipeOverButtonsAndClosePopup(HeadlessGame game, bool usesEscapeKey)
    {
        // In the Escape round, the first press comes only 0.1 seconds after the popup has opened.
        game.RunFor(SecondsBetweenHastyInputs);
        if (usesEscapeKey)
            game.PressKey(Key.Escape);
        // Waits at most 30 * 0.1 = 3 seconds for the game to accept input, and then goes on in any
        // case.
        for (var waits = 0; waits < 30 && !game.AcceptsInput; waits++)
            game.RunFor(SecondsBetweenHastyInputs);
        game.RunFor(2 * SecondsBetweenHastyInputs);
        // If Escape has already closed the popup, a swipe would merge items on the board.
        if (game.PopupName == "none")
            return;
        // The start points are copied into a list before the first swipe, because a swipe can
        // change which buttons are reachable. Each swipe runs 60 pixels toward the middle: on a
        // screen 1,000 wide, one from 700 ends at 640 and one from 300 at 360.
        foreach (
            var start in HeadlessEngine
                .GetReachableButtons()
                .Select(button => Camera.WorldToScreen(button.WorldRect.Center))
                .Take(12)
                .ToList()
        )
            game.Drag(start, start with { X = start.X + (start.X > Screen.Width / 2 ? -60 : 60) }, 0.05f);
        game.ScrollWheel("px:560,1300", -2);
        game.RunFor(SecondsBetweenHastyInputs);

        if (usesEscapeKey)
        {
            // With no popup open, Escape leads out of the game.
            for (var presses = 0; presses < 3 && game.PopupName != "none"; presses++, game.RunFor(2 * SecondsBetweenHastyInputs))
                game.PressKey(Key.Escape);
        }
        else if (HeadlessEngine.FindVisibleNode($"{game.PopupName}/CloseButton") is { } close)
        {
            // The position is worked out once, so the second tap hits the same spot even if the
            // popup has closed and something else lies there.
            var at = Camera.WorldToScreen(close.WorldRect.Center);
            for (var taps = 0; taps < 2; taps++, game.RunFor(SecondsBetweenHastyInputs))
                game.Tap(at);
        }
    }

    /// <summary>
    /// Brings the game back to a state without popups on the wanted screen. Any name other than
    /// "home" stands for a board, so "event board" also leads to the PlayButton if the game has
    /// ended up at home.
    /// </summary>
    internal static void CloseAllPopupsAndReturnToScreen(HeadlessGame game, string screen)
    {
        for (var tries = 0; tries < 20 && !(game.AcceptsInput && game.PopupName == "none"); tries++)
        {
            // The energy multiplier popup opens again until the player has answered it.
            PopupManager.FindActivePopup<EnergyMultiplierPopup>()?.OnCloseClicked();
            // ToList makes a copy to walk through, as closing popups can change the set of active
            // ones.
            PopupManager.GetActivePopups().ToList().ForEach(popup => popup.Close());
            game.RunFor(0.4f);
        }
        if (screen == "home" && game.ScreenName != "home")
            game.GoHomeAndClosePopupsUntil(() => false);
        else if (screen != "home" && game.ScreenName == "home")
        {
            game.Tap("PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        }
    }
}
