namespace RibbonRoom;

// Shows items that move between the board and the inventory or the rewards area. When an item is put into the inventory or taken out, the
// event is raised twice: first for the inventory, which moves the item in the save, and then, with IsInventoryAlreadyUpdated set, for the
// board.
public partial class BoardController
    : IEventReceiver<BoardEvents.AddItemToInventory>,
        IEventReceiver<BoardEvents.RemoveItemFromInventory>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>
{
    public void OnEvent(BoardEvents.AddItemToInventory e)
    {
        if (e.IsInventoryAlreadyUpdated)
            ShowItemStoredInInventory(e);
    }

    private void ShowItemStoredInInventory(BoardEvents.AddItemToInventory e)
    {
        FollowUp.Run(() => CountBoardActionInSession(CountedBoardAction.PutInBag));
        FollowUp.Run(() => NotifyTutorialThatStepIsDone(TutorialStepId.StoreItem));
        FollowUp.Run(() =>
            ReportItemAction(ItemPointerInput.BoardActionType.Drag, e.Item.Entity.BoardIndex, InventoryNameForAnalytics, e.ItemData)
        );
        UnblockAutoSpawners();
        ShowItemRemoval(e.Item, isStoredInInventory: true);
    }

    public void OnEvent(BoardEvents.RemoveItemFromInventory e)
    {
        if (e.IsInventoryAlreadyUpdated)
            ShowItemFromOutside(e.ItemEntity, ItemOrigin.FromBag, BoardScreenView?.InventoryButton.Node);
    }

    public void OnEvent(BoardEvents.PutRewardOnBoard e) =>
        ShowItemFromOutside(e.ItemEntity, ItemOrigin.Won, TaskStripController?.RewardsAreaController?.RewardImage.Node);
}
