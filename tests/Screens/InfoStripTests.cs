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
        Assert.Equal((true, true), (Sees("Clock"), Sees("RewardedButtonView")));
        Assert.Matches("^5.s$", TextOf("Clock"));
        var price = int.Parse(TextOf("GemSkipButtonView/SkipText"));

        Tap("GemSkipButtonView");
        Assert.Equal(isSkipped ? gems - price : gems, User.Gem);
        Assert.Equal(User.Gem.ToString(), TopBar.GemText.Text);
        Assert.Equal(isSkipped, SavedMiddle!.SpawnerState != SpawnerState.NO_CAPACITY);
        Assert.Equal(!isSkipped, Sees("Clock"));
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
            SpawnerSkipGemLimit = int.Parse(TextOf("GemSkipButtonView/SkipText")),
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
            Game.Step(1);
            return Sees("RewardedButtonView");
        }
    }

    [Fact]
    public void AnOrdinaryItemShowsItsNameAndNoWait()
    {
        Arrange(middle: new() { SetID = 11, Level = 2 });
        Tap(Middle);
        Assert.Equal((LocalizedTexts.Get("key_item_11_2"), "Level 2"), (TextOf("ItemDescription"), TextOf("ItemLevel")));
        Assert.False(Sees("Clock") || Sees("GemSkipButtonView"));

        Localizer.Instance.SelectLanguage("de");
        Game.Master.RestartApp();
        Settle();
        Tap(Middle);
        Assert.Equal(LocalizedTexts.Get("key_item_11_2"), TextOf("ItemDescription"));
    }

    /// <summary>Forth and back, so that each follows two others and shows nothing of theirs.</summary>
    [Fact]
    public void TheStripOffersWhatTheItemNeedsAndNothingOfTheOneBefore()
    {
        (string Item, string Offers)[] items =
        [
            ("11_2", "mergehint SellButton"),
            ("11_2 jelly", "JellyGemSkipButton SellButton"),
            ("10_4", "taphint SellButton"),
            ("10_4 empty", "Clock RewardedButton GemSkipButton SellButton"),
            ("61_1", "collecthint SellButton"),
            ("111_1", "Clock ChestUnlockButton SellButton"),
            ("111_1 charging", "Clock ChestRewardedButton ChestSkipButton SellButton"),
            ("130_1 charging", "Clock ChestRewardedButton ChestSkipButton SellButton"),
            ("111_1 charged", "taphint SellButton"),
            ("11_3 bubbled", "Clock BubbleRewardedButton BubbleGemSkipButton BubblePopButton"),
            ("95_1", "feedhint SellButton"),
            ("12_3 boxed", "NotSelectedText"),
        ];
        Arrange(user => (user.Level, user.Gem) = (9, 500));
        foreach (var (item, offers) in items.Concat(items.Reverse()))
        {
            Game.Put(item, 3, 4);
            Game.Step(0.3f);
            Tap(Middle);
            Assert.Equal((item, offers), (item, Offers()));
            if (HeadlessEngine.Visible("NonScaledCanvasView/ChestRewardedButtonView") is { } button)
                Assert.False(HeadlessEngine.Visible("Clock")!.WorldRect.Overlaps(button.WorldRect), $"{TextOf("Clock")} lies behind a button");
        }
    }

    [Fact]
    public void AMachineThatIsFedSaysSoAndAtASecondTapAlsoWithWhat()
    {
        Arrange(middle: new() { SetID = 95, Level = 1 });
        Tap(Middle);
        Assert.Equal("· bring it what it wants", TextOf("ActiveItemInfo/Hint"));
        Tap(Middle);
        Assert.Contains(Node.Root.GetAllInChildren<WarningText>(activeOnly: true), toast => toast.Text.Text == "Wake it with tokens!");
    }

    [Fact]
    public void AChestIsUnlockedAndThenHurried()
    {
        Arrange(user => user.Gem = 500, new() { SetID = 111, Level = 1 });
        Tap(Middle);
        var wait = TextOf("Clock");
        Game.Step(2);
        Assert.Equal(wait, TextOf("Clock"));
        Tap("ChestUnlockButtonView");
        Game.Step(2);
        var seconds = (SavedMiddle!.ChargingFinishAtTick - DateUtils.CurrentMillisecond()) / 1000;
        Assert.Equal((true, DurationText.Of(seconds)), (wait != TextOf("Clock"), TextOf("Clock")));
        Assert.Equal(ChestState.CHARGING, SavedMiddle!.ChestState);
        var price = int.Parse(TextOf("ChestSkipButtonView/SkipText"));
        Tap("ChestSkipButtonView");
        Assert.Equal((ChestState.CHARGED, 500 - price), (SavedMiddle.ChestState, User.Gem));
    }

    [Fact]
    public void OneChestTooManyKeepsWaitingAndTheNoteClosesAtTheNextTap()
    {
        Arrange(user => user.Level = 7, new() { SetID = 111, Level = 1 });
        foreach (var cell in Game.Board.GetAvailableCells().Take(Game.Board.BoardData.MaxChargingChestCount).ToList())
        {
            Game.Put("111_1", cell.BoardIndex.x, cell.BoardIndex.y);
            Tap($"{cell.BoardIndex.x},{cell.BoardIndex.y}");
            Tap("ChestUnlockButtonView");
        }
        Tap(Middle);
        Tap("ChestUnlockButtonView");
        Assert.Equal((ChestState.WAITING, true), (SavedMiddle!.ChestState, Sees("ChestItemInfo/AutoDeselectHandler")));
        Tap("px:560,60");
        Assert.False(Sees("ChestItemInfo/AutoDeselectHandler"));
        Tap(Middle);
        Tap("ChestUnlockButtonView");
        Assert.True(Sees("ChestItemInfo/AutoDeselectHandler"));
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
        var price = int.Parse(TextOf("JellyGemSkipButtonView/SkipText"));
        Tap("JellyGemSkipButtonView");
        Assert.Equal((false, 500 - price), (SavedMiddle!.IsJelly, User.Gem));
        Assert.True(OffersToRemove);
    }

    [Fact]
    public void ABubbleThatAClipPopsIsNotSoldForGems()
    {
        Arrange(user => user.Level = 2, Bubble(3));
        Game.Board.BoardData.GetItemBubbleData(SavedMiddle!, out var offer);
        (offer!.Rewarded, Balance.BalanceBubbleConfig.AllowGemSkipWithRewarded) = (true, false);
        Tap(Middle);
        Assert.Equal((true, false), (Sees("BubbleRewardedButtonView"), Sees("BubbleGemSkipButtonView")));
    }

    [Fact]
    public void ABubbleIsBoughtOpen()
    {
        Arrange(user => (user.Level, user.Gem) = (2, 500), Bubble(6));
        Tap(Middle);
        var price = int.Parse(TextOf("BubbleGemSkipButtonView/SkipText"));
        Tap("BubbleGemSkipButtonView");
        Assert.Equal((false, 6, 500 - price), (SavedMiddle!.IsBubbled, SavedMiddle.Level, User.Gem));
        Assert.True(OffersToRemove);
    }

    private static string Offers()
    {
        string[] parts =
        [
            "NotSelectedText",
            "Clock",
            "RewardedButtonView",
            "GemSkipButtonView",
            "ChestRewardedButtonView",
            "ChestSkipButtonView",
            "ChestUnlockButtonView",
            "BubbleRewardedButtonView",
            "BubbleGemSkipButtonView",
            "JellyGemSkipButtonView",
            "BubblePopButton",
            "SellButtonController",
            "UndoButton",
        ];
        var hints = new[] { "merge", "tap", "collect", "feed", "waiting" }
            .Select(hint => hint + "hint")
            .Where(hint => Sees("ActiveItemInfo/Hint") && TextOf("ActiveItemInfo/Hint") == LocalizedTexts.Get("key_info_" + hint));
        var shown = parts
            .Where(part => Sees("NonScaledCanvasView/" + part))
            .Select(part => part.Replace("View", "").Replace("Controller", ""));
        return string.Join(' ', hints.Concat(shown));
    }

    private static bool OffersToRemove =>
        HeadlessEngine.Visible("SellButtonController")!.Get<SellButtonController>() is { } button
        && button.SellImage.Sprite == button.SellSpriteActive;
}
