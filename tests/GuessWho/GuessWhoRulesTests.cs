/*
 * Checks the event handler directly, with a small config of two walls and without any popup or
 * running time. A test usually calls CreateAndStartEvent, spends energy or breaks tiles through
 * the helpers, and compares the results with the save. To imitate a restart, it calls CloseGame
 * and then CreateEventHandler, which builds a new handler on the same player. Changes to the
 * config field must come before a handler is created, because the handler receives a copy.
 */
using Tests.RecurringEventsTests;

namespace Tests.GuessWhoTests;

/// <summary>The rules of Guess Who without its popup: energy gives hammers, hammers break tiles, and solved walls give rewards.</summary>
public sealed class GuessWhoRulesTests : ModelTests.GameModelTestBase
{
    /// <summary>
    /// Different amounts, so that a sum of 30 can only mean that each wall has paid once.
    /// </summary>
    private const int FirstWallCoinReward = 10,
        LastWallCoinReward = 20;

    /// <summary>
    /// The step number goes one past the last wall when the event is solved: with two walls, it
    /// ends at 3.
    /// </summary>
    private const int FirstWallNumber = 1,
        SecondWallNumber = 2,
        StepNumberAfterLastWall = 3;

    /// <summary>
    /// The only amount in the default hammer table with a probability above 0. Tests calculate with
    /// it, so the two must stay in step.
    /// </summary>
    private const int EnergyPerHammer = 6;

    /// <summary>
    /// Positions are those of the upper left tile. Two turns leave the long item upright, so it
    /// covers (1, 0) and (1, 1).
    /// </summary>
    private static readonly (int ID, int X, int Y, int Turns) SmallItemInTopLeftCorner = (ID: 1, X: 0, Y: 0, Turns: 0),
        LongItemInSecondColumn = (ID: 2, X: 1, Y: 0, Turns: 2);

    /// <summary>
    /// The first row of the hammer table can give nothing, and the second gives a hammer for
    /// certain, so that results do not depend on chance. On the first wall, 3 of 4 tiles hide an
    /// item and (0, 1) hides none; the second wall is a single tile over an item.
    /// </summary>
    private readonly GuessWhoWallsAndHammersConfig _guessWhoConfig = new()
    {
        SpawnerList = [ItemSetIDs.MakeUpBag],
        HammerProbability =
        [
            new() { EnergyConsumeAmount = 4, Probability = 0 },
            new() { EnergyConsumeAmount = EnergyPerHammer, Probability = 1 },
        ],
        BoardSteps =
        [
            CreateWall(columns: 2, rows: 2, SmallItemInTopLeftCorner, LongItemInSecondColumn),
            CreateWall(columns: 1, rows: 1, SmallItemInTopLeftCorner),
        ],
    };

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so this prepares a fresh save
    /// each time, and the config field may be changed freely.
    /// </summary>
    public GuessWhoRulesTests()
    {
        User.Level = 9;
        Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();
    }

    /// <summary>
    /// Looked up at each use instead of being stored, so that it follows the player's save when a
    /// test closes the game and goes on.
    /// </summary>
    private GuessWhoExtraEntity GuessWhoSave => Player.FeatureEntity!.GuessWhoExtraEntity!;

    /// <summary>
    /// In the first case, 3 energy are already counted and 4 are spent: 7 reach the cost of 6 once,
    /// which gives 1 hammer and leaves 1.
    /// </summary>
    [Theory]
    [InlineData("7 energy give one hammer, and 1 counts towards the next", 3, 4, 1, 3 + 4 - EnergyPerHammer)]
    [InlineData("3 energy are not enough for a hammer", 0, 3, 0, 3)]
    [InlineData("20 energy give three hammers, and 2 count towards the next", 0, 20, 3, 20 - 3 * EnergyPerHammer)]
    public void EachUnitOfEnergyCountsTowardsTheNextHammer(
        string situation,
        int energyBefore,
        int spentEnergy,
        int expectedNewHammers,
        int expectedEnergyTowardsNextHammer
    )
    {
        var handler = CreateAndStartEvent();
        var hammersBefore = handler.GetEventCurrencyAmount();
        // Written after the start of the event, so that the tap begins with a known amount of
        // energy.
        GuessWhoSave.SpawnerEnergyConsumeAmount = energyBefore;
        SpendEnergy(handler, spentEnergy);
        // A plain comparison with a message, so that a failure names the situation.
        Assert.True(hammersBefore + expectedNewHammers == handler.GetEventCurrencyAmount(), situation);
        Assert.True(expectedEnergyTowardsNextHammer == GuessWhoSave.SpawnerEnergyConsumeAmount, situation);
    }

    /// <summary>The first row sets the minimum, even if a later row has a lower amount.</summary>
    [Fact]
    public void NoHammerIsGivenBeforeTheEnergyInTheFirstRowOfTheHammerTableIsSpent()
    {
        var handler = StartEventWithEnergyCostsOfHammers(energyInFirstRow: 5, energyInSecondRow: 2);
        // 2 energy would pay for a hammer in the second row, but the first row asks for 5, so they
        // are only counted.
        SpendEnergyAndAssertNewHammers(handler, energy: 2, expectedNewHammers: 0, expectedEnergyTowardsNextHammer: 2);
        // The 2 energy from before still count: with 3 more, the sum reaches 5, which gives one
        // hammer and leaves 0.
        SpendEnergyAndAssertNewHammers(handler, energy: 3, expectedNewHammers: 1, expectedEnergyTowardsNextHammer: 2 + 3 - 5);
    }

    /// <summary>
    /// The first row requires 5 energy, the second only 2. A tap that costs 5 energy gives a hammer for each 2 energy, and 1 energy counts
    /// towards the next hammer.
    /// </summary>
    [Fact]
    public void ATapWithTheMinimumEnergyUsesTheLowestEnergyCostPerHammer()
    {
        var handler = StartEventWithEnergyCostsOfHammers(energyInFirstRow: 5, energyInSecondRow: 2);
        // The same 5 energy as in the test above, but spent in one tap: 2 hammers at 2 energy
        // each, with 1 left over. Whether energy comes in one tap or in two therefore makes a
        // difference.
        SpendEnergyAndAssertNewHammers(handler, energy: 5, expectedNewHammers: 2, expectedEnergyTowardsNextHammer: 5 - 2 * 2);
    }

    private GuessWhoHandler StartEventWithEnergyCostsOfHammers(int energyInFirstRow, int energyInSecondRow)
    {
        // Both rows have probability 1, so that the amounts alone decide. The table is replaced
        // before the handler is created, since later changes would not reach its copy.
        _guessWhoConfig.HammerProbability =
        [
            new() { EnergyConsumeAmount = energyInFirstRow, Probability = 1 },
            new() { EnergyConsumeAmount = energyInSecondRow, Probability = 1 },
        ];
        return CreateAndStartEvent();
    }

    private void SpendEnergyAndAssertNewHammers(
        GuessWhoHandler handler,
        int energy,
        int expectedNewHammers,
        int expectedEnergyTowardsNextHammer
    )
    {
        // Compares with the number before the tap, so the hammers given at the start and by
        // earlier taps do not matter.
        var hammersBefore = handler.GetEventCurrencyAmount();
        SpendEnergy(handler, energy);
        Assert.Equal(hammersBefore + expectedNewHammers, handler.GetEventCurrencyAmount());
        Assert.Equal(expectedEnergyTowardsNextHammer, GuessWhoSave.SpawnerEnergyConsumeAmount);
    }

    /// <summary>The table lists the amounts of energy at which a hammer can drop, with their probabilities.</summary>
    [Fact]
    public void TheEnergyCountStartsOverAtTheHighestAmountInTheHammerTableEvenIfNoHammerDropped()
    {
        const int HighestAmountInTable = 3,
            SurplusEnergy = 1;
        _guessWhoConfig.HammerProbability = [new() { EnergyConsumeAmount = HighestAmountInTable, Probability = 0 }];
        var handler = CreateAndStartEvent();
        // 7 energy pass the highest amount, 3, twice. The count starts over each time and ends at
        // 1, although probability 0 has given no hammer.
        SpendEnergy(handler, 2 * HighestAmountInTable + SurplusEnergy);
        Assert.Equal(SurplusEnergy, GuessWhoSave.SpawnerEnergyConsumeAmount);
    }

    /// <summary>
    /// The first number is the column, the second the row. These four are all the tiles of the
    /// first wall.
    /// </summary>
    private static readonly Coordinate TileCoveringSmallItem = new(0, 0),
        TileWithoutItem = new(0, 1),
        UpperOfTwoTilesCoveringLongItem = new(1, 0),
        LowerOfTwoTilesCoveringLongItem = new(1, 1);

    /// <summary>
    /// Takes the cell from the handler's current wall at each call, so it also works with a handler
    /// created after a restart. The result tells whether this hit completed an item or the wall.
    /// </summary>
    private static GuessWhoBrokenTileResult BreakTile(GuessWhoHandler handler, Coordinate tile) =>
        handler.BreakTile(handler.CurrentWall.GetCell(tile.x, tile.y));

    [Fact]
    public void ABrokenTileIsReportedWithItsPositionAndTheSizeOfTheWall()
    {
        var handler = CreateAndStartEvent();
        // Has to exist before the tile is broken, or the event would be missed.
        var reports = new RecordedBusEvents<AnalyticsEvents.HatOrTilePicked>();
        BreakTile(handler, TileWithoutItem);
        // The tile is in column 0 of 2 and row 1 of 2. Positions count from 0, sizes from 1.
        Assert.Contains("""{"X":"0/2","Y":"1/2"}""", $"{Assert.Single(reports)}");
    }

    [Fact]
    public void AnItemIsFoundWhenAllItsTilesAreBrokenEvenIfTheGameWasClosedMeanwhile()
    {
        const int ItemUnderOneTile = 1,
            ItemUnderTwoTiles = 2;
        var handler = CreateAndStartEvent();
        Assert.Null(BreakTile(handler, TileWithoutItem).FoundItem);
        Assert.Equal(ItemUnderOneTile, BreakTile(handler, TileCoveringSmallItem).FoundItem?.ID);
        Assert.Null(BreakTile(handler, UpperOfTwoTilesCoveringLongItem).FoundItem);

        CloseGame();
        // StartEvent is not called again, because the event is already running in the save and has
        // to be continued from there.
        handler = CreateEventHandler();
        // The small item was found before the restart. The long one has only one of its two tiles
        // broken and does not count yet.
        Assert.Equal(1, handler.CurrentWall.GetFoundItemCount());
        Assert.Equal(2, handler.CurrentWall.Items.Count);
        Assert.True(handler.CurrentWall.IsTileBroken(TileWithoutItem.x, TileWithoutItem.y));
        // The upper tile was broken before the restart and the lower one now. Finding the item
        // proves that both hits were added up across it.
        Assert.Equal(ItemUnderTwoTiles, BreakTile(handler, LowerOfTwoTilesCoveringLongItem).FoundItem?.ID);
    }

    [Fact]
    public void FindingAllItemsOfAWallGrantsItsRewardAndOpensTheNextWall()
    {
        var handler = CreateAndStartEvent();
        // Finding one item does not solve the wall: the long item is still hidden. Only the hit
        // that completes the last item returns rewards.
        Assert.Null(BreakTile(handler, TileCoveringSmallItem).WallRewards);
        Assert.Null(BreakTile(handler, UpperOfTwoTilesCoveringLongItem).WallRewards);
        Assert.Single(BreakTile(handler, LowerOfTwoTilesCoveringLongItem).WallRewards!.Rewards);
        Assert.Equal(SecondWallNumber, handler.Progress.CurrentStepNumber);
        Assert.Equal(FirstWallCoinReward, User.Coin);
        Assert.Equal(RecurringEventState.Active, handler.EventState);
        // The broken tiles belong to one wall. If they were kept, tiles of the next wall at the
        // same positions would be broken from the start.
        Assert.Empty(GuessWhoSave.TileAreaEntity.DestroyedTilePositions);
    }

    [Fact]
    public void SolvingTheLastWallEndsTheEvent()
    {
        var handler = CreateAndStartEvent();
        BreakTile(handler, TileCoveringSmallItem);
        BreakTile(handler, UpperOfTwoTilesCoveringLongItem);
        BreakTile(handler, LowerOfTwoTilesCoveringLongItem);

        // The save already stands at the second wall here, so a wall built from it has the tile to
        // break.
        var onlyTileOfLastWall = handler.CreateWallFromSave().GetCell(0, 0);
        handler.BreakTile(onlyTileOfLastWall);
        Assert.Equal(StepNumberAfterLastWall, handler.Progress.CurrentStepNumber);
        // 10 + 20 = 30 coins: the last wall pays too, although no wall follows it.
        Assert.Equal(FirstWallCoinReward + LastWallCoinReward, User.Coin);
        Assert.Equal(RecurringEventState.Finished, handler.EventState);
    }

    [Fact]
    public void AChangedConfigAppliesOnlyToTheNextWall()
    {
        // Starts the first wall and breaks a tile, so that the config changes in the middle of a
        // wall.
        BreakTile(CreateAndStartEvent(), TileWithoutItem);
        CloseGame();
        const int ColumnsOfNewSecondWall = 3;
        _guessWhoConfig.BoardSteps =
        [
            CreateWall(columns: 1, rows: 1, SmallItemInTopLeftCorner),
            CreateWall(ColumnsOfNewSecondWall, rows: 3, SmallItemInTopLeftCorner),
        ];
        var handler = CreateEventHandler();
        // The first wall keeps its two items under three tiles. In the changed config, it has one item under one tile.
        Assert.Equal(2, handler.CurrentWall.Items.Count);
        // The tile broken before hides no item, so all three tiles over items must still be whole.
        // A wall from the changed config would have only one.
        var tilesOverItems = handler.CurrentWall.Items.SelectMany(item => item.Cells).Where(cell => !cell.IsTileBroken).ToList();
        Assert.Equal(3, tilesOverItems.Count);

        tilesOverItems.ForEach(cell => handler.BreakTile(cell));
        Assert.Equal(SecondWallNumber, handler.Progress.CurrentStepNumber);
        // The second wall has 3 columns, where the old config had 1. The new config is thus used
        // as soon as a wall begins.
        Assert.Equal(ColumnsOfNewSecondWall, handler.CreateWallFromSave().ColumnCount);
    }

    /// <summary>
    /// Old saves contain only the broken tiles, and not the layout of the wall. After a change of the config, all tiles of the new wall may
    /// already be broken.
    /// </summary>
    [Fact]
    public void AFullyBrokenWallGetsOneTileBackSoThatItCanBeSolved()
    {
        CreateAndStartEvent();
        // Covers the whole wall of 2 by 2, so both items would count as found and no hit could
        // complete the wall.
        Coordinate[] allTiles = [new(0, 1), new(0, 0), new(1, 1), new(1, 0)];
        // Lies beyond the 2 by 2 tiles, as after a change from a larger wall. Such a position must
        // not disturb the loading.
        Coordinate tileOutsideTheWall = new(3, 3);
        GuessWhoSave.TileAreaEntity.DestroyedTilePositions = [.. allTiles, tileOutsideTheWall];
        CloseGame();
        var handler = CreateEventHandler();
        // Exactly one item may be open again, with exactly one whole tile. Both calls fail if
        // there are none or several.
        var itemToFind = Assert.Single(handler.CurrentWall.Items, item => !item.IsFound);
        var wholeTile = itemToFind.Cells.Single(cell => !cell.IsTileBroken);
        // The single hit on the restored tile is enough to solve the wall and receive its rewards.
        Assert.NotNull(handler.BreakTile(wholeTile).WallRewards);
        Assert.Equal(SecondWallNumber, handler.Progress.CurrentStepNumber);
    }

    [Fact]
    public void TheRewardsOfAWallIncludeItsHammersAndItsCoins()
    {
        var handler = CreateAndStartEvent();
        const int RewardHammers = 4;
        handler.Progress.CurrentStep!.EventCurrencyReward = new() { Quantity = RewardHammers };
        // Sorted by amount, so the test does not depend on the order of the rewards: 4 hammers,
        // then 10 coins.
        Assert.Equal([RewardHammers, FirstWallCoinReward], handler.CurrentWallRewards.Select(reward => reward.Amount).Order());
    }

    [Fact]
    public void SolvingAWallGrantsTheHammersAmongItsRewards()
    {
        var handler = CreateAndStartEvent();
        const int RewardHammers = 4;
        handler.Progress.CurrentStep!.EventCurrencyReward = new() { Quantity = RewardHammers };
        // Read after the start of the event, so that only the cost of the tiles and the reward
        // change the number.
        var hammersBefore = handler.GetEventCurrencyAmount();
        var tilesOverItems = handler.CurrentWall.Items.SelectMany(item => item.Cells).ToList();
        Assert.Equal(3, tilesOverItems.Count);
        tilesOverItems.ForEach(cell => handler.BreakTile(cell));
        // Three tiles cost 3 hammers and the wall returns 4, so the player ends with one more than
        // before.
        Assert.Equal(hammersBefore - tilesOverItems.Count + RewardHammers, handler.GetEventCurrencyAmount());
        Assert.Equal(SecondWallNumber, handler.Progress.CurrentStepNumber);
        // The handler has moved on to the second wall, but the hammers of the first can still be
        // asked for by its number.
        Assert.Equal(RewardHammers, Assert.Single(handler.GetHammersAmongWallRewards(FirstWallNumber)).Amount);
    }

    [Fact]
    public void ItemsThatDoNotFitOnTheirWallAreLeftOutAndReportedAsErrors()
    {
        // Item 1 covers one tile. Item 2 covers two tiles in a column, or in a row after one turn.
        (int ID, int X, int Y, int Turns) lyingInTopRow = (2, 0, 0, 1),
            overlappingTheFirst = (1, 1, 0, 0),
            beyondTheLastRow = (2, 2, 2, 0),
            inLastCorner = (1, 2, 2, 0);
        // The first item covers (0, 0) and (1, 0), so the second collides with it at (1, 0). The
        // third would need (2, 3), below the last row. As it is left out, (2, 2) remains free for
        // the fourth.
        var wall = CreateWall(3, 3, lyingInTopRow, overlappingTheFirst, beyondTheLastRow, inLastCorner);
        Assert.Equal(2, GuessWhoWall.FindWallConfigErrors(wall, TwoWallGuessWhoEvent.HiddenItemKinds).Count());
        var placedItems = new GuessWhoWall(wall, TwoWallGuessWhoEvent.HiddenItemKinds, []).Items;
        // The items that fit keep the order of the config, and a bad item does not prevent later
        // ones from being placed.
        Assert.Equal([lyingInTopRow.ID, inLastCorner.ID], placedItems.Select(item => item.ID));
    }

    [Fact]
    public void AWallWithoutColumnsAndItemsHasTwoErrors() =>
        Assert.Equal(2, GuessWhoWall.FindWallConfigErrors(CreateWall(columns: 0, rows: 3), TwoWallGuessWhoEvent.HiddenItemKinds).Count());

    /// <summary>
    /// A wall has holes at (1, 1) and (x, y). The first hole is drawn with four pictures: upper left, upper right, lower left, and lower
    /// right. "top" shows an edge above or below the hole, "left" an edge on its left or right side, and "corner" both.
    /// </summary>
    [Theory]
    [InlineData("the other hole touches only a corner", 0, 0, "corner corner corner corner")]
    [InlineData("the other hole is on the right", 2, 1, "corner top corner top")]
    [InlineData("the other hole is below", 1, 2, "corner corner left left")]
    [InlineData("the other hole touches only another corner", 2, 2, "corner corner corner corner")]
    public void AHoleHasAnEdgeNextToUnbrokenTiles(string situation, int x, int y, string expectedEdgePictures)
    {
        // If the other hole is at (2, 1), nothing separates the two holes on the right: both right
        // pictures show only "top", while both left ones remain a "corner". A hole that touches
        // diagonally changes nothing.
        var area = new GuessWhoWall(CreateWall(3, 3), TwoWallGuessWhoEvent.HiddenItemKinds, [new(1, 1), new(x, y)]);
        var hole = area.GetCell(1, 1);
        var edges = Enumerable.Range(0, 4).Select(quarter => GuessWhoTileView.GetTileQuarterPictureName(area, hole, quarter));
        // The situation stands on both sides, so it cannot cause a difference but appears in the
        // message of a failure.
        Assert.Equal($"{situation}: {expectedEdgePictures}", $"{situation}: {string.Join(' ', edges)}");
    }

    /// <summary>
    /// Without items, the wall has an empty list, not null, as the test of an empty wall needs.
    /// </summary>
    private static GuessWhoWallConfig CreateWall(int columns, int rows, params (int ID, int X, int Y, int Turns)[] items) =>
        new()
        {
            BoardDimension = [columns, rows],
            Items =
            [
                .. items.Select(item => new GuessWhoHiddenItemPlacement
                {
                    ID = item.ID,
                    LeftTopPosition = [item.X, item.Y],
                    Rotation = item.Turns,
                }),
            ],
        };

    /// <summary>
    /// Counts as one tap that costs the whole amount. Two calls are two taps, which can give
    /// another number of hammers than one call with the sum.
    /// </summary>
    private static void SpendEnergy(GuessWhoHandler handler, int energy) =>
        handler.OnSpawnerTapped(new(HasSpentEnergy: true, energy, SpawnerInfo: default, SpawnerCoordinate: default));

    private GuessWhoHandler CreateEventHandler()
    {
        // The copy protects a handler from later changes to the field, as a game that is already
        // running does not see a new config. The save is shared, so a second handler goes on where
        // the first stopped.
        var handler = new TwoWallGuessWhoEvent(Player, InMemorySaveCopier.CreateCopy(_guessWhoConfig));
        FeatureManager.StartHandler(handler);
        return handler;
    }

    /// <summary>
    /// For a new save. After CloseGame, tests use CreateEventHandler alone, so that the event is
    /// continued and not started again.
    /// </summary>
    private GuessWhoHandler CreateAndStartEvent()
    {
        var handler = CreateEventHandler();
        handler.StartEvent();
        return handler;
    }

    /// <summary>One kind of item covers a single tile, the other two tiles in a column.</summary>
    private sealed class TwoWallGuessWhoEvent(PlayerSave player, GuessWhoWallsAndHammersConfig extra)
        : GuessWhoHandler(player, CreateConfigWithTwoWalls(), extra)
    {
        /// <summary>
        /// The IDs of placed items count from 1 in this list: ID 1 is the single tile, ID 2 the
        /// item with two rows.
        /// </summary>
        public static List<GuessWhoHiddenItemKind> HiddenItemKinds => [new(), new() { Rows = 2 }];

        /// <summary>
        /// Supplies the content from code and ignores the label, so the rules can be tested without
        /// loading any assets.
        /// </summary>
        protected override GuessWhoContent ReadEventContent(string contentLabel) =>
            new()
            {
                CodeName = "guesswho",
                MainTutorialIndex = (int)TutorialStepId.GuessWho,
                Things = HiddenItemKinds,
            };

        /// <summary>
        /// Static because its result is passed to the base constructor, before the instance can be
        /// used.
        /// </summary>
        private static RecurringEventMainConfig CreateConfigWithTwoWalls()
        {
            var eventRun = EventRunConfigFactory.CreateConfigForThisWeek(
                FeatureIDs.GuessWho,
                CreateWallReward(1, FirstWallCoinReward),
                CreateWallReward(2, LastWallCoinReward)
            );
            // Enough for the longest tests here, which break 4 tiles, without having to earn
            // hammers first.
            eventRun.InitialEventCurrency = 9;
            return eventRun;
        }

        /// <summary>
        /// The ID is the number of the wall that the reward belongs to, in the order of the walls
        /// in the config.
        /// </summary>
        private static RecurringEventStepData CreateWallReward(int id, int coins) =>
            new() { Id = id, Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = coins }] };
    }
}
