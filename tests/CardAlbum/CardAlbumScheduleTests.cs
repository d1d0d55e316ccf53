/*
 * Checks how the card album follows the clock, the player's level and its configuration: when it
 * is announced, starts, continues and ends, and what then happens to won packs, to the packs of
 * tasks and to the packs in the shop. A test sets up an album, moves time by restarting the game,
 * shifting the clock or minimizing the window, and then reads the result. The long time constants
 * count from the start of the game, so they lead to the named moment only while the clock has not
 * been moved far. Helpers at the end hold shared set-ups and the dismissal of an ended album.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.CardAlbumTests;

public sealed class CardAlbumScheduleTests : CardAlbumTestBase
{
    private const int EndedAlbumId = 2008;

    /// <summary>On April 6, 2026, one album ends at 7:00, and the next one starts at 8:00. This time leads to 7:10.</summary>
    private const double SecondsFromGameStartToAlbumGap = 2_841_000;

    /// <summary>The headless game starts at 10:00, and the shop restocks at 8:00.</summary>
    private const int SecondsFromGameStartToShopRestock = 22 * 3600;

    /// <summary>
    /// Level 5 is below the level at which the album starts, so the won pack is exchanged for a
    /// coffer of the same color. The list of won codes includes coffers, which is why they can be
    /// compared here.
    /// </summary>
    [Fact]
    public void WithoutAnAlbumACofferReplacesAWonPack()
    {
        const int LevelBelowAlbum = 5;
        SetUpAlbum(LevelBelowAlbum, isStarted: false);
        WinItems(PinkCardPack);
        Assert.Equal([PinkCoffer], WonCardPackAndJokerCodes);
    }

    [Fact]
    public void ATaskKeepsItsCardPackWhenItsCoinRewardChanges()
    {
        const int CoinsForBluePack = 120,
            CoinsForBetterPack = 500,
            CoinsForNoPack = 1;
        SetUpAlbum();
        var task = Game.GameRoot.PlayerSave.BoardTask.ActiveTasks.First(task => task.BoardTaskType != BoardTaskType.Special);
        // The task gets a new pack for the first of these coin rewards, and must keep it when the reward changes.
        task.ExtraItems = null;
        // At 120 coins the task gets the blue pack. 500 coins would be worth a better pack and 1
        // coin none, but by then the task already has an item, so the blue one stays. Single also
        // makes sure that no second pack is added beside it.
        foreach (int coins in new[] { CoinsForBluePack, CoinsForBetterPack, CoinsForNoPack })
        {
            task.CoinReward = coins;
            CardAlbumManager.Current!.AddRewardItemsToTasks([task]);
            Assert.Equal(BlueCardPack, task.ExtraItems!.Single().SetIDLevel);
        }
    }

    [Fact]
    public void SpecialTasksGetNoCardPack()
    {
        // A normal task gets a pack for this many coins, so it is the type of the task that keeps
        // this one without.
        const int CoinsForPack = 120;
        SetUpAlbum();
        var specialTask = new CustomerTask { BoardTaskType = BoardTaskType.Special, CoinReward = CoinsForPack };
        CardAlbumManager.Current!.AddRewardItemsToTasks([specialTask]);
        Assert.Null(specialTask.ExtraItems);
    }

    [Fact]
    public void WhileNoAlbumRunsThePlayerKeepsWonPacksButTasksLoseTheirs()
    {
        const int CoinsForPack = 120;
        SetUpAlbum();
        var task = Game.GameRoot.PlayerSave.BoardTask.ActiveTasks.First(task => task.BoardTaskType != BoardTaskType.Special);
        (task.CoinReward, task.ExtraItems) = (CoinsForPack, null);
        CardAlbumManager.Current!.AddRewardItemsToTasks([task]);
        // Makes sure that there is a pack to lose; otherwise the last check could pass without
        // showing anything.
        Assert.NotEmpty(task.ExtraItems!);
        WinItems(GreenCardPack, ShinyGoldenCardPack);

        // 2,841,000 seconds are 32 days, 21 hours and 10 minutes, which leads from 10:00 to 7:10,
        // between the two albums.
        Game.Restart(SecondsFromGameStartToAlbumGap);
        WaitUntilIdle();
        Assert.Equal([GreenCardPack, ShinyGoldenCardPack], WonCardPackAndJokerCodes);
        Assert.DoesNotContain(Game.GameRoot.PlayerSave.BoardTask.ActiveTasks, task => task.ExtraItems is { Count: > 0 });
    }

    [Fact]
    public void TheHomeScreenShowsAnEndedAlbumOnce()
    {
        SetUpAlbum();
        Game.Restart(SecondsFromGameStartToAlbumGap);
        WaitUntilIdle();
        // The ended album is still the current one here. It is dropped when the player has seen
        // and closed its popup on the home screen, so CurrentAlbum is null at the end.
        Assert.Equal(EndedAlbumId, Album.ID);
        Assert.Equal(CardAlbumState.Finished, Album.AlbumState);
        GoHomeAndCloseEndedAlbumPopup();
        Assert.Null(CardAlbumManager.Current!.CurrentAlbum);
    }

    [Fact]
    public void AClockThatIsSetAheadNeitherStartsTheNextAlbumEarlyNorRemovesWonPacks()
    {
        const int NextAlbum = 2009,
            SecondsToNextAlbum = 3000,
            TenMinutes = 600;
        SetUpAlbum();
        WinItems(GreenCardPack, ShinyGoldenCardPack);
        Game.Restart(SecondsFromGameStartToAlbumGap);
        WaitUntilIdle();
        // The ended album has to be dismissed first. It would otherwise still be the current
        // album, and the check for null below would fail.
        GoHomeAndCloseEndedAlbumPopup();

        // Ten minutes before the next album, the player sets the clock to a minute after its start.
        Game.MinimizeWindowFor(SecondsToNextAlbum - TenMinutes);
        // It was 7:10 after the restart. Minimizing the window for 2,400 seconds led to 7:50, and
        // this shift of 660 seconds makes the clock show 8:01, although the next album is still
        // ten minutes away.
        Game.ShiftClock(TenMinutes + 60);
        Game.RunFor(0.1f);
        Assert.Null(CardAlbumManager.Current!.CurrentAlbum);

        // Now this time really passes.
        Game.MinimizeWindowFor(TenMinutes + 60);
        Game.RunFor(0.1f);
        Assert.Equal(NextAlbum, Album.ID);
        Assert.Equal(CardAlbumState.StartTime, Album.AlbumState);
        Assert.Equal([GreenCardPack, ShinyGoldenCardPack], WonCardPackAndJokerCodes);
    }

    [Fact]
    public void TasksLoseTheirPacksWhenTheAlbumEndsWhileTheGameIsClosed()
    {
        const int OneMinute = 60;
        SetUpAlbum();
        // Goes to one minute before the end of the album. The second restart adds two minutes, so
        // the album ends in between, while the game is closed.
        Game.Restart(Album.MsUntilEnd / 1000 - OneMinute);
        WaitUntilIdle();
        Assert.Contains(Game.GameRoot.PlayerSave.BoardTask.ActiveTasks, task => task.ExtraItems != null);
        Game.Restart(2 * OneMinute);
        Assert.All(Game.GameRoot.PlayerSave.BoardTask.ActiveTasks, task => Assert.Null(task.ExtraItems));
        new SaveAudit(Game).CheckSaveFile();
    }

    [Fact]
    public void WonPacksWaitForTheNextAlbumIfThePlayersLevelIsHighEnoughForIt()
    {
        // The unlock level is the one difference between this test and the next. With 10 the packs
        // stay; with 99 each becomes the coffer of its color, in the same order.
        const int LowLevel = 10;
        WinCardPacksAndEndAlbum(unlockLevelOfNextAlbum: LowLevel);
        Assert.Equal([GreenCardPack, PinkCardPack], WonCardPackAndJokerCodes);
    }

    [Fact]
    public void WonPacksBecomeCoffersIfThePlayersLevelIsTooLowForTheNextAlbum()
    {
        const int HighLevel = 99;
        WinCardPacksAndEndAlbum(unlockLevelOfNextAlbum: HighLevel);
        Assert.Equal([GreenCoffer, PinkCoffer], WonCardPackAndJokerCodes);
    }

    [Fact]
    public void TappingAWonPackWhileNoAlbumRunsMovesAllPacksBehindOtherWonItems()
    {
        SetUpAlbum();
        // The makeup item is won first, so both packs come before it when the items are given out
        // from the last to the first. The first tap hits the pink pack, which cannot be opened
        // now. It moves both packs to the start of the list, so the second tap puts the makeup
        // item on the board.
        WinItems(MakeupLevel5, GreenCardPack, PinkCardPack);
        Game.ShiftClock(SecondsFromGameStartToAlbumGap);
        WaitUntilIdle();
        Tap("RewardsAreaController/Button");
        // The player gets the last item first.
        Assert.Equal([GreenCardPack, PinkCardPack, MakeupLevel5], User.ActiveRewards.Select(reward => $"{reward.ToItemInfo()}"));
        Tap("RewardsAreaController/Button");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity.ToItemInfo()}" == MakeupLevel5);
    }

    [Fact]
    public void ATimedTaskGetsAPackOnADayWithAnExtraReward()
    {
        SetUpAlbum();
        var task = CreateTimeLimitedTask(hasExtraRewardToday: true);
        CardAlbumManager.Current!.AddRewardItemsToTasks([task]);
        Assert.Equal([PurpleCardPack], task.ExtraItems!.Select(item => item.SetIDLevel));
    }

    [Fact]
    public void ATimedTaskGetsNoPackOnADayWithoutAnExtraReward()
    {
        SetUpAlbum();
        var task = CreateTimeLimitedTask(hasExtraRewardToday: false);
        CardAlbumManager.Current!.AddRewardItemsToTasks([task]);
        Assert.Empty(task.ExtraItems ?? []);
    }

    [Fact]
    public void TheExtraRewardOfATimedTaskIsAddedOnlyOnce()
    {
        SetUpAlbum();
        var task = CreateTimeLimitedTask(hasExtraRewardToday: true);
        var config = BalanceConfig.GetActiveBalanceValues().TimeLimitedTaskConfig!;
        // A second box would be added to the list, while a second pack would replace the first one unnoticed.
        config.FindItemRewardOfCurrentTask(Game.GameRoot.PlayerSave)!.SetIDLevel = EnergyBox;
        // The game calls this method at each start.
        for (int start = 0; start < 3; start++)
            CardAlbumManager.Current!.AddRewardItemsToTasks([task]);
        Assert.Equal([EnergyBox], task.ExtraItems!.Select(item => item.SetIDLevel));
    }

    [Theory]
    [InlineData(-3600, false)]
    [InlineData(3600, true)]
    public void ThePopupAboutTheAlbumsEndOpensOnlyDuringTheLastDays(int secondsAfterStartOfLastDays, bool isPopupExpected)
    {
        SetUpAlbum();
        // The times are in milliseconds and Restart takes seconds. The game starts one hour before
        // or one hour after AlmostEndTime, so the two cases lie on either side of the limit.
        Game.Restart((Album.AlbumConfig.AlmostEndTime - DateUtils.GetCurrentUnixMilliseconds()) / 1000 + secondsAfterStartOfLastDays);
        Assert.Equal(isPopupExpected, Game.GoHomeAndClosePopupsUntil<CardAlbumAlmostFinishedPopup>());
    }

    [Fact]
    public void AtPlayerLevel8TheAlbumIsAnnouncedOnceButHasNoHomeIconYet()
    {
        SetUpAlbum(playerLevel: 7, isStarted: false);
        var isAnnouncedAtLevel7 = Game.GoHomeAndClosePopupsUntil<CardAlbumTeaserPopup>();
        Assert.False(isAnnouncedAtLevel7);
        // Goes back to the board, so that the next call makes a new visit to the home screen.
        Tap("PlayButton");
        User.Level = 8;
        Assert.True(Game.GoHomeAndClosePopupsUntil<CardAlbumTeaserPopup>());
        Game.CloseAllPopups();
        AssertAlbumHasNoIconYet();

        Tap("PlayButton");
        Assert.False(Game.GoHomeAndClosePopupsUntil<CardAlbumTeaserPopup>());
        Game.CloseAllPopups();
        AssertAlbumHasNoIconYet();

        void AssertAlbumHasNoIconYet() => Assert.False(IsVisible("CardAlbumIcon"));
    }

    [Fact]
    public void AtPlayerLevel10TheAlbumStartsAndOpensFromItsHomeIcon()
    {
        SetUpAlbum(playerLevel: 8, isStarted: false);
        // The result is not needed: this call takes the announcement out of the way, so that no
        // popup covers the icon when it is tapped.
        Game.GoHomeAndClosePopupsUntil<CardAlbumTeaserPopup>();
        Game.CloseAllPopups();
        User.Level = 10;
        WaitUntilIdle();
        Tap("CardAlbumIcon/Button");
        Assert.Equal(nameof(CardAlbumStartPopup), Game.PopupName);
        Assert.True(Album.IsActive);
        // The first opening passes through the start popup, whose button leads on to the album.
        // The album still reports the tap on the home screen as its reason, not the tap on this
        // button.
        Tap("Body/MainButton");
        Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        const string ReportedReasonForTapOnHomeScreen = "click_meta";
        Assert.Equal(ReportedReasonForTapOnHomeScreen, PopupManager.FindActivePopup()!.GetOpenReason());
    }

    [Fact]
    public void TasksGivePacksAgainWhenAnAlbumContinuesThatEndedByAWrongClock()
    {
        SetUpAlbumAndTasksWithCardPacks();
        Assert.True(DoTasksGivePacks());

        // One second more than the remaining time puts the clock just behind the album's end. The
        // value is kept, because MsUntilEnd changes with the clock and the same amount has to be
        // taken back later.
        double secondsToEnd = Album.MsUntilEnd / 1000 + 1;
        Game.ShiftClock(secondsToEnd);
        Game.RunFor(0.1f);
        Assert.Equal(CardAlbumState.Finished, Album.AlbumState);
        Assert.False(DoTasksGivePacks());

        Game.ShiftClock(-secondsToEnd);
        Game.RunFor(0.1f);
        Assert.Equal(CardAlbumState.Active, Album.AlbumState);
        Assert.True(DoTasksGivePacks());

        bool DoTasksGivePacks() => Game.GameRoot.PlayerSave.BoardTask.ActiveTasks.Exists(task => task.ExtraItems is { Count: > 0 });
    }

    [Fact]
    public void TaskCardsAreUpdatedWithinASecondWhenTasksStopGivingPacks()
    {
        SetUpAlbumAndTasksWithCardPacks();
        double secondsToEnd = Album.MsUntilEnd / 1000 + 1;
        MakeTaskCardsShowPacks();
        // The cards must show a pack first, or its later absence would prove nothing.
        Assert.True(DoTaskCardsShowPacks());

        SetClockBehindEndOfAlbum();
        Game.RunFor(1);
        Assert.False(DoTaskCardsShowPacks());

        // The task cards are updated when an ended album continues, so the clock is set behind the album's end and then corrected.
        void MakeTaskCardsShowPacks()
        {
            SetClockBehindEndOfAlbum();
            Game.RunFor(0.1f);
            CorrectClock();
            Game.RunFor(1.1f);
        }

        void SetClockBehindEndOfAlbum() => Game.ShiftClock(secondsToEnd);
        void CorrectClock() => Game.ShiftClock(-secondsToEnd);

        // Looks for the sprite of the blue pack, which is the one that tasks get for 120 coins.
        // Inactive pictures and pictures without a sprite do not count.
        bool DoTaskCardsShowPacks() =>
            Node
                .Root.GetComponentsInChildren<TaskCardRewardsPanel>()
                .SelectMany(rewards => rewards.Node.GetComponentsInChildren<Picture>(activeOnly: true))
                .Any(picture => picture.Sprite?.Name == $"items/{BlueCardPack}");
    }

    [Fact]
    public void AStartedAlbumContinuesWhileTheClockShowsATimeBeforeItsStart()
    {
        SetUpAlbumWithCardAndCardPack();
        // Kept in a variable, because the number depends on the clock: computed again after the
        // shift, it would no longer lead back.
        var secondsToWrongTime = GetSecondsToShiftClockBeforeAlbumStart();
        Game.ShiftClock(secondsToWrongTime);
        Game.RunFor(1);
        Assert.True(Album.IsActive);

        Game.ShiftClock(-secondsToWrongTime);
        Game.RunFor(1);
        AssertAlbumStillHasCardAndCardPack();
    }

    [Fact]
    public void AStartedAlbumReturnsWhenAClockThatWasSetBeforeItsStartIsCorrected()
    {
        SetUpAlbumWithCardAndCardPack();
        var secondsToWrongTime = GetSecondsToShiftClockBeforeAlbumStart();
        // Here the game is closed while the clock changes, so the album has to come back from the
        // save. The state between the two restarts is not checked.
        Game.Restart(secondsToWrongTime);
        Game.RunFor(1);
        Game.Restart(-secondsToWrongTime);
        Game.RunFor(1);
        AssertAlbumStillHasCardAndCardPack();
    }

    [Fact]
    public void TheOpenShopRestocksItsPacks()
    {
        SetUpAlbum();
        Tap("ShopButton");
        // Empties one slot first, so that the last check depends on the restock.
        TryTakeFreeCardPack();
        Game.ShiftClock(SecondsFromGameStartToShopRestock);
        Game.RunFor(1);
        Assert.All(GetCardPackSlotsShownInShop(), slot => Assert.True(slot.IsInStock()));
    }

    [Fact]
    public void TheShopDoesNotOfferAPackForGemsIfItsPriceIsMissing()
    {
        SetUpAlbum();
        Tap("ShopButton");
        int slotCount = Album.CardPackOffers.Slots.Count;
        // A gem price of 0 counts as missing. The slots that are already shown were filled before
        // this change, so the clock is moved to the next restock, which fills them again without
        // this one.
        Album.AlbumConfig.CardSalesConfig.CardSaleList.First(slot => slot.Type == ShelfSlotPriceType.Gem).GemCost = 0;
        Game.ShiftClock(SecondsFromGameStartToShopRestock);
        Game.RunFor(1);
        Assert.Equal(slotCount - 1, GetCardPackSlotsShownInShop().Count);
    }

    [Fact]
    public void TheOpenShopLosesItsPacksWhenTheAlbumEnds()
    {
        SetUpAlbum();
        Tap("ShopButton");
        // Keeps the offers, so that the last check asks the same object after the album has ended
        // and does not depend on Album.
        var sales = Album.CardPackOffers;
        Assert.NotEmpty(Node.Root.GetComponentsInChildren<ShopCardPackOffersSection>());
        CardAlbumCheats.EndAlbum();
        Game.RunFor(1);
        Assert.Empty(Node.Root.GetComponentsInChildren<ShopCardPackOffersSection>());
        Assert.False(sales.HasFreePackInStock());
    }

    [Fact]
    public void AShopItemWithSeveralPacksShowsAndGivesAllOfThem()
    {
        SetUpAlbum();
        const int Packs = 3;
        // The three packs pop out as one reward with the amount 3, but they are won as three
        // separate items.
        Album.AlbumConfig.CardSalesConfig.CardSaleList[0].ItemReward!.Quantity = Packs;
        Tap("ShopButton");
        Tap("ShopCardSaleItem/BackgroundButton");
        Game.RunFor(1);
        Assert.Equal(Packs, Assert.Single(Node.Root.GetComponentsInChildren<PopOutReward>()).Reward.Amount);
        Assert.Equal(Packs, WonCardPackAndJokerCodes.Length);
    }

    [Fact]
    public void TheShopGivesAFreePackOnceADay()
    {
        SetUpAlbum();
        Assert.True(Album.CardPackOffers.HasFreePackInStock());
        Assert.True(TryTakeFreeCardPack());
        AssertPackWasWonInShop();
        Game.Restart(60);
        Assert.False(TryTakeFreeCardPack());

        // Adds 22 hours to 10:01, which leads to one minute after the restock at 8:00.
        Game.ShiftClock(SecondsFromGameStartToShopRestock);
        Game.RunFor(0.1f);
        Assert.True(Album.CardPackOffers.HasFreePackInStock());

        void AssertPackWasWonInShop()
        {
            Assert.Equal([GreenCardPack], WonCardPackAndJokerCodes);
            Assert.Equal("card_sales_free", User.ActiveRewards[^1].RewardHistoryEntity!.HistoryRecordList[^1].Trigger);
        }
    }

    [Fact]
    public void TakingTheFreePackDoesNotReduceTheStockOfOtherPacks()
    {
        const int FullStock = 2;
        SetUpAlbum();
        TryTakeFreeCardPack();
        Game.Restart();
        // Slot 0 holds the free pack, so slot 1 is the first one that must be untouched. The check
        // comes after a restart, so it also covers what was saved about the stock.
        Assert.Equal(FullStock, Album.CardPackOffers.Slots[1].RemainingStock);
    }

    [Fact]
    public void ATakenFreePackIsOutOfStockAgainWhenTheClockIsSetBackToItsDay()
    {
        SetUpAlbum();
        TryTakeFreeCardPack();
        Game.ShiftClock(SecondsFromGameStartToShopRestock);
        Game.RunFor(0.1f);
        // The clock returns to the day on which the pack was taken. If the stock of that day were
        // forgotten, moving the clock back and forth would give another free pack.
        Game.ShiftClock(-SecondsFromGameStartToShopRestock);
        Game.RunFor(0.1f);
        Assert.False(Album.CardPackOffers.HasFreePackInStock());
    }

    /// <summary>Without a timer, the shop never restocks its packs.</summary>
    [Fact]
    public void TheFreePackIsAlwaysInStockIfTheConfigHasNoTimer()
    {
        SetUpAlbum();
        Album.AlbumConfig.CardSalesConfig.UseTimer = false;
        TryTakeFreeCardPack();
        Assert.True(Album.CardPackOffers.HasFreePackInStock());
    }

    [Fact]
    public void AClockBeforeTheAlbumsStartDoesNotRestockItsShopSectionRepeatedly()
    {
        SetUpAlbum();
        const int OneHour = 3600;
        var secondsToStartOfAlbum = (Album.AlbumConfig.StartTime - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        // secondsToStartOfAlbum is negative, as the album has started. Taking off another hour
        // places the clock one hour before the start.
        Game.ShiftClock(secondsToStartOfAlbum - OneHour);
        Game.RunFor(0.1f);
        // The shop may restock once after the change of the clock.
        var restocked = new RecordedBusEvents<ShopShelfEvents.ShelfRestocked>();
        Game.RunFor(1);
        Assert.Empty(restocked);
    }

    /// <summary>Returns whether the pack was in stock.</summary>
    private bool TryTakeFreeCardPack()
    {
        var isGained = false;
        // Slot 0 is the free pack. The first callback reports that the pack is gained and the
        // second does nothing, so the result stays false if the pack is out of stock. This needs
        // the callback to run before BuyReward returns.
        Album.CardPackOffers.Slots[0].BuyReward(Node.Root, () => isGained = true, () => { });
        return isGained;
    }

    private void GoHomeAndCloseEndedAlbumPopup()
    {
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        // Other popups can come up before the album's, so up to five rounds close what is open and
        // wait. A round without a popup just waits, and the name check below fails if the album
        // has not appeared by then.
        for (int popups = 0; popups < 5 && Game.PopupName != nameof(CardAlbumMainPopup); popups++)
        {
            PopupManager.FindActivePopup()?.Close();
            WaitUntilIdle();
        }
        Assert.Equal(nameof(CardAlbumMainPopup), Game.PopupName);
        // This reason tells an album that opened by itself from one that was opened by a tap on
        // the home screen, which reports click_meta.
        Assert.Equal("auto_meta", PopupManager.FindActivePopup()!.GetOpenReason());
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
    }

    private void WinCardPacksAndEndAlbum(int unlockLevelOfNextAlbum)
    {
        SetUpAlbum();
        WinItems(GreenCardPack, PinkCardPack);
        // The last album of the list is the next one. Its unlock level has to be changed before
        // the end is marked as seen below, because the callers check right after that whether the
        // packs were kept or exchanged.
        CardAlbumManager.Current!.Albums[^1].AlbumConfig.UnlockLevel = unlockLevelOfNextAlbum;
        Game.ShiftClock(SecondsFromGameStartToAlbumGap);
        WaitUntilIdle();
        Album.MarkAlbumEndSeen();
    }

    /// <summary>The coin rewards of the tasks are high enough for a card pack.</summary>
    private void SetUpAlbumAndTasksWithCardPacks()
    {
        SetUpAlbum();
        const int CoinsForPack = 120;
        // ExtraItems has to be null, because a task that already has a pack keeps it whatever its
        // coins. Special tasks still get none.
        foreach (var task in Game.GameRoot.PlayerSave.BoardTask.ActiveTasks)
            (task.CoinReward, task.ExtraItems) = (CoinsForPack, null);
        CardAlbumManager.Current!.AddRewardItemsToTasks(Game.GameRoot.PlayerSave.BoardTask.ActiveTasks);
    }

    private void SetUpAlbumWithCardAndCardPack()
    {
        SetUpAlbum();
        AlbumSave.TryAddCard(1, 1);
        WinItems(GreenCardPack);
    }

    private void AssertAlbumStillHasCardAndCardPack()
    {
        Assert.True(Album.IsActive);
        Assert.Equal(1, AlbumSave.GetTotalOwnedCardCount());
        Assert.Equal([GreenCardPack], WonCardPackAndJokerCodes);
    }

    /// <summary>Returns a negative number, because the album has already started.</summary>
    private static double GetSecondsToShiftClockBeforeAlbumStart() =>
        (Album.AlbumConfig.StartTime - DateUtils.GetCurrentUnixMilliseconds()) / 1000 - 3 * 86_400;

    /// <summary>
    /// Needs the open shop with its pack section; without a section, the index 0 throws.
    /// </summary>
    private static List<ShelfSlot> GetCardPackSlotsShownInShop() =>
        Node.Root.GetComponentsInChildren<ShopCardPackOffersSection>()[0].SlotViews.ConvertAll(card => card.Slot);

    /// <summary>Sets whether timed tasks have an extra reward on this day of the week.</summary>
    private CustomerTask CreateTimeLimitedTask(bool hasExtraRewardToday)
    {
        // This is the configuration that the running game uses, so the change has to come before
        // the call of AddRewardItemsToTasks that it should affect.
        var config = BalanceConfig.GetActiveBalanceValues().TimeLimitedTaskConfig!;
        config.DayRewardings!.First(day => day.DayIndex == DateUtils.GetWeekdayIndexFromMonday()).IsExtraItemActive = hasExtraRewardToday;
        (Game.GameRoot.PlayerSave.BoardTask.TimeLimitedTaskEntity ??= new()).SetTimeLimitedTaskId(0, 0, 99);
        // The task is not put among the active tasks, so the caller has to pass it to
        // AddRewardItemsToTasks itself.
        return new() { BoardTaskType = BoardTaskType.TimeLimited };
    }
}
