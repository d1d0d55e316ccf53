namespace RibbonRoom.Popups;

/// <summary>A popup that only shows that the game is waiting. At most one of each type is open.</summary>
public abstract class BaseLoadingPopup : BasePopup
{
    public override string GetName() => "";
}

/// <summary>The spinner shown while a server is asked.</summary>
public sealed class CircularLoadingPopup : BaseLoadingPopup
{
    private bool _enableInputOnDestroy;

    public override bool OpensAtOnce => true;

    public static void Open(bool enableInputOnDestroy)
    {
        if (!PopupManager.IsPopupActive<CircularLoadingPopup>())
            PopupManager.Open<CircularLoadingPopup>(popup => popup._enableInputOnDestroy = enableInputOnDestroy);
    }

    public static void Close() => PopupManager.Service.TryForceDismissPopups<CircularLoadingPopup>();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_enableInputOnDestroy)
            EnableInput();
    }
}

/// <summary>Shown while the store works on a purchase.</summary>
public sealed class ShopLoadingPopup : BaseLoadingPopup
{
    public static void Open()
    {
        if (!PopupManager.IsPopupActive<ShopLoadingPopup>())
            PopupManager.Open<ShopLoadingPopup>();
    }

    public static void Close() => PopupManager.Service.TryForceDismissPopups<ShopLoadingPopup>();
}
