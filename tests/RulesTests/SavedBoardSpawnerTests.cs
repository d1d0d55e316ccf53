/*
 * Checks how SavedBoardSpawner changes the save when spawners, boxes and machines give items, and
 * how ItemStartState fills a new item. PutFilledItemOnBoard prepares a spawner, SpawnLastItem taps
 * it with no capacity left, and the tests compare the result with both positions. The test class
 * is also a feature handler itself, which one test registers to choose the content of a chest.
 */
namespace RulesTests;

public sealed class SavedBoardSpawnerTests : RulesTestBase, ITaskSupportChestFiller
{
    private const string MakeUpBag = "10_4",
        CoffeeMachine = "50_6",
        EnergyBox = "60_1",
        VendingMachine = "95_2",
        TaskSupportChest = "500_1";

    private SavedBoardSpawner Spawner => new(Board, Features);

    /// <summary>
    /// The chest is ignored, so the test can call this method with null to get the expected item.
    /// </summary>
    public ItemInfo PickItemFromChest(TaskSupportChestBoardItem chest) => new(ItemSetIDs.Coffee, 3);

    private static BoardPositionEntity PutFilledItemOnBoard(string item)
    {
        var position = PutItemOnBoard(item);
        // Gives the item its starting values, such as its capacity, which tests then lower or
        // compare.
        ItemStartState.Initialize(position.Item!, Board);
        return position;
    }

    /// <summary>Returns the position of the spawned item.</summary>
    private (SavedSpawn Spawn, BoardPositionEntity Target) SpawnLastItem(BoardPositionEntity spawner)
    {
        // The tap has already paid with the last capacity.
        spawner.Item!.CurrentCapacity = 0;
        // Items are put on the first free cells, so the last position is still empty and can take
        // the spawned item.
        var target = Player.Positions[^1];
        return (Spawner.SpawnOnTap(spawner, target, spentEnergy: 1), target);
    }

    [Fact]
    public void ARechargingSpawnerStaysWhenItIsEmpty()
    {
        var bag = PutFilledItemOnBoard(MakeUpBag);
        var (spawn, target) = SpawnLastItem(bag);
        Assert.Equal(new(HasGivenItem: true, IsUsedUp: false), spawn);
        // The bag chooses at random, so an item of either set is correct.
        Assert.Contains(target.Item!.SetID, new[] { ItemSetIDs.MakeUp, ItemSetIDs.HairAndHats });
        Assert.Equal(MakeUpBag, $"{bag.Item}");
    }

    [Fact]
    public void ASpawnerOfAnEventGivesItsItemsEvenIfTheEventIsNotShown()
    {
        const int EventId = 10100;
        const string GardenSupplies = "10101_3",
            Moonflower = "10102_1";
        // The spawner gets the board of the event directly, and the test adds no handler for the
        // event to Features.
        var eventBoard = BoardDataLoader.ReadBoardOfBoardWeek(EventId);
        eventBoard.EventData = BoardDataLoader.ReadBoardWeekThemeData(EventId);
        // The only possible item has probability 1, so the result does not depend on the random
        // numbers.
        ItemConfigRegistry.Instance.AddItemConfigs([
            new SpawnerConfig { SetIDLevel = GardenSupplies, SpawnedItems = [new() { SetIDLevel = Moonflower, Probability = 1 }] },
        ]);
        var target = Player.Positions[^1];
        new SavedBoardSpawner(eventBoard, Features).SpawnOnTap(PutItemOnBoard(GardenSupplies), target, spentEnergy: 1);
        Assert.Equal(Moonflower, $"{target.Item}");
    }

    [Theory]
    [InlineData(EnergyBox, "")]
    [InlineData(VendingMachine, "95_1")]
    public void AUsedUpBoxDisappearsOrLeavesItsRemains(string box, string remains)
    {
        var position = PutFilledItemOnBoard(box);
        var (spawn, target) = SpawnLastItem(position);
        Assert.Equal(new(HasGivenItem: true, IsUsedUp: true), spawn);
        Assert.NotNull(target.Item);
        // An empty position gives an empty text, so the energy box must be gone, while the vending
        // machine falls back from 95_2 to 95_1.
        Assert.Equal(remains, $"{position.Item}");
    }

    /// <summary>
    /// The smaller number limits the result: capacity 1 with 8 free cells fills one cell, and
    /// capacity 5 with 3 free cells fills three and leaves 2.
    /// </summary>
    [Theory]
    [InlineData(1, 8, 1)]
    [InlineData(5, 3, 3)]
    public void AnAutoSpawnerSpendsOneItemForEachCellThatItFills(int capacity, int freeCells, int expectedItems)
    {
        var machine = PutFilledItemOnBoard(CoffeeMachine).Item!;
        machine.CurrentCapacity = capacity;
        // The machine already stands on its own cell, so that cell is not among the free ones.
        var freePositions = Player.Positions.FindAll(position => position.Item == null).Take(freeCells).ToList();
        var filled = Spawner.SpawnAutomatically(machine, freePositions, DateUtils.GetCurrentUnixMilliseconds());
        Assert.Equal(freePositions.Take(expectedItems), filled);
        Assert.All(filled, position => Assert.NotNull(position.Item));
        Assert.Equal(capacity - expectedItems, machine.CurrentCapacity);
    }

    [Fact]
    public void AFeatureChoosesWhatATaskSupportChestGives()
    {
        // The handler must be registered before the spawn, because the spawner looks for it in
        // Features.
        Features.Handlers.Add(this);
        var (_, target) = SpawnLastItem(PutFilledItemOnBoard(TaskSupportChest));
        Assert.Equal(PickItemFromChest(null!), target.Item.ToItemInfo());
    }

    /// <summary>A spawner or box is ready for use as soon as it is saved, even if no screen ever shows it.</summary>
    [Theory]
    [InlineData(MakeUpBag)]
    [InlineData(EnergyBox)]
    [InlineData(TaskSupportChest)]
    [InlineData("112_1")]
    public void AnItemFromAChoiceBoxIsFilled(string chosenItem)
    {
        // The item 11_1 only occupies the cell. The replacement is never initialized by the test,
        // so its capacity must come from ReplaceChoiceBox.
        var position = PutItemOnBoard("11_1");
        Spawner.ReplaceChoiceBox(position, Board.GetItemData(ItemKeyConverter.ParseItemInfo(chosenItem))!);
        Assert.Equal(chosenItem, $"{position.Item}");
        Assert.True(position.Item!.CurrentCapacity > 0);
    }

    [Fact]
    public void AWonSpawnerIsFullWhenItComesFromTheRewardsArea()
    {
        Player.User.AddWonItem(ItemSetIDs.MakeUpBag, 4, "test");
        var position = Player.Positions[0];
        // The move must return the same object that it puts on the board, and take the reward out
        // of the rewards area.
        var bag = Player.User.ActiveRewards.Single().MoveToBoard(Player, Board, position);
        Assert.Same(bag, position.Item);
        Assert.Equal(SpawnerState.BIG_CAPACITY, bag.SpawnerState);
        Assert.Empty(Player.User.ActiveRewards);
    }

    [Fact]
    public void ANewSewingMachineHasAGoal()
    {
        var machine = PutFilledItemOnBoard("85_1").Item!;
        var config = ((MachineBoardItem)Board.GetItemData(machine.ToItemInfo())!).Config;
        // The first goal is where the task loop of the machine's config starts.
        Assert.Equal(config.TaskLoopStartIndex, machine.CurrentTaskIndex);
    }

    [Fact]
    public void AUsedItemIsNotFilledAgain()
    {
        var box = PutFilledItemOnBoard(EnergyBox).Item!;
        // One use makes the capacity differ from the starting value, so a second filling would be
        // noticed.
        box.CurrentCapacity--;
        var remainingCapacity = box.CurrentCapacity;
        ItemStartState.Initialize(box, Board);
        Assert.Equal(remainingCapacity, box.CurrentCapacity);
    }
}
