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
        CountInSession(SessionDeed.PutInBag);
        FinishStep(TutorialIndex.StoreItem);
        ReportAction(Movable.BoardActionType.Drag, e.Item.Entity.BoardIndex, ANALYTIC_EVENT_INVENTORY_NAME, e.ItemData);
        ReleaseAutoSpawners();
        DestroyItem(e.Item, saveBoard: true, isStored: true);
    }

    public void OnEvent(BoardEvent.RemoveFromInventory e)
    {
        if (!e.IsDone)
            return;
        SpawnAtRandomPosition(
            e.ItemEntity,
            e.ItemData,
            GameplayScaledCanvasView?.InventoryButton.Node,
            ItemOrigin.Of<InventoryLocation>(),
            isNewlyCreated: false
        );
    }

    public void OnEvent(BoardEvent.UndoItemSell e) =>
        SpawnAtRandomPosition(
            e.ItemEntity,
            e.ItemData,
            SellButtonController?.Node,
            ItemOrigin.Of<TrashLocation>(),
            home: e.ItemEntity.BoardIndex,
            isNewlyCreated: false
        );

    public void OnEvent(BoardEvent.RemoveFromRewardUI e) =>
        SpawnAtRandomPosition(
            e.ItemEntity,
            e.ItemData,
            BoardScrollableAreaController?.RewardsController?.RewardImage.Node,
            ItemOrigin.Of<RewardsAreaLocation>()
        );

    public void OnEvent(BoardEvent.RemoveItemViaSellComplete e)
    {
        if (IsStepDone(TutorialIndex.StoreItem) && IsStepDone(TutorialIndex.OpenBag))
            FinishStep(TutorialIndex.RemoveItem);
        CountInSession(SessionDeed.Remove);
    }

    /// <summary>Lays the chosen item in the pick box's place.</summary>
    public void Unpack(ItemController pickBox, BoardItemData chosen)
    {
        if (!pickBox.IsOnBoard)
            return;
        var (box, position) = (pickBox.Entity.ToItemInfo(), pickBox.GetPosition());
        DestroyItem(pickBox);
        var item = SpawnItem(
            chosen,
            ItemEntityFactory.GetFromPickBox(chosen.ToItemInfo(), position.Index, box),
            origin: ItemOrigin.Of<PerishableSpawnerLocation>()
        );
        SetItemOnBoard(position.Index, item, Arrival.AtOnce, select: true, saveBoard: true);
        PlayVanishing(BoardParticleData.SetPickBoxParticle, item.Node.WorldPosition);
    }
}
