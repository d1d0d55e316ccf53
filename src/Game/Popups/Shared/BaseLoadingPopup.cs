namespace VevazAzovaz.Popups;

/// <summary>A popup that only shows that the game is waiting. At most one of each type is open.</summary>
public abstract class BaseLoadingPopup : BasePopup
{
    public enum LoadingPopupType
    {
        Circular,
        Shop,
    }

    public abstract LoadingPopupType LoadingType { get; }

    public override string GetName() => "";
}

/// <summary>The spinner shown while a server is asked.</summary>
public sealed class CircularLoadingPopup : BaseLoadingPopup
{
    private bool _enableInputOnDestroy;

    public override LoadingPopupType LoadingType => LoadingPopupType.Circular;

    public void Initialize(bool enableInputOnDestroy) => _enableInputOnDestroy = enableInputOnDestroy;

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
    public override LoadingPopupType LoadingType => LoadingPopupType.Shop;
}
