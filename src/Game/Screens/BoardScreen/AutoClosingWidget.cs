namespace RibbonRoom;

/// <summary>The kind of an <see cref="AutoClosingWidget"/>, which determines how the click that closes it is handled.</summary>
public enum AutoClosingWidgetType
{
    None,
    TreasureBoxWarning,
    UndoButton,
}

/// <summary>Closes a small widget at the player's next click, and notifies the board of clicks outside the undo button.</summary>
public class AutoClosingWidget : Component, IDeselectHandler
{
    public AnimationPreset? CloseAnimation;
    public AutoClosingWidgetType WidgetType;

    public void OnDeselect(Node? pressedNode)
    {
        if (!IsActiveAndEnabled)
            return;
        NotifyBoardOfClickOutsideUndoButton(pressedNode);
        // The undo button is not closed here, but by the sell button, because only the sell button knows whether the click was valid.
        if (WidgetType != AutoClosingWidgetType.UndoButton && Node.IsAlive())
            Close();
    }

    protected override void OnEnable() => Pointer.SelectNode(Node);

    protected override void OnDisable()
    {
        if (Pointer.SelectedNode == Node)
            Pointer.SelectNode(node: null);
    }

    protected override void LateUpdate()
    {
        if (WidgetType == AutoClosingWidgetType.UndoButton && Pointer.SelectedNode == null)
            Pointer.SelectNode(Node);
    }

    private static void NotifyBoardOfClickOutsideUndoButton(Node? pressedNode)
    {
        var isOnSellButton = pressedNode != null && NodeTagsAndPoolKeys.IsSellButton(pressedNode);
        var isClickOutside = Pointer.WasPressedThisFrame && !isOnSellButton;
        if (isClickOutside && CurrentGame.ShownBoard?.ScreenParts.SellButtonController?.IsSoldItemDisappearing == false)
            EventBus<ScreenEvents.ClickedOutsideUndoButton>.Raise(new());
    }

    private void Close()
    {
        Node.KillTweens(complete: true);
        if (CloseAnimation == null)
            Node.SetActive(false);
        else
            CloseAnimation.StartAnimation(Node).OnComplete(() => Node.SetActive(false));
    }
}
