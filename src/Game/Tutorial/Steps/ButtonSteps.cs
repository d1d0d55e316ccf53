namespace RibbonRoom;

/// <summary>How the tutorial points at a button.</summary>
public enum TutorialHandOrArrow
{
    Hand,
    ArrowFromAbove,
    ArrowFromBelow,

    /// <summary>An arrow from the left or the right, whichever side has more room.</summary>
    ArrowFromTheSide,
}

/// <summary>The player presses one button. The code behind the button reports that the step is done.</summary>
public class ButtonTutorialStep(Func<Node?> findButton, TutorialHandOrArrow handOrArrow) : TutorialStepBase
{
    /// <summary>A node that is shown above the dim background together with the button, but cannot be pressed.</summary>
    public Func<Node>? FindOtherNodeToHighlight { get; init; }

    protected virtual Node? TargetButton => findButton();

    protected virtual TutorialHandOrArrow HandOrArrow => handOrArrow;

    public override void ShowInstructions()
    {
        if (TargetButton is not { } button)
            return;
        if (!Config.IsMetaStep)
            InputRestrictions.DisableAllItems();
        Node[] relatedNodes = FindOtherNodeToHighlight == null ? [] : [FindOtherNodeToHighlight()];
        InputRestrictions.DisableButtons(relatedNodes);
        Highlights.Add(FindPositionsToHighlight(), [button, .. relatedNodes]);
        PointAtButton(button);
        bool? isTextBelow = HandOrArrow switch
        {
            TutorialHandOrArrow.ArrowFromBelow => true,
            TutorialHandOrArrow.ArrowFromAbove => false,
            _ => null,
        };
        Overlay.ShowText(Config, isTextBelow);
    }

    private void PointAtButton(Node button)
    {
        if (HandOrArrow == TutorialHandOrArrow.Hand)
            Overlay.ShowTapGesture(button);
        else if (HandOrArrow == TutorialHandOrArrow.ArrowFromTheSide)
            Overlay.ShowArrowFromSide(button);
        else
            Overlay.ShowArrow(button, HandOrArrow == TutorialHandOrArrow.ArrowFromAbove);
    }

    protected virtual IEnumerable<BoardPosition> FindPositionsToHighlight() => [];

    protected override bool HasTargetOnScreen() => TargetButton.IsAlive();
}

/// <summary>The player presses a button of the info panel below the board, after the step has selected the item.</summary>
public class SelectedItemButtonTutorialStep(
    Func<ItemController?> findItem,
    Func<SelectedItemButtons, Button> findButton,
    TutorialHandOrArrow handOrArrow
) : ButtonTutorialStep(() => findButton(BoardSceneController.Instance!.SelectedItemButtons).Node, handOrArrow)
{
    public override void ShowInstructions()
    {
        var item = findItem();
        if (item != null && Board.Selection.SelectedItem != item)
            Board.Selection.SelectPosition(item.GetBoardPosition());
        base.ShowInstructions();
    }

    protected override IEnumerable<BoardPosition> FindPositionsToHighlight() => findItem() is { } item ? [item.GetBoardPosition()] : [];

    protected override bool HasTargetOnScreen() => findItem() != null;
}

/// <summary>The player pops the first bubble, which is free.</summary>
public sealed class BubblePopTutorialStep()
    : SelectedItemButtonTutorialStep(FindBubble, strip => strip.PopBubbleWithGemsButton, TutorialHandOrArrow.Hand)
{
    private static ItemController? FindBubble() => Board.Selection.SelectedPosition?.Item is { Entity.IsBubbled: true } item ? item : null;
}

/// <summary>The player restores the item that was just removed.</summary>
public sealed class UndoItemRemovalTutorialStep()
    : ButtonTutorialStep(() => BoardSceneController.Instance!.SelectedItemButtons.UndoButton.Node, TutorialHandOrArrow.Hand)
{
    // Keeps the undo button visible. Any other touch would hide it and end the step.
    public override void OnOpened() => TargetButton!.GetComponent<UndoSaleButton>()!.Enabled = false;

    public override void OnClosed() => TargetButton!.GetComponent<UndoSaleButton>()!.Enabled = true;

    protected override bool HasTargetOnScreen() => Board.LastSale.CanUndo;
}

/// <summary>The player presses a button that a popup or screen has passed to this step.</summary>
public class ButtonSetByCallerTutorialStep(TutorialHandOrArrow handOrArrow) : ButtonTutorialStep(() => null, handOrArrow)
{
    private Node? _buttonSetByCaller;
    private long _frameNumberWhenButtonWasSet;

    protected override Node? TargetButton => _buttonSetByCaller.IsAlive() ? _buttonSetByCaller : null;

    private BasePopup? PopupWithTargetButton => TargetButton?.GetComponentInParents<BasePopup>();

    public override void SetTargetButtonOrItem(object target)
    {
        _buttonSetByCaller = target as Node ?? (target as Component)?.Node;
        _frameNumberWhenButtonWasSet = Time.FrameNumber;
    }

    /// <summary>The close button of the popup, which stays enabled. Null if the step cannot be dismissed.</summary>
    public Node? PopupCloseButton
    {
        get
        {
            if (!CanBeDismissed || Tutorial.FeatureTutorialSequence.IsNextStep(Config.Index))
                return null;
            var popupNodes = PopupWithTargetButton?.Node.GetSelfAndDescendants();
            return popupNodes?.FirstOrDefault(node => node is { Name: "CloseButton", IsActiveInTree: true });
        }
    }

    public override void ShowInstructions()
    {
        base.ShowInstructions();
        var closeButton = PopupCloseButton;
        if (closeButton != null)
            Highlights.Add([], closeButton);
    }

    /// <summary>A button that has appeared in this frame has no final position yet.</summary>
    public override bool CanBeShownNow()
    {
        if (Time.FrameNumber <= _frameNumberWhenButtonWasSet)
            return false;
        var popup = PopupWithTargetButton;
        if (popup != null)
            return !popup.IsOpening && PopupManager.FindPopupInTopLayer<BasePopup>() == popup;
        return TargetButton == null || base.CanBeShownNow();
    }
}

/// <summary>The player takes the first energy refill, which is free.</summary>
public sealed class EnergyRefillTutorialStep() : ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromBelow)
{
    public override void SetTargetButtonOrItem(object target) =>
        base.SetTargetButtonOrItem(((Node)target).GetComponent<EnergyPopup>()!.GemRefillButton);
}

/// <summary>The player takes the free item in the shop. The shop does not scroll meanwhile.</summary>
public sealed class FreeSupplyTutorialStep() : ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
{
    private static ShopPagesController? ShopPages => PopupManager.FindActivePopup<ShopPopup>()?.PagesController;

    public override void OnOpened() => ShopPages?.SetScrollingEnabled(false);

    public override void OnClosed() => ShopPages?.SetScrollingEnabled(true);
}
