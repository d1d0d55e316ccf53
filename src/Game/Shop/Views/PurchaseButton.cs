namespace RibbonRoom;

/// <summary>Lies beside a button that sells a package for money, and keeps its price up to date.</summary>
public sealed class PurchaseButton : GameComponent, IEventReceiver<MetaEvents.PaymentStoreConnected>
{
    private ShopBasePackage? _package;

    public Button Button => Node.GetComponent<Button>()!;

    /// <summary>The usual action of an offer outside the shop.</summary>
    public static void StartPurchase(ShopBasePackage package) => StartPurchase(package, "");

    /// <param name="purchaseReason">Why it is bought, as reports name it; by default the screen.</param>
    public static void StartPurchase(ShopBasePackage package, string purchaseReason) =>
        IAPController.Instance?.StartPurchase(
            new(package.GetProductId(), IsOnHomeScreen: CurrentGame.IsHomeScreenSelected, PurchaseReason: purchaseReason)
        );

    /// <param name="skipStoreCheck">The action itself checks that the store is ready.</param>
    public void SetPackage(Action<ShopBasePackage> action, ShopBasePackage package, bool skipStoreCheck = false)
    {
        _package = package;
        UpdatePrice();
        Button.ClearListeners();
        Button.Clicked += () =>
        {
            if (skipStoreCheck || IAPController.Instance?.CheckPurchasableOrShowWarning(package.GetProductId(), Node) == true)
                action(package);
        };
    }

    public void OnEvent(MetaEvents.PaymentStoreConnected e) => UpdatePrice();

    private void UpdatePrice() => Node.GetComponentInChildren<Label>()!.Text = _package?.GetPriceText() ?? "";
}
