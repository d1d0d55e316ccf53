namespace RibbonRoom;

/// <summary>Undoes the last sale. When the player clicks elsewhere, the sale becomes final.</summary>
public sealed class UndoSaleButton : AutoClosingWidget
{
    protected override void OnDeselected()
    {
        if (Pointer.WasPressedThisFrame)
            CurrentGame.ShownBoard?.Sales.EndUndoPeriod();
    }

    protected override void LateUpdate()
    {
        if (Pointer.SelectedNode == null)
            Pointer.SelectNode(Node);
    }
}
