using static Tests.ItemCodes;

namespace Tests.CardAlbumTests;

public sealed class CardAlbumScheduleTests : AlbumTestBase
{
    /// <summary>
    /// From the first day of a headless game to April 6, 2026, 7:10. The album ends at 7:00 on that day, and the next one starts at 8:00.
    /// </summary>
    private const double SecondsToGapBetweenAlbums = 2_841_000;

    /// <summary>The shop restocks its packs at 8:00, when the album started. The headless game starts at 10:00.</summary>
    private const int SecondsToRestock = 22 * 3600;

    [Fact]
    public void WithoutAnAlbumAChestReplacesAWonPack()
    {
        SetUpAlbum(level: 5, isStarted: false);
        WinItems(PinkPack);
        Assert.Equal([PinkCoffer], WonPacks);
    }

    [Fact]
    public void ATaskGetsAPackForItsCoinsAndKeepsItWhenTheCoinsChange()
    {
        SetUpAlbum();
        var task = Game.Master.BoardEntity.BoardTask.ActiveTasks.First(task => task.BoardTaskType != BoardTaskType.Special);
        task.ExtraItems = null;
        foreach (int coins in new[] { 120, 500, 1 })
        {
            task.CoinReward = coins;
            CardAlbumManager.Current!.AddRewardItemToTasks([task]);
            Assert.Equal(BluePack, task.ExtraItems!.Single().SetIDLevel);
        }
    }

    [Fact]
    public void SpecialTasksGetNoPack()
    {
        SetUpAlbum();
        var specialTask = new BoardTaskItem { BoardTaskType = BoardTaskType.Special, CoinReward = 120 };
        CardAlbumManager.Current!.AddRewardItemToTasks([specialTask]);
        Assert.Null(specialTask.ExtraItems);
    }

    [Fact]
    public void BetweenTwoAlbumsWonPacksStayAndTasksGiveNone()
    {
        const int EndedAlbum = 2008,
            NextAlbum = 2009,
            SecondsToNextAlbum = 3000,
            TenMinutes = 600;
        SetUpAlbum();
        var task = Game.Master.BoardEntity.BoardTask.ActiveTasks.First(task => task.BoardTaskType != BoardTaskType.Special);
        (task.CoinReward, task.ExtraItems) = (120, null);
        CardAlbumManager.Current!.AddRewardItemToTasks([task]);
        WinItems(GreenPack, ShinyGoldenPack);

        Game.Restart(SecondsToGapBetweenAlbums);
        WaitUntilIdle();
        Assert.Equal([GreenPack, ShinyGoldenPack], WonPacks);
        Assert.DoesNotContain(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => task.ExtraItems is { Count: > 0 });
        Assert.Equal((EndedAlbum, CardAlbumState.Finished), (Album.ID, Album.AlbumState));

        // The home screen shows the ended album once.
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        for (int popups = 0; popups < 5 && Game.PopupName != nameof(CardAlbumMainPopup); popups++)
        {
            PopupManager.FindActivePopup()?.Close();
            WaitUntilIdle();
        }
        Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        Assert.Equal("auto_meta", PopupManager.FindActivePopup()!.GetOpenReason());
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Assert.Null(CardAlbumManager.Current!.CurrentAlbum);

        Game.MinimizeWindowFor(SecondsToNextAlbum - TenMinutes);
        // A clock that is set ahead does not start the next album.
        Game.ShiftClock(TenMinutes + 60);
        Game.RunFor(0.1f);
        Assert.Null(CardAlbumManager.Current.CurrentAlbum);
        Game.MinimizeWindowFor(TenMinutes + 60);
        Game.RunFor(0.1f);
        Assert.Equal((NextAlbum, CardAlbumState.StartTime), (Album.ID, Album.AlbumState));
        Assert.Equal([GreenPack, ShinyGoldenPack], WonPacks);
    }

    [Fact]
    public void TasksLoseTheirPacksWhenTheAlbumEndsWhileTheGameIsClosed()
    {
        SetUpAlbum();
        // The game restarts a minute before the end, and again a minute after it.
        Game.Restart(Album.RemainingMs / 1000 - 60);
        WaitUntilIdle();
        Assert.Contains(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => task.ExtraItems != null);
        Game.Restart(120);
        Assert.All(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => Assert.Null(task.ExtraItems));
        new SaveAudit(Game).CheckSaveFile();
    }

    [Theory]
    [InlineData(true, $"{GreenPack} {PinkPack}")]
    [InlineData(false, $"{GreenCoffer} {PinkCoffer}")]
    public void PacksWaitForTheNextAlbumOnlyIfThePlayersLevelIsHighEnoughForIt(bool canStartNextAlbum, string expectedItems)
    {
        SetUpAlbum();
        WinItems(Makeup5, GreenPack, PinkPack);
        CardAlbumManager.Current!.Albums[^1].AlbumConfig.UnlockLevel = canStartNextAlbum ? 10 : 99;
        Game.ShiftClock(SecondsToGapBetweenAlbums);
        WaitUntilIdle();
        // A tap moves the packs behind the other item, which the next tap puts on the board.
        Tap("RewardsAreaController/Button");
        Assert.Equal([GreenPack, PinkPack, Makeup5], User.ActiveRewards.Select(reward => $"{reward.ToItemInfo()}"));
        Tap("RewardsAreaController/Button");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity.ToItemInfo()}" == Makeup5);
        Album.MarkAlbumEndSeen();
        Assert.Equal(expectedItems, string.Join(' ', WonPacks));
    }

    /// <summary>The task is older than the album, and so it has no pack yet.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ATimedTaskGetsAPackOnlyOnDaysWithAnExtraReward(bool hasExtraRewardToday)
    {
        SetUpAlbum();
        var config = BalanceConfig.GetActiveBalanceValues().BalanceTimeLimitedTask!;
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetWeekdayIndex()).IsExtraItemActive = hasExtraRewardToday;
        (Game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity ??= new()).SetIds(0, 0, 99);
        var task = new BoardTaskItem { BoardTaskType = BoardTaskType.TimeLimited };
        CardAlbumManager.Current!.AddRewardItemToTasks([task]);
        Assert.Equal(hasExtraRewardToday ? [PurplePack] : [], (task.ExtraItems ?? []).Select(item => item.SetIDLevel));
    }

    [Fact]
    public void TheExtraRewardOfATimedTaskIsAddedOnlyOnce()
    {
        SetUpAlbum();
        var config = BalanceConfig.GetActiveBalanceValues().BalanceTimeLimitedTask!;
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetWeekdayIndex()).IsExtraItemActive = true;
        (Game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity ??= new()).SetIds(0, 0, 99);
        config.GetActiveExtraItem(Game.Master.BoardEntity)!.SetIDLevel = EnergyBox;
        var task = new BoardTaskItem { BoardTaskType = BoardTaskType.TimeLimited };
        // The game does this at each start.
        for (int start = 0; start < 3; start++)
            CardAlbumManager.Current!.AddRewardItemToTasks([task]);
        Assert.Equal([EnergyBox], task.ExtraItems!.Select(item => item.SetIDLevel));
    }

    [Theory]
    [InlineData(-3600, false)]
    [InlineData(3600, true)]
    public void ThePopupAboutTheAlbumsEndOpensOnlyNearThatEnd(int secondsAfterStartOfLastDays, bool isPopupExpected)
    {
        SetUpAlbum();
        Game.Restart((Album.AlbumConfig.AlmostEndTime - DateUtils.GetCurrentUnixMilliseconds()) / 1000 + secondsAfterStartOfLastDays);
        Assert.Equal(isPopupExpected, Game.GoHomeAndClosePopupsUntil<CardAlbumAlmostFinishedPopup>());
    }

    [Fact]
    public void TheAlbumIsAnnouncedOnceAtLevel8AndStartsAtLevel10()
    {
        SetUpAlbum(level: 7, isStarted: false);
        Assert.False(Game.GoHomeAndClosePopupsUntil<CardAlbumTeaserPopup>());
        foreach (var isAnnouncementExpected in new[] { true, false })
        {
            User.Level = 8;
            Tap("PlayButton");
            Assert.Equal(isAnnouncementExpected, Game.GoHomeAndClosePopupsUntil<CardAlbumTeaserPopup>());
            Game.ClosePopupsUntil(() => false);
            Assert.False(IsVisible("CardAlbumIcon"));
        }
        User.Level = 10;
        WaitUntilIdle();
        Tap("CardAlbumIcon/Button");
        Assert.Equal(nameof(CardAlbumStartPopup), Game.PopupName);
        Assert.True(Album.IsActive);
        Tap("Body/MainButton");
        Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        Assert.Equal("click_meta", PopupManager.FindActivePopup()!.GetOpenReason());
    }

    [Fact]
    public void AnAlbumThatEndedByAWrongClockContinuesAndItsTasksGivePacksAgain()
    {
        SetUpAlbum();
        foreach (var task in Game.Master.BoardEntity.BoardTask.ActiveTasks)
            (task.CoinReward, task.ExtraItems) = (120, null);
        CardAlbumManager.Current!.AddRewardItemToTasks(Game.Master.BoardEntity.BoardTask.ActiveTasks);
        Assert.True(DoTasksGivePacks());

        double secondsToEnd = Album.RemainingMs / 1000 + 1;
        Game.ShiftClock(secondsToEnd);
        Game.RunFor(0.1f);
        Assert.Equal((CardAlbumState.Finished, false), (Album.AlbumState, DoTasksGivePacks()));

        Game.ShiftClock(-secondsToEnd);
        Game.RunFor(0.1f);
        Assert.Equal((CardAlbumState.Active, true), (Album.AlbumState, DoTasksGivePacks()));

        // The task cards on the screen follow within a second.
        Game.RunFor(1);
        Assert.True(DoTaskCardsShowPacks());
        Game.ShiftClock(secondsToEnd);
        Game.RunFor(1);
        Assert.False(DoTaskCardsShowPacks());

        bool DoTasksGivePacks() => Game.Master.BoardEntity.BoardTask.ActiveTasks.Exists(task => task.ExtraItems is { Count: > 0 });

        bool DoTaskCardsShowPacks() =>
            Node
                .Root.GetComponentsInChildren<TaskCardRewardsPanel>()
                .SelectMany(rewards => rewards.Node.GetComponentsInChildren<Picture>(activeOnly: true))
                .Any(picture => picture.Sprite?.Name == $"items/{BluePack}");
    }

    /// <summary>A game that starts with the wrong clock has no album, but finds it again when the clock is right.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AStartedAlbumSurvivesAClockFromBeforeItsStart(bool isClosed)
    {
        SetUpAlbum();
        AlbumSave.TryAddCard(1, 1);
        WinItems(GreenPack);
        double secondsToThreeDaysBeforeStart = (Album.AlbumConfig.StartTime - DateUtils.GetCurrentUnixMilliseconds()) / 1000 - 3 * 86_400;
        ChangeClock(secondsToThreeDaysBeforeStart);
        if (!isClosed)
            Assert.True(Album.IsActive);

        ChangeClock(-secondsToThreeDaysBeforeStart);
        Assert.True(Album.IsActive);
        Assert.Equal(1, AlbumSave.GetTotalOwnedCardCount());
        Assert.Equal([GreenPack], WonPacks);

        void ChangeClock(double seconds)
        {
            if (isClosed)
                Game.Restart(seconds);
            else
                Game.ShiftClock(seconds);
            Game.RunFor(1);
        }
    }

    [Fact]
    public void TheOpenShopRestocksItsPacksButOffersNoneWithoutAPrice()
    {
        SetUpAlbum();
        Tap("ShopButton");
        int slotCount = Album.CardSales.Slots.Count;
        TryTakeFreePack();
        Album.AlbumConfig.CardSalesConfig.CardSaleList.First(slot => slot.Type == ShelfSlotPriceType.Gem).GemCost = 0;
        Game.ShiftClock(SecondsToRestock);
        Game.RunFor(1);
        var slots = Node.Root.GetComponentsInChildren<ShopCardSalesController>()[0].Cards.ConvertAll(card => card.Slot);
        Assert.Equal(slotCount - 1, slots.Count);
        Assert.All(slots, slot => Assert.True(slot.IsInStock()));
    }

    [Fact]
    public void TheOpenShopLosesItsPacksWhenTheAlbumEnds()
    {
        SetUpAlbum();
        Tap("ShopButton");
        var sales = Album.CardSales;
        Assert.NotEmpty(Node.Root.GetComponentsInChildren<ShopCardSalesController>());
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        Assert.Empty(Node.Root.GetComponentsInChildren<ShopCardSalesController>());
        Assert.False(sales.HasFreePackInStock());
    }

    [Fact]
    public void AShopItemWithSeveralPacksShowsAndGivesAllOfThem()
    {
        SetUpAlbum();
        Album.AlbumConfig.CardSalesConfig.CardSaleList[0].ItemReward!.Quantity = 3;
        Tap("ShopButton");
        Tap("ShopCardSaleItem/BackgroundButton");
        Game.RunFor(1);
        Assert.Equal(3, Assert.Single(Node.Root.GetComponentsInChildren<DisplayedReward>()).Reward.Amount);
        Assert.Equal(3, WonPacks.Length);
    }

    [Fact]
    public void TheShopGivesAFreePackOnceADay()
    {
        SetUpAlbum();
        Assert.True(Album.CardSales.HasFreePackInStock());
        Assert.True(TryTakeFreePack());
        Assert.Equal([GreenPack], WonPacks);
        Assert.Equal("card_sales_free", User.ActiveRewards[^1].RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
        Game.Restart(60);
        Assert.False(TryTakeFreePack());
        Assert.Equal(2, Album.CardSales.Slots[1].RemainingStock);

        Game.ShiftClock(SecondsToRestock);
        Game.RunFor(0.1f);
        Assert.True(Album.CardSales.HasFreePackInStock());
        // When the clock is set back to the day before, the pack is still out of stock.
        Game.ShiftClock(-SecondsToRestock);
        Game.RunFor(0.1f);
        Assert.False(Album.CardSales.HasFreePackInStock());
    }

    /// <summary>Without the timer, nothing would ever restock the shop.</summary>
    [Fact]
    public void TheFreePackIsAlwaysInStockIfTheConfigHasNoTimer()
    {
        SetUpAlbum();
        Album.AlbumConfig.CardSalesConfig.UseTimer = false;
        TryTakeFreePack();
        Assert.True(Album.CardSales.HasFreePackInStock());
    }

    [Fact]
    public void AClockFromBeforeTheAlbumDoesNotRestockItsShopSectionAgainAndAgain()
    {
        SetUpAlbum();
        Game.ShiftClock((Album.AlbumConfig.StartTime - DateUtils.GetCurrentUnixMilliseconds()) / 1000 - 3600);
        Game.RunFor(0.1f);
        var restocked = new RecordedEvents<ShelfEvents.ShelfRestocked>();
        Game.RunFor(1);
        Assert.Empty(restocked);
    }

    /// <summary>Takes the free pack of the shop. Returns whether it was in stock.</summary>
    private bool TryTakeFreePack()
    {
        var isGained = false;
        Album.CardSales.Slots[0].BuyReward(Node.Root, () => isGained = true, () => { });
        return isGained;
    }
}
