using Tests.RecurringEventsTests;

namespace Tests.GuessWhoTests;

/// <summary>The rules of Guess Who without its popup: spent energy gives hammers, hammers break tiles, and solved walls give rewards.</summary>
public sealed class GuessWhoRulesTests : ModelTests.ModelTestBase
{
    private const int CoinsOfFirstWall = 10,
        CoinsOfLastWall = 20;

    private readonly GuessWhoExtraConfigItem _extra = new()
    {
        SpawnerList = [ItemSetIDs.MakeUpBag],
        HammerProbability = [new() { EnergyConsumeAmount = 4 }, new() { EnergyConsumeAmount = 6, Probability = 1 }],
        BoardSteps = [CreateWall(2, 2, (1, 0, 0, 0), (2, 1, 0, 2)), CreateWall(1, 1, (1, 0, 0, 0))],
    };

    public GuessWhoRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private GuessWhoExtraEntity Save => Player.FeatureEntity!.GuessWhoExtraEntity!;

    /// <summary>The config gives a hammer for every sixth energy, and none for the fourth.</summary>
    [Theory]
    [InlineData("3 + 4 = 6 + 1", 3, 4, 1, 1)]
    [InlineData("0 + 3 = 3", 0, 3, 0, 3)]
    [InlineData("0 + 20 = 3 * 6 + 2", 0, 20, 3, 2)]
    public void EachUnitOfEnergyCountsTowardsTheNextHammer(
        string calculation,
        int energyBefore,
        int spentEnergy,
        int expectedNewHammers,
        int expectedRemainingEnergy
    )
    {
        var handler = StartEvent();
        var hammersBefore = handler.GetEventCurrencyAmount();
        Save.SpawnerEnergyConsumeAmount = energyBefore;
        SpendEnergy(handler, spentEnergy);
        Assert.True(hammersBefore + expectedNewHammers == handler.GetEventCurrencyAmount(), calculation);
        Assert.True(expectedRemainingEnergy == Save.SpawnerEnergyConsumeAmount, calculation);
    }

    [Fact]
    public void NoHammerDropsBeforeTheEnergyOfTheFirstRowIsSpent()
    {
        const int EnergyOfFirstRow = 5,
            EnergyOfSecondRow = 2;
        _extra.HammerProbability =
        [
            new() { EnergyConsumeAmount = EnergyOfFirstRow, Probability = 1 },
            new() { EnergyConsumeAmount = EnergyOfSecondRow, Probability = 1 },
        ];
        var handler = StartEvent();
        var hammersBefore = handler.GetEventCurrencyAmount();
        SpendEnergy(handler, EnergyOfSecondRow);
        AssertNewHammersAndCountedEnergy(newHammers: 0, countedEnergy: EnergyOfSecondRow);
        SpendEnergy(handler, EnergyOfFirstRow - EnergyOfSecondRow);
        AssertNewHammersAndCountedEnergy(newHammers: 1, countedEnergy: 0);
        // A tap that is large enough for the first row also gives a hammer for each second energy: 5 = 2 + 2 + 1.
        SpendEnergy(handler, EnergyOfFirstRow);
        AssertNewHammersAndCountedEnergy(newHammers: 1 + 2, countedEnergy: 1);

        void AssertNewHammersAndCountedEnergy(int newHammers, int countedEnergy)
        {
            Assert.Equal(hammersBefore + newHammers, handler.GetEventCurrencyAmount());
            Assert.Equal(countedEnergy, Save.SpawnerEnergyConsumeAmount);
        }
    }

    [Fact]
    public void TheEnergyCountStartsOverAfterTheLastRowOfTheTable()
    {
        const int EnergyOfLastRow = 3;
        _extra.HammerProbability = [new() { EnergyConsumeAmount = EnergyOfLastRow }];
        var handler = StartEvent();
        SpendEnergy(handler, 2 * EnergyOfLastRow + 1);
        Assert.Equal(1, Save.SpawnerEnergyConsumeAmount);
    }

    /// <summary>Breaks a tile of the first wall, in which one item lies under (0, 0), and another under (1, 0) and (1, 1).</summary>
    private static GuessWhoHammerResult BreakTile(GuessWhoHandler handler, int x, int y) =>
        handler.BreakTile(handler.TileArea.GetCell(x, y));

    [Fact]
    public void ABrokenTileIsReportedWithItsPositionAndTheSizeOfTheWall()
    {
        var handler = StartEvent();
        var reports = new RecordedEvents<ReportEvents.EventItemPicked>();
        BreakTile(handler, 0, 1);
        Assert.Contains("""{"X":"0/2","Y":"1/2"}""", $"{Assert.Single(reports)}");
    }

    [Fact]
    public void AnItemIsFoundWhenAllItsTilesAreBrokenEvenIfTheGameWasClosedMeanwhile()
    {
        var handler = StartEvent();
        Assert.Null(BreakTile(handler, 0, 1).FoundItem);
        Assert.Equal(1, BreakTile(handler, 0, 0).FoundItem?.ID);
        Assert.Null(BreakTile(handler, 1, 0).FoundItem);

        CloseGame();
        handler = CreateEvent();
        Assert.Equal(1, handler.TileArea.GetFoundItemCount());
        Assert.Equal(2, handler.TileArea.Items.Count);
        Assert.True(handler.TileArea.GetCell(0, 1).IsDestroyed);
        Assert.Equal(2, BreakTile(handler, 1, 1).FoundItem?.ID);
    }

    [Fact]
    public void FindingAllItemsOfAWallGrantsItsRewardAndTheLastWallEndsTheEvent()
    {
        var handler = StartEvent();
        Assert.Null(BreakTile(handler, 0, 0).WallRewards);
        Assert.Null(BreakTile(handler, 1, 0).WallRewards);
        Assert.Single(BreakTile(handler, 1, 1).WallRewards!.Rewards);
        Assert.Equal(2, handler.Step);
        Assert.Equal(CoinsOfFirstWall, User.Coin);
        Assert.Equal(EventState.Active, handler.EventState);
        Assert.Empty(Save.TileAreaEntity.DestroyedTilePositions);

        var onlyTileOfLastWall = handler.CreateTileArea().GetCell(0, 0);
        handler.BreakTile(onlyTileOfLastWall);
        Assert.Equal(3, handler.Step);
        Assert.Equal(CoinsOfFirstWall + CoinsOfLastWall, User.Coin);
        Assert.Equal(EventState.Finished, handler.EventState);
    }

    [Fact]
    public void AWallInProgressKeepsItsLayoutAndTheNextWallFollowsTheCurrentConfig()
    {
        BreakTile(StartEvent(), 0, 1);
        CloseGame();
        const int ColumnsOfNewSecondWall = 3;
        _extra.BoardSteps = [CreateWall(1, 1, (1, 0, 0, 0)), CreateWall(ColumnsOfNewSecondWall, 3, (1, 0, 0, 0))];
        var handler = CreateEvent();
        // The first wall still has its two items under three tiles, instead of one item under one tile.
        Assert.Equal(2, handler.TileArea.Items.Count);
        var tilesOverItems = handler.TileArea.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsDestroyed).ToList();
        Assert.Equal(3, tilesOverItems.Count);

        tilesOverItems.ForEach(cell => handler.BreakTile(cell));
        Assert.Equal(2, handler.Step);
        Assert.Equal(ColumnsOfNewSecondWall, handler.CreateTileArea().ColumnCount);
    }

    /// <summary>Saves of an earlier version contain only the broken tiles, and not the layout of the wall.</summary>
    [Fact]
    public void AFullyBrokenWallGetsOneTileBackSoThatItCanBeSolved()
    {
        StartEvent();
        Coordinate[] allTiles = [new(0, 1), new(0, 0), new(1, 1), new(1, 0)];
        Coordinate tileOutsideTheWall = new(3, 3);
        Save.TileAreaEntity.DestroyedTilePositions = [.. allTiles, tileOutsideTheWall];
        CloseGame();
        var handler = CreateEvent();
        var itemToFind = Assert.Single(handler.TileArea.Items, item => !item.IsFound);
        var wholeTile = itemToFind.Cells.Single(cell => !cell.IsDestroyed);
        Assert.NotNull(handler.BreakTile(wholeTile).WallRewards);
        Assert.Equal(2, handler.Step);
    }

    [Fact]
    public void HammersCanBeAmongTheRewardsOfAWall()
    {
        var handler = StartEvent();
        const int RewardHammers = 4;
        handler.CurrentRewardData!.EventCurrencyReward = new() { Quantity = RewardHammers };
        Assert.Equal([RewardHammers, CoinsOfFirstWall], handler.CurrentWallRewards.Select(reward => reward.Amount).Order());

        var hammersBefore = handler.GetEventCurrencyAmount();
        var tilesOverItems = handler.TileArea.Items.SelectMany(item => item.Cells).ToList();
        Assert.Equal(3, tilesOverItems.Count);
        tilesOverItems.ForEach(cell => handler.BreakTile(cell));
        Assert.Equal(hammersBefore - tilesOverItems.Count + RewardHammers, handler.GetEventCurrencyAmount());
        Assert.Equal(2, handler.Step);
        const int FirstWall = 1;
        Assert.Equal(RewardHammers, Assert.Single(handler.GetHammersInWallRewards(FirstWall)).Amount);
    }

    [Fact]
    public void ItemsThatDoNotFitOnTheirWallAreLeftOutAndReportedAsErrors()
    {
        (int ID, int X, int Y, int Turns) lyingInTopRow = (2, 0, 0, 1),
            overlappingTheFirst = (1, 1, 0, 0),
            beyondTheLastRow = (2, 2, 2, 0),
            inLastCorner = (1, 2, 2, 0);
        var wall = CreateWall(3, 3, lyingInTopRow, overlappingTheFirst, beyondTheLastRow, inLastCorner);
        Assert.Equal(2, GuessWhoTileArea.FindErrors(wall, TwoWallEvent.HiddenItems).Count());
        var placedItems = new GuessWhoTileArea(wall, TwoWallEvent.HiddenItems, []).Items;
        Assert.Equal([lyingInTopRow.ID, inLastCorner.ID], placedItems.Select(item => item.ID));
    }

    [Fact]
    public void AWallWithoutColumnsAndItemsHasTwoErrors() =>
        Assert.Equal(2, GuessWhoTileArea.FindErrors(CreateWall(columns: 0, rows: 3), TwoWallEvent.HiddenItems).Count());

    /// <summary>The hole at (1, 1) is drawn in four quarters. Another hole lies at (x, y).</summary>
    [Theory]
    [InlineData(0, 0, "corner corner corner corner")]
    [InlineData(2, 1, "corner top corner top")]
    [InlineData(1, 2, "corner corner left left")]
    [InlineData(2, 2, "corner corner corner corner")]
    public void TheEdgeOfAHoleIsDrawnWhereTheNeighbourTilesAreWhole(int x, int y, string quarters)
    {
        var area = new GuessWhoTileArea(CreateWall(3, 3), TwoWallEvent.HiddenItems, [new(1, 1), new(x, y)]);
        Assert.Equal(
            quarters,
            string.Join(' ', Enumerable.Range(0, 4).Select(i => GuessWhoTileView.GetQuarterPictureName(area, area.GetCell(1, 1), i)))
        );
    }

    private static GuessWhoTileAreaConfigItem CreateWall(int columns, int rows, params (int ID, int X, int Y, int Turns)[] items) =>
        new()
        {
            BoardDimension = [columns, rows],
            Items =
            [
                .. items.Select(item => new GuessWhoTileItem
                {
                    ID = item.ID,
                    LeftTopPosition = [item.X, item.Y],
                    Rotation = item.Turns,
                }),
            ],
        };

    private static void SpendEnergy(GuessWhoHandler handler, int energy) =>
        handler.OnSpawnerTapped(new(null!, HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    private GuessWhoHandler CreateEvent()
    {
        var handler = new TwoWallEvent(Player, SaveSnapshot.Create(_extra));
        FeatureHandlers.StartHandler(handler);
        return handler;
    }

    private GuessWhoHandler StartEvent()
    {
        var handler = CreateEvent();
        handler.StartEvent();
        return handler;
    }

    /// <summary>An event with two walls, and two kinds of items: one covers a single tile, the other two tiles in a column.</summary>
    private sealed class TwoWallEvent(BoardEntity player, GuessWhoExtraConfigItem extra)
        : GuessWhoHandler(player, CreateConfigWithTwoWalls(), extra)
    {
        public static List<GuessWhoHiddenItem> HiddenItems => [new(), new() { Rows = 2 }];

        protected override GuessWhoContent ReadContent(string label) =>
            new()
            {
                CodeName = "guesswho",
                MainTutorialIndex = (int)TutorialStepId.GuessWho,
                Things = HiddenItems,
            };

        private static RecurringEventConfigItem CreateConfigWithTwoWalls()
        {
            var eventRun = EventRunConfigs.CreateRunOfThisWeek(
                FeatureIDs.GuessWho,
                CreateRewardOfWall(1, CoinsOfFirstWall),
                CreateRewardOfWall(2, CoinsOfLastWall)
            );
            eventRun.InitialEventCurrency = 9;
            return eventRun;
        }

        private static RecurringRewardData CreateRewardOfWall(int id, int coins) =>
            new() { Id = id, Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = coins }] };
    }
}
