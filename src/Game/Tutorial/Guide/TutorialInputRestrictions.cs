namespace RibbonRoom;

using Status = ItemPointerInput.InteractionStatus;

/// <summary>Decides which items and buttons the player can use during a step.</summary>
public sealed class TutorialInputRestrictions
{
    private readonly List<Button> _disabledButtons = [];
    private bool _areItemsRestricted;

    private static IEnumerable<ItemController> Items => CurrentGame.ShownBoard!.Items;

    /// <summary>Gives the allowed items this interaction status, and disables all other items.</summary>
    public void AllowOnlyItems(Status status, params IEnumerable<ItemController?> allowedItems)
    {
        _areItemsRestricted = true;
        var allowed = allowedItems.ToHashSet();
        foreach (var item in Items)
            item.PointerInput.SetInteractionStatus(allowed.Contains(item) ? status : Status.TUTORIAL_NONCLICKABLE);
    }

    public void DisableAllItems() => AllowOnlyItems(Status.TUTORIAL_NONCLICKABLE);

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
        if (!_areItemsRestricted)
            return;
        _areItemsRestricted = false;
        // Leaves the items unchanged while a popup is open, because the popup enables them when it closes.
        var willPopupEnableItems = PopupManager.IsAnyPopupActive();
        if (willPopupEnableItems)
            return;
        foreach (var item in Items)
            item.PointerInput.SetInteractionStatus(Status.ACTIVE);
    }
}
