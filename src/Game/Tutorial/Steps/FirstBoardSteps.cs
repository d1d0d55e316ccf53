namespace RibbonRoom;

/// <summary>A step played on the few cells of the first board that are free of jelly.</summary>
public abstract class FirstBoardStep : TutorialStepBase
{
    private static readonly int[] InitialBoardItems = [13, 20, 21, 28, 29, 36, 37, 45];

    protected static IEnumerable<BoardPosition> Stage => InitialBoardItems.Select(Board.GetPosition);

    protected static List<ItemController> OnStage(int setID, int level) =>
        [.. FindAll(new(setID, level)).Where(item => InitialBoardItems.Contains(Board.GetListPosition(item)))];
}

/// <summary>The very first merge, of two given neighbours.</summary>
public sealed class FirstMergeStep() : DragStep(() => (Board.GetPosition(Source).Item, Board.GetPosition(Destination).Item))
{
    private const int Source = 13,
        Destination = 21;

    public override bool IsCompleted(BoardItemData? mergedItem = null) => mergedItem != null || Find(new(ItemSetIDs.MakeUp, 2)) != null;
}

/// <summary>Merges pair after pair until an item of the goal's kind is there.</summary>
/// <param name="hintLevels">The levels whose pairs the hand looks for, in this order.</param>
public sealed class MergeUpStep(ItemInfo goal, params int[] hintLevels) : FirstBoardStep
{
    /// <summary>Whether the customer who waits for the item is shown too.</summary>
    public bool ShowsTasks { get; init; }

    public override bool IsCompleted(BoardItemData? mergedItem = null) => Is(mergedItem, goal) || OnStage(goal.SetID, goal.Level).Count > 0;

    public override void Arrange()
    {
        var cards = ShowsTasks ? Board.GetBoardTaskItemControllers()!.ConvertAll(card => card.Node) : [];
        Tutorial.ArrangeClickableStatus(DraggableItem.InteractionStatus.ACTIVE, Stage.Select(position => position.Item));
        Tutorial.MakeButtonsNonClickable(cards);
        Tutorial.SetSortingLayersForward(Stage, cards);
        if (FindPair() is not [var first, var second, ..])
            return;
        // Towards the middle of the stage, so that the next pair ends up side by side.
        var isFirstNearer = Coordinate.Distance(first.Entity.BoardIndex, Middle) <= Coordinate.Distance(second.Entity.BoardIndex, Middle);
        Guide.StartHandAnimation(isFirstNearer ? second : first, (isFirstNearer ? first : second).Node);
        Guide.ActivateTutorialText(Config, below: true);
    }

    private static Coordinate Middle => new(2, 4);

    protected override bool HasTarget() => FindPair() != null;

    private List<ItemController>? FindPair() =>
        hintLevels.Select(level => OnStage(goal.SetID, level)).FirstOrDefault(items => items.Count >= 2);
}

/// <summary>Taps the first spawner until it has given enough of a set for an item of level 3.</summary>
public sealed class FirstSpawnerStep(int setID) : FirstBoardStep
{
    private const int PiecesNeeded = 4;

    private static ItemController? Spawner => Find(new(ItemSetIDs.MakeUpBag, 4));

    public override void StepStarted() => Spawner?.Entity.ActivateTutorialState();

    public override bool IsCompleted(BoardItemData? mergedItem = null) => IsCompletedBySpawn();

    public override bool IsCompletedBySpawn()
    {
        var (single, merged) = (OnStage(setID, 1).Count, OnStage(setID, 2).Count);
        if (Index == TutorialIndex.SpawnHairThings)
            LogManager.LogToAll($"wahoo: Count1: {single}, Count2: {merged}");
        return single + 2 * merged >= PiecesNeeded;
    }

    public override void Arrange()
    {
        if (Spawner is not { } spawner)
            return;
        // Selected, it gives at the first tap.
        if (Board.SelectedPosition?.Item != spawner)
            Board.Select(spawner.GetPosition());
        Tutorial.ArrangeClickableStatus(DraggableItem.InteractionStatus.TUTORIAL_CLICKABLE, spawner);
        Tutorial.SetSortingLayersForward(Stage.Append(spawner.GetPosition()));
        Guide.StartHandTapAnimation(spawner.Node);
        Guide.ActivateTutorialText(Config, below: true);
    }

    protected override bool HasTarget() =>
        Spawner is { } spawner
        && spawner.CanSpawnNow()
        && spawner.Entity.IsInTutorialState()
        && spawner.Entity.TutorialState!.TutorialItemIndex < (setID - 10) * PiecesNeeded;
}
