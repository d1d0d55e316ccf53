/*
 * Checks the rules of SavedMiniBoard on a small saved room: merge rewards, boxes that open, crates
 * and dragged items. The constructor builds the board over _save and _config, and the tests go on
 * changing these same two objects. A test that needs config or crate entities sets them before
 * CreateRoom, and then acts on Cells. CreateRoom reads a row of item codes and ItemsInRoom writes
 * the row back in the same notation, so that layouts can be compared as text.
 */
namespace RulesTests;

/// <summary>The rooms of these tests are a single row of cells.</summary>
public sealed class SavedMiniBoardTests : RulesTestBase
{
    private const string Chair = "5000_1",
        Table = "5000_2",
        Sofa = "5000_3",
        Crate = "5001_1",
        Vase = "5004_1";

    private readonly MiniBoardProgressionExtraEntity _save = new();
    private readonly MiniBoardRoomsAndItemsConfig _config = new();

    private readonly SavedMiniBoard _room;

    public SavedMiniBoardTests()
    {
        InsertionOrderDictionary<int, BoardItemSetData> itemSets = new()
        {
            [5000] = CreateItemSet<PlainBoardItem>(5000, levelCount: 3),
            [5001] = CreateItemSet<PerishableSpawnerBoardItem>(5001, levelCount: 1),
            [5004] = CreateItemSet<PlainBoardItem>(5004, levelCount: 1),
        };
        _room = new(_save, new(itemSets), _config);

        static BoardItemSetData CreateItemSet<T>(int setID, int levelCount)
            where T : BoardItemData, new() =>
            new() { SetID = setID, Items = [.. Enumerable.Range(1, levelCount).Select(level => new T { SetID = setID, Level = level })] };
    }

    /// <summary>
    /// Looks the list up in _save on each access, because the positions only exist once CreateRoom
    /// has made them.
    /// </summary>
    private List<MiniBoardPositionEntity> Cells => _save.MiniBoardAreaEntity.Positions;

    /// <summary>The items from left to right, with "-" for a free cell.</summary>
    private string ItemsInRoom => string.Join(' ', Cells.Select(cell => cell.IsFree() ? "-" : $"{cell.Item!.ToItemInfo()}"));

    /// <summary>
    /// The number of codes sets the width of the room: "- - 5001_1" makes three cells, of which
    /// only the last gets an item. Codes must be separated by exactly one space, since an empty
    /// code would be passed to the parser.
    /// </summary>
    private void CreateRoom(string items)
    {
        var itemCodes = items.Split(' ');
        _save.MiniBoardAreaEntity.CreatePositions(new() { ColumnCount = itemCodes.Length, RowCount = 1 });
        foreach (var (cell, itemCode) in Cells.Zip(itemCodes))
            if (itemCode != "-")
                cell.Item = new(ItemKeyConverter.ParseItemInfo(itemCode));
        // The items already lie in their cells, so the initial layout is left empty.
        _room.PrepareRoom(initialLayout: new());
    }

    private MiniBoardChange Merge(int from, int to, string merged) =>
        _room.MergeItems(Cells[from], Cells[to], ItemKeyConverter.ParseItemInfo(merged));

    [Fact]
    public void RewardsOfAMergeWithoutAFreeCellWaitUntilTheNextCellIsFree()
    {
        _config.ItemMergeRewardList = [new() { SetIDLevel = Chair, Rewards = [new() { SetIDLevel = Vase, Quantity = 3 }] }];
        CreateRoom($"{Sofa} {Chair} {Chair} {Sofa} {Sofa}");

        // The merge empties cell 1 and puts the table into cell 2. One of the three vases takes
        // cell 1 and two wait. Removing the sofa from cell 4 lets in a second vase, which leaves
        // one in the queue.
        Merge(from: 1, to: 2, Table);
        Assert.Equal($"{Sofa} {Vase} {Table} {Sofa} {Sofa}", ItemsInRoom);
        _room.RemoveItem(Cells[4]);
        Assert.Equal($"{Sofa} {Vase} {Table} {Sofa} {Vase}", ItemsInRoom);
        Assert.Single(_save.MergedRewardsQueue.Single().MergedRewards);
    }

    [Theory]
    [InlineData(SavedMiniBoard.MaxBoxLevelOpenedByMerge, true)]
    [InlineData(SavedMiniBoard.MaxBoxLevelOpenedByMerge + 1, false)]
    public void AMergeOpensTheBoxBesideItUnlessItsLevelIsTooHigh(int boxLevel, bool isOpened)
    {
        // The table ends up in cell 1, so the box in cell 2 is beside the merge and the one in
        // cell 3 is not. The far box must stay closed at both levels.
        CreateRoom($"{Chair} {Chair} {Sofa} {Sofa}");
        var (neighbor, itemFurtherAway) = (Cells[2].Item!, Cells[3].Item!);
        foreach (var item in new[] { neighbor, itemFurtherAway })
            (item.IsBoxed, item.UnboxLevel) = (true, boxLevel);

        var change = Merge(from: 0, to: 1, Table);
        Assert.Equal(isOpened ? [neighbor] : [], change.UnboxedItems);
        Assert.Equal((!isOpened, true), (neighbor.IsBoxed, itemFurtherAway.IsBoxed));
    }

    [Fact]
    public void ACrateGivesItsItemsInOrderAndThenTurnsIntoAnotherItem()
    {
        PerishableSpawnerConfig crate = new()
        {
            SetIDLevel = Crate,
            Capacity = 2,
            NonProbabilistic = true,
            SpawnedItems = [new() { SetIDLevel = Sofa }, new() { SetIDLevel = Table }],
            PerishedSpawn = Vase,
        };
        _config.PerishableSpawnerList = [crate];
        _save.PerishableSpawnerEntityList = [new(crate)];
        CreateRoom($"- - {Crate}");

        // The crate stands in cell 2. Its first item goes to cell 1 and its second to cell 0. That
        // uses up the capacity of 2, so the vase takes the crate's own cell.
        Assert.Equal(Sofa, $"{_room.TakeItemFromCrate(Cells[2]).ItemFromPlayerAction!.ToItemInfo()}");
        Assert.Equal($"- {Sofa} {Crate}", ItemsInRoom);
        Assert.Equal(Table, $"{_room.TakeItemFromCrate(Cells[2]).ItemFromPlayerAction!.ToItemInfo()}");
        Assert.Equal($"{Table} {Sofa} {Vase}", ItemsInRoom);
    }

    [Theory]
    [InlineData($"{Chair} {Table} - -", 1, $"{Table} {Chair} - -")]
    [InlineData($"{Chair} - - {Table}", 3, $"- - {Table} {Chair}")]
    public void ADraggedItemSwapsCellsWithANeighborAndPushesAnyOtherItemAside(string items, int targetColumn, string expectedItems)
    {
        CreateRoom(items);
        // With target column 3, the chair takes the table's cell, the table moves to cell 2, and
        // cell 0 stays free instead of receiving the table.
        _room.SwapItems(Cells[0], Cells[targetColumn]);
        Assert.Equal(expectedItems, ItemsInRoom);
    }
}
