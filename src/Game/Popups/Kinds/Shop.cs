/*
 * Opens the shop, its offers and the popups that answer a purchase. The ways into the shop
 * describe themselves in a ShopVisit and meet in ShowShop, which asks that no shop is open. The
 * purchase answers first remove the shop's loading popup. The special offers end in the factory's
 * ShowSpecialOffer, and the router turns a shortage of gems into a shop visit.
 */
namespace VevazAzovaz.Popups;

// The shop, its offers, and the answers to a purchase.
public static partial class PopupManager
{
    private static IAPPackagesConfig Catalogue => IAPController.GetIAPConfig();

    public static void ShowShopClick(bool isShopClick) => ShowShop(new(true, isShopClick));

    /// <summary>
    /// A negative amount becomes 0: -5 gives 0, while 30 stays 30.
    /// </summary>
    public static void ShowShopInEfficientGem(int gemAmountRequired, bool isInventory) =>
        ShowShop(new(false, GemAmountRequired: Math.Max(0, gemAmountRequired), IsInventory: isInventory));

    /// <summary>For a player who came from there and has not bought what she was shown.</summary>
    public static void ShowShopAgain() => ShowShop(new(false, IsShopIconClick: true, IsReturn: true));

    public static void ShowShopHotSales() => ShowShop(new(true, ScrollToHotSales: true));

    /// <param name="paid">What the record has gained.</param>
    public static void ShowPurchaseSuccess(ShopBasePackage package, PackageContents paid, OrderSlip slip)
    {
        // The loading popup goes first, so that it does not stay up with the result.
        DismissShopLoadingPopup();
        ShowNow(() => Factory.Show<PurchaseCompletePopup>(true, popup => popup.Initialize(package, paid, slip)));
    }

    public static void ShowPurchaseFail(PurchaseFailureReason reason, string purchasePackageID)
    {
        DismissShopLoadingPopup();
        ShowNow(() => Factory.Show<PurchaseFailPopup>(true, popup => popup.Initialize(reason, purchasePackageID)));
    }

    /// <summary>The money has been taken, and the goods cannot be handed over yet.</summary>
    public static void ShowPurchaseWaits(string productID)
    {
        DismissShopLoadingPopup();
        // The same popup class as a failed purchase, but through the Initialize overload that
        // takes only the product and no reason.
        ShowNow(() => Factory.Show<PurchaseFailPopup>(false, popup => popup.Initialize(productID)));
    }

    public static void ShowOutOfEnergyPackPopup()
    {
        // Without such a package in the catalogue nothing is shown.
        if (Catalogue.GetOutOfEnergyPackage() is { } package)
            ShowNow(() => Factory.Show<OutOfEnergyPackPopup>(false, popup => popup.Initialize(package)));
    }

    /// <summary>Offers more slots, once a run for each kind of board, while the bag can take them.</summary>
    public static bool TryShowInventoryOffer(bool followsShop)
    {
        var master = MasterController.Instance;
        // The first test that holds ends the check, so the size is only worked out once board and
        // package are known. The enlarged bag may fill the cells exactly: with 25 cells, 20 slots
        // plus 5 pass, but 21 plus 5 make 26 and are refused.
        if (
            !IAPController.TakesPayments
            || Board is not { } board
            || master.IsInventoryOfferShown(board.IsEventBoard)
            || Catalogue.GetInventorySlotPackage() is not { } package
            || board.GetInventoryEntity().InventorySize + package.FetchedSlotCount > board.BoardData.InventoryCellCount
        )
        {
            return false;
        }

        // Kept separately for event boards and the main board. It is set when the offer is
        // requested, not when it is bought, so a later call for the same kind of board returns
        // false.
        master.SetInventoryOfferShown(board.IsEventBoard);
        // After the shop the offer carries no trigger of its own; otherwise the inventory is named
        // as the cause.
        string trigger = followsShop ? "" : FirebaseEvent.TriggerPrefix.Inventory.Value;
        ShowNow(() => Factory.ShowSpecialOffer(package, false, followsShop, true, trigger));
        return true;
    }

    /// <summary>
    /// Counts as a user click even when it follows the shop. The caller brings the package, so
    /// neither payments nor the catalogue are checked here.
    /// </summary>
    public static void ShowNoAdsSpecialOffer(ShopBaseSpecialOffer package, bool followsShop) =>
        ShowNow(() => Factory.ShowSpecialOffer(package, true, followsShop, false));

    public static void ShowNoAdsSpecialOfferClick(ShopBaseSpecialOffer package) => ShowNoAdsSpecialOffer(package, false);

    /// <summary>The end of the ads, offered by itself to who has just met one.</summary>
    public static void ShowNoAdsSpecialOfferAfterInterstitial()
    {
        // Both are needed: payments must be possible and the catalogue must hold the bundle.
        if (!IAPController.TakesPayments || Catalogue.GetNoAdsBundlePackage() is not { } package)
            return;
        string trigger = FirebaseEvent.TriggerPrefix.Interstitial.Value;
        ShowNow(() => Factory.ShowSpecialOffer(package, false, false, false, trigger));
    }

    /// <summary>
    /// The visit's own flag decides whether the opening counts as a user click. With a shop already
    /// open the condition fails, so its visit is not replaced.
    /// </summary>
    private static void ShowShop(ShopVisit visit) =>
        ShowNow(
            () => Factory.Show<ShopPopup>(visit.IsUserClick, popup => popup.Initialize(visit), options: new() { PlayShopOpenSound = true }),
            () => !IsPopupActive<ShopPopup>()
        );
}

public sealed partial class PopupFactory
{
    /// <summary>
    /// Of the callers here, only the inventory offer passes disableAuto as true.
    /// </summary>
    public void ShowSpecialOffer(ShopBaseSpecialOffer package, bool isUserClick, bool followsShop, bool disableAuto, string trigger = "") =>
        Show<SpecialOfferBundlePopup>(isUserClick, popup => popup.Initialize(package, followsShop, disableAuto, trigger));
}

public sealed partial class PopupManagerRouter : IEventReceiver<PurchaseEvent.InsufficientGemOpenShopPopup>
{
    public void OnEvent(PurchaseEvent.InsufficientGemOpenShopPopup e) =>
        PopupManager.ShowShopInEfficientGem(e.GemAmountRequired, e.IsInventory);
}
