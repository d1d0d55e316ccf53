namespace RibbonRoom;

using Status = DraggableItem.InteractionStatus;

// Of what is raised, a step may still forbid a part: items that are only shown, buttons that are only looked at.
public sealed partial class TutorialController
{
    private readonly List<Button> _disabledButtons = [];
    private bool _isItemInputRestricted;

    /// <summary>Gives these items that status, and makes all others untouchable.</summary>
    public void RestrictInputToItems(Status status, params IEnumerable<ItemController?> allowedItems)
    {
        _isItemInputRestricted = true;
        var allowed = allowedItems.ToHashSet();
        foreach (var item in BoardController.Items)
            item.DraggableItem.SetInteractionStatus(allowed.Contains(item) ? status : Status.TUTORIAL_NONCLICKABLE);
    }

    public void DisableAllItems() => RestrictInputToItems(Status.TUTORIAL_NONCLICKABLE);

    /// <summary>The buttons keep their look, and still take an item that is dropped on them.</summary>
    public void DisableButtons(params IEnumerable<Node> parents)
    {
        foreach (var button in parents.SelectMany(node => node.GetComponentsInChildren<Button>()).Where(button => button.Enabled))
        {
            button.Enabled = false;
            _disabledButtons.Add(button);
        }
    }

    private void EnableItemsAndButtons()
    {
        foreach (var button in _disabledButtons.Where(button => button.IsAlive()))
            button.Enabled = true;
        _disabledButtons.Clear();
        if (!_isItemInputRestricted)
            return;
        _isItemInputRestricted = false;
        // An open popup has set the items' status itself, and gives them back when it closes.
        if (PopupManager.IsAnyPopupActive())
            return;
        foreach (var item in BoardController.Items)
            item.DraggableItem.SetInteractionStatus(Status.ACTIVE);
    }
}
