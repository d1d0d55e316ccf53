/*
 * Dims the board and describes a booster until the player taps an item or cancels. Open fills and
 * shows the popup, a tap on a clickable item leads through OnEvent to the board's UseBooster, and
 * PutAway fades the popup out and reports the end. The field _controller also marks the popup as
 * open: Initialize sets it, which must happen before Show, and Dismiss clears it.
 */
namespace RibbonRoom;

/// <summary>Lies over the info strip while the player chooses a booster's target. It is shown and hidden, never made anew.</summary>
public sealed class BoosterActivePopup : BasePopup, IEventReceiver<NonMovableItemClick>
{
    private const float TapSeconds = 0.1f,
        DimAlpha = 0.5f,
        DimSeconds = 0.2f;

    public Node Panel = null!;
    public Picture Background = null!,
        BoosterImage = null!;
    public Label BoosterName = null!,
        BoosterDescription = null!;

    private BoosterItemController? _controller;
    /// <summary>
    /// Null until the first Initialize, which GetName allows for. Dismiss leaves it set, as a
    /// delayed use may still read it.
    /// </summary>
    private BoosterEntity _entity = null!;

    private Group Whole => Node.GetOrAdd<Group>();

    public override string GetName() => $"booster_{_entity?.ID}";

    public override void ClosePopupClick() => PutAway(isBoosterUsed: false);

    /// <summary>It belongs to the board's screen, and has no layer of its own.</summary>
    private static BoosterActivePopup OnScreen => SceneController.Instance!.GameplayScaledCanvasView.BoosterActivePopup;

    public static void Open(BoosterItemController controller, BoosterEntity entity)
    {
        PopupManager.Service.AddToActivePopups(OnScreen);
        OnScreen.Initialize(controller, entity);
        OnScreen.Show();
        OnScreen.SetTrigger(isUserClick: true, CurrentGame.IsBoardShown);
        OnScreen.SendShowEvent();
    }

    public static void PutAway(bool isBoosterUsed)
    {
        PopupManager.Service.RemoveFromActivePopups(OnScreen);
        OnScreen.Dismiss(isBoosterUsed);
        OnScreen.SendDismissEvent();
    }

    public void Initialize(BoosterItemController controller, BoosterEntity entity)
    {
        (_controller, _entity) = (controller, entity);
        var data = controller.BoosterItemData;
        (BoosterImage.Sprite, BoosterName.Text, BoosterDescription.Text) = (
            data.BoosterImage,
            data.GetLocalizedName(),
            data.GetLocalizedDescription()
        );
    }

    public void Show()
    {
        _controller!.SetInUse(true);
        // Stops a fade-out that is still running, whose end would hide the popup again, for
        // example when it is reopened 0.1 s into the 0.2 s fade.
        Tweens.Kill(Whole);
        Node.SetActive(true);
        (Whole.Alpha, Whole.BlocksPointer) = (1, true);
        Background.Alpha = 0;
        Background.Fade(DimAlpha, DimSeconds);
        AnimationLoop.Named("BoosterPanel").StartAnim(Panel);
    }

    /// <summary>A lesson has a dim and words of its own.</summary>
    public void ToggleComponents(bool isShown) => Panel.Active = Background.Node.Active = isShown;

    public void Dismiss(bool isBoosterUsed)
    {
        // Hiding the node after the fade brings OnDisable and PutAway back here; by then this is
        // null, so no second status event with isBoosterUsed false follows.
        if (_controller is not { } controller)
            return;
        _controller = null;
        controller.SetInUse(false);
        // Taps pass through at once, not only when the fade is over.
        Whole.BlocksPointer = false;
        Whole.Fade(0, DimSeconds).OnComplete(() => Node.SetActive(false));
        EventBus<BoardEvent.BoosterPanelStatusChange>.Raise(
            new(controller, AvailablePositionsToBoost: null, BoosterActive: false, isBoosterUsed)
        );
    }

    public void OnEvent(NonMovableItemClick e)
    {
        if (_controller != null && e.interactionStatus == DraggableItem.InteractionStatus.CLICKABLE)
            SendBoosterActionEventDelayed((ItemController)e.Moving.item, _controller).Forget();
    }

    /// <summary>Whoever else sweeps the popups away must not leave the board grey.</summary>
    protected override void OnDisable()
    {
        if (!Node.IsDestroyed && !Node.Active)
            PutAway(isBoosterUsed: false);
    }

    private async Task SendBoosterActionEventDelayed(ItemController item, BoosterItemController controller)
    {
        // Holds input during the short wait, so that no second tap starts another use; leaving the
        // method releases it, even if the wait is cancelled.
        using var hold = ScreenInput.Hold();
        await Async.Delay(TapSeconds, Life);
        item.Board.UseBooster(controller, _entity, item);
    }
}
