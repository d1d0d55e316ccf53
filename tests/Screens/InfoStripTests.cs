/*
 * Checks the strip that describes the selected board item: its name, hint and countdown, and the
 * buttons to recharge, unlock, pop, free or sell it. A test usually restarts with a save that has
 * one item in the middle cell, taps that cell, and compares the visible nodes with the saved item
 * and the user's gems. The strip follows the selection, so the tap must come before anything is
 * read. Prices are read from the buttons, which keeps the tests valid when the balance changes.
 * GetHintsAndButtons condenses the whole strip into one string for the test that goes through many
 * kinds of items.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public class InfoStripTests : ScreenTestBase
{
    [Fact]
    public void SkippingARechargeCostsThePriceOnItsButton()
    {
        const int Gems = 500;
        SelectRechargingSpawner(Gems);
        // The price is read before the tap, while the button is sure to be there. A price of 20
        // would have to leave 480 gems, both in the user's data and in the text of the top bar.
        var price = int.Parse(GetText("RechargeWithGemsButtonView/PriceText"));

        Tap("RechargeWithGemsButtonView");
        Assert.Equal(Gems - price, User.Gem);
        Assert.Equal($"{Gems - price}", TopBar.GemText.Text);
        Assert.NotEqual(SpawnerState.NO_CAPACITY, SavedItemInMiddleCell!.SpawnerState);
        Assert.False(IsVisible("Countdown"));
    }

    [Fact]
    public void ARechargeContinuesIfThePlayerHasTooFewGemsToSkipIt()
    {
        SelectRechargingSpawner(gems: 0);

        // The button can be tapped without enough gems, but the tap must change nothing: the gems,
        // the saved state and the countdown all stay.
        Tap("RechargeWithGemsButtonView");
        Assert.Equal(0, User.Gem);
        Assert.Equal("0", TopBar.GemText.Text);
        Assert.Equal(SpawnerState.NO_CAPACITY, SavedItemInMiddleCell!.SpawnerState);
        Assert.True(IsVisible("Countdown"));
    }

    /// <summary>
    /// Leaves an empty spawner selected at level 2, with its recharge running and the ad button on
    /// show. The pattern for the countdown accepts 50s to 59s, so a few seconds may pass between
    /// the restart and the check.
    /// </summary>
    private void SelectRechargingSpawner(int gems)
    {
        RestartWithChangedSave(user => (user.Level, user.Gem) = (2, gems), EmptySpawner);
        Tap(MiddleCell);
        Assert.True(IsVisible("RechargeWithAdButtonView"));
        // ChargingSpawner has a minute to wait.
        Assert.Matches("^5.s$", GetText("Countdown"));
    }

    /// <summary>The test changes one condition after the other, and each change adds to those before it.</summary>
    [Fact]
    public void AnAdClipIsOfferedOnlyForCheapRechargesWithinTheDailyLimit()
    {
        RestartWithChangedSave(user => user.Level = 9, EmptySpawner);
        Tap(MiddleCell);
        var sets = Balance.ShownBoardItemSetsConfig;
        // The real price of this spawner serves as the limit below, so the test sits exactly on
        // the boundary whatever the price is.
        int price = int.Parse(GetText("RechargeWithGemsButtonView/PriceText"));
        const int DailyLimit = 3,
            NoPriceLimit = 0;
        // The variable keeps hold of the config that the game uses, so later steps change the
        // conditions in place, without a restart or a new selection.
        var ads = new RewardedAdsConfigForDays
        {
            Active = true,
            NthDayIntervalEnd = 9999,
            SpawnerRechargeAdCap = DailyLimit,
            SpawnerSkipGemLimit = price,
        };
        Balance.RewardedAdsConfig = new() { ConfigItemList = [ads] };
        // Big capacity is switched on from the start to keep the rule about running empty out of
        // the way until the last steps.
        sets.SpawnersUseBigCapacity = true;

        // A price equal to the limit still counts as cheap. With a price of 20, a limit of 20
        // offers the clip and a limit of 19 does not.
        AssertOffered(true);
        ads.SpawnerSkipGemLimit = price - 1;
        AssertOffered(false);
        // A limit of zero means that there is no limit, not that every price is too high.
        ads.SpawnerSkipGemLimit = NoPriceLimit;
        AssertOffered(true);

        // The clip is refused as soon as the count reaches the limit, so with a limit of 3 the
        // third clip of the day is the last.
        User.RewardedAdEntity.SpawnerRechargeAdCount = DailyLimit;
        AssertOffered(false);
        // The daily limit counts only while the config is active.
        ads.Active = false;
        AssertOffered(true);

        // After an ad clip, a spawner must run empty a few times before the next clip is offered. Spawners with their big capacity are
        // exempt.
        SavedItemInMiddleCell!.NoCapacityCounter = 2;
        AssertOffered(true);
        // Without big capacity the counter of 2 set above now matters, and the offer goes away
        // although nothing else has changed.
        sets.SpawnersUseBigCapacity = false;
        AssertOffered(false);

        // Runs the game for a second before looking, so that the strip can take in the changed
        // values. The item stays selected throughout.
        void AssertOffered(bool isOffered)
        {
            Game.RunFor(1);
            Assert.Equal(isOffered, IsVisible("RechargeWithAdButtonView"));
        }
    }

    [Fact]
    public void AnOrdinaryItemShowsItsNameAndLevelWithoutACountdown()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(Makeup2));
        Tap(MiddleCell);
        Assert.Equal(LocalizedTexts.Get($"key_item_{Makeup2}"), GetText("NameText"));
        Assert.Equal("Level 2", GetText("SelectedItemInfoPanel/LevelText"));
        // Both nodes have to be hidden, as one visible node makes the condition true and fails the
        // test.
        Assert.False(IsVisible("Countdown") || IsVisible("RechargeWithGemsButtonView"));
    }

    [Fact]
    public void TheNameOfTheSelectedItemFollowsTheLanguage()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(Makeup2));
        Localizer.Instance.SelectLanguage("de");
        // The app restarts after the change of language, and only then is the item selected. The
        // expected text is looked up afterwards too, so it comes from the same language as the
        // strip.
        Game.Master.RestartApp();
        WaitUntilIdle();
        Tap(MiddleCell);
        Assert.Equal(LocalizedTexts.Get($"key_item_{Makeup2}"), GetText("NameText"));
    }

    /// <summary>
    /// Selects all items in order and then in reverse order, so each item is selected after two different ones. The info strip must show
    /// nothing of the previous item.
    /// </summary>
    [Fact]
    public void TheInfoStripShowsOnlyTheHintAndButtonsOfTheSelectedItem()
    {
        // Each row pairs an item, with an optional word for its state, with the text expected from
        // GetHintsAndButtons. The names must stand in the order in which that method lists them:
        // the hint first, then the parts in the order of its array.
        const string RoyalChest = "130_1";
        (string Item, string HintsAndButtons)[] items =
        [
            (Makeup2, "mergehint SellButton"),
            ($"{Makeup2} jelly", "FreeItemWithGemsButton SellButton"),
            (MakeupBag4, "taphint SellButton"),
            ($"{MakeupBag4} empty", "Countdown RechargeWithAdButton RechargeWithGemsButton SellButton"),
            (Energy1, "collecthint SellButton"),
            (WoodenChest, "Countdown StartUnlockingButton SellButton"),
            ($"{WoodenChest} charging", "Countdown SkipWithAdButton SkipWithGemsButton SellButton"),
            ($"{RoyalChest} charging", "Countdown SkipWithAdButton SkipWithGemsButton SellButton"),
            ($"{WoodenChest} charged", "taphint SellButton"),
            ($"{Makeup3} bubbled", "Countdown PopWithAdButton PopWithGemsButton PopBubbleButton"),
            (VendingMachine1, "feedhint SellButton"),
            ($"{Hair3} boxed", "TextWithoutSelectedItem"),
        ];
        RestartWithChangedSave(user => (user.Level, user.Gem) = (9, 500));
        // The twelve rows give 24 rounds. The second item, for example, follows the first on the
        // way there and the third on the way back, so leftovers of either would show up.
        foreach (var (item, hintsAndButtons) in items.Concat(items.Reverse()))
        {
            // The new item goes into the cell that MiddleCell taps, replacing the item of the
            // previous round.
            Game.PutItem(item, 3, 4);
            Game.RunFor(0.3f);
            Tap(MiddleCell);
            // The item is part of both tuples only so that a failure names the row it belongs to.
            Assert.Equal((item, hintsAndButtons), (item, GetHintsAndButtons()));
            // Only items with a skip button are checked here. Countdown and button are visible
            // together for them, so their rectangles must not overlap.
            if (HeadlessEngine.FindVisibleNode("SelectedItemButtons/SkipWithAdButton") is { } button)
                Assert.False(
                    HeadlessEngine.FindVisibleNode("Countdown")!.WorldRect.Overlaps(button.WorldRect),
                    $"{GetText("Countdown")} lies behind a button"
                );
        }
    }

    [Fact]
    public void ATapOnAMachineShowsThatItNeedsItemsAndASecondTapNamesThem()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(VendingMachine1));
        Tap(MiddleCell);
        Assert.Equal("· bring it what it wants", GetText("SelectedItemInfoPanel/HintText"));
        // The item is already selected, so this second tap does not select it but asks the machine
        // for what it needs. The answer comes as a toast, not in the strip.
        Tap(MiddleCell);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Text.Text == "Wake it with tokens!"
        );
    }

    [Fact]
    public void AChestStartsToUnlockAtATapAndOpensAtOnceForGems()
    {
        RestartWithChangedSave(user => user.Gem = 500, CreateItem(WoodenChest));
        Tap(MiddleCell);
        // The countdown shows how long unlocking takes, but it does not run yet.
        var wait = GetText("Countdown");
        // Two seconds would change a running countdown, so an unchanged text proves that it stands
        // still.
        Game.RunFor(2);
        Assert.Equal(wait, GetText("Countdown"));
        Tap("StartUnlockingButton");
        Game.RunFor(2);
        // The finish time is compared with Unix milliseconds, so the difference is divided by 1000
        // to get the seconds that the formatter takes. This ties the text on screen to the saved
        // time.
        var seconds = (SavedItemInMiddleCell!.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        Assert.NotEqual(wait, GetText("Countdown"));
        Assert.Equal(DurationFormatter.FormatDuration(seconds), GetText("Countdown"));
        Assert.Equal(ChestState.CHARGING, SavedItemInMiddleCell!.ChestState);

        // The price is read only now, because the skip button belongs to a chest that is already
        // unlocking.
        var price = int.Parse(GetText("SkipWithGemsButton/PriceText"));
        Tap("SkipWithGemsButton");
        Assert.Equal(ChestState.CHARGED, SavedItemInMiddleCell.ChestState);
        Assert.Equal(500 - price, User.Gem);
    }

    [Fact]
    public void AChestBeyondTheUnlockingLimitStaysLockedWithAWarning()
    {
        RestartWithChangedSave(user => user.Level = 7, CreateItem(WoodenChest));
        // Fills every unlocking slot with other chests, so the one in the middle is the first
        // beyond the limit: with a limit of 2 it would be the third. ToList fixes the cells in
        // advance, because each PutItem changes which cells are free.
        foreach (var cell in Game.Board.GetFreeCells().Take(Game.Board.BoardData.MaxChargingChestCount).ToList())
        {
            Game.PutItem(WoodenChest, cell.BoardIndex.x, cell.BoardIndex.y);
            Tap($"{cell.BoardIndex.x},{cell.BoardIndex.y}");
            Tap("StartUnlockingButton");
        }
        Tap(MiddleCell);
        Tap("StartUnlockingButton");
        Assert.Equal(ChestState.WAITING, SavedItemInMiddleCell!.ChestState);
        Assert.True(IsVisible("ChestInfoPanel/ChestLimitWarning"));

        // A tap elsewhere closes the warning, and another attempt to unlock the chest shows it again.
        Tap("px:560,60");
        Assert.False(IsVisible("ChestInfoPanel/ChestLimitWarning"));
        Tap(MiddleCell);
        Tap("StartUnlockingButton");
        Assert.True(IsVisible("ChestInfoPanel/ChestLimitWarning"));
    }

    [Fact]
    public void JellyCanBeRemovedForGems()
    {
        RestartWithChangedSave(
            user => (user.Level, user.Gem) = (2, 500),
            new()
            {
                SetID = MakeupSetId,
                Level = 4,
                IsJelly = true,
            }
        );
        Tap(MiddleCell);
        // The sell button is visible for jelly too, so the test looks at its active state and not
        // at its visibility.
        Assert.False(IsSellButtonActive);
        var price = int.Parse(GetText("FreeItemWithGemsButton/PriceText"));
        Tap("FreeItemWithGemsButton");
        Assert.False(SavedItemInMiddleCell!.IsJelly);
        Assert.Equal(500 - price, User.Gem);
        Assert.True(IsSellButtonActive);
    }

    [Fact]
    public void ABubbleThatAnAdClipCanPopHasNoGemButton()
    {
        RestartWithChangedSave(user => user.Level = 2, CreateBubble(3));
        // The terms of the bubble's offer are changed before the tap, so the strip already finds
        // them when the item is selected.
        Game.Board.BoardData.GetBubbleLevelAndTaskRequirements(SavedItemInMiddleCell!, out var offer);
        (offer!.Rewarded, Balance.ShownBoardBubblesConfig.AllowGemSkipWithRewarded) = (true, false);
        Tap(MiddleCell);
        Assert.True(IsVisible("PopWithAdButton"));
        Assert.False(IsVisible("PopWithGemsButton"));
    }

    [Fact]
    public void ABubbleCanBePoppedForGems()
    {
        RestartWithChangedSave(user => (user.Level, user.Gem) = (2, 500), CreateBubble(6));
        Tap(MiddleCell);
        var price = int.Parse(GetText("PopWithGemsButton/PriceText"));
        Tap("PopWithGemsButton");
        // Popping keeps the item in its cell and only takes the bubble away, so the same item is
        // expected there, now ready to be sold.
        Assert.Equal(Makeup6, $"{SavedItemInMiddleCell}");
        Assert.False(SavedItemInMiddleCell!.IsBubbled);
        Assert.Equal(500 - price, User.Gem);
        Assert.True(IsSellButtonActive);
    }

    /// <summary>
    /// Describes the strip as one string of names separated by spaces, with the hint before the
    /// parts. UndoButton is in the list although no row expects it, so an undo button left over
    /// from earlier would fail the comparison.
    /// </summary>
    private static string GetHintsAndButtons()
    {
        string[] parts =
        [
            "TextWithoutSelectedItem",
            "Countdown",
            "RechargeWithAdButtonView",
            "RechargeWithGemsButtonView",
            "SkipWithAdButton",
            "SkipWithGemsButton",
            "StartUnlockingButton",
            "PopWithAdButton",
            "PopWithGemsButton",
            "FreeItemWithGemsButton",
            "PopBubbleButton",
            "SellButtonController",
            "UndoButton",
        ];
        // A hint is recognised by its text: "merge" becomes "mergehint", and the strip must show
        // the text of "key_info_mergehint". A text that matches none of the five adds nothing, so
        // a new hint needs an entry here.
        var hints = new[] { "merge", "tap", "collect", "feed", "waiting" }
            .Select(hint => hint + "hint")
            .Where(hint =>
                IsVisible("SelectedItemInfoPanel/HintText")
                && GetText("SelectedItemInfoPanel/HintText") == LocalizedTexts.Get("key_info_" + hint)
            );
        // Endings are cut to keep the expected rows short: "SellButtonController" becomes
        // "SellButton" and "RechargeWithAdButtonView" becomes "RechargeWithAdButton".
        var shown = parts
            .Where(part => IsVisible("SelectedItemButtons/" + part))
            .Select(part => part.Replace("View", "").Replace("Controller", ""));
        return string.Join(' ', hints.Concat(shown));
    }

    /// <summary>
    /// Tells by the sprite whether selling is possible, since the button can be visible without
    /// being active. The button has to be on screen, as a missing node makes this throw instead of
    /// returning false.
    /// </summary>
    private static bool IsSellButtonActive =>
        HeadlessEngine.FindVisibleNode("SellButtonController")!.GetComponent<SellButtonController>() is { } button
        && button.SellImage.Sprite == button.SellSpriteActive;
}
