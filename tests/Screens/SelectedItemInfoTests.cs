/*
 * Tests the strip that describes the selected item on the board: its name, hint, countdown and the
 * buttons that fit its state. Most tests put an item into the middle cell through
 * RestartWithChangedSave or PutItem, tap the cell to select it, and then compare the visible nodes
 * with the saved item and the player's gems. The tests of ad clips instead change the balance
 * values of the running game and look at the strip again a second later. Prices are read from the
 * buttons before the tap, so the tests do not depend on the configured amounts.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public class SelectedItemInfoTests : ScreenTestBase
{
    [Fact]
    public void SkippingARechargeCostsThePriceOnItsButton()
    {
        const int Gems = 500;
        SelectRechargingSpawner(Gems);
        var price = int.Parse(GetText("RechargeSpawnerWithGemsButtonView/PriceText"));

        Tap("RechargeSpawnerWithGemsButtonView");
        // The price was read before the tap because the button goes away with the recharge. The
        // save, the top bar and the spawner must agree on the result.
        Assert.Equal(Gems - price, User.Gem);
        Assert.Equal($"{Gems - price}", TopBar.GemText.Text);
        Assert.NotEqual(SpawnerState.NO_CAPACITY, SavedItemInMiddleCell!.SpawnerState);
        Assert.False(IsVisible("Countdown"));
    }

    [Fact]
    public void ARechargeContinuesIfThePlayerHasTooFewGemsToSkipIt()
    {
        // With 0 gems any price is too high, so the tap must leave both the gems and the spawner
        // as they were.
        SelectRechargingSpawner(playerGems: 0);

        Tap("RechargeSpawnerWithGemsButtonView");
        Assert.Equal(0, User.Gem);
        Assert.Equal("0", TopBar.GemText.Text);
        Assert.Equal(SpawnerState.NO_CAPACITY, SavedItemInMiddleCell!.SpawnerState);
        Assert.True(IsVisible("Countdown"));
    }

    /// <summary>
    /// Leaves the empty spawner selected with its countdown running. The pattern below accepts 50
    /// to 59 seconds, so slow steps before it would make it fail.
    /// </summary>
    private void SelectRechargingSpawner(int playerGems)
    {
        RestartWithChangedSave(user => (user.Level, user.Gem) = (2, playerGems), EmptySpawner);
        Tap(MiddleCell);
        Assert.True(IsVisible("RechargeSpawnerWithAdButtonView"));
        // The countdown of EmptySpawner started at one minute.
        Assert.Matches("^5.s$", GetText("Countdown"));
    }

    /// <summary>
    /// A price limit of 0 switches the limit off; it does not forbid clips for all prices.
    /// </summary>
    private const int DailyAdClipLimit = 3,
        NoPriceLimit = 0;

    [Fact]
    public void AnAdClipIsOfferedOnlyForRechargesUpToThePriceLimit()
    {
        var adConfig = SetAdConfigAndSelectEmptySpawner();
        int price = int.Parse(GetText("RechargeSpawnerWithGemsButtonView/PriceText"));

        // The limit is inclusive: at a price of 20, a limit of 20 still offers the clip and 19
        // does not. The config object is the one in use, so the change needs no restart.
        adConfig.SpawnerSkipGemLimit = price;
        Assert.True(IsAdClipOffered());
        adConfig.SpawnerSkipGemLimit = price - 1;
        Assert.False(IsAdClipOffered());
        // Read as an ordinary number, 0 would be below the price and hide the button.
        adConfig.SpawnerSkipGemLimit = NoPriceLimit;
        Assert.True(IsAdClipOffered());
    }

    [Fact]
    public void TheDailyLimitOfAdClipsAppliesOnlyWhileItsConfigIsActive()
    {
        var adConfig = SetAdConfigAndSelectEmptySpawner();
        Assert.True(IsAdClipOffered());
        // Three clips watched out of three allowed use up the day's share.
        User.RewardedAdEntity.SpawnerRechargeAdCount = DailyAdClipLimit;
        Assert.False(IsAdClipOffered());
        // The counter still stands at the limit, so the button can only return because the limit
        // no longer applies.
        adConfig.Active = false;
        Assert.True(IsAdClipOffered());
    }

    // An ad clip sets the counter of a spawner to 3.
    private const int AdClipDelayCounterAfterSpawnerRanEmptyOnce = 2,
        AdClipDelayCounterAfterSpawnerRanEmptyTwice = 1;

    /// <summary>
    /// The counter goes down each time the spawner runs empty: 3 after the clip, then 2, which
    /// still blocks the offer, then 1, which allows it. The test sets these values directly instead
    /// of emptying the spawner.
    /// </summary>
    [Fact]
    public void AfterAnAdClipASpawnerMustRunEmptyTwiceBeforeTheNextClip()
    {
        SetAdConfigAndSelectEmptySpawner();
        // The helper above has switched big capacity on, and with it the counter would have no
        // effect.
        Balance.ItemSetsConfigOfMainBoard.SpawnersUseBigCapacity = false;
        SavedItemInMiddleCell!.NoCapacityCounter = AdClipDelayCounterAfterSpawnerRanEmptyOnce;
        Assert.False(IsAdClipOffered());
        SavedItemInMiddleCell!.NoCapacityCounter = AdClipDelayCounterAfterSpawnerRanEmptyTwice;
        Assert.True(IsAdClipOffered());
    }

    [Fact]
    public void SpawnersWithBigCapacityOfferAnAdClipEachTimeTheyRunEmpty()
    {
        SetAdConfigAndSelectEmptySpawner();
        // The same counter value blocks the offer when big capacity is off, so this shows that the
        // setting alone makes the difference.
        SavedItemInMiddleCell!.NoCapacityCounter = AdClipDelayCounterAfterSpawnerRanEmptyOnce;
        Balance.ItemSetsConfigOfMainBoard.SpawnersUseBigCapacity = true;
        Assert.True(IsAdClipOffered());
    }

    /// <summary>
    /// Selects an empty spawner under an ad config that permits clips, so that a test has to change
    /// just the one condition it is about.
    /// </summary>
    private RewardedAdsDayRangeConfig SetAdConfigAndSelectEmptySpawner()
    {
        RestartWithChangedSave(user => user.Level = 9, EmptySpawner);
        Tap(MiddleCell);
        var adConfig = new RewardedAdsDayRangeConfig
        {
            Active = true,
            NthDayIntervalEnd = 9999,
            SpawnerRechargeAdCap = DailyAdClipLimit,
            SpawnerSkipGemLimit = NoPriceLimit,
        };
        // Replaces the whole list, so no other day range can apply. The returned object is the one
        // in this list, and tests change it afterwards.
        Balance.RewardedAdsConfig = new() { ConfigItemList = [adConfig] };
        Balance.ItemSetsConfigOfMainBoard.SpawnersUseBigCapacity = true;
        return adConfig;
    }

    private bool IsAdClipOffered()
    {
        // The strip needs time to take in a changed config or counter; an immediate look would see
        // the old state.
        Game.RunFor(1);
        return IsVisible("RechargeSpawnerWithAdButtonView");
    }

    [Fact]
    public void AnOrdinaryItemShowsItsNameAndLevelWithoutACountdown()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(MakeupLevel2));
        Tap(MiddleCell);
        Assert.Equal(LocalizedTexts.Get($"key_item_{MakeupLevel2}"), GetText("NameText"));
        Assert.Equal("Level 2", GetText("SelectedItemInfoPanel/LevelText"));
        // Hints of other item kinds must be absent too, since the strip is shared by them.
        Assert.False(IsVisible("Countdown") || IsVisible("RechargeSpawnerWithGemsButtonView"));
    }

    [Fact]
    public void TheNameOfTheSelectedItemFollowsTheLanguage()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(MakeupLevel2));
        var englishName = GetItemName();
        Localizer.Instance.SelectLanguage("de");
        // The restart drops the selection, which is why the cell is tapped again below.
        Game.GameRoot.GameRestart.RestartApp();
        WaitUntilIdle();
        Tap(MiddleCell);
        Assert.Equal(GetItemName(), GetText("NameText"));
        // Guards against a false success: if the language had not changed, the comparison above
        // would still hold with the English name in both places.
        Assert.NotEqual(englishName, GetText("NameText"));

        // Looks the name up at each call, so the result depends on the language selected at that
        // time.
        static string GetItemName() => LocalizedTexts.Get($"key_item_{MakeupLevel2}");
    }

    private const string RoyalChest = "130_1";

    /// <summary>Selects each item after two different ones.</summary>
    [Fact]
    public void TheInfoStripShowsOnlyTheHintAndButtonsOfTheSelectedItem()
    {
        (string Item, string HintsAndButtons)[] items =
        [
            (MakeupLevel2, "mergehint SellButton"),
            ($"{MakeupLevel2} jelly", "RemoveJellyWithGemsButton SellButton"),
            (MakeupBagLevel4, "taphint SellButton"),
            ($"{MakeupBagLevel4} empty", "Countdown RechargeSpawnerWithAdButton RechargeSpawnerWithGemsButton SellButton"),
            (EnergyLevel1, "collecthint SellButton"),
            (WoodenChest, "Countdown StartUnlockingButton SellButton"),
            ($"{WoodenChest} charging", "Countdown SkipUnlockTimeWithAdButton SkipUnlockTimeWithGemsButton SellButton"),
            ($"{RoyalChest} charging", "Countdown SkipUnlockTimeWithAdButton SkipUnlockTimeWithGemsButton SellButton"),
            ($"{WoodenChest} charged", "taphint SellButton"),
            ($"{MakeupLevel3} bubbled", "Countdown PopWithAdButton PopWithGemsButton OpenBubblePopupButton"),
            (VendingMachineLevel1, "feedhint SellButton"),
            ($"{HairLevel3} boxed", "NoItemSelectedText"),
        ];
        // Level 9 and 500 gems are set once; the items then replace one another in the same
        // running game.
        RestartWithChangedSave(user => (user.Level, user.Gem) = (9, 500));
        // The second pass goes backwards, so an item also follows its successor in the list. Parts
        // left over from either neighbour would then appear in the result.
        foreach (var (item, hintsAndButtons) in items.Concat(items.Reverse()))
        {
            PutAndSelectItemInMiddleCell(item);
            // The item stands on both sides so that a failure message tells which one it was.
            Assert.Equal($"{item}: {hintsAndButtons}", $"{item}: {GetVisibleHintsAndButtons()}");
        }
    }

    [Theory]
    [InlineData(WoodenChest)]
    [InlineData(RoyalChest)]
    public void TheCountdownOfAnUnlockingChestIsNotBehindAButton(string chest)
    {
        RestartWithChangedSave(user => (user.Level, user.Gem) = (9, 500));
        PutAndSelectItemInMiddleCell($"{chest} charging");
        // Compares the areas on screen, since both nodes count as visible even when one covers the
        // other.
        var countdown = HeadlessEngine.FindVisibleNode("Countdown")!.WorldRect;
        var button = HeadlessEngine.FindVisibleNode("SelectedItemButtons/SkipUnlockTimeWithAdButton")!.WorldRect;
        Assert.False(countdown.Overlaps(button), $"{GetText("Countdown")} lies behind a button");
    }

    /// <summary>
    /// The text is an item code, optionally followed by a state, such as "charging" or "jelly". The
    /// short run lets the new item settle in its cell before the tap.
    /// </summary>
    private void PutAndSelectItemInMiddleCell(string item)
    {
        Game.PutItem(item, 3, 4);
        Game.RunFor(0.3f);
        Tap(MiddleCell);
    }

    [Fact]
    public void ATapOnAMachineShowsThatItNeedsItemsAndASecondTapNamesThem()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(VendingMachineLevel1));
        Tap(MiddleCell);
        Assert.Equal("· bring it what it wants", GetText("SelectedItemInfoPanel/HintText"));
        // The first tap selected the machine; a tap on the already selected machine brings up the
        // message.
        Tap(MiddleCell);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Text.Text == "Wake it with tokens!"
        );
    }

    [Fact]
    public void TheCountdownOfAChestRunsOnlyAfterThePlayerHasStartedToUnlockIt()
    {
        RestartWithChangedSave(itemInMiddleCell: CreateItem(WoodenChest));
        Tap(MiddleCell);
        var unlockDuration = GetText("Countdown");
        // Two seconds are enough to change a running countdown, so equal texts prove that it
        // stands still.
        Game.RunFor(2);
        Assert.Equal(unlockDuration, GetText("Countdown"));

        Tap("StartUnlockingButton");
        Game.RunFor(2);
        // Both times are in milliseconds. The expected text comes from the saved finish time, so
        // the strip and the save are checked against each other.
        var secondsLeft = (SavedItemInMiddleCell!.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        Assert.NotEqual(unlockDuration, GetText("Countdown"));
        Assert.Equal(TimeFormatter.GetDurationText(secondsLeft), GetText("Countdown"));
        Assert.Equal(ChestState.CHARGING, SavedItemInMiddleCell!.ChestState);
    }

    [Fact]
    public void GemsUnlockAChestAtOnce()
    {
        const int Gems = 500;
        RestartWithChangedSave(user => user.Gem = Gems, CreateItem(WoodenChest));
        Tap(MiddleCell);
        // The price for skipping is offered only once unlocking has begun.
        Tap("StartUnlockingButton");
        var price = int.Parse(GetText("SkipUnlockTimeWithGemsButton/PriceText"));
        Tap("SkipUnlockTimeWithGemsButton");
        Assert.Equal(ChestState.CHARGED, SavedItemInMiddleCell!.ChestState);
        Assert.Equal(Gems - price, User.Gem);
    }

    [Fact]
    public void EachAttemptToUnlockAChestBeyondTheLimitFailsWithAWarning()
    {
        const string PositionOutsideWarning = "px:560,60";
        RestartWithChangedSave(user => user.Level = 7, CreateItem(WoodenChest));
        // Fills the allowance with chests in other cells, so the one in the middle is the first
        // beyond it.
        UnlockAsManyOtherChestsAsAllowed();
        TryUnlockChestInMiddleCell();
        Assert.Equal(ChestState.WAITING, SavedItemInMiddleCell!.ChestState);
        Assert.True(IsWarningVisible());

        // The first warning must be gone before the second attempt, or its remains would pass for
        // a new warning.
        Tap(PositionOutsideWarning);
        Assert.False(IsWarningVisible());

        TryUnlockChestInMiddleCell();
        Assert.True(IsWarningVisible());

        void UnlockAsManyOtherChestsAsAllowed()
        {
            // The list fixes the cells before the loop starts to fill them with chests.
            foreach (var cell in Game.Board.Grid.GetFreeCells().Take(Game.Board.BoardData.MaxChargingChestCount).ToList())
            {
                Game.PutItem(WoodenChest, cell.BoardIndex.x, cell.BoardIndex.y);
                Tap($"{cell.BoardIndex.x},{cell.BoardIndex.y}");
                Tap("StartUnlockingButton");
            }
        }

        void TryUnlockChestInMiddleCell()
        {
            // The tap elsewhere, or on another chest, has taken the selection away, so the chest
            // must be selected again.
            Tap(MiddleCell);
            Tap("StartUnlockingButton");
        }

        static bool IsWarningVisible() => IsVisible("ChestInfoPanel/ChestLimitWarning");
    }

    [Fact]
    public void JellyCanBeRemovedForGems()
    {
        const int Gems = 500;
        RestartWithChangedSave(
            user => (user.Level, user.Gem) = (2, Gems),
            new()
            {
                SetID = MakeupSetId,
                Level = 4,
                IsJelly = true,
            }
        );
        // Jelly does not prevent selection, only the sale.
        Tap(MiddleCell);
        // An item can be sold only without jelly.
        Assert.False(IsSellButtonActive);
        var price = int.Parse(GetText("RemoveJellyWithGemsButton/PriceText"));
        Tap("RemoveJellyWithGemsButton");
        Assert.False(SavedItemInMiddleCell!.IsJelly);
        Assert.Equal(Gems - price, User.Gem);
        Assert.True(IsSellButtonActive);
    }

    [Fact]
    public void TheConfigCanHideTheGemButtonOfABubbleThatAnAdClipCanPop()
    {
        RestartWithChangedSave(user => user.Level = 2, CreateBubble(itemLevel: 3));
        // The config is found through the set and level of the saved bubble. Both settings are
        // changed before the tap, so the strip is first shown with them.
        var bubbleConfig = Game.Board.BoardData.GetBubbleConfig(SavedItemInMiddleCell!.ToItemInfo());
        // "Rewarded" means that an ad clip can pop the bubble.
        bubbleConfig.Rewarded = true;
        Balance.BubblesConfigOfMainBoard.AllowGemSkipWithRewarded = false;
        Tap(MiddleCell);
        Assert.True(IsVisible("PopWithAdButton"));
        Assert.False(IsVisible("PopWithGemsButton"));
    }

    [Fact]
    public void ABubbleCanBePoppedForGems()
    {
        const int Gems = 500;
        RestartWithChangedSave(user => (user.Level, user.Gem) = (2, Gems), CreateBubble(itemLevel: 6));
        Tap(MiddleCell);
        var price = int.Parse(GetText("PopWithGemsButton/PriceText"));
        Tap("PopWithGemsButton");
        // The text form of an item is its code. It must be the same item as before, only without
        // its bubble.
        Assert.Equal(MakeupLevel6, $"{SavedItemInMiddleCell}");
        Assert.False(SavedItemInMiddleCell!.IsBubbled);
        Assert.Equal(Gems - price, User.Gem);
        Assert.True(IsSellButtonActive);
    }

    /// <summary>
    /// Describes the strip as one line of text, which lets a test compare what shows and what does
    /// not in a single step. The order is fixed: hints first, then the parts in the order of the
    /// list below, whatever their places on screen. Expected texts must follow it.
    /// </summary>
    private static string GetVisibleHintsAndButtons()
    {
        string[] parts =
        [
            "NoItemSelectedText",
            "Countdown",
            "RechargeSpawnerWithAdButtonView",
            "RechargeSpawnerWithGemsButtonView",
            "SkipUnlockTimeWithAdButton",
            "SkipUnlockTimeWithGemsButton",
            "StartUnlockingButton",
            "PopWithAdButton",
            "PopWithGemsButton",
            "RemoveJellyWithGemsButton",
            "OpenBubblePopupButton",
            "SellButtonController",
            "UndoButton",
        ];
        // There is one label for hints, so the hint is recognised by comparing its text with the
        // localized text of each key. A text that fits none of them is left out.
        var hints = new[] { "merge", "tap", "collect", "feed", "waiting" }
            .Select(hint => hint + "hint")
            .Where(hint =>
                IsVisible("SelectedItemInfoPanel/HintText")
                && GetText("SelectedItemInfoPanel/HintText") == LocalizedTexts.Get("key_info_" + hint)
            );
        // The search is limited to the strip's own nodes. Cutting the endings turns
        // SellButtonController into SellButton, as the expected texts have it.
        var shown = parts
            .Where(part => IsVisible("SelectedItemButtons/" + part))
            .Select(part => part.Replace("View", "").Replace("Controller", ""));
        return string.Join(' ', hints.Concat(shown));
    }

    /// <summary>
    /// The button is visible even when selling is not possible, so its picture decides. It throws
    /// if no sell button shows at all.
    /// </summary>
    private static bool IsSellButtonActive =>
        HeadlessEngine.FindVisibleNode("SellButtonController")!.GetComponent<SellButtonController>() is { } button
        && button.SellButtonImage.Sprite == button.EnabledSellButtonSprite;
}
