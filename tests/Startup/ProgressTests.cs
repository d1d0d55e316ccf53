namespace Tests.StartupTests;

public sealed class ProgressTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TwoHundredMergesSurviveACrashFiveSecondsLater()
    {
        for (var i = 0; i < 200; i++)
            _game.Merge();
        _game.RunFor(5);
        var cells = _game.Cells;

        _game.Crash();

        Assert.Equal(cells, _game.Cells);
        var record = Playing.StoredRecord;
        Assert.Equal("User", record.Properties().First().Name);
        Assert.Equal(
            Enumerable.Range(0, 56).Select(i => new Coordinate(i / 8, i % 8)),
            record["Positions"]!.Select(cell => cell["Index"]!.ToObject<Coordinate>())
        );
        Assert.NotEmpty(record.SelectTokens("Positions[*].Item.GetLevel"));
    }

    [Fact]
    public void TheSnapshotOfARealRecordSharesNothingThatIsSaved()
    {
        for (var i = 0; i < 10; i++)
            _game.Merge();
        var json = JsonUtils.SerializeWithRetries(_game.Master.BoardEntity);
        var snapshot = SaveSnapshot.Create(_game.Master.BoardEntity);

        for (var i = 0; i < 20; i++)
            _game.Merge();
        _game.MinimizeFor(DateUtils.OneDayInSeconds);

        Assert.Equal(json, JsonUtils.SerializeWithRetries(snapshot));
    }

    [Fact]
    public void ClosingTheWindowRightAfterAMergeKeepsIt()
    {
        _game.Merge();
        var cells = _game.Cells;
        _game.Restart();
        Assert.Equal(cells, _game.Cells);
    }

    [Fact]
    public void MergesAfterTheClockWentBackAreStillSaved()
    {
        _game.Merge();
        _game.RunFor(4);
        _game.ShiftClock(-3600);
        _game.Merge();
        _game.RunFor(4);
        var cells = _game.Cells;

        _game.Crash();
        Assert.Equal(cells, _game.Cells);
    }

    [Fact]
    public void ALevelUpInterruptedByACrashIsShownAgainAndPaidOnce()
    {
        const int levelXp = 10;
        var levelUps = new Heard<EntityUpdateEvents.LevelIncreased>();
        _game.User.AddXPAndGrantRewards(_game.Board.LevelData, levelXp * 13 / 10);
        Assert.Single(levelUps);
        _game.RunFor(5);
        var paid = (_game.User.Coin, _game.User.Gem, _game.User.Energy);

        _game.Crash();
        for (var taps = 0; taps < 30 && _game.User.Level == 1; taps++)
        {
            _game.RunFor(1);
            _game.Tap("px:560,1800");
        }
        _game.RunFor(10);

        Assert.Equal((2, 3), (_game.User.Level, _game.User.LevelXP));
        Assert.Equal(paid, (_game.User.Coin, _game.User.Gem, _game.User.Energy));
        Assert.True(_game.AcceptsInput);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2, 3)]
    public void OnlyAPlayersFirstBalanceGroupResetsTheRecord(int oldGroup, int priceIndex)
    {
        _game.User.RewardedAdEntity.BubblePopAdCount = 3;
        (_game.User.CurrentEnergyPriceIndex, _game.User.EndlessTreasureIndex, _game.User.PiggyBankEntity.PiggyBankTotalGemCount) = (
            3,
            3,
            3
        );
        _game.Master.UpdateSaveForNewBalanceGroup(oldGroup).FireAndForget();
        _game.RunFor(1);
        Assert.Equal(oldGroup == 0, _game.Master.GetDuePopup()?.PopupKey as Type == typeof(NoticePopup));
        _game.Restart();

        Assert.Equal((priceIndex, priceIndex), (_game.User.EndlessTreasureIndex, _game.User.PiggyBankEntity.PiggyBankTotalGemCount));
        Assert.Equal((priceIndex, priceIndex), (_game.User.CurrentEnergyPriceIndex, _game.User.RewardedAdEntity.BubblePopAdCount));
        Assert.Equal(oldGroup == 0, _game.Master.BoardEntity.IsTutorialStepCompleted(126));
        Assert.False(_game.Master.BoardEntity.IsTutorialStepCompleted(60));
    }

    /// <summary>By this the remote configuration chooses what she is to have.</summary>
    [Fact]
    public void EachStartDescribesThePlayerAsSheIs()
    {
        var (user, meta) = (_game.User, _game.Master.BoardEntity.Meta);
        (user.Level, user.Gem, user.Coin, user.Energy) = (7, 31, 52, 150);
        user.Boosters.ForEach(booster => booster.BoosterCount = booster.ID);
        ConfigClient.AnalyticsEntity!.PreviousSessionEnergy = 100;
        foreach (var (product, cents) in new[] { ("dear", 900), ("cheap", 100) })
            meta.PurchasedItemEntities.Add(new() { AndroidPackageID = product, PriceCent = cents });
        (_game.Master.BoardEntity.InstallVersion, _game.Master.BoardEntity.InstallDate) = ("3.9.1", 1_700_000_000_000);
        ConfigClient.AnalyticsEntity.FirstAppOpenVersion = "3.9.1";
        _game.Restart(3.5 * 24 * 3600);

        (string Name, string Value)[] description =
        [
            (UserAttributes.USER_ID, Device.Id),
            (UserAttributes.PLATFORM, Device.Platform.ToLowerInvariant()),
            (UserAttributes.INSTALL_VERSION, "391"),
            (UserAttributes.APP_VERSION, App.Version.Replace(".", "")),
            (UserAttributes.INSTALL_DATE, "1700000000000"),
            (UserAttributes.INACTIVE_DAY_COUNT, "3"),
            (UserAttributes.LEVEL, "7"),
            (CustomAttributes.KeyMetaLevel, "1"),
            (CustomAttributes.GemBalance, "31"),
            (CustomAttributes.CoinBalance, "52"),
            (CustomAttributes.EnergyBalance, "150"),
            (CustomAttributes.EnergyChange, "50"),
            (CustomAttributes.BoosterBalanceAxe, "1"),
            (CustomAttributes.BoosterBalanceWand, "2"),
            (CustomAttributes.BoosterBalanceCharger, "3"),
            (CustomAttributes.BoosterBalanceDart, "4"),
            (CustomAttributes.BoosterBalanceTotal, "10"),
            (CustomAttributes.IsPayer, "True"),
            (CustomAttributes.LargestPayment, "900"),
            (CustomAttributes.LatestPayment, "cheap"),
            (CustomAttributes.IAPRevenue, "1000"),
            (CustomAttributes.LTV, "1000"),
        ];
        Assert.Equal(description, description.Select(each => (each.Name, $"{UserAttributes.GetAttribute(each.Name)}")));
    }

    [Fact]
    public void AStartForgetsSeenItemsThatNoLongerExist()
    {
        ItemInfo gone = new(11, 99),
            ofAnEvent = new(10101, 1);
        _game.Master.BoardEntity.SeenItemList.AddRange([gone, ofAnEvent]);
        _game.Restart();
        Assert.Equal([ofAnEvent], _game.Master.BoardEntity.SeenItemList.Intersect([gone, ofAnEvent]));
    }

    [Fact]
    public void ACollectedCoinIsCreditedToItsSourcesByTheirLevels()
    {
        var coin = new ItemInfo(63, 3);
        List<RewardHistoryRecord> history = [new(new(63, 2), 1, "chest"), new(new(63, 1), 1, "bubble"), new(coin, 1, "dezov")];
        var sources = new CurrencySourceShares(coin, new() { HistoryRecordList = history });
        sources.CalculateShares();

        var third = CurrencySourceShares.GetCurrencyAmount(coin) / 3f;
        Assert.True(third > 0);
        Assert.Equal([new("chest", 2, 2 * third), new("bubble", 1, third)], sources.GetShares());

        // One that was never merged is its own source.
        sources = new(coin, new() { HistoryRecordList = [new(coin, 1, "pack")] });
        sources.CalculateShares();
        Assert.Equal("pack", Assert.Single(sources.GetShares()).Reason);
    }

    [Fact]
    public void RequestsWithinEightyMillisecondsAreOneSave()
    {
        _game.RunFor(1);
        _game.User.Coin = 0;
        _game.Master.SaveToDiskNow();
        List<int> stored = [];
        for (var coins = 1; coins <= 16; coins++)
        {
            if (coins <= 4)
                _game.User.Coin = coins;
            EventBusRaiser.SaveBoard();
            _game.RunFrames();
            stored.Add((int)Playing.StoredRecord["User"]!["Coin"]!);
        }
        Assert.Equal([0, 4], stored.Distinct());
    }

    [Theory]
    [InlineData(false, "enc_BoardController")]
    [InlineData(true, "enc_BoardController", "BoardController")]
    public void ASpoiltSaveFallsBackOrStartsAnew(bool isNewPlayer, params string[] spoilt)
    {
        _game.Merge();
        _game.Restart();
        for (var generation = 0; generation < 2; generation++)
        {
            foreach (var key in spoilt)
                Store.SetString(key, "spoilt");
            // Without a change nothing is written.
            Store.SetInt("generation", generation);
            Store.Flush();
        }

        _game.Crash();

        Assert.Equal(isNewPlayer, _game.Master.IsFirstSession);
        _game.RunFor(1);
        _game.Tap("RecoveredSavePopup/GreenButton");
        _game.RunFor(1);
        _game.Merge();
    }
}
