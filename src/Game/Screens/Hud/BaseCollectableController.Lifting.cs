namespace RibbonRoom;

public abstract partial class BaseCollectableController
{
    public const string AVATAR_BUTTON_KEY = "AvatarButton";
    public const string ENERGY_BACKGROUND_KEY = "EnergyBackground";
    public const string COIN_BACKGROUND_KEY = "CoinBackground";
    public const string GEM_BACKGROUND_KEY = "GemBackground";
    public const string SHOP_BUTTON_KEY = "ShopButton";

    private readonly Dictionary<string, List<SortingData>> _sortingStacks = [];

    /// <summary>What is still up while the popup that lifted it fades, with its own place: it would go out and light up again.</summary>
    private readonly Dictionary<string, SortingData> _landing = [];

    /// <summary>The bar of the screen that is showing.</summary>
    public static BaseCollectableController? OnScreen =>
        !CurrentGame.IsBoardShown
            ? SceneController.Instance?.MetaContextService?.HomeUIController.MetaCollectableController
            : SceneController.Instance?.GameplayScaledCanvasView.UserInfoController.ActiveCollectableController;

    /// <summary>The shop and the album show the whole bar, but only to be read.</summary>
    public static bool IsLiftedForBrowsing => PopupManager.IsPopupActive<ShopPopup>() || PopupManager.IsPopupActive<ItemCollectionPopup>();

    public void SetSortingLayerForSpecificElements(int baseSortingOrder, string[] keys)
    {
        foreach (var key in keys)
        {
            if (GetElement(key) is not { } element)
                continue;
            if (!_sortingStacks.TryGetValue(key, out var saved))
                _sortingStacks[key] = saved = [];
            saved.Add(_landing.Remove(key, out var ownPlace) ? ownPlace : SortingLayerManager.GetSortingData(element));
            // Counted from the element's place before the outermost lift, so that nested lifts don't add up.
            SortingLayerManager.SetObjectSortingData(element, SortingLayer.Popup.ToString(), baseSortingOrder + saved[0].Order);
        }
    }

    public void SetDefaultSortingLayerForSpecificElements(string[] keys)
    {
        foreach (var key in keys)
        {
            if (_sortingStacks.GetValueOrDefault(key) is not [.., var newest] saved)
                continue;
            saved.RemoveAt(saved.Count - 1);
            if (saved.Count > 0)
            {
                SortingLayerManager.SetObjectSortingData(GetElement(key)!, newest);
                continue;
            }

            _landing[key] = newest;
            // Where nothing is seen to fade, what stays up would light up.
            if (ServiceLocator.Instance.Find<PopupScreenParent>()?.IsLeavingUnseen == true)
                Land(key);
            else
                Tween.After(PopupCloseAnimation.Seconds, () => Land(key), Node);
        }
    }

    private void Land(string key)
    {
        if (_landing.Remove(key, out var ownPlace))
            SortingLayerManager.SetObjectSortingData(GetElement(key)!, ownPlace);
    }

    private Node? GetElement(string key) =>
        key switch
        {
            AVATAR_BUTTON_KEY => AvatarButtonController?.Node,
            ENERGY_BACKGROUND_KEY => EnergyPanelBackground,
            COIN_BACKGROUND_KEY => CoinBackground,
            GEM_BACKGROUND_KEY => GemBackground,
            SHOP_BUTTON_KEY => ShopButton.Node,
            _ => null,
        };
}
