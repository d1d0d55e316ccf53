using static Tests.BoardTests.ItemCodes;

namespace Tests.ScreensTests;

public class InfoStripTests : ScreenTest
{
    [Theory]
    [InlineData(500, true)]
    [InlineData(0, false)]
    public void ARechargeIsSkippedForThePriceOnTheButtonIfThereAreEnoughGems(int gems, bool isSkipped)
    {
        Arrange(user => (user.Level, user.Gem) = (2, gems), ChargingSpawner);
        Tap(Middle);
        Assert.True(Sees("RechargeWithAdButtonView"));
        // ChargingSpawner has a minute to wait.
        Assert.Matches("^5.s$", TextOf("Countdown"));
        var price = int.Parse(TextOf("RechargeWithGemsButtonView/PriceText"));

        Tap("RechargeWithGemsButtonView");
        Assert.Equal(isSkipped ? gems - price : gems, User.Gem);
        Assert.Equal(User.Gem.ToString(), TopBar.GemText.Text);
        Assert.Equal(isSkipped, SavedMiddle!.SpawnerState != SpawnerState.NO_CAPACITY);
        Assert.Equal(!isSkipped, Sees("Countdown"));
    }

    [Fact]
    public void AnAdClipIsOfferedOnlyForFewAndCheapRechargesADay()
    {
        Arrange(user => user.Level = 9, ChargingSpawner);
        Tap(Middle);
        var sets = Balance.BalanceItemSetConfig;
        const int DailyLimit = 3;
        var ads = new BalanceRewardedAdConfigModelItem
        {
            Active = true,
            NthDayIntervalEnd = 9999,
            SpawnerRechargeAdCap = DailyLimit,
            SpawnerSkipGemLimit = int.Parse(TextOf("RechargeWithGemsButtonView/PriceText")),
        };
        Balance.BalanceRewardedAdConfig = new() { ConfigItemList = [ads] };
        sets.SpawnersUseBigCapacity = true;
        // The price of the recharge is at the limit, then above it. A limit of 0 is none.
        Assert.True(IsOffered());
        Assert.False(IsOffered(() => ads.SpawnerSkipGemLimit--));
        Assert.True(IsOffered(() => ads.SpawnerSkipGemLimit = 0));

        // The daily limit counts only while the config is active.
        Assert.False(IsOffered(() => User.RewardedAdEntity.SpawnerRechargeAdCount = DailyLimit));
        Assert.True(IsOffered(() => ads.Active = false));

        // After an ad clip the spawner must run empty a few times before the next clip, unless spawners have their big capacity.
        Assert.True(IsOffered(() => SavedMiddle!.NoCapacityCounter = 2));
        Assert.False(IsOffered(() => sets.SpawnersUseBigCapacity = false));

        bool IsOffered(Action? change = null)
        {
            change?.Invoke();
            Game.RunFor(1);
            return Sees("RechargeWithAdButtonView");
        }
    }

    [Fact]
    public void AnOrdinaryItemShowsItsNameAndLevelAndNoCountdown()
    {
        Arrange(middle: CreateItem(Makeup2));
        Tap(Middle);
        Assert.Equal(LocalizedTexts.Get($"key_item_{Makeup2}"), TextOf("NameText"));
        Assert.Equal("Level 2", TextOf("SelectedItemInfo/LevelText"));
        Assert.False(Sees("Countdown") || Sees("RechargeWithGemsButtonView"));
    }

    [Fact]
    public void TheNameOfTheSelectedItemFollowsTheLanguage()
    {
        Arrange(middle: CreateItem(Makeup2));
        Localizer.Instance.SelectLanguage("de");
        Game.Master.RestartApp();
        Settle();
        Tap(Middle);
        Assert.Equal(LocalizedTexts.Get($"key_item_{Makeup2}"), TextOf("NameText"));
    }

    /// <summary>Selects the items in both directions, so that each follows two different ones and must show nothing of them.</summary>
    [Fact]
    public void TheInfoStripShowsOnlyTheHintAndButtonsOfTheSelectedItem()
    {
        const string RoyalChest = "130_1";
        (string Item, string HintsAndButtons)[] items =
        [
            (Makeup2, "mergehint SellButton"),
            ($"{Makeup2} jelly", "FreeItemWithGemsButton SellButton"),
            (Spawner4, "taphint SellButton"),
            ($"{Spawner4} empty", "Countdown RechargeWithAdButton RechargeWithGemsButton SellButton"),
            (Energy1, "collecthint SellButton"),
            (WoodenChest, "Countdown StartUnlockingButton SellButton"),
            ($"{WoodenChest} charging", "Countdown SkipWithAdButton SkipWithGemsButton SellButton"),
            ($"{RoyalChest} charging", "Countdown SkipWithAdButton SkipWithGemsButton SellButton"),
            ($"{WoodenChest} charged", "taphint SellButton"),
            ($"{Makeup3} bubbled", "Countdown PopWithAdButton PopWithGemsButton PopBubbleButton"),
            (SleepingVendingMachine, "feedhint SellButton"),
            ($"{Hair3} boxed", "NoSelectionText"),
        ];
        Arrange(user => (user.Level, user.Gem) = (9, 500));
        foreach (var (item, hintsAndButtons) in items.Concat(items.Reverse()))
        {
            Game.PutItem(item, 3, 4);
            Game.RunFor(0.3f);
            Tap(Middle);
            Assert.Equal((item, hintsAndButtons), (item, GetHintsAndButtons()));
            if (HeadlessEngine.FindVisibleNode("SelectedItemButtons/SkipWithAdButton") is { } button)
                Assert.False(
                    HeadlessEngine.FindVisibleNode("Countdown")!.WorldRect.Overlaps(button.WorldRect),
                    $"{TextOf("Countdown")} lies behind a button"
                );
        }
    }

    [Fact]
    public void AMachineThatNeedsItemsSaysSoAndASecondTapNamesThem()
    {
        Arrange(middle: CreateItem(SleepingVendingMachine));
        Tap(Middle);
        Assert.Equal("· bring it what it wants", TextOf("SelectedItemInfo/HintText"));
        Tap(Middle);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Text.Text == "Wake it with tokens!"
        );
    }

    [Fact]
    public void AChestStartsToUnlockAtATapAndOpensAtOnceForGems()
    {
        Arrange(user => user.Gem = 500, CreateItem(WoodenChest));
        Tap(Middle);
        // The time that unlocking takes does not run yet.
        var wait = TextOf("Countdown");
        Game.RunFor(2);
        Assert.Equal(wait, TextOf("Countdown"));
        Tap("StartUnlockingButton");
        Game.RunFor(2);
        var seconds = (SavedMiddle!.ChargingFinishAtTick - DateUtils.GetCurrentMilliseconds()) / 1000;
        Assert.NotEqual(wait, TextOf("Countdown"));
        Assert.Equal(DurationFormatter.Format(seconds), TextOf("Countdown"));
        Assert.Equal(ChestState.CHARGING, SavedMiddle!.ChestState);

        var price = int.Parse(TextOf("SkipWithGemsButton/PriceText"));
        Tap("SkipWithGemsButton");
        Assert.Equal((ChestState.CHARGED, 500 - price), (SavedMiddle.ChestState, User.Gem));
    }

    [Fact]
    public void AChestBeyondTheLimitOfUnlockingChestsKeepsWaitingAndAWarningSaysSo()
    {
        Arrange(user => user.Level = 7, CreateItem(WoodenChest));
        foreach (var cell in Game.Board.GetFreeCells().Take(Game.Board.BoardData.MaxChargingChestCount).ToList())
        {
            Game.PutItem(WoodenChest, cell.BoardIndex.x, cell.BoardIndex.y);
            Tap($"{cell.BoardIndex.x},{cell.BoardIndex.y}");
            Tap("StartUnlockingButton");
        }
        Tap(Middle);
        Tap("StartUnlockingButton");
        Assert.Equal(ChestState.WAITING, SavedMiddle!.ChestState);
        Assert.True(Sees("ChestItemInfo/ChestLimitWarning"));

        // The next tap closes the warning, and another attempt brings it back.
        Tap("px:560,60");
        Assert.False(Sees("ChestItemInfo/ChestLimitWarning"));
        Tap(Middle);
        Tap("StartUnlockingButton");
        Assert.True(Sees("ChestItemInfo/ChestLimitWarning"));
    }

    [Fact]
    public void JellyCanBeRemovedForGems()
    {
        Arrange(
            user => (user.Level, user.Gem) = (2, 500),
            new()
            {
                SetID = 11,
                Level = 4,
                IsJelly = true,
            }
        );
        Tap(Middle);
        Assert.False(IsSellButtonActive);
        var price = int.Parse(TextOf("FreeItemWithGemsButton/PriceText"));
        Tap("FreeItemWithGemsButton");
        Assert.Equal((false, 500 - price), (SavedMiddle!.IsJelly, User.Gem));
        Assert.True(IsSellButtonActive);
    }

    [Fact]
    public void ABubbleThatAnAdClipPopsHasNoButtonForGems()
    {
        Arrange(user => user.Level = 2, Bubble(3));
        Game.Board.BoardData.GetBubbleConditions(SavedMiddle!, out var offer);
        (offer!.Rewarded, Balance.BalanceBubbleConfig.AllowGemSkipWithRewarded) = (true, false);
        Tap(Middle);
        Assert.True(Sees("PopWithAdButton"));
        Assert.False(Sees("PopWithGemsButton"));
    }

    [Fact]
    public void ABubbleCanBePoppedForGems()
    {
        Arrange(user => (user.Level, user.Gem) = (2, 500), Bubble(6));
        Tap(Middle);
        var price = int.Parse(TextOf("PopWithGemsButton/PriceText"));
        Tap("PopWithGemsButton");
        Assert.Equal((Makeup6, false), ($"{SavedMiddle}", SavedMiddle!.IsBubbled));
        Assert.Equal(500 - price, User.Gem);
        Assert.True(IsSellButtonActive);
    }

    private static string GetHintsAndButtons()
    {
        string[] parts =
        [
            "NoSelectionText",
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
        var hints = new[] { "merge", "tap", "collect", "feed", "waiting" }
            .Select(hint => hint + "hint")
            .Where(hint =>
                Sees("SelectedItemInfo/HintText") && TextOf("SelectedItemInfo/HintText") == LocalizedTexts.Get("key_info_" + hint)
            );
        var shown = parts
            .Where(part => Sees("SelectedItemButtons/" + part))
            .Select(part => part.Replace("View", "").Replace("Controller", ""));
        return string.Join(' ', hints.Concat(shown));
    }

    private static bool IsSellButtonActive =>
        HeadlessEngine.FindVisibleNode("SellButtonController")!.GetComponent<SellButtonController>() is { } button
        && button.SellImage.Sprite == button.SellSpriteActive;
}
