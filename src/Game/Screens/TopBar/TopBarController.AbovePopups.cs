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

    public void RaiseElementsAbovePopup(int baseSortingOrder, string[] elementKeys)
    {
        foreach (var key in elementKeys)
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
            SortingLayerManager.SetLayerAndOrder(element, SortingLayer.Popup.ToString(), raisedSortingOrder);
        }
    }

    public void LowerElementsBehindPopup(string[] elementKeys)
    {
        foreach (var key in elementKeys)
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

    private List<SortingLayerAndOrder> GetOrAddSortingLayersBeforePopups(string elementKey)
    {
        if (!_sortingLayersBeforePopupsByElementName.TryGetValue(elementKey, out var sortingsBeforePopups))
        {
            sortingsBeforePopups = [];
            _sortingLayersBeforePopupsByElementName[elementKey] = sortingsBeforePopups;
        }
        return sortingsBeforePopups;
    }

    private void RestoreLayerWhenPopupIsGone(string elementKey, SortingLayerAndOrder originalSorting)
    {
        _sortingLayerToRestoreAfterFadeByElementName[elementKey] = originalSorting;
        // If the popup closes without an animation, the element returns to its own layer immediately. Otherwise it would look too bright
        // above the dark background.
        if (ServiceLocator.Instance.Find<PopupContainers>()?.IsPopupClosingWithoutAnimation == true)
            RestoreElementLayer(elementKey);
        else
            Tween.CallAfter(PopupCloseAnimation.DurationSeconds, () => RestoreElementLayer(elementKey), Node);
    }

    private void RestoreElementLayer(string elementKey)
    {
        var isStillRaised = _sortingLayerToRestoreAfterFadeByElementName.Remove(elementKey, out var sorting);
        if (isStillRaised)
            SortingLayerManager.SetLayerAndOrder(FindElement(elementKey)!, sorting!);
    }

    private Node? FindElement(string elementKey) =>
        elementKey switch
        {
            AvatarButtonName => PlayerAvatar?.Node,
            EnergyPanelName => EnergyPanel,
            CoinPanelName => CoinPanel,
            GemPanelName => GemPanel,
            ShopButtonName => ShopButton.Node,
            _ => null,
        };
}
