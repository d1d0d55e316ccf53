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
        if (!isInteractive)
            _itemInputBlock = CurrentGame.ShownBoard?.ItemInputBlocks.Block(this, _ => AllowedItemInput.Nothing);
    }
}
