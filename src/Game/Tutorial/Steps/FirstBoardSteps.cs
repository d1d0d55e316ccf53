namespace RibbonRoom;

/// <summary>A step that uses the few cells of the first board that are free of jelly.</summary>
public abstract class FirstBoardTutorialStep : TutorialStepBase
{
    private static readonly int[] CellIndexesWithoutJelly = [13, 20, 21, 28, 29, 36, 37, 45];

    public override bool HidesGapsBetweenCells => true;

    protected static IEnumerable<BoardPosition> PositionsWithoutJelly => CellIndexesWithoutJelly.Select(Board.Grid.GetBoardPosition);

    protected static List<ItemController> FindItemsOnCellsWithoutJelly(int itemSetId, int level) =>
        [.. FindUsableItems(new(itemSetId, level)).Where(item => CellIndexesWithoutJelly.Contains(Board.Grid.GetPositionIndex(item)))];
}

/// <summary>The player merges for the first time.</summary>
public sealed class FirstMergeTutorialStep()
    : DragItemTutorialStep(() =>
        (Board.Grid.GetBoardPosition(SourceCellIndex).Item, Board.Grid.GetBoardPosition(DestinationCellIndex).Item)
    )
{
    private const int SourceCellIndex = 13,
        DestinationCellIndex = 21;

    public override bool CanDropWithoutMerge => true;
    public override bool HidesGapsBetweenCells => true;

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) =>
        mergedItem != null || FindUsableItem(new(ItemSetIDs.MakeUp, 2)) != null;
}

/// <summary>The player merges pairs of items until the board has the item that a task requires.</summary>
/// <param name="hintLevels">The item levels in which the step looks for a pair, in this order.</param>
public sealed class MergeForTaskTutorialStep(ItemInfo goal, params int[] hintLevels) : FirstBoardTutorialStep
{
    /// <summary>True if the task cards are also shown above the dim background.</summary>
    public bool AreTaskCardsHighlighted { get; init; }

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) =>
        IsItemOfKind(mergedItem, goal) || FindItemsOnCellsWithoutJelly(goal.SetID, goal.Level).Count > 0;

    public override void ShowInstructions()
    {
        var cards = AreTaskCardsHighlighted ? CurrentGame.TaskStrip!.Row.TaskCards.ConvertAll(card => card.Node) : [];
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Drag, PositionsWithoutJelly.Select(position => position.Item));
        InputRestrictions.DisableButtons(cards);
        Highlights.Add(PositionsWithoutJelly, cards);
        if (FindPairToMerge() is not [var first, var second, ..])
            return;
        // Drags the outer item onto the one nearer to the middle of the board, so that the next pair is side by side.
        var isFirstNearer =
            Coordinate.Distance(first.Entity.BoardIndex, BoardCenterCoordinate)
            <= Coordinate.Distance(second.Entity.BoardIndex, BoardCenterCoordinate);
        var source = isFirstNearer ? second : first;
        var destination = isFirstNearer ? first : second;
        Overlay.ShowDragGesture(source, destination.Node);
        Overlay.ShowText(Config, prefersTextBelowTarget: true);
    }

    private static Coordinate BoardCenterCoordinate => new(2, 4);

    protected override bool HasTargetOnScreen() => FindPairToMerge() != null;

    private List<ItemController>? FindPairToMerge() =>
        hintLevels.Select(level => FindItemsOnCellsWithoutJelly(goal.SetID, level)).FirstOrDefault(items => items.Count >= 2);
}

/// <summary>The player taps the first spawner until the board has enough items of this set for one item of level 3.</summary>
public sealed class FirstSpawnerTutorialStep(int setID) : FirstBoardTutorialStep
{
    private const int ItemCountToSpawn = 4;

    public override bool CanSwapWithTutorialSpawner => false;

    public override int MaxTutorialItemCount => (setID - ItemSetIDs.MakeUpBag) * ItemCountToSpawn;

    private static ItemController? Spawner => FindUsableItem(new(ItemSetIDs.MakeUpBag, 4));

    public override void OnOpened() => Spawner?.Entity.StartSpawningTutorialItems();

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => IsCompletedBySpawn();

    public override bool IsCompletedBySpawn()
    {
        var singleCount = FindItemsOnCellsWithoutJelly(setID, 1).Count;
        var mergedCount = FindItemsOnCellsWithoutJelly(setID, 2).Count;
        if (Id == TutorialStepId.SpawnHairThings)
            LogManager.LogAlways($"wahoo: Count1: {singleCount}, Count2: {mergedCount}");
        return singleCount + 2 * mergedCount >= ItemCountToSpawn;
    }

    public override void ShowInstructions()
    {
        if (Spawner is not { } spawner)
            return;
        // A selected spawner gives an item at the first tap, so the step selects the spawner.
        if (Board.Selection.SelectedPosition?.Item != spawner)
            Board.Selection.SelectPosition(spawner.GetBoardPosition());
        InputRestrictions.AllowOnlyItems(AllowedItemInput.Use, spawner);
        Highlights.Add(PositionsWithoutJelly.Append(spawner.GetBoardPosition()));
        Overlay.ShowTapGesture(spawner.Node);
        Overlay.ShowText(Config, prefersTextBelowTarget: true);
    }

    protected override bool HasTargetOnScreen() =>
        Spawner is { } spawner
        && spawner.SpawnerTaps.CanSpawnNow()
        && spawner.Entity.SpawnsTutorialItems()
        && spawner.Entity.TutorialState!.TutorialItemIndex < MaxTutorialItemCount;
}
