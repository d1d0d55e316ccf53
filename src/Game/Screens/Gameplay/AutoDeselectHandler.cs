namespace RibbonRoom;

/// <summary>What a self-closing widget is, which decides what the touch that closes it means.</summary>
public enum AutoDeselectType
{
    None,
    TreasureBoxWarning,
    UndoButton,
}

/// <summary>Closes a small widget at the player's next touch, and tells the board what that touch meant.</summary>
public class AutoDeselectHandler : Component, IDeselectHandler
{
    public AnimationLoop? DisappearLoop;
    public AutoDeselectType DeselectType;

    public void OnDeselect(Node? hit)
    {
        if (!IsRunning)
            return;
        var isOnSell = hit != null && BoardTags.IsSellButton(hit);
        if (Pointer.WentDown && !isOnSell && CurrentGame.ShownBoard?.SellButtonController?.IsRemoving == false)
            EventBus<CanvasEvent.NonUndoClicked>.Raise(new());
        // The sell button closes its undo itself, as only it knows whether the touch counted.
        if (DeselectType == AutoDeselectType.UndoButton || !Node.IsAlive())
            return;

        Node.KillTweens(complete: true);
        if (DisappearLoop == null)
            Node.SetActive(false);
        else
            DisappearLoop.StartAnim(Node).OnComplete(() => Node.SetActive(false));
    }

    protected override void OnEnable() => Pointer.Select(Node);

    protected override void OnDisable()
    {
        if (Pointer.Selected == Node)
            Pointer.Select(node: null);
    }

    protected override void LateUpdate()
    {
        if (DeselectType == AutoDeselectType.UndoButton && Pointer.Selected == null)
            Pointer.Select(Node);
    }
}
