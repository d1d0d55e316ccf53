namespace RibbonRoom;

// The only way onto the board: an item is made of its record, and its Arrival says how it comes.
public partial class BoardController
{
    /// <summary>Brings an item to the cell that its record names; none, and nothing changes, when that cannot take it.</summary>
    /// <param name="from">Where the item is first seen; otherwise on its own cell.</param>
    public ItemController? Bring(ItemEntity entity, ItemOrigin arrival, Node? from = null)
    {
        var place = GetPosition(entity.BoardIndex);
        var refusal =
            place == null ? "Board Position Error"
            : arrival == ItemOrigin.Loaded ? null
            : place.Saved.Cell.IsLocked ? "Tried to generate item in locked cell: "
            : place.Item != null ? "Tried to generate item in filled cell: "
            : null;
        if (refusal != null)
        {
            LogManager.LogWarning(refusal + entity.BoardIndex);
            return null;
        }
        if (FindItemData(entity.SetID, entity.Level) is not { } data)
            return null;

        if (!(IsEventBoard && entity.IsBoxed) && ItemCollection?.IsNewItem(data.ToItemInfo()) == true)
        {
            TrySendSpecialTaskEvents(data);
            if (IsInitialized)
                ReportFirstSight(data, arrival);
        }
        var item = Make(data, entity);
        if (from != null)
            item.Node.WorldPosition = from.WorldPosition;
        Lay(item, place!, arrival);
        if (IsInitialized)
        {
            MarkWanted();
            if (IsFull())
                CountAsFull();
        }
        return item;
    }

    /// <summary>Brings an item from beside the board to any free cell, and saves; none when the board is full.</summary>
    /// <param name="from">The button or panel out of which it flies.</param>
    public ItemController? BringAnywhere(ItemEntity entity, ItemOrigin arrival, Node? from = null)
    {
        var free = FreePositions().ToList();
        if (free.Count == 0)
            return null;
        // What was sold returns to where it was, if nothing else has come there.
        var home = arrival == ItemOrigin.FromBin ? free.Find(place => place.Index == entity.BoardIndex) : null;
        entity.BoardIndex = (home ?? Rng.Pick(free)).Index;
        var item = Bring(entity, arrival, from);
        Save();
        return item;
    }

    /// <summary>Every arrival ends here, and so does every move: the item is on the place and in the record at once.</summary>
    private void Lay(ItemController item, BoardPosition place, ItemOrigin arrival)
    {
        place.Put(item);
        item.ItemRuntimeData.PreviousPosition = place.Cell.Node.WorldPosition;
        ComeToRest(item, place, arrival, Discover(item));
        TellLesson(item, arrival);
        ReportPanel(item, arrival);
    }

    private ItemController Make(BoardItemData data, ItemEntity entity)
    {
        var item = ObjectPool.Generate(BoardTags.ItemController)!.Get<ItemController>()!;
        item.Node.SetParent(BoardInsideParent, keepWorld: false);
        item.Node.Position = LocalPositionOf(entity.BoardIndex);
        item.SetScale(0);
        try
        {
            item.Initialize(this, data, entity);
        }
        catch (Exception failure)
        {
            // What this item is made from may have left the board already, so it must not be lost.
            Log.Exception(failure);
            item.InitializeStandIn(this, data, entity);
        }
        return item;
    }

    /// <returns>Whether it is the first of its kind that the player has, and worth telling her.</returns>
    private bool Discover(ItemController item)
    {
        if (ItemCollection == null)
            return false;
        var kind = item.Entity.ToItemInfo().AsDefined();
        if (item.Entity.IsOnlyJelly())
            ItemCollection.TryAddToSeenElseWhereItemList(kind);
        return !item.Entity.IsInactiveItem() && ItemCollection.TryAddToDiscoveredListCheckGemActive(kind) && IsWorthGreeting(item);
    }
}
