namespace RibbonRoom;

/// <summary>Shows the price of a package on a button, and starts the purchase. The button must be on the same node.</summary>
public sealed class PurchaseButton : GameComponent, IEventReceiver<HomeScreenEvents.PaymentStoreConnected>
{
    private ShopPackage? _package;

    public Button Button => Node.GetComponent<Button>()!;

    /// <summary>Starts the purchase of a package that is offered outside the shop.</summary>
    public static void StartPurchase(ShopPackage package) => StartPurchase(package, "");

    /// <param name="purchaseReasonForAnalytics">The reported reason for the purchase. If empty, the current screen is reported.</param>
    public static void StartPurchase(ShopPackage package, string purchaseReasonForAnalytics) =>
        IAPController.Instance?.PurchaseProcess.StartPurchase(
            new(
                package.GetProductId(),
                IsOnHomeScreen: CurrentGame.IsHomeScreenSelected,
                PurchaseReasonForAnalytics: purchaseReasonForAnalytics
            )
        );

    /// <param name="skipAvailabilityCheck">True if the action itself checks that the store is ready.</param>
    public void SetPackage(Action<ShopPackage> onClicked, ShopPackage package, bool skipAvailabilityCheck = false)
    {
        _package = package;
        UpdatePrice();
        Button.RemoveClickListeners();
        Button.Clicked += () =>
        {
            if (skipAvailabilityCheck || IAPController.Instance?.CanPurchaseOrShowWarning(package.GetProductId(), Node) == true)
                onClicked(package);
        };
    }

    public void OnEvent(HomeScreenEvents.PaymentStoreConnected e) => UpdatePrice();

    private void UpdatePrice() => Node.GetComponentInChildren<Label>()!.Text = _package?.GetPriceText() ?? "";
}
