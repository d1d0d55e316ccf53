namespace RibbonRoom;

// Disables the board while a popup is open.
public partial class BoardScreenService
{
    private IDisposable? _itemInputBlock;

    public void SetBoardInteractive(bool isInteractive, bool raisesEvent)
    {
        if (raisesEvent)
            EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(isInteractive));
        _itemInputBlock?.Dispose();
        if (CurrentGame.ShownBoard is not { } board)
            return;
        foreach (var trigger in board.Node.GetComponentsInChildren<OverlapTrigger>(activeOnly: true))
            trigger.Enabled = isInteractive;
        if (!isInteractive)
            _itemInputBlock = board.ItemInputBlocks.Block(this, _ => AllowedItemInput.Nothing);
    }
}
