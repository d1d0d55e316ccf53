/*
 * Moves a running game through the album's calendar and checks what follows for customers' orders,
 * timed tasks, the shop's shelf, the popups and the packs not yet opened. Tests set up an album
 * with Collect, move time with Game.Restart, Game.MinimizeFor or Game.ShiftClock, and mostly let
 * the game run or settle before they look. The ways of moving time are not interchangeable: a
 * clock that was merely shifted ends an album only until it is put right, and does not open the
 * next one.
 */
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
        // No album is there to open 1_3 in, so it is already 603_1 when the rewards are first
        // read.
        Assert.Equal(["603_1"], Won);
    }

    [Fact]
    public void Customers_pay_with_packs_until_the_book_closes_and_the_next_opens_on_its_day()
    {
        Collect();
        // Special tasks are left out because they get no pack, as the story below shows. The extra
        // items are cleared so that the pack can only come from the call in the loop.
        var task = Game.Master.BoardEntity.BoardTask.ActiveTasks.First(task => task.BoardTaskType != BoardTaskType.Special);
        (task.CoinReward, task.ExtraItems) = (120, null);
        // At a later start, orders like this may pay another pack: it keeps the one that it shows.
        foreach (int coins in new[] { 120, 500, 1 })
        {
            // The first round, with 120 coins, earns 1_2. The rounds with 500 and 1 find that pack
            // in place and must neither swap it nor add a second, on which Single would throw.
            task.CoinReward = coins;
            CardAlbumManager.Current!.AddRewardItemToTasks([task]);
            Assert.Equal("1_2", task.ExtraItems!.Single().SetIDLevel);
        }
        // A friend's story pays in its own way.
        var story = new BoardTaskItem { BoardTaskType = BoardTaskType.Special, CoinReward = 120 };
        CardAlbumManager.Current!.AddRewardItemToTasks([story]);
        Assert.Null(story.ExtraItems);
        Win("1_1", "2_5");

        // 2,841,000 seconds are nearly 33 days. They end after this album's close and, by the
        // count used below, 3000 seconds before the next one opens.
        Game.Restart(UntilTheGap);
        Settle();
        // The next book takes them.
        Assert.Equal(["1_1", "2_5"], Won);
        Assert.DoesNotContain(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => task.ExtraItems is { Count: > 0 });
        Assert.Equal((2008, CardAlbumState.Finished), (Album.ID, Album.AlbumState));

        if (Game.ScreenName == "board")
            Tap("HomeButton");
        // Other popups may come first, so up to five are closed. The limit ends the loop if the
        // album's popup does not come, and the assertion after it then fails.
        for (int popups = 0; popups < 5 && Game.PopupName != nameof(CardAlbumMainPopup); popups++)
        {
            PopupManager.FindActivePopup()?.Close();
            Settle();
        }
        // "auto_meta" shows that the popup opened by itself; after a tap on the icon the reason is
        // "click_meta".
        Assert.Equal((nameof(CardAlbumMainPopup), "auto_meta"), (Game.PopupName, PopupManager.FindActivePopup()!.GetOpenReason()));
        // The finished album stays current until its popup is closed; only then does CurrentAlbum
        // become null.
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Null(CardAlbumManager.Current!.CurrentAlbum);

        // 2400 seconds pass, then the clock is put 660 ahead. That makes 3060, beyond the 3000 of
        // the gap, and still no album opens. It does once MinimizeFor has let 660 more go by.
        Game.MinimizeFor(3000 - 60 * 10);
        // A clock that runs ahead does not open it.
        Game.ShiftClock(60 * 11);
        Game.RunFor(0.1f);
        Assert.Null(CardAlbumManager.Current.CurrentAlbum);
        Game.MinimizeFor(60 * 11);
        Game.RunFor(0.1f);
        Assert.Equal((2009, CardAlbumState.StartTime), (Album.ID, Album.AlbumState));
        // Still packs, not caskets such as 601_1: they have outlasted the gap because an album
        // followed that can open them.
        Assert.Equal(["1_1", "2_5"], Won);
    }

    [Fact]
    public void ThatCustomersPayWithPacksNoMoreIsSavedAlsoWhenTheBookHasClosedMeanwhile()
    {
        Collect();
        // Stops one minute before the end, while tasks still carry packs. The 120 seconds of the
        // next restart then cross the end with the game closed, so the packs have to be removed at
        // the start and not during play.
        Game.Restart(Album.RemainingMs / 1000 - 60);
        Settle();
        Assert.Contains(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => task.ExtraItems != null);
        Game.Restart(120);
        Assert.All(Game.Master.BoardEntity.BoardTask.ActiveTasks, task => Assert.Null(task.ExtraItems));
        new SaveAudit(Game).CheckSaveFile();
    }

    [Theory]
    [InlineData(true, "1_1 1_3")]
    [InlineData(false, "601_1 603_1")]
    public void PacksWaitForABookThatSheCanOpenAndLockNothingBelowThem(bool canOpenNext, string waiting)
    {
        Collect();
        Win("11_5", "1_1", "1_3");
        // Set before the clock moves, as it decides whether the next album is within her reach:
        // level 10 is, level 99 is not.
        CardAlbumManager.Current!.Albums[^1].AlbumConfig.UnlockLevel = canOpenNext ? 10 : 99;
        Game.ShiftClock(UntilTheGap);
        Settle();
        Tap("RewardsAreaController/Button");
        // 11_5 was won first but now stands last, behind the packs that cannot be opened in the
        // gap. That is why the second tap brings it to the board.
        Assert.Equal("1_1 1_3 11_5", string.Join(' ', User.ActiveRewards.Select(reward => reward.ToItemInfo())));
        Tap("RewardsAreaController/Button");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity.ToItemInfo()}" == "11_5");
        // Up to here the packs are unchanged in both cases. Putting the album away settles their
        // fate: with a next album that she can open they stay 1_1 and 1_3, otherwise they become
        // 601_1 and 603_1.
        Album.MarkFinishedCompletely();
        Assert.Equal(waiting, string.Join(' ', Won));
    }

    /// <summary>The task was there before the album, and lost its pack when none ran.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_timed_task_gets_its_pack_back_on_days_that_pay_one(bool isPaidToday)
    {
        Collect();
        var config = BalanceConfig.GetActiveBalanceValues().BalanceTimeLimitedTask!;
        // Today's row is set by hand, so the result does not hang on the weekday on which the test
        // runs.
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetWeekdayIndex()).IsExtraItemActive = isPaidToday;
        (Game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity ??= new()).SetIds(0, 0, 99);
        var task = new BoardTaskItem { BoardTaskType = BoardTaskType.TimeLimited };
        CardAlbumManager.Current!.AddRewardItemToTasks([task]);
        Assert.Equal(isPaidToday ? ["1_4"] : [], (task.ExtraItems ?? []).Select(item => item.SetIDLevel));
    }

    [Fact]
    public void What_a_timed_task_pays_in_place_of_a_pack_comes_once_however_often_its_card_is_drawn()
    {
        Collect();
        var config = BalanceConfig.GetActiveBalanceValues().BalanceTimeLimitedTask!;
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetWeekdayIndex()).IsExtraItemActive = true;
        (Game.Master.BoardEntity.BoardTask.TimeLimitedTaskEntity ??= new()).SetIds(0, 0, 99);
        // 60_1 is no pack, so a check for packs alone would not notice that the task has its item
        // already, and three calls would leave three of them.
        config.GetActiveExtraItem(Game.Master.BoardEntity)!.SetIDLevel = "60_1";
        var task = new BoardTaskItem { BoardTaskType = BoardTaskType.TimeLimited };
        for (int start = 0; start < 3; start++)
            CardAlbumManager.Current!.AddRewardItemToTasks([task]);
        Assert.Equal(["60_1"], task.ExtraItems!.Select(item => item.SetIDLevel));
    }

    [Theory]
    [InlineData(-3600, false)]
    [InlineData(3600, true)]
    public void That_the_album_ends_soon_is_told_near_its_end_and_not_before(int seconds, bool isTold)
    {
        Collect();
        // The times are in milliseconds and Restart takes seconds, hence the division. The two
        // cases land one hour before and one hour after AlmostEndTime.
        Game.Restart((Album.AlbumConfig.AlmostEndTime - DateUtils.GetCurrentMilliseconds()) / 1000 + seconds);
        Assert.Equal(isTold, Game.ComeHomeTo<CardAlbumAlmostFinishedPopup>());
    }

    [Fact]
    public void TheBookIsAnnouncedOnceAndOpensWithHerLevel()
    {
        Collect(level: 7, isStarted: false);
        Assert.False(Game.ComeHomeTo<CardAlbumTeaserPopup>());
        // Two visits at level 8: the first brings the teaser, the second must not. At level 7,
        // above, it was still too early, and the icon stays away until level 10.
        foreach (var isTold in new[] { true, false })
        {
            User.Level = 8;
            Tap("PlayButton");
            Assert.Equal(isTold, Game.ComeHomeTo<CardAlbumTeaserPopup>());
            Game.ListenFor(() => false);
            Assert.False(Sees("CardAlbumIcon"));
        }
        User.Level = 10;
        Settle();
        Tap("CardAlbumIcon/Button");
        // The album is active as soon as the start popup stands there, before its button is
        // tapped.
        Assert.Equal((nameof(CardAlbumStartPopup), true), (Game.PopupName, Album.IsActive));
        Tap("Body/MainButton");
        Assert.Equal((nameof(CardAlbumMainPopup), "click_meta"), (Game.PopupName, PopupManager.FindActivePopup()!.GetOpenReason()));
    }

    [Fact]
    public void AnEndThatOnlyAWrongClockHasBroughtIsTakenBack()
    {
        Collect();
        bool PayPacks() => Game.Master.BoardEntity.BoardTask.ActiveTasks.Exists(task => task.ExtraItems is { Count: > 0 });
        // Looks at what is drawn, not at the tasks as PayPacks does. The panels may follow the
        // tasks a little later, so the game runs a full second before this is asked.
        bool ShowPacks() =>
            Node
                .Root.GetComponentsInChildren<TaskCardRewardsPanel>()
                .Exists(rewards =>
                    rewards.Node.GetComponentsInChildren<Picture>(activeOnly: true).Exists(part => part.Sprite?.Name == "items/1_2")
                );
        foreach (var task in Game.Master.BoardEntity.BoardTask.ActiveTasks)
            (task.CoinReward, task.ExtraItems) = (120, null);
        CardAlbumManager.Current!.AddRewardItemToTasks(Game.Master.BoardEntity.BoardTask.ActiveTasks);
        Assert.True(PayPacks());
        // One second past the end, in seconds. The same amount is later subtracted, which brings
        // the clock back to where it was.
        double ahead = Album.RemainingMs / 1000 + 1;
        Game.ShiftClock(ahead);
        Game.RunFor(0.1f);
        Assert.Equal((CardAlbumState.Finished, false), (Album.AlbumState, PayPacks()));
        Game.ShiftClock(-ahead);
        Game.RunFor(0.1f);
        // Finished is not final here: with the clock put right the album is Active again, and the
        // tasks regain the packs that they had lost.
        Assert.Equal((CardAlbumState.Active, true), (Album.AlbumState, PayPacks()));
        // The customers' cards follow at once.
        Game.RunFor(1);
        Assert.True(ShowPacks());
        Game.ShiftClock(ahead);
        Game.RunFor(1);
        Assert.False(ShowPacks());
    }

    /// <summary>A closed game finds only the books of its day, and hers again when the clock is right.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ABookThatSheHasBegunOutlivesAClockFromBeforeItsStart(bool isClosed)
    {
        Collect();
        Record.TryAddCard(1, 1);
        Win("1_1");
        // Negative: the way back to the start, and three days more. Going by -back afterwards
        // returns to the present.
        double back = (Album.AlbumConfig.StartTime - DateUtils.GetCurrentMilliseconds()) / 1000 - 3 * 86_400;
        foreach (var set in new[] { back, -back })
        {
            if (isClosed)
                Game.Restart(set);
            else
                Game.ShiftClock(set);
            Game.RunFor(1);
            // Only a game restarted in the past may be without its active album. One that kept
            // running must hold on to it, and after the way back both must have it.
            Assert.True(Album.IsActive || (isClosed && set == back));
        }
        Assert.Equal((true, 1), (Album.IsActive, Record.GetTotalOwnedCardCount()));
        Assert.Equal(["1_1"], Won);
    }

    [Fact]
    public void TheOpenShelfOfPacksIsStockedAnewAndAForgottenPriceMakesNoGift()
    {
        Collect();
        Tap("ShopButton");
        var config = Album.AlbumConfig.CardSalesConfig;
        int kinds = Album.CardSales.Slots.Count;
        Take();
        // A gem price of 0 would make the slot free. It is expected to vanish from the shelf,
        // hence one card fewer than there were kinds. The others must be in stock, also the free
        // one taken just before.
        config.CardSaleList.First(slot => slot.Type == ShelfSlotPriceType.Gem).GemCost = 0;
        Game.ShiftClock(22 * 3600);
        Game.RunFor(1);
        var cards = Node.Root.GetComponentsInChildren<ShopCardSalesController>()[0].Cards.ConvertAll(card => card.Slot);
        Assert.Equal((kinds - 1, kinds - 1), (cards.Count, cards.Count(slot => slot.IsInStock())));

        // The shelf goes with the album, also under her eyes.
        var sales = Album.CardSales;
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        Assert.Empty(Node.Root.GetComponentsInChildren<ShopCardSalesController>());
        Assert.False(sales.HasFreePackInStock());
    }

    [Fact]
    public void ASlotOfSeveralPacksShowsThemAll()
    {
        Collect();
        Album.AlbumConfig.CardSalesConfig.CardSaleList[0].ItemReward!.Quantity = 3;
        Tap("ShopButton");
        Tap("ShopCardSaleItem/BackgroundButton");
        Game.RunFor(1);
        // One picture with the amount 3, though the rewards hold three separate packs.
        Assert.Equal(3, Assert.Single(Node.Root.GetComponentsInChildren<DisplayedReward>()).Reward.Amount);
        Assert.Equal(3, Won.Length);
    }

    [Fact]
    public void The_shop_gives_a_pack_away_each_day()
    {
        Collect();
        Assert.True(Album.CardSales.HasFreePackInStock());
        Assert.True(Take());
        Assert.Equal(["1_1"], Won);
        Assert.Equal("card_sales_free", User.ActiveRewards[^1].RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
        Game.Restart(60);
        // A minute later the slot is still sold out, so Buy does not report a gain.
        Assert.False(Take());
        Assert.Equal(2, Album.CardSales.Slots[1].RemainingStock);
        Game.ShiftClock(22 * 3600);
        Game.RunFor(0.1f);
        Assert.True(Album.CardSales.HasFreePackInStock());
        // Without a clock nothing would ever be restocked.
        Album.AlbumConfig.CardSalesConfig.UseTimer = false;
        // With UseTimer off, the pack is still in stock after it was taken.
        Take();
        Assert.True(Album.CardSales.HasFreePackInStock());
        Album.AlbumConfig.CardSalesConfig.UseTimer = true;
        // The day before is still sold out.
        Game.ShiftClock(-22 * 3600);
        Game.RunFor(0.1f);
        Assert.False(Album.CardSales.HasFreePackInStock());
    }

    [Fact]
    public void A_clock_from_before_the_album_does_not_restock_its_shelf_again_and_again()
    {
        Collect();
        Game.ShiftClock((Album.AlbumConfig.StartTime - DateUtils.GetCurrentMilliseconds()) / 1000 - 3600);
        Game.RunFor(0.1f);
        // Listening starts after the first 0.1 seconds, so a restock caused by the jump itself is
        // not counted. The second that follows must bring none.
        var restocked = new Heard<ShelfEvents.ShelfRestocked>();
        Game.RunFor(1);
        Assert.Empty(restocked);
    }

    /// <summary>The first pack costs nothing. Answers whether there was one.</summary>
    private bool Take()
    {
        // Stays false unless Buy calls its first callback. It is read straight after the call, so
        // this works only while a free slot answers before Buy returns.
        var isGained = false;
        Album.CardSales.Slots[0].Buy(Node.Root, () => isGained = true, () => { });
        return isGained;
    }
}
