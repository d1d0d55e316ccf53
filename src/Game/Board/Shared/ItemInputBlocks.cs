namespace RibbonRoom;

/// <summary>What the player can do with an item. Each value includes the ones before it.</summary>
public enum AllowedItemInput
{
    Nothing,

    /// <summary>A tap selects the item, or uses a booster on it.</summary>
    Select,

    /// <summary>A tap on the selected item uses it. For example, a spawner gives a new item.</summary>
    Use,

    Drag,
}

/// <summary>
/// Decides what the player can do with the items of one board. Popups, tutorial steps and boosters each have a block of their own. An item
/// only allows what no block forbids.
/// </summary>
public sealed class ItemInputBlocks
{
    private readonly List<ItemInputBlock> _blocks = [];

    public AllowedItemInput GetAllowedInput(ItemControllerBase item)
    {
        var allowed = AllowedItemInput.Drag;
        foreach (var block in _blocks)
            if (block.IsOwnerAlive() && block.GetAllowedInput(item) is var allowedByBlock && allowedByBlock < allowed)
                allowed = allowedByBlock;
        return allowed;
    }

    /// <summary>Restricts the input of the board's items until the returned block is disposed.</summary>
    /// <param name="owner">The component that needs the block. When it is destroyed, the block ends.</param>
    /// <param name="getAllowedInput">Also called for items that appear during the block.</param>
    public IDisposable Block(Component owner, Func<ItemControllerBase, AllowedItemInput> getAllowedInput) =>
        AddBlock(() => owner.IsAlive(), getAllowedInput);

    /// <summary>Stores the block in a field, and ends the block that the field contained before.</summary>
    public void Block(ref IDisposable? storedBlock, Component owner, Func<ItemControllerBase, AllowedItemInput> getAllowedInput)
    {
        // Dropping the item may open a popup, which then stores another block in the same field.
        DropDraggedItemIfBlocked(getAllowedInput);
        storedBlock?.Dispose();
        storedBlock = Block(owner, getAllowedInput);
    }

    /// <summary>Forbids all input of one item until the returned block is disposed or the item leaves the board.</summary>
    public IDisposable BlockItem(ItemControllerBase item)
    {
        var data = item.ItemRuntimeData;
        return AddBlock(() => item.IsStillSameItem(data), other => other == item ? AllowedItemInput.Nothing : AllowedItemInput.Drag);
    }

    private ItemInputBlock AddBlock(Func<bool> isOwnerAlive, Func<ItemControllerBase, AllowedItemInput> getAllowedInput)
    {
        _blocks.RemoveAll(static block => !block.IsOwnerAlive());
        DropDraggedItemIfBlocked(getAllowedInput);
        ItemInputBlock block = new(_blocks, isOwnerAlive, getAllowedInput);
        _blocks.Add(block);
        return block;
    }

    /// <summary>A dragged item must be dropped before it is blocked. Otherwise, it would stay where it was dragged.</summary>
    private void DropDraggedItemIfBlocked(Func<ItemControllerBase, AllowedItemInput> getAllowedInput) =>
        ActiveDragTracker.EndActiveDragIf(item => item.Board.ItemInputBlocks == this && getAllowedInput(item) != AllowedItemInput.Drag);

    private sealed class ItemInputBlock(
        List<ItemInputBlock> activeBlocks,
        Func<bool> isOwnerAlive,
        Func<ItemControllerBase, AllowedItemInput> getAllowedInput
    ) : IDisposable
    {
        public bool IsOwnerAlive() => isOwnerAlive();

        public AllowedItemInput GetAllowedInput(ItemControllerBase item) => getAllowedInput(item);

        public void Dispose() => activeBlocks.Remove(this);
    }
}
