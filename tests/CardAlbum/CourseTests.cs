namespace Tests.CardAlbumTests;

public sealed class CourseTests : AlbumTest
{
    /// <summary>From the workbench's first day to the hour between two albums.</summary>
    private const double UntilTheGap = 2_841_000;

    [Fact]
    public void Without_an_album_a_pack_is_a_casket_from_the_moment_it_arrives()
    {
        Collect(level: 5, isStarted: false);
        Win("1_3");
        Assert.Equal(["603_1"], Won);
    }

    [Fact]
    public void Customers_pay_with_packs_until_the_book_closes_and_the_next_opens_on_its_day()
    {
        Collect();
        var task = Game.Master.BoardEntity.BoardTask.ActiveTasks.First(task => task.BoardTaskType != BoardTaskType.Special);
        (task.CoinReward, task.ExtraItems) = (120, null);
        // At a later start, orders like this may pay another pack: it keeps the one that it shows.
        foreach (int coins in new[] { 120, 500, 1 })
        {
            task.CoinReward = coins;
            CardCollectionHandlerManager.Current!.TryAddExtraRewardItemToActiveTasks([task]);
            Assert.Equal("1_2", task.ExtraItems!.Single().SetIDLevel);
        }
        // A friend's story pays in its own way.
        var story = new BoardTaskItem { BoardTaskType = BoardTaskType.Special, CoinReward = 120 };
        CardCollectionHandlerManager.Current!.TryAddExtraRewardItemToActiveTasks([story]);
        Assert.Null(story.ExtraItems);
        Win("1_1", "2_5");

        Game.Reopen(UntilTheGap);
        Settle();
        // The next book takes them.
        Assert.Equal(["1_1", "2_5"], Won);
        Assert.DoesNotContain(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => task.ExtraItems is { Count: > 0 });
        Assert.Equal((2008, CardCollectionState.Finished), (Album.ID, Album.CollectionState));

        if (Game.ScreenName == "board")
            Tap("HomeButton");
        for (int popups = 0; popups < 5 && Game.PopupName != nameof(CardCollectionMainPopup); popups++)
        {
            PopupManager.GetActivePopup()?.Close();
            Settle();
        }
        Assert.Equal((nameof(CardCollectionMainPopup), "auto_meta"), (Game.PopupName, PopupManager.GetActivePopup()!.GetTrigger()));
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Null(CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler);

        Game.Minimise(3000 - 60 * 10);
        // A clock that runs ahead does not open it.
        Game.MoveClock(60 * 11);
        Game.Step(0.1f);
        Assert.Null(CardCollectionHandlerManager.Current.ActiveCardCollectionHandler);
        Game.Minimise(60 * 11);
        Game.Step(0.1f);
        Assert.Equal((2009, CardCollectionState.StartTime), (Album.ID, Album.CollectionState));
        Assert.Equal(["1_1", "2_5"], Won);
    }

    [Fact]
    public void ThatCustomersPayWithPacksNoMoreIsSavedAlsoWhenTheBookHasClosedMeanwhile()
    {
        Collect();
        Game.Reopen(Album.RemainingTime / 1000 - 60);
        Settle();
        Assert.Contains(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => task.ExtraItems != null);
        Game.Reopen(120);
        Assert.All(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => Assert.Null(task.ExtraItems));
        new SaveAudit(Game).CheckSaved();
    }

    [Theory]
    [InlineData(true, "1_1 1_3")]
    [InlineData(false, "601_1 603_1")]
    public void PacksWaitForABookThatSheCanOpenAndLockNothingBelowThem(bool canOpenNext, string waiting)
    {
        Collect();
        Win("11_5", "1_1", "1_3");
        CardCollectionHandlerManager.Current!.CardCollectionHandlers[^1].Album.UnlockLevel = canOpenNext ? 10 : 99;
        Game.MoveClock(UntilTheGap);
        Settle();
        Tap("RewardsController/Button");
        Assert.Equal("1_1 1_3 11_5", string.Join(' ', User.ActiveRewards.Select(reward => reward.ToItemInfo())));
        Tap("RewardsController/Button");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity.ToItemInfo()}" == "11_5");
        Album.FinishCompletely();
        Assert.Equal(waiting, string.Join(' ', Won));
    }

    /// <summary>The task was there before the album, and lost its pack when none ran.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_timed_task_gets_its_pack_back_on_days_that_pay_one(bool isPaidToday)
    {
        Collect();
        var config = BalanceConfig.GetBalanceConfig().BalanceTimeLimitedTask!;
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetCurrentDayIndex()).IsExtraItemActive = isPaidToday;
        (Game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity ??= new()).SetIds(0, 0, 99);
        var task = new BoardTaskItem { BoardTaskType = BoardTaskType.TimeLimited };
        CardCollectionHandlerManager.Current!.TryAddExtraRewardItemToActiveTasks([task]);
        Assert.Equal(isPaidToday ? ["1_4"] : [], (task.ExtraItems ?? []).Select(item => item.SetIDLevel));
    }

    [Fact]
    public void What_a_timed_task_pays_in_place_of_a_pack_comes_once_however_often_its_card_is_drawn()
    {
        Collect();
        var config = BalanceConfig.GetBalanceConfig().BalanceTimeLimitedTask!;
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetCurrentDayIndex()).IsExtraItemActive = true;
        (Game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity ??= new()).SetIds(0, 0, 99);
        config.ReturnActiveExtraRewardItem(Game.Master.BoardEntity)!.SetIDLevel = "60_1";
        var task = new BoardTaskItem { BoardTaskType = BoardTaskType.TimeLimited };
        for (int start = 0; start < 3; start++)
            CardCollectionHandlerManager.Current!.TryAddExtraRewardItemToActiveTasks([task]);
        Assert.Equal(["60_1"], task.ExtraItems!.Select(item => item.SetIDLevel));
    }

    [Theory]
    [InlineData(-3600, false)]
    [InlineData(3600, true)]
    public void That_the_album_ends_soon_is_told_near_its_end_and_not_before(int seconds, bool isTold)
    {
        Collect();
        Game.Reopen((Album.Album.AlmostEndTime - DateUtils.CurrentMillisecond()) / 1000 + seconds);
        Assert.Equal(isTold, Game.ComeHomeTo<CardCollectionAlmostFinishedPopup>());
    }

    [Fact]
    public void TheBookIsAnnouncedOnceAndOpensWithHerLevel()
    {
        Collect(level: 7, isStarted: false);
        Assert.False(Game.ComeHomeTo<CardCollectionTeaserPopup>());
        foreach (var isTold in new[] { true, false })
        {
            User.Level = 8;
            Tap("PlayButton");
            Assert.Equal(isTold, Game.ComeHomeTo<CardCollectionTeaserPopup>());
            Game.ListenFor(() => false);
            Assert.False(Sees("CardAlbumIcon"));
        }
        User.Level = 10;
        Settle();
        Tap("CardAlbumIcon/ButtonComponent");
        Assert.Equal((nameof(CardCollectionStartPopup), true), (Game.PopupName, Album.IsActive));
        Tap("Body/MainButton");
        Assert.Equal((nameof(CardCollectionMainPopup), "click_meta"), (Game.PopupName, PopupManager.GetActivePopup()!.GetTrigger()));
    }

    [Fact]
    public void AnEndThatOnlyAWrongClockHasBroughtIsTakenBack()
    {
        Collect();
        bool PayPacks() => Game.Master.BoardEntity.BoardTask.ActiveTasks.Exists(task => task.ExtraItems is { Count: > 0 });
        bool ShowPacks() =>
            Node
                .Root.GetAllInChildren<BoardTaskItemCurrencyPanelView>()
                .Exists(rewards =>
                    rewards.Node.GetAllInChildren<Picture>(activeOnly: true).Exists(part => part.Sprite?.Name == "items/1_2")
                );
        foreach (var task in Game.Master.BoardEntity.BoardTask.ActiveTasks)
            (task.CoinReward, task.ExtraItems) = (120, null);
        CardCollectionHandlerManager.Current!.TryAddExtraRewardItemToActiveTasks(Game.Master.BoardEntity.BoardTask.ActiveTasks);
        Assert.True(PayPacks());
        double ahead = Album.RemainingTime / 1000 + 1;
        Game.MoveClock(ahead);
        Game.Step(0.1f);
        Assert.Equal((CardCollectionState.Finished, false), (Album.CollectionState, PayPacks()));
        Game.MoveClock(-ahead);
        Game.Step(0.1f);
        Assert.Equal((CardCollectionState.Active, true), (Album.CollectionState, PayPacks()));
        // The customers' cards follow at once.
        Game.Step(1);
        Assert.True(ShowPacks());
        Game.MoveClock(ahead);
        Game.Step(1);
        Assert.False(ShowPacks());
    }

    /// <summary>A closed game finds only the books of its day, and hers again when the clock is right.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ABookThatSheHasBegunOutlivesAClockFromBeforeItsStart(bool isClosed)
    {
        Collect();
        Record.TrySetCardAsTaken(1, 1);
        Win("1_1");
        double back = (Album.Album.StartTime - DateUtils.CurrentMillisecond()) / 1000 - 3 * 86_400;
        foreach (var set in new[] { back, -back })
        {
            if (isClosed)
                Game.Reopen(set);
            else
                Game.MoveClock(set);
            Game.Step(1);
            Assert.True(Album.IsActive || (isClosed && set == back));
        }
        Assert.Equal((true, 1), (Album.IsActive, Record.GetTotalTakenCardCount()));
        Assert.Equal(["1_1"], Won);
    }

    [Fact]
    public void TheOpenShelfOfPacksIsStockedAnewAndAForgottenPriceMakesNoGift()
    {
        Collect();
        Tap("ShopButton");
        var config = Album.Album.CardSalesConfig;
        int kinds = Album.CardSales.Slots.Count;
        Take();
        config.CardSaleList.First(slot => slot.Type == SupplyPriceType.Gem).GemCost = 0;
        Game.MoveClock(22 * 3600);
        Game.Step(1);
        var cards = Node.Root.GetAllInChildren<ShopCardSalesController>()[0].Cards.ConvertAll(card => card.Slot);
        Assert.Equal((kinds - 1, kinds - 1), (cards.Count, cards.Count(slot => slot.HasCount())));

        // The shelf goes with the album, also under her eyes.
        var sales = Album.CardSales;
        CardAlbumCheats.EndAlbum();
        Game.Step(1);
        Assert.Empty(Node.Root.GetAllInChildren<ShopCardSalesController>());
        Assert.False(sales.HasFreeFilledSlot());
    }

    [Fact]
    public void ASlotOfSeveralPacksShowsThemAll()
    {
        Collect();
        Album.Album.CardSalesConfig.CardSaleList[0].ItemReward!.Quantity = 3;
        Tap("ShopButton");
        Tap("ShopCardSaleItem/BackgroundButton");
        Game.Step(1);
        Assert.Equal(3, Assert.Single(Node.Root.GetAllInChildren<AnimatedEpisodeReward>()).Prize.Amount);
        Assert.Equal(3, Won.Length);
    }

    [Fact]
    public void The_shop_gives_a_pack_away_each_day()
    {
        Collect();
        Assert.True(Album.CardSales.HasFreeFilledSlot());
        Assert.True(Take());
        Assert.Equal(["1_1"], Won);
        Assert.Equal("card_sales_free", User.ActiveRewards[^1].RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
        Game.Reopen(60);
        Assert.False(Take());
        Assert.Equal(2, Album.CardSales.Slots[1].RemainingCount);
        Game.MoveClock(22 * 3600);
        Game.Step(0.1f);
        Assert.True(Album.CardSales.HasFreeFilledSlot());
        // Without a clock nothing would ever be restocked.
        Album.Album.CardSalesConfig.UseTimer = false;
        Take();
        Assert.True(Album.CardSales.HasFreeFilledSlot());
        Album.Album.CardSalesConfig.UseTimer = true;
        // The day before is still sold out.
        Game.MoveClock(-22 * 3600);
        Game.Step(0.1f);
        Assert.False(Album.CardSales.HasFreeFilledSlot());
    }

    [Fact]
    public void A_clock_from_before_the_album_does_not_restock_its_shelf_again_and_again()
    {
        Collect();
        Game.MoveClock((Album.Album.StartTime - DateUtils.CurrentMillisecond()) / 1000 - 3600);
        Game.Step(0.1f);
        var restocked = new Heard<ShelfEvents.Restocked>();
        Game.Step(1);
        Assert.Empty(restocked);
    }

    /// <summary>The first pack costs nothing. Answers whether there was one.</summary>
    private bool Take()
    {
        var isGained = false;
        Album.CardSales.Slots[0].Buy(Node.Root, () => isGained = true, () => { });
        return isGained;
    }
}
