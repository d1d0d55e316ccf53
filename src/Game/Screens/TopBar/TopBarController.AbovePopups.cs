namespace RibbonRoom;

public abstract partial class TopBarController
{
    public const string AVATAR_BUTTON_KEY = "AvatarButton";
    public const string ENERGY_BACKGROUND_KEY = "EnergyBackground";
    public const string COIN_BACKGROUND_KEY = "CoinPanel";
    public const string GEM_BACKGROUND_KEY = "GemPanel";
    public const string SHOP_BUTTON_KEY = "ShopButton";

    private readonly Dictionary<string, List<SortingData>> _sortingHistoryByElement = [];

    /// <summary>What is still up while the popup that lifted it fades, with its own place: it would go out and light up again.</summary>
    private readonly Dictionary<string, SortingData> _sortingToRestoreByElement = [];

    /// <summary>The bar of the screen that is showing.</summary>
    public static TopBarController? CurrentTopBar =>
        !CurrentGame.IsBoardShown
            ? SceneController.Instance?.HomeScreenService?.HomeUIController.TopBar
            : SceneController.Instance?.BoardScreenView.TopBarSelector.ActiveTopBar;

    /// <summary>The shop and the album show the whole bar, but only to be read.</summary>
    public static bool IsReadOnly => PopupManager.IsPopupActive<ShopPopup>() || PopupManager.IsPopupActive<ItemCollectionPopup>();

    public void RaiseElementsAbovePopup(int baseSortingOrder, string[] elementKeys)
    {
        foreach (var key in elementKeys)
        {
            var element = FindElement(key);
            if (element is null)
                continue;
            if (!_sortingHistoryByElement.TryGetValue(key, out var history))
            {
                history = [];
                _sortingHistoryByElement[key] = history;
            }
            var isStillRaised = _sortingToRestoreByElement.Remove(key, out var sortingToRestore);
            history.Add(isStillRaised ? sortingToRestore! : SortingLayerManager.GetSortingData(element));
            // Counted from the element's place before the outermost lift, so that nested lifts don't add up.
            SortingLayerManager.SetSortingData(element, SortingLayer.Popup.ToString(), baseSortingOrder + history[0].SortingOrder);
        }
    }

    public void LowerElements(string[] elementKeys)
    {
        foreach (var key in elementKeys)
        {
            var history = _sortingHistoryByElement.GetValueOrDefault(key);
            if (history is not { Count: > 0 })
                continue;
            var previousSorting = history[^1];
            history.RemoveAt(history.Count - 1);
            if (history.Count > 0)
            {
                SortingLayerManager.SetSortingData(FindElement(key)!, previousSorting);
                continue;
            }
            _sortingToRestoreByElement[key] = previousSorting;
            // Where nothing is seen to fade, what stays up would light up.
            if (ServiceLocator.Instance.Find<PopupScreens>()?.IsClosingWithoutAnimation == true)
                RestoreElementSorting(key);
            else
                Tween.CallAfter(PopupCloseAnimation.DurationSeconds, () => RestoreElementSorting(key), Node);
        }
    }

    private void RestoreElementSorting(string elementKey)
    {
        var isStillRaised = _sortingToRestoreByElement.Remove(elementKey, out var sorting);
        if (isStillRaised)
            SortingLayerManager.SetSortingData(FindElement(elementKey)!, sorting!);
    }

    private Node? FindElement(string elementKey) =>
        elementKey switch
        {
            AVATAR_BUTTON_KEY => PlayerAvatar?.Node,
            ENERGY_BACKGROUND_KEY => EnergyPanel,
            COIN_BACKGROUND_KEY => CoinPanel,
            GEM_BACKGROUND_KEY => GemPanel,
            SHOP_BUTTON_KEY => ShopButton.Node,
            _ => null,
        };
}
