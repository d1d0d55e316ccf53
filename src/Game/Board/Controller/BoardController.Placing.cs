namespace RibbonRoom;

// Every item reaches the board the same way: SpawnItem makes it, SetItemOnBoard puts it on a cell and into the record.
public partial class BoardController
{
    /// <param name="from">Where the item is first seen; otherwise on its own cell.</param>
    public ItemController SpawnItem(
        BoardItemData boardItemData,
        ItemEntity itemEntity,
        Coordinate? from = null,
        ItemOrigin? origin = null,
        bool isNewlyCreated = true,
        bool onBoardInitialize = false
    )
    {
        var item = ObjectPool.Generate(TagManager.ItemController)!.Get<ItemController>()!;
        item.Node.SetParent(BoardInsideParent, keepWorld: false);
        item.Node.Position = LocalPositionOf(from ?? itemEntity.BoardIndex);
        item.SetScale(0);

        if (!(IsEventBoard && itemEntity.IsBoxed) && IsNewKind(boardItemData))
        {
            TrySendSpecialTaskEvents(boardItemData);
            if (!onBoardInitialize)
                ReportFirstSight(boardItemData, origin);
        }
        if (!onBoardInitialize && FillsTheBoard(origin))
            CountAsFull();

        try
        {
            item.Initialize(this, boardItemData, itemEntity, isNewlyCreated, onBoardInitialize);
            boardItemData.Initialize(BoardEntity, item, onBoardInitialize ? _millisecondPassed : 0, isNewlyCreated);
        }
        catch (Exception failure)
        {
            // What this item is made from may have left the board already, so it must not be lost.
            Log.Exception(failure);
            item.InitializeStandIn(this, boardItemData, itemEntity);
        }
        if (boardItemData is BoardItemPerishableSpawner)
            item.SetBarFillAmount((int)itemEntity.CurrentCapacity);
        item.ArrangeSpawnerParticle();
        return item;
    }

    /// <summary>Returns false, and changes nothing, when the cell cannot take the item.</summary>
    /// <param name="select">It becomes the selected item when it has come to rest.</param>
    public bool SetItemOnBoard(
        Coordinate boardIndex,
        ItemController item,
        Arrival arrival,
        bool select = false,
        bool saveBoard = false,
        ItemOrigin? origin = null
    )
    {
        var position = GetPosition(boardIndex);
        var refusal =
            position == null ? "Board Position Error"
            : arrival == Arrival.Loaded ? null
            : position.Cell.CellEntity.IsLocked ? "Tried to generate item in locked cell: "
            : position.Item != null ? "Tried to generate item in filled cell: "
            : null;
        if (refusal != null)
        {
            LogManager.LogWarning(refusal + boardIndex);
            return false;
        }

        if (arrival == Arrival.FromPanel)
            BlockAutoSpawners();
        position!.Item = item;
        SavedAt(boardIndex).SetItem(item.Entity);
        item.ItemRuntimeData.PreviousPosition = position.Cell.Node.WorldPosition;
        origin = Discover(item, origin);
        if (arrival != Arrival.Merged)
        {
            item.ItemRuntimeData.SpawnLock = true;
            item.ArrangeSorting(moveToFront: true);
            item.SetColliderState(false);
            BringIn(new(item, position, arrival, select ? position : null, origin));
        }
        TeachOnArrival(position, item, arrival);
        if (arrival != Arrival.Loaded)
            item.ArrangeItemTickImage();
        if (origin != null)
            ReportOrigin(item, origin);
        if (saveBoard)
            Save();
        return true;
    }

    /// <summary>Flies an item in from a button or panel to any free cell; none when the board is full.</summary>
    /// <param name="home">The cell that it prefers, if that is still free.</param>
    public ItemController? SpawnAtRandomPosition(
        ItemEntity itemEntity,
        BoardItemData boardItemData,
        Node? source = null,
        ItemOrigin? origin = null,
        Coordinate? home = null,
        bool isNewlyCreated = true
    )
    {
        var free = GetAvailableCells();
        if (free.Count == 0)
            return null;
        var index = itemEntity.BoardIndex = (free.Find(cell => cell.BoardIndex == home) ?? Rng.Pick(free)).BoardIndex;
        var item = SpawnItem(boardItemData, itemEntity, origin: origin, isNewlyCreated: isNewlyCreated);
        if (source != null)
            item.Node.WorldPosition = source.WorldPosition;
        SetItemOnBoard(index, item, Arrival.FromPanel, saveBoard: true, origin: origin);
        return item;
    }

    private bool IsNewKind(BoardItemData data) => ItemCollection?.IsNewItem(data.ToItemInfo()) == true;

    private ItemOrigin? Discover(ItemController item, ItemOrigin? origin)
    {
        if (ItemCollection == null)
            return origin;
        var kind = item.Entity.ToItemInfo().AsDefined();
        if (item.Entity.IsOnlyJelly())
            ItemCollection.TryAddToSeenElseWhereItemList(kind);
        if (item.Entity.IsInactiveItem())
            return origin;
        var collected = ItemCollection.IsInCollection(kind);
        if (!ItemCollection.TryAddToDiscoveredListCheckGemActive(kind) || !collected)
            return origin;
        origin ??= new ItemOrigin();
        origin.ItemController = item;
        origin.NewItem = true;
        return origin;
    }
}

/// <summary>How an item comes to its cell.</summary>
public enum Arrival
{
    /// <summary>It has lain there before the board was shown, whatever the cell is like.</summary>
    Loaded,

    /// <summary>It grows where it stands and can be used at once.</summary>
    AtOnce,

    /// <summary>It grows where something else has been, and can be used when it has.</summary>
    Uncovered,

    /// <summary>Out of a spawner.</summary>
    Thrown,

    /// <summary>Thrown too, but only a piece of what was cut.</summary>
    CutOff,

    /// <summary>From a button or panel beside the board.</summary>
    FromPanel,
    Moved,
    Swapped,
    Merged,
}
