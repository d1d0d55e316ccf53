using Tests.RecurringEventsTests;

namespace Tests.GuessWhoTests;

/// <summary>Hammers for energy, tiles for hammers, and walls, without a view.</summary>
public sealed class GuessWhoRulesTests : ModelTests.ModelBench
{
    private readonly GuessWhoExtraConfigItem _extra = new()
    {
        SpawnerList = [10],
        HammerProbability = [new() { EnergyConsumeAmount = 4 }, new() { EnergyConsumeAmount = 6, Probability = 1 }],
        BoardSteps = [Wall(2, 2, (1, 0, 0, 0), (2, 1, 0, 2)), Wall(1, 1, (1, 0, 0, 0))],
    };

    public GuessWhoRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    private GuessWhoExtraEntity Record => Player.FeatureEntity!.GuessWhoExtraEntity!;

    [Theory]
    [InlineData(3, 4, 1, 1)]
    [InlineData(0, 3, 0, 3)]
    [InlineData(0, 20, 3, 2)]
    public void EnergyIsRolledUnitByUnit(int before, int energy, int hammers, int after)
    {
        var handler = Started();
        var owned = handler.GetEventCurrencyAmount();
        Record.SpawnerEnergyConsumeAmount = before;
        Spend(handler, energy);
        Assert.Equal((owned + hammers, after), (handler.GetEventCurrencyAmount(), Record.SpawnerEnergyConsumeAmount));
    }

    [Fact]
    public void NothingDropsBeforeWhatTheFirstRowAsksFor()
    {
        _extra.HammerProbability = [new() { EnergyConsumeAmount = 5, Probability = 1 }, new() { EnergyConsumeAmount = 2, Probability = 1 }];
        var handler = Started();
        var owned = handler.GetEventCurrencyAmount();
        Spend(handler, 2);
        Assert.Equal((owned, 2), (handler.GetEventCurrencyAmount(), Record.SpawnerEnergyConsumeAmount));
        Spend(handler, 3);
        Assert.Equal((owned + 1, 0), (handler.GetEventCurrencyAmount(), Record.SpawnerEnergyConsumeAmount));
        Spend(handler, 5);
        Assert.Equal((owned + 3, 1), (handler.GetEventCurrencyAmount(), Record.SpawnerEnergyConsumeAmount));
    }

    [Fact]
    public void PastTheLastRowTheCountBeginsAnew()
    {
        _extra.HammerProbability = [new() { EnergyConsumeAmount = 3 }];
        var handler = Started();
        Spend(handler, 7);
        Assert.Equal(1, Record.SpawnerEnergyConsumeAmount);
    }

    [Fact]
    public void TheLastThingPaysAndBringsTheNextWallAndTheLastWallEndsTheCase()
    {
        var handler = Started();
        var area = handler.TileArea;
        var told = new Heard<ReportEvents.EventItemPicked>();
        Assert.Equal((null, null), Outcome(handler.BreakTile(area.GetCell(0, 1))));
        Assert.Contains("""{"X":"0/2","Y":"1/2"}""", $"{Assert.Single(told)}");
        Assert.Equal((1, null), Outcome(handler.BreakTile(area.GetCell(0, 0))));
        Assert.Equal((null, null), Outcome(handler.BreakTile(area.GetCell(1, 0))));

        Close();
        handler = Begin();
        area = handler.TileArea;
        Assert.Equal((1, 2, true), (area.GetFoundItemCount(), area.Items.Count, area.GetCell(0, 1).IsDestroyed));
        Assert.Equal((2, 1), Outcome(handler.BreakTile(area.GetCell(1, 1))));
        Assert.Equal((2, 10, EventState.Active), (handler.Step, User.Coin, handler.EventState));
        Assert.Empty(Record.TileAreaEntity.DestroyedTilePositions);

        handler.BreakTile(handler.CreateTileArea().GetCell(0, 0));
        Assert.Equal((3, 30, EventState.Finished), (handler.Step, User.Coin, handler.EventState));

        static (int? Found, int? Paid) Outcome(GuessWhoHammerResult pick) => (pick.FoundItem?.ID, pick.WallRewards?.Rewards.Count);
    }

    [Fact]
    public void AWallUnderWayStaysAsItWasLaidAndTheNextIsTodays()
    {
        var begun = Started();
        begun.BreakTile(begun.TileArea.GetCell(0, 1));
        Close();
        _extra.BoardSteps = [Wall(1, 1, (1, 0, 0, 0)), Wall(3, 3, (1, 0, 0, 0))];
        var handler = Begin();
        var things = handler.TileArea.Items.SelectMany(thing => thing.Cells).Where(cell => !cell.IsDestroyed).ToList();
        Assert.Equal((2, 3), (handler.TileArea.Items.Count, things.Count));
        things.ForEach(cell => handler.BreakTile(cell));
        Assert.Equal((2, 3), (handler.Step, handler.CreateTileArea().ColumnCount));
    }

    /// <summary>The record of an earlier version knows only which tiles are broken.</summary>
    [Fact]
    public void WhereAllLiesOpenAlreadyOneTileIsLeftToFindAndPays()
    {
        Started();
        Record.TileAreaEntity.DestroyedTilePositions = [new(0, 1), new(0, 0), new(1, 1), new(1, 0), new(3, 3)];
        Close();
        var handler = Begin();
        var left = Assert.Single(handler.TileArea.Items, thing => !thing.IsFound).Cells.Single(cell => !cell.IsDestroyed);
        Assert.NotNull(handler.BreakTile(left).WallRewards);
        Assert.Equal(2, handler.Step);
    }

    [Fact]
    public void AWallMayPayHammersToo()
    {
        var handler = Started();
        handler.CurrentRewardData!.EventCurrencyReward = new() { Quantity = 4 };
        var owned = handler.GetEventCurrencyAmount();
        Assert.Equal([4, 10], handler.CurrentWallRewards.Select(prize => prize.Amount).Order());
        foreach (var cell in handler.TileArea.Items.SelectMany(thing => thing.Cells).ToList())
            handler.BreakTile(cell);
        Assert.Equal((owned + 1, 2), (handler.GetEventCurrencyAmount(), handler.Step));
        Assert.Equal(4, Assert.Single(handler.GetRewardHammers(1)).Amount);
    }

    [Fact]
    public void ThingsThatCannotBeFoundAreLeftOut()
    {
        var wall = Wall(3, 3, (2, 0, 0, 1), (1, 1, 0, 0), (2, 2, 2, 0), (1, 2, 2, 0));
        Assert.Equal(2, GuessWhoTileArea.FindErrors(wall, Case.Things).Count());
        Assert.Equal([2, 1], new GuessWhoTileArea(wall, Case.Things, []).Items.Select(item => item.ID));
        Assert.Equal(2, GuessWhoTileArea.FindErrors(Wall(0, 3), Case.Things).Count());
    }

    /// <summary>The hole at (1, 1), and another one beside it.</summary>
    [Theory]
    [InlineData(0, 0, "corner corner corner corner")]
    [InlineData(2, 1, "corner top corner top")]
    [InlineData(1, 2, "corner corner left left")]
    [InlineData(2, 2, "corner corner corner corner")]
    public void AHoleIsRimmedByWhatIsLeftOfItsNeighbours(int x, int y, string quarters)
    {
        var area = new GuessWhoTileArea(Wall(3, 3), Case.Things, [new(1, 1), new(x, y)]);
        Assert.Equal(
            quarters,
            string.Join(' ', Enumerable.Range(0, 4).Select(i => GuessWhoTileView.GetQuarterPictureName(area, area.GetCell(1, 1), i)))
        );
    }

    private static GuessWhoTileAreaConfigItem Wall(int columns, int rows, params (int ID, int X, int Y, int Turns)[] things) =>
        new()
        {
            BoardDimension = [columns, rows],
            Items =
            [
                .. things.Select(thing => new GuessWhoTileItem
                {
                    ID = thing.ID,
                    LeftTopPosition = [thing.X, thing.Y],
                    Rotation = thing.Turns,
                }),
            ],
        };

    private static void Spend(GuessWhoHandler handler, int energy) =>
        handler.OnSpawnerTapped(new(null!, HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    private GuessWhoHandler Begin()
    {
        var handler = new Case(Player, SaveSnapshot.Create(_extra));
        FeatureHandlers.StartHandler(handler);
        return handler;
    }

    private GuessWhoHandler Started()
    {
        var handler = Begin();
        handler.StartEvent();
        return handler;
    }

    /// <summary>Two walls, and two kinds of things: one tile, and two above each other.</summary>
    private sealed class Case(BoardEntity player, GuessWhoExtraConfigItem extra) : GuessWhoHandler(player, TwoWalls(), extra)
    {
        public static List<GuessWhoHiddenItem> Things => [new(), new() { Rows = 2 }];

        protected override GuessWhoContent ReadContent(string label) =>
            new()
            {
                CodeName = "guesswho",
                MainTutorialIndex = 137,
                Things = Things,
            };

        private static RecurringEventConfigItem TwoWalls()
        {
            var turn = Turns.ThisWeek(FeatureIDs.GuessWho, WallThatPays(1, 10), WallThatPays(2, 20));
            turn.InitialEventCurrency = 9;
            return turn;
        }

        private static RecurringRewardData WallThatPays(int id, int coins) =>
            new() { Id = id, Collectables = [new() { Id = 63, Quantity = coins }] };
    }
}
