namespace RibbonRoom;

// Disables the board while a popup is open.
public partial class BoardScreenService
{
    public void SetBoardInteractive(bool isInteractive, bool raisesEvent)
    {
        if (raisesEvent)
            EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(isInteractive));
        if (CurrentGame.ShownBoard?.Node is not { } board)
            return;
        foreach (var trigger in board.GetComponentsInChildren<OverlapTrigger>(activeOnly: true))
            trigger.Enabled = isInteractive;
        var status = isInteractive ? ItemPointerInput.InteractionStatus.ACTIVE : ItemPointerInput.InteractionStatus.NONCLICKABLE;
        foreach (var movable in board.GetComponentsInChildren<ItemPointerInput>(activeOnly: true))
            movable.SetInteractionStatus(status);
    }
}
