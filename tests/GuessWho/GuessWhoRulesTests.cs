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
    [InlineData(3, 4, 1, 1)]
    [InlineData(0, 3, 0, 3)]
    [InlineData(0, 20, 3, 2)]
    public void EachUnitOfEnergyCountsTowardsTheNextHammer(int energyBefore, int energy, int newHammers, int energyAfter)
    {
        var handler = StartEvent();
        var owned = handler.GetEventCurrencyAmount();
        Save.SpawnerEnergyConsumeAmount = energyBefore;
        SpendEnergy(handler, energy);
        Assert.Equal((owned + newHammers, energyAfter), (handler.GetEventCurrencyAmount(), Save.SpawnerEnergyConsumeAmount));
    }

    [Fact]
    public void NoHammerDropsBeforeTheEnergyOfTheFirstRowIsSpent()
    {
        _extra.HammerProbability = [new() { EnergyConsumeAmount = 5, Probability = 1 }, new() { EnergyConsumeAmount = 2, Probability = 1 }];
        var handler = StartEvent();
        var owned = handler.GetEventCurrencyAmount();
        SpendEnergy(handler, 2);
        Assert.Equal((owned, 2), (handler.GetEventCurrencyAmount(), Save.SpawnerEnergyConsumeAmount));
        SpendEnergy(handler, 3);
        Assert.Equal((owned + 1, 0), (handler.GetEventCurrencyAmount(), Save.SpawnerEnergyConsumeAmount));
        SpendEnergy(handler, 5);
        Assert.Equal((owned + 3, 1), (handler.GetEventCurrencyAmount(), Save.SpawnerEnergyConsumeAmount));
    }

    [Fact]
    public void TheEnergyCountStartsOverAfterTheLastRowOfTheTable()
    {
        _extra.HammerProbability = [new() { EnergyConsumeAmount = 3 }];
        var handler = StartEvent();
        SpendEnergy(handler, 7);
        Assert.Equal(1, Save.SpawnerEnergyConsumeAmount);
    }

    [Fact]
    public void FindingAllItemsOfAWallGrantsItsRewardAndTheLastWallEndsTheEvent()
    {
        var handler = StartEvent();
        var area = handler.TileArea;
        var reports = new RecordedEvents<ReportEvents.EventItemPicked>();
        Assert.Equal((null, null), Outcome(handler.BreakTile(area.GetCell(0, 1))));
        Assert.Contains("""{"X":"0/2","Y":"1/2"}""", $"{Assert.Single(reports)}");
        Assert.Equal((1, null), Outcome(handler.BreakTile(area.GetCell(0, 0))));
        Assert.Equal((null, null), Outcome(handler.BreakTile(area.GetCell(1, 0))));

        CloseGame();
        handler = CreateEvent();
        area = handler.TileArea;
        Assert.Equal((1, 2), (area.GetFoundItemCount(), area.Items.Count));
        Assert.True(area.GetCell(0, 1).IsDestroyed);
        Assert.Equal((2, 1), Outcome(handler.BreakTile(area.GetCell(1, 1))));
        Assert.Equal((2, CoinsOfFirstWall, EventState.Active), (handler.Step, User.Coin, handler.EventState));
        Assert.Empty(Save.TileAreaEntity.DestroyedTilePositions);

        handler.BreakTile(handler.CreateTileArea().GetCell(0, 0));
        Assert.Equal((3, CoinsOfFirstWall + CoinsOfLastWall, EventState.Finished), (handler.Step, User.Coin, handler.EventState));

        static (int? FoundItem, int? RewardCount) Outcome(GuessWhoHammerResult result) =>
            (result.FoundItem?.ID, result.WallRewards?.Rewards.Count);
    }

    [Fact]
    public void AWallInProgressKeepsItsLayoutAndTheNextWallFollowsTheCurrentConfig()
    {
        var begun = StartEvent();
        begun.BreakTile(begun.TileArea.GetCell(0, 1));
        CloseGame();
        _extra.BoardSteps = [CreateWall(1, 1, (1, 0, 0, 0)), CreateWall(3, 3, (1, 0, 0, 0))];
        var handler = CreateEvent();
        var items = handler.TileArea.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsDestroyed).ToList();
        Assert.Equal((2, 3), (handler.TileArea.Items.Count, items.Count));
        items.ForEach(cell => handler.BreakTile(cell));
        Assert.Equal((2, 3), (handler.Step, handler.CreateTileArea().ColumnCount));
    }

    /// <summary>Saves of an earlier version contain only the broken tiles, and not the layout of the wall.</summary>
    [Fact]
    public void AFullyBrokenWallGetsOneTileBackSoThatItCanBeSolved()
    {
        StartEvent();
        Save.TileAreaEntity.DestroyedTilePositions = [new(0, 1), new(0, 0), new(1, 1), new(1, 0), new(3, 3)];
        CloseGame();
        var handler = CreateEvent();
        var left = Assert.Single(handler.TileArea.Items, item => !item.IsFound).Cells.Single(cell => !cell.IsDestroyed);
        Assert.NotNull(handler.BreakTile(left).WallRewards);
        Assert.Equal(2, handler.Step);
    }

    [Fact]
    public void HammersCanBeAmongTheRewardsOfAWall()
    {
        var handler = StartEvent();
        const int RewardHammers = 4;
        handler.CurrentRewardData!.EventCurrencyReward = new() { Quantity = RewardHammers };
        var owned = handler.GetEventCurrencyAmount();
        Assert.Equal([RewardHammers, CoinsOfFirstWall], handler.CurrentWallRewards.Select(reward => reward.Amount).Order());
        var tilesOverItems = handler.TileArea.Items.SelectMany(item => item.Cells).ToList();
        Assert.Equal(3, tilesOverItems.Count);
        foreach (var cell in tilesOverItems)
            handler.BreakTile(cell);
        Assert.Equal(owned - tilesOverItems.Count + RewardHammers, handler.GetEventCurrencyAmount());
        Assert.Equal(2, handler.Step);
        Assert.Equal(RewardHammers, Assert.Single(handler.GetHammersInWallRewards(1)).Amount);
    }

    [Fact]
    public void ItemsThatDoNotFitOnTheirWallAreLeftOutAndReportedAsErrors()
    {
        var wall = CreateWall(3, 3, (2, 0, 0, 1), (1, 1, 0, 0), (2, 2, 2, 0), (1, 2, 2, 0));
        Assert.Equal(2, GuessWhoTileArea.FindErrors(wall, TwoWallEvent.HiddenItems).Count());
        Assert.Equal([2, 1], new GuessWhoTileArea(wall, TwoWallEvent.HiddenItems, []).Items.Select(item => item.ID));
        Assert.Equal(2, GuessWhoTileArea.FindErrors(CreateWall(0, 3), TwoWallEvent.HiddenItems).Count());
    }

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
