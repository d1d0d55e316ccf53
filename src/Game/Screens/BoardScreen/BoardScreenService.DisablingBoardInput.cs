/*
 * Switches item input on the shown board off and on through one block kept in a field.
 */
namespace RibbonRoom;

// Disables the board while a popup is open.
public partial class BoardScreenService
{
    private IDisposable? _itemInputBlock;

    public void SetBoardInteractive(bool isInteractive, bool raisesEvent)
    {
        if (raisesEvent)
            EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(isInteractive));
        // Without an earlier block there is nothing to dispose, so enabling then only raises the
        // event, if asked for.
        if (isInteractive)
            _itemInputBlock?.Dispose();
        else
            CurrentGame.ShownBoard?.ItemInputBlocks.Block(ref _itemInputBlock, this, _ => AllowedItemInput.Nothing);
    }
}
