namespace RibbonRoom;

/// <summary>How a button is pointed at.</summary>
public enum GuideKind
{
    Hand,
    ArrowFromAbove,
    ArrowFromBelow,

    /// <summary>From the left or the right, whichever has more room.</summary>
    ArrowFromTheSide,
}

/// <summary>Presses one button. Whatever the button does says that the step is done.</summary>
public class ButtonStep(Func<Node?> findButton, GuideKind guide) : TutorialStepBase
{
    /// <summary>Something to be seen with the button, but not to be pressed.</summary>
    public Func<Node>? Beside { get; init; }

    protected virtual Node? Button => findButton();

    protected virtual GuideKind Gesture => guide;

    public override void Arrange()
    {
        if (Button is not { } button)
            return;
        if (!Config.IsMetaStep)
            Tutorial.MakeBoardItemsNonClickable();
        Node[] beside = Beside == null ? [] : [Beside()];
        Tutorial.MakeButtonsNonClickable(beside);
        Tutorial.SetSortingLayersForward(FindPositions(), [button, .. beside]);
        if (Gesture == GuideKind.Hand)
            Guide.StartHandTapAnimation(button);
        else if (Gesture == GuideKind.ArrowFromTheSide)
            Guide.StartArrowFromTheSide(button);
        else
            Guide.StartArrowAnimation(button, Gesture == GuideKind.ArrowFromAbove);
        Guide.ActivateTutorialText(
            Config,
            Gesture is GuideKind.ArrowFromAbove or GuideKind.ArrowFromBelow ? Gesture == GuideKind.ArrowFromBelow : null
        );
    }

    protected virtual IEnumerable<BoardPosition> FindPositions() => [];

    protected override bool HasTarget() => Button.IsAlive();
}

/// <summary>Presses a button of the strip under the board, for an item that the step selects.</summary>
public class StripButtonStep(Func<ItemController?> findItem, Func<GameplayNonScaledCanvasView, Button> findButton, GuideKind guide)
    : ButtonStep(() => findButton(Board.GameplayNonScaledCanvasView!).Node, guide)
{
    public override void Arrange()
    {
        if (findItem() is { } item && Board.GameplayNonScaledCanvasView!.InfoAreaController.SelectedItem != item)
            Board.Select(item.GetPosition());
        base.Arrange();
    }

    protected override IEnumerable<BoardPosition> FindPositions() => findItem() is { } item ? [item.GetPosition()] : [];

    protected override bool HasTarget() => findItem() != null;
}

/// <summary>Pops the first bubble for nothing.</summary>
public sealed class BubblePopStep() : StripButtonStep(FindBubble, strip => strip.GemBubbleButton, GuideKind.Hand)
{
    /// <summary>Bubbles stay free and are renewed until this step is recorded.</summary>
    public override void OnGivenUp() => AddComplete();

    private static ItemController? FindBubble() => Board.SelectedPosition?.Item is { Entity.IsBubbled: true } item ? item : null;
}

/// <summary>Brings back the item that was just removed.</summary>
public sealed class UndoStep() : ButtonStep(() => Board.GameplayNonScaledCanvasView!.UndoButton.Node, GuideKind.Hand)
{
    // Any other touch would withdraw the offer, and the step with it.
    public override void StepStarted() => Button!.Get<AutoDeselectHandler>()!.Enabled = false;

    public override void StepFinished() => Button!.Get<AutoDeselectHandler>()!.Enabled = true;

    protected override bool HasTarget() => Board.SellButtonController!.IsUndoUp();
}

/// <summary>Presses a button that a popup or screen hands over.</summary>
public class HandedButtonStep(GuideKind guide) : ButtonStep(() => null, guide)
{
    private Node? _handed;
    private long _handedInFrame;

    protected override Node? Button => _handed.IsAlive() ? _handed : null;

    /// <summary>The popup that the button is part of.</summary>
    private BasePopup? Popup => Button?.GetInParents<BasePopup>();

    public override void Take(object target) => (_handed, _handedInFrame) = (target as Node ?? (target as Component)?.Node, Time.Frame);

    /// <summary>The way out stays open beside the button, where there is one.</summary>
    public Node? CloseButton =>
        !CanBeLeft || Tutorial.SequentialTutorial.IsNext(Config.Index)
            ? null
            : Popup?.Node.Tree().FirstOrDefault(node => node is { Name: "CloseButton", IsActiveInTree: true });

    public override void Arrange()
    {
        base.Arrange();
        if (CloseButton is { } close)
            Tutorial.SetSortingLayersForward([], close);
    }

    /// <summary>A button that has only just appeared has not been laid out yet.</summary>
    public override bool IsOnStage() =>
        Time.Frame > _handedInFrame
        && (
            Popup is { } popup
                ? !popup.IsOpening && PopupManager.GetLastActivePopup<BasePopup>() == popup
                : base.IsOnStage() || Button == null
        );
}

/// <summary>Takes the first refill of energy, which is free.</summary>
public sealed class EnergyRefillStep() : HandedButtonStep(GuideKind.ArrowFromBelow)
{
    public override void Take(object target) => base.Take(((Node)target).Get<EnergyPopup>()!.GemRefillBtn);
}
