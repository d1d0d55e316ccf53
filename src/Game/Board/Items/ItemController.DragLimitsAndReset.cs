namespace RibbonRoom;

// Tutorials restrict where items can be dropped. When the board screen opens, items can be dragged again. Pooled objects receive events
// too, so the handler checks whether the item is on the board.
public partial class ItemController : IEventReceiver<ScreenEvents.BoardScreenOpening>
{
    private bool MustReturnToOwnCell => Board.Tutorial.ActiveStep is { MustReturnToOwnCell: true };

    protected override bool CanDropWithoutMerge => Board.Tutorial.ActiveStep is not { CanDropWithoutMerge: false };

    protected override bool CanChargeMachines => Board.Tutorial.ActiveStep is not { CanChargeMachines: false };

    protected override bool CanSwapWith(ItemControllerBase candidate) =>
        Board.Tutorial.ActiveStep is not { CanSwapWithTutorialSpawner: false } || !((ItemController)candidate).Entity.SpawnsTutorialItems();

    public void OnEvent(ScreenEvents.BoardScreenOpening e)
    {
        if (IsOnBoard)
            ResetDragStatus();
    }
}
