namespace RibbonRoom;

/// <summary>A step about a card of the task strip.</summary>
/// <param name="isAbout">Picks the card; the first that fits.</param>
public class TaskCardStep(Func<BoardTaskItem, bool> isAbout) : TutorialStepBase
{
    protected TaskCardController? Card => Board.GetTaskCards()?.Find(card => !card.IsCompleted && isAbout(card.BoardTaskItem));

    public override void OnOpened() => EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(Card?.Node, 0, IsForced: true));

    public override void ShowGuide()
    {
        if (Card is not { } card)
            return;
        Tutorial.DisableAllItems();
        Tutorial.RaiseAboveDimBackground(FindPositionsToRaise(card), FindNodeToRaise(card));
        ShowPointer(card);
        Guide.ShowText(Config, prefersBelow: true);
    }

    /// <summary>What stands above the dim.</summary>
    protected virtual Node FindNodeToRaise(TaskCardController card) => card.Node;

    protected virtual IEnumerable<BoardPosition> FindPositionsToRaise(TaskCardController card) => [];

    protected virtual void ShowPointer(TaskCardController card) => Guide.ShowArrow(card.TaskStandImage.Node, fromAbove: false);

    protected override bool HasTarget() => Card != null;
}

/// <summary>Hands a customer her item with the card's done button.</summary>
public sealed class DeliveryStep(int taskNo) : TaskCardStep(task => task.TaskNo == taskNo)
{
    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => BoardEntity.BoardTask.IsTaskCompleted(taskNo);

    protected override IEnumerable<BoardPosition> FindPositionsToRaise(TaskCardController card) =>
        (Board.FindItemIndexesForTasks([card]) ?? []).Select(Board.GetPosition);

    protected override void ShowPointer(TaskCardController card) => Guide.ShowTap(card.DoneButton.Node);
}

/// <summary>Taps a goal on a card, to see the chain that leads to it.</summary>
public sealed class TaskGoalStep(int setID)
    : TaskCardStep(task => task.GetSingleItemGoals().Exists(goal => goal.ItemSet == setID) && !task.CanBeCompleted(CurrentGame.Player!))
{
    /// <summary>The rest of the card would not answer.</summary>
    protected override Node FindNodeToRaise(TaskCardController card) =>
        card.GoalViews[card.BoardTaskItem.GetSingleItemGoals().FindIndex(goal => goal.ItemSet == setID)].Button.Node;

    protected override void ShowPointer(TaskCardController card) => Guide.ShowTap(FindNodeToRaise(card));

    protected override bool HasTarget() =>
        base.HasTarget() && Board.Items.Any(item => item.Entity.SetID == setID && !item.Entity.IsInactiveItem());
}

/// <summary>Takes a box out of the rewards area onto the board.</summary>
/// <param name="isBoxSet">Tells the sets that the step is about.</param>
public sealed class RewardsAreaStep(Func<int, bool> isBoxSet) : TutorialStepBase
{
    /// <summary>The hint for the box on the board, which is given anew for this box.</summary>
    public TutorialStepId HintStepToReset { get; init; }

    /// <summary>The box may lie behind others, and is then brought to the front.</summary>
    public bool CanBeBelowOtherRewards { get; init; } = true;

    private static RewardsAreaController? RewardsArea => Board.TaskStripController.RewardsAreaController;

    public override void OnOpened()
    {
        BoardEntity.ResetTutorialStep(HintStepToReset);
        var box = BoardEntity.User.ActiveRewards.Find(IsBoxOfStep);
        // The area shows only its top item.
        if (box != null && !IsTopRewardBoxOfStep())
            Tutorial.MoveRewardToTop(box.SetID, box.Level);
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new());
    }

    public override void ShowGuide()
    {
        Tutorial.DisableAllItems();
        Tutorial.RaiseAboveDimBackground([], RewardsArea!.ContentNode);
        Guide.ShowTap(RewardsArea.Button.Node);
        Guide.ShowText(Config, prefersBelow: true);
    }

    protected override bool HasTarget()
    {
        var hasBox = CanBeBelowOtherRewards ? BoardEntity.User.ActiveRewards.Exists(IsBoxOfStep) : IsTopRewardBoxOfStep();
        return hasBox && !Board.IsFull() && RewardsArea != null;
    }

    private bool IsTopRewardBoxOfStep() => BoardEntity.User.ActiveRewards is [.., var topReward] && IsBoxOfStep(topReward);

    private bool IsBoxOfStep(RewardEntity reward) => isBoxSet(reward.SetID);
}
