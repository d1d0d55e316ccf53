namespace RibbonRoom;

public abstract partial class TopBarController
{
    public const string AvatarButtonName = "AvatarButton";
    public const string EnergyPanelName = "EnergyBackground";
    public const string CoinPanelName = "CoinPanel";
    public const string GemPanelName = "GemPanel";
    public const string ShopButtonName = "ShopButton";

    private readonly Dictionary<string, List<SortingLayerAndOrder>> _sortingLayersBeforePopupsByElementName = [];

    /// <summary>
    /// The original sorting layers of top bar elements that were shown above a popup. They are restored after the popup has faded out.
    /// </summary>
    private readonly Dictionary<string, SortingLayerAndOrder> _sortingLayerToRestoreAfterFadeByElementName = [];

    public static TopBarController? CurrentTopBar =>
        !CurrentGame.IsBoardShown
            ? BoardSceneController.Instance?.HomeScreenService?.HomeUIController.TopBar
            : BoardSceneController.Instance?.BoardScreenView.TopBarProvider.ActiveTopBar;

    /// <summary>True while the shop or the item collection is open. They show the top bar, but its buttons do nothing there.</summary>
    public static bool AreTopBarButtonsDisabled =>
        PopupManager.IsPopupActive<ShopPopup>() || PopupManager.IsPopupActive<ItemCollectionPopup>();

    public void RaiseElementsAbovePopup(int baseSortingOrder, string[] elementNames)
    {
        foreach (var key in elementNames)
        {
            var element = FindElement(key);
            if (element is null)
                continue;
            var sortingsBeforePopups = GetOrAddSortingLayersBeforePopups(key);
            var isStillRaisedForClosedPopup = _sortingLayerToRestoreAfterFadeByElementName.Remove(key, out var originalSorting);
            sortingsBeforePopups.Add(isStillRaisedForClosedPopup ? originalSorting! : SortingLayerManager.GetLayerAndOrder(element));
            var sortingBeforeFirstPopup = sortingsBeforePopups[0];
            // The popup's order is added to the element's original order. Otherwise the element would rise further with each popup that
            // opens above another.
            var raisedSortingOrder = baseSortingOrder + sortingBeforeFirstPopup.SortingOrder;
            SortingLayerManager.SetLayerAndOrder(element, SortingLayer.Popup, raisedSortingOrder);
        }
    }

    public void LowerElementsBehindPopup(string[] elementNames)
    {
        foreach (var key in elementNames)
        {
            var sortingsBeforePopups = _sortingLayersBeforePopupsByElementName.GetValueOrDefault(key);
            if (sortingsBeforePopups is not { Count: > 0 })
                continue;
            var previousSorting = sortingsBeforePopups[^1];
            sortingsBeforePopups.RemoveAt(sortingsBeforePopups.Count - 1);
            var isAboveAnotherPopup = sortingsBeforePopups.Count > 0;
            if (isAboveAnotherPopup)
                SortingLayerManager.SetLayerAndOrder(FindElement(key)!, previousSorting);
            else
                RestoreLayerWhenPopupIsGone(key, previousSorting);
        }
    }

    private List<SortingLayerAndOrder> GetOrAddSortingLayersBeforePopups(string elementName)
    {
        if (!_sortingLayersBeforePopupsByElementName.TryGetValue(elementName, out var sortingsBeforePopups))
        {
            sortingsBeforePopups = [];
            _sortingLayersBeforePopupsByElementName[elementName] = sortingsBeforePopups;
        }
        return sortingsBeforePopups;
    }

    private void RestoreLayerWhenPopupIsGone(string elementName, SortingLayerAndOrder originalSorting)
    {
        _sortingLayerToRestoreAfterFadeByElementName[elementName] = originalSorting;
        // If the popup closes without an animation, the element returns to its own layer immediately. Otherwise it would look too bright
        // above the dark background.
        if (PopupManager.FindPopupContainers() is { IsPopupClosingWithoutAnimation: true })
            RestoreElementLayer(elementName);
        else
            Tween.CallAfter(PopupCloseAnimation.DurationSeconds, () => RestoreElementLayer(elementName), Node);
    }

    private void RestoreElementLayer(string elementName)
    {
        var isStillRaised = _sortingLayerToRestoreAfterFadeByElementName.Remove(elementName, out var sorting);
        if (isStillRaised)
            SortingLayerManager.SetLayerAndOrder(FindElement(elementName)!, sorting!);
    }

    private Node? FindElement(string elementName) =>
        elementName switch
        {
            AvatarButtonName => PlayerAvatar?.Node,
            EnergyPanelName => EnergyPanel,
            CoinPanelName => CoinPanel,
            GemPanelName => GemPanel,
            ShopButtonName => ShopButton.Node,
            _ => null,
        };
}
