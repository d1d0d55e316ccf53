namespace RibbonRoom.Board;

// Every item reaches the board the same way: SpawnItem makes it, SetItemOnBoard puts it on a cell and into the record.
public partial class BoardController
{
    /// <param name="spawnerCoordinate">Where the item is first seen; empty for its own cell.</param>
    /// <param name="capacity">The charge that a merged machine starts with.</param>
    /// <param name="isCapacityUpdated">Whether a spawner of an older record is given the time the player was away.</param>
    public ItemController SpawnItem(
        BoardItemData boardItemData,
        ItemEntity itemEntity,
        Coordinate spawnerCoordinate,
        bool onBoardInitialize = false,
        bool merged = false,
        bool isNewlyCreated = true,
        int capacity = 0,
        bool isCapacityUpdated = true,
        ItemCreationHandler? itemCreationHandler = null
    )
    {
        var item = ObjectPool.Generate(TagManager.ItemController)!.Get<ItemController>()!;
        item.Node.SetParent(BoardInsideParent, keepWorld: false);
        item.Node.Position = LocalPositionOf(spawnerCoordinate == Coordinate.empty ? itemEntity.BoardIndex : spawnerCoordinate);
        item.SetScale(0);

        var isNewItem = !(IsEventBoard && itemEntity.IsBoxed) && ItemCollection?.IsNewItem(boardItemData.ToItemInfo()) == true;
        if (isNewItem)
            TrySendSpecialTaskEvents(boardItemData);
        TryReportBoardItemSpawn(isNewItem, boardItemData, itemCreationHandler, onBoardInitialize);
        if (!onBoardInitialize && FillsTheBoard(itemCreationHandler))
            AddBoardSlotFullCounter();

        try
        {
            item.Initialize(this, boardItemData, itemEntity, isNewlyCreated, onBoardInitialize);
            var timeAway = isCapacityUpdated ? _millisecondPassed : 0;
            if (merged && boardItemData is BoardItemPerishableSpawner { IsTokenBased: true })
                boardItemData.Initialize(BoardEntity, item, timeAway, isNewlyCreated: true, capacity);
            else
                boardItemData.Initialize(BoardEntity, item, timeAway, isNewlyCreated);
        }
        catch (Exception failure)
        {
            // What this item is made from may have left the board already, so it must not be lost.
            Log.Exception(failure);
            item.InitializeStandIn(this, boardItemData, itemEntity);
        }
        if (boardItemData is BoardItemPerishableSpawner)
            item.SetBarFillAmount((int)itemEntity.CurrentCapacity);
        item.ArrangeSpawnerParticle(itemEntity.SpawnerState, animateClockDisappear: false);
        if (merged)
            PopUp(item, itemCreationHandler ?? ItemCreationHandler.GetItemCreationHandler(), isNewItem);
        return item;
    }

    /// <summary>Returns false, and changes nothing, when the cell cannot take the item.</summary>
    public bool SetItemOnBoard(
        Coordinate boardIndex,
        ItemController item,
        bool skipCellCheck = false,
        bool saveBoard = false,
        bool spawnAnimated = false,
        bool swapAnimated = false,
        bool panelAnimated = false,
        bool merged = false,
        bool move = false,
        BoardPosition? selectedBoardPosition = null,
        bool onInitialize = false,
        ItemCreationHandler? itemCreationHandler = null,
        bool nonAnimated = false,
        bool boosterSplit = false
    )
    {
        var position = GetPosition(boardIndex);
        var refusal =
            position == null ? "Board Position Error"
            : skipCellCheck ? null
            : position.Cell.CellEntity.IsLocked ? "Tried to generate item in locked cell: "
            : position.Item != null ? "Tried to generate item in filled cell: "
            : null;
        if (refusal != null)
        {
            LogManager.LogWarning(refusal + boardIndex);
            return false;
        }

        if (panelAnimated)
            BlockAutoSpawners();
        position!.Item = item;
        SavedAt(boardIndex).SetItem(item.Entity);
        item.ItemRuntimeData.PreviousPosition = position.Cell.Node.WorldPosition;
        var creation = Discover(item, itemCreationHandler);
        if (!merged)
        {
            item.ItemRuntimeData.SpawnLock = true;
            item.ArrangeSorting(moveToFront: true);
            item.SetColliderState(false);
            var arrival = new Arrival(item, position.Cell, selectedBoardPosition, creation);
            if (onInitialize)
                ArriveAtStart(item);
            else if (nonAnimated)
                ArriveAtOnce(arrival);
            else if (spawnAnimated)
                SpawnItemAnimation(arrival, boosterSplit);
            else if (swapAnimated)
                SwapItemAnimation(arrival);
            else if (panelAnimated)
                PanelItemAnimation(arrival);
            else
                MoveItemAnimation(arrival);
        }
        ArrangeTutorialEventsOnSetItems(position, item, merged, move);
        if (!onInitialize)
            item.ArrangeItemTickImage();
        if (creation != null)
            ReportOrigin(item, creation);
        if (saveBoard)
            Save();
        return true;
    }

    /// <summary>Flies an item in from a button or panel to any free cell; none when the board is full.</summary>
    /// <param name="home">The cell that it prefers, if that is still free.</param>
    public ItemController? SpawnAtRandomPosition(
        ItemEntity itemEntity,
        BoardItemData boardItemData,
        bool isNewlyCreated,
        Node? sourceTransform,
        bool isCapacityUpdated,
        ItemCreationHandler? itemCreationHandler,
        Coordinate? home = null
    )
    {
        var free = GetAvailableCells();
        if (free.Count == 0)
            return null;
        var index = itemEntity.BoardIndex = (free.Find(cell => cell.BoardIndex == home) ?? Rng.Pick(free)).BoardIndex;
        var item = SpawnItem(
            boardItemData,
            itemEntity,
            Coordinate.empty,
            onBoardInitialize: false,
            merged: false,
            isNewlyCreated,
            0,
            isCapacityUpdated,
            itemCreationHandler
        );
        if (sourceTransform != null)
            item.Node.WorldPosition = sourceTransform.WorldPosition;
        SetItemOnBoard(index, item, saveBoard: true, panelAnimated: true, itemCreationHandler: itemCreationHandler);
        return item;
    }

    private ItemCreationHandler? Discover(ItemController item, ItemCreationHandler? creation)
    {
        if (ItemCollection == null)
            return creation;
        var kind = item.Entity.ToItemInfo(convertToSetID: true);
        if (item.Entity.IsOnlyJelly())
            ItemCollection.TryAddToSeenElseWhereItemList(kind);
        if (item.Entity.IsInactiveItem())
            return creation;
        var collected = ItemCollection.IsInCollection(kind);
        if (!ItemCollection.TryAddToDiscoveredListCheckGemActive(kind) || !collected)
            return creation;
        creation ??= ItemCreationHandler.GetItemCreationHandler();
        creation.ItemController = item;
        creation.NewItem = true;
        return creation;
    }

    private void PopUp(ItemController item, ItemCreationHandler creation, bool isNewItem) => PopUp(item, () =>
        {
            EventBus<BoardEvent.MergeCompleted>.Raise(new(item));
            (creation.ItemController, creation.TutorialIndex, creation.NewItem) = (item, ActiveIndex, isNewItem);
            TryCreateNewItemFloatOnSetAnimation(creation);
        });
}
