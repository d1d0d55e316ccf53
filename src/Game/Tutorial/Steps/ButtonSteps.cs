namespace RibbonRoom;

/// <summary>How the tutorial points at a button.</summary>
public enum TutorialPointerKind
{
    Hand,
    ArrowFromAbove,
    ArrowFromBelow,

    /// <summary>An arrow from the left or the right, whichever side has more room.</summary>
    ArrowFromTheSide,
}

/// <summary>The player presses one button. The code behind the button reports that the step is done.</summary>
public class ButtonTutorialStep(Func<Node?> findButton, TutorialPointerKind pointerKind) : TutorialStepBase
{
    /// <summary>A node that is shown above the dim background together with the button, but cannot be pressed.</summary>
    public Func<Node>? FindOtherNodeToHighlight { get; init; }

    protected virtual Node? TargetButton => findButton();

    protected virtual TutorialPointerKind PointerKind => pointerKind;

    public override void ShowGuide()
    {
        if (TargetButton is not { } button)
            return;
        if (!Config.IsMetaStep)
            Tutorial.DisableAllItems();
        Node[] relatedNodes = FindOtherNodeToHighlight == null ? [] : [FindOtherNodeToHighlight()];
        Tutorial.DisableButtons(relatedNodes);
        Tutorial.HighlightAboveDimBackground(FindPositionsToHighlight(), [button, .. relatedNodes]);
        PointAtButton(button);
        bool? isTextBelow = PointerKind switch
        {
            TutorialPointerKind.ArrowFromBelow => true,
            TutorialPointerKind.ArrowFromAbove => false,
            _ => null,
        };
        Guide.ShowText(Config, isTextBelow);
    }

    private void PointAtButton(Node button)
    {
        if (PointerKind == TutorialPointerKind.Hand)
            Guide.ShowTapGesture(button);
        else if (PointerKind == TutorialPointerKind.ArrowFromTheSide)
            Guide.ShowArrowFromSide(button);
        else
            Guide.ShowArrow(button, PointerKind == TutorialPointerKind.ArrowFromAbove);
    }

    protected virtual IEnumerable<BoardPosition> FindPositionsToHighlight() => [];

    protected override bool HasTargetOnScreen() => TargetButton.IsAlive();
}

/// <summary>The player presses a button of the info panel below the board, after the step has selected the item.</summary>
public class InfoPanelButtonTutorialStep(
    Func<ItemController?> findItem,
    Func<SelectedItemButtons, Button> findButton,
    TutorialPointerKind pointerKind
) : ButtonTutorialStep(() => findButton(Board.SelectedItemButtons!).Node, pointerKind)
{
    public override void ShowGuide()
    {
        var item = findItem();
        if (item != null && Board.SelectedItemButtons!.InfoAreaController.SelectedItem != item)
            Board.SelectPosition(item.GetBoardPosition());
        base.ShowGuide();
    }

    protected override IEnumerable<BoardPosition> FindPositionsToHighlight() => findItem() is { } item ? [item.GetBoardPosition()] : [];

    protected override bool HasTargetOnScreen() => findItem() != null;
}

/// <summary>The player pops the first bubble, which is free.</summary>
public sealed class BubblePopTutorialStep()
    : InfoPanelButtonTutorialStep(FindBubble, strip => strip.PopBubbleWithGemsButton, TutorialPointerKind.Hand)
{
    /// <summary>
    /// A cancelled step also counts as completed, because bubbles stay free and do not expire until the step is completed.
    /// </summary>
    public override void OnCancelled() => MarkCompleted();

    private static ItemController? FindBubble() => Board.SelectedPosition?.Item is { Entity.IsBubbled: true } item ? item : null;
}

/// <summary>The player restores the item that was just removed.</summary>
public sealed class UndoRemovalTutorialStep()
    : ButtonTutorialStep(() => Board.SelectedItemButtons!.UndoButton.Node, TutorialPointerKind.Hand)
{
    // Keeps the undo button visible. Any other touch would hide it and end the step.
    public override void OnOpened() => TargetButton!.GetComponent<AutoClosingWidget>()!.Enabled = false;

    public override void OnClosed() => TargetButton!.GetComponent<AutoClosingWidget>()!.Enabled = true;

    protected override bool HasTargetOnScreen() => Board.SellButtonController!.IsUndoButtonShown();
}

/// <summary>The player presses a button that a popup or screen has passed to this step.</summary>
public class AssignedButtonTutorialStep(TutorialPointerKind pointerKind) : ButtonTutorialStep(() => null, pointerKind)
{
    private Node? _assignedButton;
    private long _assignmentFrameNumber;

    protected override Node? TargetButton => _assignedButton.IsAlive() ? _assignedButton : null;

    private BasePopup? ParentPopup => TargetButton?.GetComponentInParents<BasePopup>();

    public override void SetTarget(object target)
    {
        _assignedButton = target as Node ?? (target as Component)?.Node;
        _assignmentFrameNumber = Time.FrameNumber;
    }

    /// <summary>The close button of the popup, which stays enabled. Null if the step cannot be dismissed.</summary>
    public Node? PopupCloseButton
    {
        get
        {
            if (!CanBeDismissed || Tutorial.FeatureTutorialSequence.IsNextStep(Config.Index))
                return null;
            var popupNodes = ParentPopup?.Node.GetSelfAndDescendants();
            return popupNodes?.FirstOrDefault(node => node is { Name: "CloseButton", IsActiveInTree: true });
        }
    }

    public override void ShowGuide()
    {
        base.ShowGuide();
        var closeButton = PopupCloseButton;
        if (closeButton != null)
            Tutorial.HighlightAboveDimBackground([], closeButton);
    }

    /// <summary>A button that has appeared in this frame has no final position yet.</summary>
    public override bool CanBeShownNow()
    {
        if (Time.FrameNumber <= _assignmentFrameNumber)
            return false;
        var popup = ParentPopup;
        if (popup != null)
            return !popup.IsOpening && PopupManager.FindTopLayerPopup<BasePopup>() == popup;
        return TargetButton == null || base.CanBeShownNow();
    }
}

/// <summary>The player takes the first energy refill, which is free.</summary>
public sealed class EnergyRefillTutorialStep() : AssignedButtonTutorialStep(TutorialPointerKind.ArrowFromBelow)
{
    public override void SetTarget(object target) => base.SetTarget(((Node)target).GetComponent<EnergyPopup>()!.GemRefillButton);
}
