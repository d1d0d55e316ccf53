namespace Tests.ScreensTests;

public class LevelUpTests : ScreenTest
{
    [Fact]
    public void TheLevelRisesAtTheDismissalAndKeepsTheExperienceLeftOver()
    {
        FillBar(extra: 3);
        Assert.Equal(1, User.Level);
        DismissChest();
        Assert.Equal((2, 3), (User.Level, User.LevelXP));
        var avatar = TopBar.PlayerAvatar!;
        Assert.Equal("2", avatar.LevelText.Text);
        Assert.Equal(3f / XpBars.GetCurrentLevel(User)!.TotalXP, avatar.XPBarFill!.GetShownShare(), 2);
        Assert.Equal($"{User.Coin} {User.Gem} {User.Energy}", $"{TopBar.CoinText.Text} {TopBar.GemText.Text} {TopBar.EnergyText.Text}");
    }

    [Fact]
    public void WhoeverIsInAHurryBeforeTheChestComesStillSeesWhatIsInIt()
    {
        using (ScreenInput.Block())
        {
            Game.PressKey(Key.Escape);
            Game.RunFor(0.1f);
            FillBar(extra: 0);
        }
        Game.RunFor(5);
        Assert.True(RewardsShowPopup.IsLevelUpShown);
    }

    [Fact]
    public void ABoosterThatALevelPaysIsReported()
    {
        var level = CurrentGame.Balance.BalanceLevelRewardConfig!.LevelData.LevelItems.First(level =>
            level.LevelUpReward?.Boosters is { Count: > 0 }
        );
        Arrange(user => user.Level = level.Level);
        var boosters = new Heard<ReportEvents.BoosterReceived>();
        FillBar(extra: 0);
        DismissChest();
        var booster = level.LevelUpReward!.Boosters[0];
        Assert.Equal(new(booster.ID, booster.Amount, ReportEvents.ReasonPrefix.LevelUp.Value), Assert.Single(boosters));
    }

    [Fact]
    public void AnItemThatATaskPaysIsTakenInLikeOneThatHasFlown()
    {
        var moves = new Heard<EntityUpdateEvents.RewardAnimationToggled>();
        Game.TakePlayedSounds();
        EventBus<EntityUpdateEvents.LevelXpChanged>.Raise(
            new(EventEntity: null, XpBars.GetCurrentLevel(User)!, new() { ItemSet = 11, ItemLevel = 2 })
        );
        Game.RunFor(0.3f);
        Assert.Equal([true, false], moves.Select(move => move.IsStarted));
        Assert.NotEmpty(Game.TakePlayedSounds());
    }

    [Fact]
    public void AnItemThatCompletesTheLevelIsTakenInWhenTheBarIsFull()
    {
        var moves = new Heard<EntityUpdateEvents.RewardAnimationToggled>();
        var item = new RegularReward { ItemSet = 11, ItemLevel = 2 };
        Game.Master.UserXPController.OnLevelCompleted(
            new(EventEntity: null, XpBars.GetCurrentLevel(User)!, 0, RegularRewards: null, new(), 2, item)
        );
        Game.RunFor(0.5f);
        Assert.Empty(moves);
        Game.RunFor(1.5f);
        Assert.Equal([true, false], moves.Select(move => move.IsStarted));
    }

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    [InlineData("a board without a star to fly to")]
    public void ExperienceFromASupplyOpensTheLevelsChestOnceTheShopIsClosed(string screen)
    {
        Arrange(user => user.Level = 3);
        if (screen == "home")
            Tap("HomeButton");
        Tap("ShopButton");
        if (screen.Contains("without"))
            Game.Master.RewardFlights.Targets.BoardXPBar = null;
        new GameCollectableReward { Id = (int)CollectableType.XP, Quantity = XpBars.GetCurrentLevel(User)!.TotalXP + 2 }
            .GrantReward("test")
            .FlyToCounters();
        Game.RunFor(4);
        Assert.Equal((nameof(ShopPopup), 3), (Game.PopupName, User.Level));
        Game.PressKey(Key.Escape);
        DismissChest();
        Assert.Equal((4, 2), (User.Level, User.LevelXP));
    }

    [Fact]
    public void AnOutgrownChainIsOfferedAndTradedForItsGift()
    {
        var link = Game.Master.MasterFeatureHandler.ItemChainManager.FindLinkOfItemSet(11)!;
        Arrange(user => user.Level = link.ArchiveLevel - 1, new() { SetID = 11, Level = 5 });
        FillBar(extra: 0);
        DismissChest();
        // A timed order that asks for the chain holds the offer back until it has run out.
        Game.MinimizeFor(2 * 3600);
        Tap("PlayButton");
        Assert.Equal(nameof(ArchivePopup), Game.PopupName);
        Tap(Anywhere);
        var offer = Assert.Single(Game.Master.BoardEntity.Inventory.ArchiveTaskItems!);
        Assert.True(offer.Activated);
        Assert.Equal(
            TimeTexts.GetCountdownText((offer.EndTimeSeconds - DateUtils.GetCurrentSeconds()) * 1000),
            Node.Root.GetComponentInChildren<ArchiveTaskIcon>()!.CountdownText.Text
        );

        var (trades, presents) = (new Heard<ReportEvents.ArchiveTaskCompleted>(), new Heard<ReportEvents.RewardAdded>());
        Tap("ArchiveTaskIcon/Button");
        Tap(Anywhere);
        Assert.Equal(link.LinkID, Assert.Single(trades).Link.LinkID);
        Assert.Equal(link.GetReportName(), Assert.Single(presents).Reason);
        Assert.False(Sees("ArchiveTaskIcon/Button"));
        Assert.Null(Game.FindItem(3, 4));
        Game.Restart();
        Assert.Null(SavedMiddle);
        Assert.Single(User.ActiveRewards, reward => reward.SetID == 125);
    }

    /// <summary>A thing of the old generation may still lie on the board when the game starts and the trade waits to be told of.</summary>
    [Fact]
    public void ACollectionIsOfferedForTradeOnce()
    {
        var link = CurrentGame.ItemChains.FindLinkOfItemSet(11)!;
        Arrange(user => user.Level = link.ArchiveLevel, new() { SetID = 11, Level = 5 });
        Game.PutItem("11_3", 2, 4);
        User.SaveBoard();
        Game.Restart(2 * 3600);
        Assert.True(Game.ListenFor(PopupManager.IsPopupActive<ArchivePopup>));
        Tap(Anywhere);
        Settle();
        Assert.Equal((false, null), (Game.ListenFor(PopupManager.IsPopupActive<ArchivePopup>), new ArchiveOffer().GetDuePopup()));
        Assert.Single(Game.Master.BoardEntity.Inventory.ArchiveTaskItems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheOfferToTradeWaitsForTheDeliveryAndForTheLevelItCompletes(bool completesLevel)
    {
        var link = Game.Master.MasterFeatureHandler.ItemChainManager.FindLinkOfItemSet(11)!;
        Arrange(user => user.Level = 9);
        if (completesLevel)
            User.ChangeXP(XpBars.GetCurrentLevel(User)!.TotalXP - User.LevelXP - 1);
        Game.PutTaskItems();
        Game.RunFor(1);
        Game.Master.BoardEntity.Inventory.ArchiveTaskItems.Add(new(CurrentGame.ItemChains.GetArchiveTaskEndTime(), link.LinkID));
        Game.Tap("DoneButton");

        var isOffered = false;
        for (var frames = 0; frames < 600 && !isOffered; frames++, Game.RunFrames())
        {
            isOffered = PopupManager.IsPopupActive<ArchivePopup>();
            var isPaying = CurrentGame.CurrencyCounters!.Coin < User.Coin;
            Assert.False(isOffered && (isPaying || User.TempLevelUpPopupInfo.Set || Game.ScreenName != "board"));
        }
        Assert.Equal(!completesLevel, isOffered);
        if (!completesLevel)
            return;
        DismissChest();
        Assert.Equal("home", Game.ScreenName);
        Assert.False(PopupManager.IsPopupActive<ArchivePopup>());
        Assert.False(Game.ListenFor(PopupManager.IsPopupActive<ArchivePopup>));
        Tap("PlayButton");
        Assert.Equal(nameof(ArchivePopup), Game.PopupName);
    }

    [Fact]
    public void BothOutgrownGenerationsCanBeTradedAndLeaveNothingDead()
    {
        Arrange(user => user.Level = 14, new() { SetID = 11, Level = 5 });
        Game.PutItem("12_4", 2, 4);
        Game.PutItem("21_4", 4, 4);
        Game.PutItem("22_4", 2, 5);
        foreach (var level in new[] { 15, 19 })
        {
            User.Level = level - 1;
            FillBar(extra: 0);
            DismissChest();
            Game.MinimizeFor(2 * 3600);
            Tap("PlayButton");
            for (var tries = 0; tries < 5 && Game.PopupName != nameof(ArchivePopup); tries++)
                Game.PressKey(Key.Escape);
            Tap(Anywhere);
            Tap("ArchiveTaskIcon/Button");
            Tap(Anywhere);
        }
        var player = Game.Master.BoardEntity;
        var held = player
            .Positions.Select(position => position.Item?.SetID ?? 0)
            .Concat(player.Inventory.InventoryItems.Select(item => item.SetID))
            .Concat(User.ActiveRewards.Select(reward => reward.SetID));
        Assert.Equal(19, User.Level);
        Assert.DoesNotContain(held, set => set >= ItemChainManager.ARCHIVED_ID_OFFSET && set % 10 != 0);
    }

    private void DismissChest()
    {
        TapUntilLevelRises();
        Settle();
    }
}
