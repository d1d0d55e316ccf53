namespace RibbonRoom;

public partial class BoardController : IEventReceiver<BoardEvents.ItemSold>, IEventReceiver<BoardEvents.UndoItemSale>
{
    public void OnEvent(BoardEvents.ItemSold e)
    {
        if (IsTutorialStepDone(TutorialStepId.StoreItem) && IsTutorialStepDone(TutorialStepId.OpenBag))
            NotifyTutorialThatStepIsDone(TutorialStepId.RemoveItem);
        CountSessionAction(SessionAction.Remove);
    }

    public void OnEvent(BoardEvents.UndoItemSale e) => AddItemToFreeCell(e.ItemEntity, ItemOrigin.FromBin, SellButtonController?.Node);

    /// <summary>Destroys an item that was sold. The sell button has already cleared its cell.</summary>
    public void RemoveSoldItem(ItemController item)
    {
        EventBus<BoardEvents.ItemRemovalStarted>.Raise(new(item, IsStoredInInventory: false, IsSold: true));
        ReturnItemToPool(item);
        // The selection is cleared, so that the next item on this cell is not selected automatically.
        if (SelectedPosition is { Item: null })
            ClearSelection();
        SavePlayerDataAndRaiseItemRemovalFinished();
        HighlightDeliverableItems();
    }
}
