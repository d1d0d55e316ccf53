namespace RibbonRoom;

// Moves items between the board and the inventory, the rewards area, the sell button and boxes. When an item is put into the inventory or
// taken out, the event is raised twice: first for the inventory, and then, with IsInventoryAlreadyUpdated set, for the board.
public partial class BoardController
    : IEventReceiver<BoardEvents.AddItemToInventory>,
        IEventReceiver<BoardEvents.RemoveItemFromInventory>,
        IEventReceiver<BoardEvents.UndoItemSale>,
        IEventReceiver<BoardEvents.PutRewardOnBoard>,
        IEventReceiver<BoardEvents.ItemSold>
{
    public void OnEvent(BoardEvents.AddItemToInventory e)
    {
        if (!e.IsInventoryAlreadyUpdated)
            return;
        CountSessionAction(SessionAction.PutInBag);
        NotifyTutorialThatStepIsDone(TutorialStepId.StoreItem);
        ReportItemAction(ItemPointerInput.BoardActionType.Drag, e.Item.Entity.BoardIndex, InventoryNameInReports, e.ItemData);
        UnblockAutoSpawners();
        RemoveItem(e.Item, isStoredInInventory: true);
    }

    public void OnEvent(BoardEvents.RemoveItemFromInventory e)
    {
        if (e.IsInventoryAlreadyUpdated)
            AddItemToFreeCell(e.ItemEntity, ItemOrigin.FromBag, BoardScreenView?.InventoryButton.Node);
    }

    public void OnEvent(BoardEvents.UndoItemSale e) => AddItemToFreeCell(e.ItemEntity, ItemOrigin.FromBin, SellButtonController?.Node);

    public void OnEvent(BoardEvents.PutRewardOnBoard e) =>
        AddItemToFreeCell(e.ItemEntity, ItemOrigin.Won, TaskStripController?.RewardsAreaController?.RewardImage.Node);

    public void OnEvent(BoardEvents.ItemSold e)
    {
        if (IsTutorialStepDone(TutorialStepId.StoreItem) && IsTutorialStepDone(TutorialStepId.OpenBag))
            NotifyTutorialThatStepIsDone(TutorialStepId.RemoveItem);
        CountSessionAction(SessionAction.Remove);
    }

    public void ReplaceChoiceBoxWithItem(ItemController choiceBox, BoardItemData chosenItem)
    {
        if (!choiceBox.IsOnBoard)
            return;
        var box = choiceBox.Entity;
        var position = choiceBox.GetBoardPosition();
        RemoveItem(choiceBox);
        AddItem(ItemEntityFactory.Create(chosenItem.ToItemInfo(), $"{box}", position.Coordinate), ItemOrigin.Unpacked);
        SavePlayerData();
        PlaySpawnerVanishEffect(BoardParticleData.SetPickBoxParticle, position.Cell.Node.WorldPosition);
    }
}
