namespace RibbonRoom;

/// <summary>Decides which items and buttons the player can use during a step.</summary>
public sealed class TutorialInputRestrictions
{
    private readonly List<Button> _disabledButtons = [];
    private IDisposable? _itemBlock;

    /// <summary>Allows this input for the given items, and disables all other items.</summary>
    public void AllowOnlyItems(AllowedItemInput input, params IEnumerable<ItemController?> allowedItems)
    {
        var allowed = allowedItems.ToHashSet<ItemControllerBase?>();
        var board = CurrentGame.ShownBoard!;
        board.ItemInputBlocks.Block(ref _itemBlock, board, item => allowed.Contains(item) ? input : AllowedItemInput.Nothing);
    }

    public void DisableAllItems() => AllowOnlyItems(AllowedItemInput.Nothing);

    /// <summary>Disables the buttons in these nodes. The buttons look the same, and items can still be dropped on them.</summary>
    public void DisableButtons(params IEnumerable<Node> parents)
    {
        foreach (var button in parents.SelectMany(node => node.GetComponentsInChildren<Button>()).Where(button => button.Enabled))
        {
            button.Enabled = false;
            _disabledButtons.Add(button);
        }
    }

    public void EnableItemsAndButtons()
    {
        foreach (var button in _disabledButtons.Where(button => button.IsAlive()))
            button.Enabled = true;
        _disabledButtons.Clear();
        _itemBlock?.Dispose();
    }
}
