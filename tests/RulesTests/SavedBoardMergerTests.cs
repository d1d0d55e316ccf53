/*
 * Checks what SavedBoardMerger writes to the save when one item is dragged onto another, and how
 * EventBoardBoxes opens boxes beside a merge. Most tests put two items on the board and merge
 * them, then look at both positions and at the extra item in SavedMerge.Neighbor. The cell that
 * the dragged item leaves is passed as the place for that extra item.
 */
namespace RulesTests;

public sealed class SavedBoardMergerTests : RulesTestBase
{
    private static SavedMerge Merge(BoardPositionEntity dragged, BoardPositionEntity target, BoardPositionEntity neighborPosition)
    {
        // The target alone determines the result, so 91_1 dragged onto 95_1 gives 95_2. The target
        // must hold an item that can still be merged.
        var mergedData = Board.GetMergeResult(target.Item!.SetID, target.Item.Level)!;
        return new SavedBoardMerger(Player, Board).Merge(dragged, target, mergedData, neighborPosition);
    }

    private static BoardPositionEntity GetPosition(int column, int row) =>
        Player.Positions.Find(saved => saved.Index == new Coordinate(column, row))!;

    /// <summary>Merges two items on neighboring cells.</summary>
    private static (SavedMerge Merge, BoardPositionEntity Dragged, BoardPositionEntity Target) PutAndMerge(
        string draggedItem,
        string targetItem
    )
    {
        // The dragged item is created first and takes the first free cell; the target takes the
        // next one.
        var (dragged, target) = (PutItemOnBoard(draggedItem), PutItemOnBoard(targetItem));
        return (Merge(dragged, target, neighborPosition: dragged), dragged, target);
    }

    [Theory]
    [InlineData("11_1", "11_1", "11_2")]
    [InlineData("10_3", "10_3", "10_4")]
    [InlineData("91_1", "95_1", "95_2")]
    public void TheMergedItemTakesTheCellOfTheTarget(string draggedItem, string targetItem, string mergedItem)
    {
        var (merge, dragged, target) = PutAndMerge(draggedItem, targetItem);
        Assert.Equal((mergedItem, target.Index), ($"{target.Item}", target.Item!.BoardIndex));
        Assert.Null(dragged.Item);
        Assert.Null(merge.Neighbor);
    }

    [Fact]
    public void TwoUsedSpawnersMergeIntoAFullOne()
    {
        var (dragged, target) = (PutItemOnBoard("10_4"), PutItemOnBoard("10_4"));
        // Both spawners are nearly empty, so a merge that only added their capacities would give 2
        // instead of a full spawner.
        foreach (var spawner in new[] { dragged.Item!, target.Item! })
            (spawner.CurrentCapacity, spawner.SpawnerState) = (1, SpawnerState.SMALL_CAPACITY);
        Merge(dragged, target, neighborPosition: dragged);

        // The item is read after the merge, so this is the capacity of the merged level, not of
        // 10_4.
        var fullCapacity = ((RechargingSpawnerBoardItem)Board.GetItemData(target.Item.ToItemInfo())!).Config.BigCapacity;
        Assert.Equal((fullCapacity, SpawnerState.BIG_CAPACITY), (target.Item!.CurrentCapacity, target.Item.SpawnerState));
    }

    [Fact]
    public void ARepairedVendingMachineHoldsTheChargeOfTheLastToken()
    {
        var (_, _, machine) = PutAndMerge("91_2", "95_1");
        // The expected charge is calculated from the item data of the level 2 token, so it follows
        // changes to that data.
        Assert.Equal(MergeRules.GetMachineChargeOfItem(Board.GetItemData(ItemSetIDs.Tokens, 2)!), machine.Item!.CurrentCapacity);
    }

    [Fact]
    public void ASewingMachineWantsItsNextGoalAfterAMerge()
    {
        var (dragged, machine) = (PutItemOnBoard("81_2"), PutItemOnBoard("85_1"));
        // The merged machine must continue from this index: 3 becomes 4 and does not start again.
        machine.Item!.CurrentTaskIndex = 3;
        Merge(dragged, machine, neighborPosition: dragged);
        Assert.Equal(("85_2", 4), ($"{machine.Item}", machine.Item.CurrentTaskIndex));
    }

    [Fact]
    public void OnAFullBoardABubbleAppearsOnTheCellThatTheDraggedItemLeaves()
    {
        CurrentGame.Balance.BubblesConfigOfMainBoard.ProbabilityLogicActive = false;
        Player.User.Level = 20;
        // Two items 11_4 merge into level 5, and the task wants level 6 of the same set, so one
        // more item of level 5 is useful to the player.
        Player.BoardTask.ActiveTasks.Add(new() { Goals = [new(ItemSetIDs.MakeUp, 6, 1)] });
        var (merge, dragged, target) = PutAndMerge("11_4", "11_4");
        Assert.True(merge.Neighbor!.IsBubbled);
        Assert.Same(merge.Neighbor, dragged.Item);
        Assert.Equal((5, 5), (dragged.Item!.Level, target.Item!.Level));
    }

    [Theory]
    [InlineData(20, true)]
    [InlineData(1, false)]
    public void AMergeOfAHighLevelGivesAnExtraItem(int playerLevel, bool isExpected)
    {
        // The base class does not initialize these rules, so the test does it before the merge.
        CurrencyItemRules.Instance.Initialize(null, CurrentGame.Balance.CollectablesConfig);
        CurrentGame.Balance.BubblesConfigOfMainBoard.ProbabilityLogicActive = false;
        Player.User.Level = playerLevel;
        var (merge, _, _) = PutAndMerge("11_8", "11_8");
        // The pattern is false for a bubble and also for null, so a merge without any neighbor
        // counts as no extra item.
        Assert.Equal(isExpected, merge.Neighbor is { IsBubbled: false });
    }

    [Fact]
    public void AMergeOnAnEventBoardOpensTheBoxesBesideIt()
    {
        const int EventLevel = 2;
        // The save shares the list of positions with the player, so GetPosition and PutBox work on
        // the cells that are checked here.
        BoardWeekEntity save = new() { Positions = Player.Positions, Step = EventLevel };
        BoardData eventBoard = new() { EventData = new() };
        var merged = GetPosition(3, 3);
        // The boxes at (3, 2) and (2, 3) touch the merged cell and need level 0 and 2, which step
        // 2 allows. The box at (4, 3) needs level 3, and the one at (4, 4) is only diagonal, so
        // these two stay closed.
        PutBox(3, 2);
        PutBox(2, 3, level: EventLevel);
        PutBox(4, 3, level: EventLevel + 1);
        PutBox(4, 4);

        var unboxed = new EventBoardBoxes(save, eventBoard).OpenBoxesBeside(merged);
        // The order counts too: the cell on the left comes before the one in the row with the
        // lower number.
        Assert.Equal([new(2, 3), new(3, 2)], unboxed.Select(item => item.BoardIndex));
        Assert.All(unboxed, item => Assert.False(item.IsBoxed));
        Assert.Equal(2, Player.Positions.Count(position => position.Item is { IsBoxed: true }));

        static void PutBox(int column, int row, int level = 0) =>
            GetPosition(column, row).Item = new()
            {
                BoardIndex = new(column, row),
                IsBoxed = true,
                UnboxLevel = level,
            };
    }
}
