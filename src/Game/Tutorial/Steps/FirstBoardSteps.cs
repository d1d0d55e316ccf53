namespace RibbonRoom;

/// <summary>A step played on the few cells of the first board that are free of jelly.</summary>
public abstract class FirstBoardStep : TutorialStepBase
{
    private static readonly int[] UnlockedCellIndices = [13, 20, 21, 28, 29, 36, 37, 45];

    protected static IEnumerable<BoardPosition> UnlockedPositions => UnlockedCellIndices.Select(Board.GetPosition);

    protected static List<ItemController> FindItemsOnUnlockedCells(int setID, int level) =>
        [.. FindUsableItems(new(setID, level)).Where(item => UnlockedCellIndices.Contains(Board.GetPositionIndex(item)))];
}

/// <summary>The very first merge, of two given neighbours.</summary>
public sealed class FirstMergeStep()
    : DragStep(() => (Board.GetPosition(SourceCellIndex).Item, Board.GetPosition(DestinationCellIndex).Item))
{
    private const int SourceCellIndex = 13,
        DestinationCellIndex = 21;

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) =>
        mergedItem != null || FindUsableItem(new(ItemSetIDs.MakeUp, 2)) != null;
}

/// <summary>Merges pair after pair until an item of the goal's kind is there.</summary>
/// <param name="hintLevels">The levels whose pairs the hand looks for, in this order.</param>
public sealed class MergeToGoalStep(ItemInfo goal, params int[] hintLevels) : FirstBoardStep
{
    /// <summary>Whether the customer who waits for the item is shown too.</summary>
    public bool AreTaskCardsRaised { get; init; }

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) =>
        IsItemOfKind(mergedItem, goal) || FindItemsOnUnlockedCells(goal.SetID, goal.Level).Count > 0;

    public override void ShowGuide()
    {
        var cards = AreTaskCardsRaised ? Board.GetTaskCards()!.ConvertAll(card => card.Node) : [];
        Tutorial.RestrictInputToItems(DraggableItem.InteractionStatus.ACTIVE, UnlockedPositions.Select(position => position.Item));
        Tutorial.DisableButtons(cards);
        Tutorial.RaiseAboveDimBackground(UnlockedPositions, cards);
        if (FindPairToMerge() is not [var first, var second, ..])
            return;
        // Towards the middle of the stage, so that the next pair ends up side by side.
        var isFirstNearer =
            Coordinate.Distance(first.Entity.BoardIndex, MiddleCoordinate)
            <= Coordinate.Distance(second.Entity.BoardIndex, MiddleCoordinate);
        var source = isFirstNearer ? second : first;
        var destination = isFirstNearer ? first : second;
        Guide.ShowDrag(source, destination.Node);
        Guide.ShowText(Config, prefersBelow: true);
    }

    private static Coordinate MiddleCoordinate => new(2, 4);

    protected override bool HasTarget() => FindPairToMerge() != null;

    private List<ItemController>? FindPairToMerge() =>
        hintLevels.Select(level => FindItemsOnUnlockedCells(goal.SetID, level)).FirstOrDefault(items => items.Count >= 2);
}

/// <summary>Taps the first spawner until it has given enough of a set for an item of level 3.</summary>
public sealed class FirstSpawnerStep(int setID) : FirstBoardStep
{
    private const int NeededItemCount = 4;

    private static ItemController? Spawner => FindUsableItem(new(ItemSetIDs.MakeUpBag, 4));

    public override void OnOpened() => Spawner?.Entity.ActivateTutorialState();

    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => IsCompletedBySpawn();

    public override bool IsCompletedBySpawn()
    {
        var singleCount = FindItemsOnUnlockedCells(setID, 1).Count;
        var mergedCount = FindItemsOnUnlockedCells(setID, 2).Count;
        if (Id == TutorialStepId.SpawnHairThings)
            LogManager.LogAlways($"wahoo: Count1: {singleCount}, Count2: {mergedCount}");
        return singleCount + 2 * mergedCount >= NeededItemCount;
    }

    public override void ShowGuide()
    {
        if (Spawner is not { } spawner)
            return;
        // Selected, it gives at the first tap.
        if (Board.SelectedPosition?.Item != spawner)
            Board.Select(spawner.GetPosition());
        Tutorial.RestrictInputToItems(DraggableItem.InteractionStatus.TUTORIAL_CLICKABLE, spawner);
        Tutorial.RaiseAboveDimBackground(UnlockedPositions.Append(spawner.GetPosition()));
        Guide.ShowTap(spawner.Node);
        Guide.ShowText(Config, prefersBelow: true);
    }

    protected override bool HasTarget() =>
        Spawner is { } spawner
        && spawner.CanSpawnNow()
        && spawner.Entity.IsInTutorialState()
        && spawner.Entity.TutorialState!.TutorialItemIndex < (setID - 10) * NeededItemCount;
}
