namespace RibbonRoom;

// Items on their way between the board and the inventory, the rewards area, the sell button and the pick box.
// Storing and taking out are each raised twice: first for the inventory, then, with IsDone set, for the board.
public partial class BoardController
    : IEventReceiver<BoardEvent.AddToInventory>,
        IEventReceiver<BoardEvent.RemoveFromInventory>,
        IEventReceiver<BoardEvent.UndoItemSell>,
        IEventReceiver<BoardEvent.RemoveFromRewardUI>,
        IEventReceiver<BoardEvent.RemoveItemViaSellComplete>
{
    public void OnEvent(BoardEvent.AddToInventory e)
    {
        if (!e.IsDone)
            return;
        CountInSession(SessionAction.PutInBag);
        FinishStep(TutorialIndex.StoreItem);
        ReportAction(DraggableItem.BoardActionType.Drag, e.Item.Entity.BoardIndex, ANALYTIC_EVENT_INVENTORY_NAME, e.ItemData);
        ReleaseAutoSpawners();
        DestroyItem(e.Item, isStored: true);
    }

    public void OnEvent(BoardEvent.RemoveFromInventory e)
    {
        if (e.IsDone)
            BringAnywhere(e.ItemEntity, ItemOrigin.FromBag, GameplayScaledCanvasView?.InventoryButton.Node);
    }

    public void OnEvent(BoardEvent.UndoItemSell e) => BringAnywhere(e.ItemEntity, ItemOrigin.FromBin, SellButtonController?.Node);

    public void OnEvent(BoardEvent.RemoveFromRewardUI e) =>
        BringAnywhere(e.ItemEntity, ItemOrigin.Won, BoardScrollableAreaController?.RewardsController?.RewardImage.Node);

    public void OnEvent(BoardEvent.RemoveItemViaSellComplete e)
    {
        if (IsStepDone(TutorialIndex.StoreItem) && IsStepDone(TutorialIndex.OpenBag))
            FinishStep(TutorialIndex.RemoveItem);
        CountInSession(SessionAction.Remove);
    }

    /// <summary>Lays the chosen item in the pick box's place.</summary>
    public void Unpack(ItemController pickBox, BoardItemData chosen)
    {
        if (!pickBox.IsOnBoard)
            return;
        var (box, place) = (pickBox.Entity, pickBox.GetPosition());
        DestroyItem(pickBox);
        Bring(ItemEntityFactory.Make(chosen.ToItemInfo(), $"{box}", place.Index), ItemOrigin.Unpacked);
        Save();
        PlayVanishing(BoardParticleData.SetPickBoxParticle, place.Cell.Node.WorldPosition);
    }
}
