namespace RibbonRoom.Board;

// Items on their way between the board and the inventory, the rewards area, the sell button and the pick box.
// Storing and taking out are each raised twice: first for the inventory, then, with DestroyItem set, for the board.
public partial class BoardController
    : IEventReceiver<BoardEvent.AddToInventory>,
        IEventReceiver<BoardEvent.RemoveFromInventory>,
        IEventReceiver<BoardEvent.UndoItemSell>,
        IEventReceiver<BoardEvent.RemoveFromRewardUI>,
        IEventReceiver<BoardEvent.RemoveItemViaSellComplete>
{
    public void OnEvent(BoardEvent.AddToInventory e)
    {
        if (!e.DestroyItem)
            return;
        CountInSession(SessionDeed.PutInBag);
        TriggerStep(TutorialIndex.StoreItem, start: false);
        SendBoardActionAnalyticEvent(
            Movable.BoardActionType.Drag,
            e.Item.Entity.BoardIndex.ToString(),
            ANALYTIC_EVENT_INVENTORY_NAME,
            e.ItemData,
            spawnerData: null
        );
        ReleaseAutoSpawners();
        DestroyItem(e.Item, inventoryAdd: true, saveBoard: true);
    }

    public void OnEvent(BoardEvent.RemoveFromInventory e)
    {
        if (!e.DestroyItem)
            return;
        SpawnAtRandomPosition(
            e.ItemEntity,
            e.ItemData,
            isNewlyCreated: false,
            GameplayScaledCanvasView?.InventoryButton.Node,
            isCapacityUpdated: false,
            ItemCreationHandler.GetItemCreationHandler().SetInventory()
        );
    }

    public void OnEvent(BoardEvent.UndoItemSell e) =>
        SpawnAtRandomPosition(
            e.ItemEntity,
            e.ItemData,
            isNewlyCreated: false,
            SellButtonController?.Node,
            isCapacityUpdated: false,
            ItemCreationHandler.GetItemCreationHandler().SetTrash(),
            e.ItemEntity.BoardIndex
        );

    public void OnEvent(BoardEvent.RemoveFromRewardUI e) =>
        SpawnAtRandomPosition(
            e.ItemEntity,
            e.ItemData,
            isNewlyCreated: true,
            BoardScrollableAreaController?.RewardsController?.RewardImage.Node,
            isCapacityUpdated: true,
            ItemCreationHandler.GetItemCreationHandler().SetRewardsAreaLocation()
        );

    public void OnEvent(BoardEvent.RemoveItemViaSellComplete e)
    {
        if (e.IsNotSellable)
            return;
        if (IsStepDone(TutorialIndex.StoreItem) && IsStepDone(TutorialIndex.OpenBag))
            TriggerStep(TutorialIndex.RemoveItem, start: false);
        CountInSession(SessionDeed.Remove);
    }

    /// <summary>Lays the chosen item in the pick box's place.</summary>
    public void Unpack(ItemController pickBox, BoardItemData chosen)
    {
        if (!pickBox.IsOnBoard)
            return;
        var (box, position) = (pickBox.Entity.ToItemInfo(convertToSetID: false), pickBox.GetPosition());
        DestroyItem(pickBox, inventoryAdd: false, saveBoard: false);
        var item = SpawnItem(
            chosen,
            ItemEntityFactory.GetFromPickBox(chosen.ToItemInfo(), position.Index, box),
            Coordinate.empty,
            itemCreationHandler: ItemCreationHandler.GetItemCreationHandler().SetPerishableSpawnerLocation()
        );
        SetItemOnBoard(position.Index, item, saveBoard: true, nonAnimated: true, selectedBoardPosition: position);
        PlayVanishing(BoardParticleData.SetPickBoxParticle, item.Node.WorldPosition);
    }
}
