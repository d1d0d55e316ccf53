namespace RibbonRoom;

/// <summary>A step about a task card.</summary>
/// <param name="isAbout">Returns true for the task that the step is about. If there are several such tasks, the first one is used.</param>
public class TaskCardTutorialStep(Func<CustomerTask, bool> isAbout) : TutorialStepBase
{
    protected TaskCardController? TaskCard =>
        CurrentGame.TaskStrip?.Row.TaskCards.Find(card => !card.IsCompleted && isAbout(card.CustomerTask));

    public override void OnOpened() => CurrentGame.TaskStrip?.ScrollToEntry(TaskCard?.Node, ignoresTutorial: true);

    public override void ShowInstructions()
    {
        if (TaskCard is not { } card)
            return;
        InputRestrictions.DisableAllItems();
        Highlights.Add(FindPositionsToHighlight(card), FindNodeToHighlight(card));
        ShowHandOrArrow(card);
        Overlay.ShowText(Config, prefersTextBelowTarget: true);
    }

    /// <summary>Returns the part of the card that is raised above the dim background.</summary>
    protected virtual Node FindNodeToHighlight(TaskCardController card) => card.Node;

    protected virtual IEnumerable<BoardPosition> FindPositionsToHighlight(TaskCardController card) => [];

    protected virtual void ShowHandOrArrow(TaskCardController card) => Overlay.ShowArrow(card.GoalsPanelImage.Node, fromAbove: false);

    protected override bool HasTargetOnScreen() => TaskCard != null;
}

/// <summary>The player presses a card's done button to give the customer the item.</summary>
public sealed class TaskDeliveryTutorialStep(int taskNo) : TaskCardTutorialStep(task => task.TaskNo == taskNo)
{
    public override bool IsCompletedByMerge(BoardItemData? mergedItem = null) => PlayerSave.BoardTask.IsTaskCompleted(taskNo);

    protected override IEnumerable<BoardPosition> FindPositionsToHighlight(TaskCardController card) =>
        Board
            .Session.SavedPositions.FindPositionsOfRequiredItems(card.CustomerTask.SplitIntoSingleItemGoals())
            .Select(saved => Board.Grid.GetBoardPosition(saved.Index)!);

    protected override void ShowHandOrArrow(TaskCardController card) => Overlay.ShowTapGesture(card.DoneButton.Node);
}

/// <summary>The player taps a goal on a task card to see the item chain.</summary>
public sealed class TaskGoalTutorialStep(int setID)
    : TaskCardTutorialStep(task =>
        task.SplitIntoSingleItemGoals().Exists(goal => goal.ItemSet == setID) && !task.CanBeCompleted(CurrentGame.Player!)
    )
{
    /// <summary>Only this goal can be tapped, so the rest of the card stays dimmed.</summary>
    protected override Node FindNodeToHighlight(TaskCardController card) =>
        card.Goals.Views[card.CustomerTask.SplitIntoSingleItemGoals().FindIndex(goal => goal.ItemSet == setID)].Button.Node;

    protected override void ShowHandOrArrow(TaskCardController card) => Overlay.ShowTapGesture(FindNodeToHighlight(card));

    protected override bool HasTargetOnScreen() =>
        base.HasTargetOnScreen() && Board.Items.Any(item => item.Entity.SetID == setID && !item.Entity.IsInJellyOrBubbleOrBox());
}

/// <summary>The player moves a box from the rewards area onto the board.</summary>
/// <param name="isBoxSet">Returns true for the item sets of the boxes that the step is about.</param>
public sealed class RewardsAreaTutorialStep(Func<int, bool> isBoxSet) : TutorialStepBase
{
    /// <summary>The hint step that is reset, so that its hint also appears for the box of this step.</summary>
    public TutorialStepId BoxHintStepToShowAgain { get; init; }

    /// <summary>True if the box may be below other rewards. The step then moves it to the top.</summary>
    public bool CanBoxBeBelowOtherRewards { get; init; } = true;

    private static RewardsAreaController? RewardsArea => CurrentGame.TaskStrip!.RewardsAreaController;

    public override void OnOpened()
    {
        PlayerSave.ResetTutorialStep(BoxHintStepToShowAgain);
        var box = PlayerSave.User.ActiveRewards.Find(IsBoxForThisStep);
        // The rewards area shows only its top item.
        if (box != null && !IsBoxOnTopOfRewards())
            TutorialRewardOrder.ShowReward(box.SetID, box.Level);
        CurrentGame.TaskStrip?.ScrollToEntry();
    }

    public override void ShowInstructions()
    {
        InputRestrictions.DisableAllItems();
        Highlights.Add([], RewardsArea!.ContentNode);
        Overlay.ShowTapGesture(RewardsArea.Button.Node);
        Overlay.ShowText(Config, prefersTextBelowTarget: true);
    }

    protected override bool HasTargetOnScreen()
    {
        var hasBox = CanBoxBeBelowOtherRewards ? PlayerSave.User.ActiveRewards.Exists(IsBoxForThisStep) : IsBoxOnTopOfRewards();
        return hasBox && !Board.Grid.IsFull() && RewardsArea != null;
    }

    private bool IsBoxOnTopOfRewards() => PlayerSave.User.ActiveRewards is [.., var topReward] && IsBoxForThisStep(topReward);

    private bool IsBoxForThisStep(WonItemEntity reward) => isBoxSet(reward.SetID);
}
