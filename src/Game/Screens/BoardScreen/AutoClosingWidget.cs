namespace RibbonRoom;

/// <summary>What a self-closing widget is, which decides what the touch that closes it means.</summary>
public enum AutoClosingWidgetType
{
    None,
    TreasureBoxWarning,
    UndoButton,
}

/// <summary>Closes a small widget at the player's next touch, and tells the board what that touch meant.</summary>
public class AutoClosingWidget : Component, IDeselectHandler
{
    public AnimationLoop? CloseLoop;
    public AutoClosingWidgetType WidgetType;

    public void OnDeselect(Node? hit)
    {
        if (!IsRunning)
            return;
        var isOnSell = hit != null && BoardTags.IsSellButton(hit);
        if (Pointer.WasPressedThisFrame && !isOnSell && CurrentGame.ShownBoard?.SellButtonController?.IsItemDisappearing == false)
            EventBus<CanvasEvents.ClickedOutsideUndo>.Raise(new());
        // The sell button closes its undo itself, as only it knows whether the touch counted.
        if (WidgetType == AutoClosingWidgetType.UndoButton || !Node.IsAlive())
            return;

        Node.KillTweens(complete: true);
        if (CloseLoop == null)
            Node.SetActive(false);
        else
            CloseLoop.StartAnimation(Node).OnComplete(() => Node.SetActive(false));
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
}
