namespace RibbonRoom;

/// <summary>A step about a card of the task strip.</summary>
/// <param name="isAbout">Picks the card; the first that fits.</param>
public class TaskCardStep(Func<BoardTaskItem, bool> isAbout) : TutorialStepBase
{
    protected BoardTaskItemController? Card =>
        Board.GetBoardTaskItemControllers()?.Find(card => !card.IsCompleted && isAbout(card.BoardTaskItem));

    public override void StepStarted() => EventBus<TaskEvent.FocusScrollableItem>.Raise(new(Card?.Node, 0, Force: true));

    public override void Arrange()
    {
        if (Card is not { } card)
            return;
        Tutorial.MakeBoardItemsNonClickable();
        Tutorial.SetSortingLayersForward(FindPositions(card), FindLit(card));
        Point(card);
        Guide.ActivateTutorialText(Config, below: true);
    }

    /// <summary>What stands above the dim.</summary>
    protected virtual Node FindLit(BoardTaskItemController card) => card.Node;

    protected virtual IEnumerable<BoardPosition> FindPositions(BoardTaskItemController card) => [];

    protected virtual void Point(BoardTaskItemController card) => Guide.StartArrowAnimation(card.TaskStandImage.Node, fromAbove: false);

    protected override bool HasTarget() => Card != null;
}

/// <summary>Hands a customer her item with the card's done button.</summary>
public sealed class DeliveryStep(int taskNo) : TaskCardStep(task => task.TaskNo == taskNo)
{
    public override bool IsCompleted(BoardItemData? mergedItem = null) => BoardEntity.BoardTask.IsTaskCompleted(taskNo);

    protected override IEnumerable<BoardPosition> FindPositions(BoardTaskItemController card) =>
        (Board.FindDoneItems([card]) ?? []).Select(Board.GetPosition);

    protected override void Point(BoardTaskItemController card) => Guide.StartHandTapAnimation(card.DoneButton.Node);
}

/// <summary>Taps a goal on a card, to see the chain that leads to it.</summary>
public sealed class TaskGoalStep(int setID)
    : TaskCardStep(task => task.GetGoals().Exists(goal => goal.ItemSet == setID) && !task.ReadyToDone(CurrentGame.Player!))
{
    /// <summary>The rest of the card would not answer.</summary>
    protected override Node FindLit(BoardTaskItemController card) =>
        card.GoalUIList[card.BoardTaskItem.GetGoals().FindIndex(goal => goal.ItemSet == setID)].Button.Node;

    protected override void Point(BoardTaskItemController card) => Guide.StartHandTapAnimation(FindLit(card));

    protected override bool HasTarget() =>
        base.HasTarget() && Board.Items.Any(item => item.Entity.SetID == setID && !item.Entity.IsInactiveItem());
}

/// <summary>Takes a box out of the rewards area onto the board.</summary>
/// <param name="isBoxSet">Tells the sets that the step is about.</param>
public sealed class RewardsAreaStep(Func<int, bool> isBoxSet) : TutorialStepBase
{
    /// <summary>The hint for the box on the board, which is given anew for this box.</summary>
    public TutorialIndex RenewsHint { get; init; }

    /// <summary>The box may lie behind others, and is then brought to the front.</summary>
    public bool MayLieBehind { get; init; } = true;

    private static RewardsController? Rewards => Board.BoardScrollableAreaController.RewardsController;

    public override void StepStarted()
    {
        BoardEntity.RemoveFromCompletedTutorials(RenewsHint);
        // The area shows only its top item.
        if (BoardEntity.User.ActiveRewards is [.., var top] rewards && !IsWanted(top) && rewards.Find(IsWanted) is { } wanted)
            Tutorial.PrepareTutorialActiveReward(wanted.SetID, wanted.Level);
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
    }

    public override void Arrange()
    {
        Tutorial.MakeBoardItemsNonClickable();
        Tutorial.SetSortingLayersForward([], Rewards!.ParentView);
        Guide.StartHandTapAnimation(Rewards.Button.Node);
        Guide.ActivateTutorialText(Config, below: true);
    }

    protected override bool HasTarget() =>
        (MayLieBehind ? BoardEntity.User.ActiveRewards.Exists(IsWanted) : BoardEntity.User.ActiveRewards is [.., var top] && IsWanted(top))
        && !Board.IsFull()
        && Rewards != null;

    private bool IsWanted(RewardEntity reward) => isBoxSet(reward.SetID);
}
