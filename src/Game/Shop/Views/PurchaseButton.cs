namespace RibbonRoom;

/// <summary>Lies beside a button that sells a package for money, and keeps its price up to date.</summary>
public sealed class PurchaseButton : BaseSubscriber, IEventReceiver<MetaEvent.ShopConnectionInitialized>
{
    private ShopBasePackage? _package;

    public Button Button => Node.Get<Button>()!;

    /// <summary>The usual action of an offer outside the shop.</summary>
    public static void Buy(ShopBasePackage package) => Buy(package, "");

    /// <param name="trigger">Why it is bought, as reports name it; by default the screen.</param>
    public static void Buy(ShopBasePackage package, string trigger) =>
        IAPController.Instance?.Buy(new(package.GetPlatformBasedPackageID(), IsMeta: CurrentGame.IsHomeChosen, Trigger: trigger));

    /// <param name="specialCheck">The action itself checks that the store is ready.</param>
    public void SetButtonAction(Action<ShopBasePackage> action, ShopBasePackage package, bool specialCheck = false)
    {
        _package = package;
        ShowPrice();
        Button.ClearListeners();
        Button.Clicked += () =>
        {
            if (specialCheck || IAPController.Instance?.IsPurchasableThrowWarning(package.GetPlatformBasedPackageID(), Node) == true)
                action(package);
        };
    }

    public void OnEvent(MetaEvent.ShopConnectionInitialized e) => ShowPrice();

    private void ShowPrice() => Node.GetInChildren<Label>()!.Text = _package?.GetPurchasePrice() ?? "";
}
