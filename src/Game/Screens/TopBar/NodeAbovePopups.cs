namespace RibbonRoom;

/// <summary>Shows a node above the popups that need it, and returns it to its own layer after the last of them has faded out.</summary>
public sealed class NodeAbovePopups(Node node)
{
    /// <summary>The sorting of the node before each popup that it is shown above.</summary>
    private readonly Stack<SortingLayerAndOrder> _sortingsBeforePopups = [];

    /// <summary>The node's own sorting while the last popup is fading out.</summary>
    private SortingLayerAndOrder? _sortingAfterFade;

    public void RaiseAbovePopup(int popupSortingOrder)
    {
        _sortingsBeforePopups.Push(_sortingAfterFade ?? SortingLayerManager.GetLayerAndOrder(node));
        _sortingAfterFade = null;
        // The popup's order is added to the node's original order. Otherwise the node would rise further with each popup that opens above
        // another.
        var originalOrder = _sortingsBeforePopups.Last().SortingOrder;
        SortingLayerManager.SetLayerAndOrder(node, SortingLayer.Popup, popupSortingOrder + originalOrder);
    }

    public void LowerBehindPopup()
    {
        if (!_sortingsBeforePopups.TryPop(out var previousSorting))
            return;
        var isAboveAnotherPopup = _sortingsBeforePopups.Count > 0;
        if (isAboveAnotherPopup)
        {
            SortingLayerManager.SetLayerAndOrder(node, previousSorting);
            return;
        }

        _sortingAfterFade = previousSorting;
        // If the popup closes without an animation, the node returns to its own layer immediately. Otherwise it would look too bright above
        // the dark background.
        if (PopupManager.FindPopupContainers() is { IsPopupClosingWithoutAnimation: true })
            RestoreOwnSorting();
        else
            Tween.CallAfter(PopupCloseAnimation.DurationSeconds, RestoreOwnSorting, node);
    }

    private void RestoreOwnSorting()
    {
        if (_sortingAfterFade is { } sorting)
            SortingLayerManager.SetLayerAndOrder(node, sorting);
        _sortingAfterFade = null;
    }
}
