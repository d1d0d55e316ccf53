namespace RibbonRoom;

using Status = DraggableItem.InteractionStatus;

// Of what is raised, a step may still forbid a part: items that are only shown, buttons that are only looked at.
public sealed partial class TutorialController
{
    private readonly List<Button> _activeNonclickableButtons = [];
    private bool _limitsItems;

    /// <summary>Gives these items that status, and makes all others untouchable.</summary>
    public void ArrangeClickableStatus(Status status, params IEnumerable<ItemController?> items)
    {
        _limitsItems = true;
        var allowed = items.ToHashSet();
        foreach (var item in BoardController.Items)
            item.Movable.SetInteractionStatus(allowed.Contains(item) ? status : Status.TUTORIAL_NONCLICKABLE);
    }

    public void MakeBoardItemsNonClickable() => ArrangeClickableStatus(Status.TUTORIAL_NONCLICKABLE);

    /// <summary>The buttons keep their look, and still take an item that is dropped on them.</summary>
    public void MakeButtonsNonClickable(params IEnumerable<Node> objects)
    {
        foreach (var button in objects.SelectMany(node => node.GetAllInChildren<Button>()).Where(button => button.Enabled))
        {
            button.Enabled = false;
            _activeNonclickableButtons.Add(button);
        }
    }

    private void ResetClickableStatus()
    {
        foreach (var button in _activeNonclickableButtons.Where(button => button.IsAlive()))
            button.Enabled = true;
        _activeNonclickableButtons.Clear();
        if (!_limitsItems)
            return;
        _limitsItems = false;
        // An open popup has set the items' status itself, and gives them back when it closes.
        if (PopupManager.IsAnyPopupActive())
            return;
        foreach (var item in BoardController.Items)
            item.Movable.SetInteractionStatus(Status.ACTIVE);
    }
}
