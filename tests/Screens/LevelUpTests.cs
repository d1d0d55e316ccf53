using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public class LevelUpTests : ScreenTestBase
{
    private const int TwoHoursInSeconds = 2 * 3600;

    [Fact]
    public void ThePlayerLevelRisesWhenItsChestClosesAndSurplusExperienceIsKept()
    {
        const int Surplus = 3;
        CompleteLevel(Surplus);
        Assert.Equal(1, User.Level);
        DismissChest();
        Assert.Equal((2, Surplus), (User.Level, User.LevelXP));
        var avatar = TopBar.PlayerAvatar!;
        Assert.Equal("2", avatar.LevelText.Text);
        Assert.Equal((float)Surplus / XpBars.GetCurrentLevel(User)!.TotalXP, avatar.XPBarFill!.GetShownShare(), 2);
        Assert.Equal($"{User.Coin}", TopBar.CoinText.Text);
        Assert.Equal($"{User.Gem}", TopBar.GemText.Text);
        Assert.Equal($"{User.Energy}", TopBar.EnergyText.Text);
    }

    [Fact]
    public void AKeyPressedBeforeTheLevelUpChestOpensDoesNotSkipIt()
    {
        using (ScreenInput.Block())
        {
            Game.PressKey(Key.Escape);
            Game.RunFor(0.1f);
            CompleteLevel(extraXp: 0);
        }
        Game.RunFor(5);
        Assert.True(RewardsShowPopup.IsLevelUpShown);
    }

    [Fact]
    public void ABoosterFromALevelUpChestIsReported()
    {
        var level = CurrentGame.Balance.BalanceLevelRewardConfig!.LevelData.LevelItems.First(level =>
            level.LevelUpReward?.Boosters is { Count: > 0 }
        );
        RestartWith(user => user.Level = level.Level);
        var boosters = new RecordedEvents<ReportEvents.BoosterReceived>();
        CompleteLevel(extraXp: 0);
        DismissChest();
        var booster = level.LevelUpReward!.Boosters[0];
        Assert.Equal(new(booster.ID, booster.Amount, ReportEvents.ReasonPrefix.LevelUp.Value), Assert.Single(boosters));
    }

    [Fact]
    public void AnItemGivenByATaskPlaysTheRewardAnimationWithSound()
    {
        var animations = new RecordedEvents<EntityUpdateEvents.RewardAnimationToggled>();
        Game.TakePlayedSounds();
        EventBus<EntityUpdateEvents.LevelXpChanged>.Raise(
            new(EventEntity: null, XpBars.GetCurrentLevel(User)!, new() { ItemSet = MakeupSetId, ItemLevel = 2 })
        );
        Game.RunFor(0.3f);
        Assert.Equal([true, false], animations.Select(animation => animation.IsStarted));
        Assert.NotEmpty(Game.TakePlayedSounds());
    }

    [Fact]
    public void AnItemGivenWithTheLastExperienceOfALevelPlaysItsAnimationWhenTheBarIsFull()
    {
        var animations = new RecordedEvents<EntityUpdateEvents.RewardAnimationToggled>();
        var item = new RegularReward { ItemSet = MakeupSetId, ItemLevel = 2 };
        Game.Master.UserXPController.OnLevelCompleted(
            new(EventEntity: null, XpBars.GetCurrentLevel(User)!, 0, RegularRewards: null, new(), 2, item)
        );
        Game.RunFor(0.5f);
        Assert.Empty(animations);
        Game.RunFor(1.5f);
        Assert.Equal([true, false], animations.Select(animation => animation.IsStarted));
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    [InlineData("board without an experience bar")]
    public void ExperienceFromTheShopOpensTheLevelUpChestWhenTheShopCloses(string screen)
    {
        const int Surplus = 2;
        RestartWith(user => user.Level = 3);
        if (screen == "home")
            Tap("HomeButton");
        Tap("ShopButton");
        if (screen.Contains("without"))
            Game.Master.RewardFlights.Targets.BoardXPBar = null;
        new GameCollectableReward { Id = (int)CollectableType.XP, Quantity = XpBars.GetCurrentLevel(User)!.TotalXP + Surplus }
            .GrantReward("test")
            .FlyToCounters();
        Game.RunFor(4);
        Assert.Equal((nameof(ShopPopup), 3), (Game.PopupName, User.Level));
        Game.PressKey(Key.Escape);
        DismissChest();
        Assert.Equal((4, Surplus), (User.Level, User.LevelXP));
    }

    [Fact]
    public void AnItemChainThatIsArchivedCanBeTradedForAChest()
    {
        var link = Game.Master.MasterFeatureHandler.ItemChainManager.FindLinkOfItemSet(MakeupSetId)!;
        RestartWith(user => user.Level = link.ArchiveLevel - 1, CreateItem(Makeup5));
        CompleteLevel(extraXp: 0);
        DismissChest();

        // The offer waits until a timed task that needs items of the chain has expired.
        Game.MinimizeWindowFor(TwoHoursInSeconds);
        Tap("PlayButton");
        Assert.Equal(nameof(ArchivePopup), Game.PopupName);
        Tap(EmptyScreenPosition);
        var offer = Assert.Single(Game.Master.BoardEntity.Inventory.ArchiveTaskItems!);
        Assert.True(offer.Activated);
        Assert.Equal(
            TimeTexts.GetCountdownText((offer.EndTimeSeconds - DateUtils.GetCurrentUnixSeconds()) * 1000),
            Node.Root.GetComponentInChildren<ArchiveTaskIcon>()!.CountdownText.Text
        );

        var (tradeReports, rewardReports) = (
            new RecordedEvents<ReportEvents.ArchiveTaskCompleted>(),
            new RecordedEvents<ReportEvents.RewardAdded>()
        );
        Tap("ArchiveTaskIcon/Button");
        Tap(EmptyScreenPosition);
        Assert.Equal(link.LinkID, Assert.Single(tradeReports).Link.LinkID);
        Assert.Equal(link.GetReportedArchiveTaskName(), Assert.Single(rewardReports).Reason);
        Assert.False(IsVisible("ArchiveTaskIcon/Button"));
        Assert.Null(Game.FindItem(3, 4));
        Game.Restart();
        Assert.Null(SavedItemInMiddleCell);
        const int GoldenChestSet = 125;
        Assert.Single(User.ActiveRewards, reward => reward.SetID == GoldenChestSet);
    }

    /// <summary>Items of the chain may still lie on the board when the game starts and the offer is due.</summary>
    [Fact]
    public void TheOfferToTradeAnArchivedItemChainOpensOnce()
    {
        var link = CurrentGame.ItemChains.FindLinkOfItemSet(MakeupSetId)!;
        RestartWith(user => user.Level = link.ArchiveLevel, CreateItem(Makeup5));
        Game.PutItem(Makeup3, 2, 4);
        User.SaveBoard();
        Game.Restart(TwoHoursInSeconds);
        Assert.True(Game.ClosePopupsUntil(PopupManager.IsPopupActive<ArchivePopup>));
        Tap(EmptyScreenPosition);
        WaitUntilIdle();
        Assert.False(Game.ClosePopupsUntil(PopupManager.IsPopupActive<ArchivePopup>));
        Assert.Null(new ArchiveOfferPopupHandler().GetDuePopupRequest());
        Assert.Single(Game.Master.BoardEntity.Inventory.ArchiveTaskItems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheOfferToTradeAnItemChainWaitsForTaskRewardsAndForALevelUp(bool completesLevel)
    {
        var link = Game.Master.MasterFeatureHandler.ItemChainManager.FindLinkOfItemSet(MakeupSetId)!;
        RestartWith(user => user.Level = 9);
        if (completesLevel)
            User.ChangeXP(XpBars.GetCurrentLevel(User)!.TotalXP - User.LevelXP - 1);
        Game.PutItemsForTasks();
        Game.RunFor(1);
        Game.Master.BoardEntity.Inventory.ArchiveTaskItems.Add(new(CurrentGame.ItemChains.GetArchiveTaskEndTime(), link.LinkID));
        Game.Tap("DoneButton");

        var isOffered = false;
        for (var frames = 0; frames < 600 && !isOffered; frames++, Game.RunFrames())
        {
            isOffered = PopupManager.IsPopupActive<ArchivePopup>();
            var areCoinsFlying = CurrentGame.CurrencyCounters!.DisplayedCoins < User.Coin;
            Assert.False(isOffered && (areCoinsFlying || User.TempLevelUpPopupInfo.Set || Game.ScreenName != "board"));
        }
        Assert.Equal(!completesLevel, isOffered);
        if (!completesLevel)
            return;
        DismissChest();
        Assert.Equal("home", Game.ScreenName);
        Assert.False(PopupManager.IsPopupActive<ArchivePopup>());
        Assert.False(Game.ClosePopupsUntil(PopupManager.IsPopupActive<ArchivePopup>));
        Tap("PlayButton");
        Assert.Equal(nameof(ArchivePopup), Game.PopupName);
    }

    [Fact]
    public void TradingTwoArchivedItemChainsLeavesNoArchivedItemsButSpawners()
    {
        const string RunningShorts = "21_4",
            Dumbbell = "22_4";
        RestartWith(user => user.Level = 14, CreateItem(Makeup5));
        Game.PutItem(Hair4, 2, 4);
        Game.PutItem(RunningShorts, 4, 4);
        Game.PutItem(Dumbbell, 2, 5);
        // The player levels at which the two chains are archived.
        foreach (var level in new[] { 15, 19 })
        {
            User.Level = level - 1;
            CompleteLevel(extraXp: 0);
            DismissChest();
            Game.MinimizeWindowFor(TwoHoursInSeconds);
            Tap("PlayButton");
            for (var tries = 0; tries < 5 && Game.PopupName != nameof(ArchivePopup); tries++)
                Game.PressKey(Key.Escape);
            Tap(EmptyScreenPosition);
            Tap("ArchiveTaskIcon/Button");
            Tap(EmptyScreenPosition);
        }
        var player = Game.Master.BoardEntity;
        var ownedSets = player
            .Positions.Select(position => position.Item?.SetID ?? 0)
            .Concat(player.Inventory.InventoryItems.Select(item => item.SetID))
            .Concat(User.ActiveRewards.Select(reward => reward.SetID));
        Assert.Equal(19, User.Level);
        // Only archived spawners may remain, and their sets end in 0.
        Assert.DoesNotContain(ownedSets, set => set >= ItemChainManager.ARCHIVED_ID_OFFSET && set % 10 != 0);
    }

    private void DismissChest()
    {
        TapUntilLevelRises();
        WaitUntilIdle();
    }
}
