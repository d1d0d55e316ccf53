namespace Tests.ScreensTests;

public class InfoStripTests : ScreenTest
{
    [Theory]
    [InlineData(500, true)]
    [InlineData(0, false)]
    public void ARechargeIsSkippedForThePriceShownOrNotAtAll(int gems, bool isSkipped)
    {
        Arrange(user => (user.Level, user.Gem) = (2, gems), ChargingSpawner);
        Tap(Middle);
        Assert.Equal((true, true), (Sees("Countdown"), Sees("RechargeWithAdButtonView")));
        Assert.Matches("^5.s$", TextOf("Countdown"));
        var price = int.Parse(TextOf("RechargeWithGemsButtonView/PriceText"));

        Tap("RechargeWithGemsButtonView");
        Assert.Equal(isSkipped ? gems - price : gems, User.Gem);
        Assert.Equal(User.Gem.ToString(), TopBar.GemText.Text);
        Assert.Equal(isSkipped, SavedMiddle!.SpawnerState != SpawnerState.NO_CAPACITY);
        Assert.Equal(!isSkipped, Sees("Countdown"));
    }

    /// <summary>Only so often a day, only as long as it is cheap, and not for one that is emptied again and again.</summary>
    [Fact]
    public void AClipPaysForFewRecharges()
    {
        Arrange(user => user.Level = 9, ChargingSpawner);
        Tap(Middle);
        var sets = Balance.BalanceItemSetConfig;
        var ads = new BalanceRewardedAdConfigModelItem
        {
            Active = true,
            NthDayIntervalEnd = 9999,
            SpawnerRechargeAdCap = 3,
            SpawnerSkipGemLimit = int.Parse(TextOf("RechargeWithGemsButtonView/PriceText")),
        };
        Balance.BalanceRewardedAdConfig = new() { ConfigItemList = [ads] };
        sets.SpawnersUseBigCapacity = true;
        Assert.True(IsOffered());
        Assert.False(IsOffered(() => ads.SpawnerSkipGemLimit--));
        Assert.True(IsOffered(() => ads.SpawnerSkipGemLimit = 0));
        Assert.False(IsOffered(() => User.RewardedAdEntity.SpawnerRechargeAdCount = 3));
        Assert.True(IsOffered(() => ads.Active = false));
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
    public void AnOrdinaryItemShowsItsNameAndNoWait()
    {
        Arrange(middle: new() { SetID = 11, Level = 2 });
        Tap(Middle);
        Assert.Equal((LocalizedTexts.Get("key_item_11_2"), "Level 2"), (TextOf("NameText"), TextOf("SelectedItemInfo/LevelText")));
        Assert.False(Sees("Countdown") || Sees("RechargeWithGemsButtonView"));

        Localizer.Instance.SelectLanguage("de");
        Game.Master.RestartApp();
        Settle();
        Tap(Middle);
        Assert.Equal(LocalizedTexts.Get("key_item_11_2"), TextOf("NameText"));
    }

    /// <summary>Forth and back, so that each follows two others and shows nothing of theirs.</summary>
    [Fact]
    public void TheStripOffersWhatTheItemNeedsAndNothingOfTheOneBefore()
    {
        (string Item, string Offers)[] items =
        [
            ("11_2", "mergehint SellButton"),
            ("11_2 jelly", "FreeItemWithGemsButton SellButton"),
            ("10_4", "taphint SellButton"),
            ("10_4 empty", "Countdown RechargeWithAdButton RechargeWithGemsButton SellButton"),
            ("61_1", "collecthint SellButton"),
            ("111_1", "Countdown StartUnlockingButton SellButton"),
            ("111_1 charging", "Countdown SkipWithAdButton SkipWithGemsButton SellButton"),
            ("130_1 charging", "Countdown SkipWithAdButton SkipWithGemsButton SellButton"),
            ("111_1 charged", "taphint SellButton"),
            ("11_3 bubbled", "Countdown PopWithAdButton PopWithGemsButton PopBubbleButton"),
            ("95_1", "feedhint SellButton"),
            ("12_3 boxed", "NoSelectionText"),
        ];
        Arrange(user => (user.Level, user.Gem) = (9, 500));
        foreach (var (item, offers) in items.Concat(items.Reverse()))
        {
            Game.PutItem(item, 3, 4);
            Game.RunFor(0.3f);
            Tap(Middle);
            Assert.Equal((item, offers), (item, Offers()));
            if (HeadlessEngine.FindVisibleNode("SelectedItemButtons/SkipWithAdButton") is { } button)
                Assert.False(
                    HeadlessEngine.FindVisibleNode("Countdown")!.WorldRect.Overlaps(button.WorldRect),
                    $"{TextOf("Countdown")} lies behind a button"
                );
        }
    }

    [Fact]
    public void AMachineThatIsFedSaysSoAndAtASecondTapAlsoWithWhat()
    {
        Arrange(middle: new() { SetID = 95, Level = 1 });
        Tap(Middle);
        Assert.Equal("· bring it what it wants", TextOf("SelectedItemInfo/HintText"));
        Tap(Middle);
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Text.Text == "Wake it with tokens!"
        );
    }

    [Fact]
    public void AChestIsUnlockedAndThenHurried()
    {
        Arrange(user => user.Gem = 500, new() { SetID = 111, Level = 1 });
        Tap(Middle);
        var wait = TextOf("Countdown");
        Game.RunFor(2);
        Assert.Equal(wait, TextOf("Countdown"));
        Tap("StartUnlockingButton");
        Game.RunFor(2);
        var seconds = (SavedMiddle!.ChargingFinishAtTick - DateUtils.GetCurrentMilliseconds()) / 1000;
        Assert.Equal((true, DurationFormatter.Format(seconds)), (wait != TextOf("Countdown"), TextOf("Countdown")));
        Assert.Equal(ChestState.CHARGING, SavedMiddle!.ChestState);
        var price = int.Parse(TextOf("SkipWithGemsButton/PriceText"));
        Tap("SkipWithGemsButton");
        Assert.Equal((ChestState.CHARGED, 500 - price), (SavedMiddle.ChestState, User.Gem));
    }

    [Fact]
    public void OneChestTooManyKeepsWaitingAndTheNoteClosesAtTheNextTap()
    {
        Arrange(user => user.Level = 7, new() { SetID = 111, Level = 1 });
        foreach (var cell in Game.Board.GetFreeCells().Take(Game.Board.BoardData.MaxChargingChestCount).ToList())
        {
            Game.PutItem("111_1", cell.BoardIndex.x, cell.BoardIndex.y);
            Tap($"{cell.BoardIndex.x},{cell.BoardIndex.y}");
            Tap("StartUnlockingButton");
        }
        Tap(Middle);
        Tap("StartUnlockingButton");
        Assert.Equal((ChestState.WAITING, true), (SavedMiddle!.ChestState, Sees("ChestItemInfo/ChestLimitWarning")));
        Tap("px:560,60");
        Assert.False(Sees("ChestItemInfo/ChestLimitWarning"));
        Tap(Middle);
        Tap("StartUnlockingButton");
        Assert.True(Sees("ChestItemInfo/ChestLimitWarning"));
    }

    [Fact]
    public void JellyIsBoughtOff()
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
        Assert.False(OffersToRemove);
        var price = int.Parse(TextOf("FreeItemWithGemsButton/PriceText"));
        Tap("FreeItemWithGemsButton");
        Assert.Equal((false, 500 - price), (SavedMiddle!.IsJelly, User.Gem));
        Assert.True(OffersToRemove);
    }

    [Fact]
    public void ABubbleThatAClipPopsIsNotSoldForGems()
    {
        Arrange(user => user.Level = 2, Bubble(3));
        Game.Board.BoardData.GetBubbleConditions(SavedMiddle!, out var offer);
        (offer!.Rewarded, Balance.BalanceBubbleConfig.AllowGemSkipWithRewarded) = (true, false);
        Tap(Middle);
        Assert.Equal((true, false), (Sees("PopWithAdButton"), Sees("PopWithGemsButton")));
    }

    [Fact]
    public void ABubbleIsBoughtOpen()
    {
        Arrange(user => (user.Level, user.Gem) = (2, 500), Bubble(6));
        Tap(Middle);
        var price = int.Parse(TextOf("PopWithGemsButton/PriceText"));
        Tap("PopWithGemsButton");
        Assert.Equal((false, 6, 500 - price), (SavedMiddle!.IsBubbled, SavedMiddle.Level, User.Gem));
        Assert.True(OffersToRemove);
    }

    private static string Offers()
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

    private static bool OffersToRemove =>
        HeadlessEngine.FindVisibleNode("SellButtonController")!.GetComponent<SellButtonController>() is { } button
        && button.SellImage.Sprite == button.SellSpriteActive;
}
