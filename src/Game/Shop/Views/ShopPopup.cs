/*
 * Opens the shop for a given reason and lets that reason steer what follows: the title, the
 * section scrolled to, the analytics text and the offer shown after closing. Open passes the
 * reason to Initialize, which prepares the views and builds the pages; OnOpened scrolls once the
 * opening has finished. A click on close first closes the popup and then tries follow-up offers,
 * of which one at most is opened. The raised top bar elements are put back in OnPopupClosed.
 */
using Bar = RibbonRoom.TopBarController;

namespace RibbonRoom;

/// <param name="RequiredGems">The number of gems that the player needs, or -1 if the shop was not opened for missing gems.</param>
/// <param name="IsReopened">True if the shop was closed to open another popup, and now opens again automatically.</param>
public sealed record ShopOpenReason(
    bool IsOpenedByPlayer,
    bool IsShopIconClick = false,
    int RequiredGems = -1,
    bool IsOpenedFromInventory = false,
    bool ShouldScrollToHotSales = false,
    bool IsReopened = false
)
{
    /// <summary>
    /// Zero counts as missing gems and -1 does not. OpenForMissingGems lifts negative numbers to 0
    /// for this reason, so a call with -5 is still recognised.
    /// </summary>
    public bool IsBecauseOfMissingGems => RequiredGems >= 0;

    /// <summary>True for a click on the shop's icon, and for a reopened shop, which is reported and shown in the same way.</summary>
    public bool CountsAsShopIconClick => IsShopIconClick || IsReopened;
}

/// <summary>The shop. It fills the screen below the counters.</summary>
public sealed class ShopPopup : BasePopup, IEventThemed
{
    /// <summary>
    /// Used for both raising and lowering, so that what was lifted above the popup is also put
    /// back.
    /// </summary>
    private static readonly string[] TopBarElementKeysAbovePopup =
    [
        Bar.AvatarButtonName,
        Bar.EnergyPanelName,
        Bar.GemPanelName,
        Bar.CoinPanelName,
    ];

    public ShopPagesController PagesController = null!;
    public Node ShopTitle = null!,
        NotEnoughGemsTitle = null!;

    /// <summary>
    /// Remembers the bar that was raised, so that closing lowers that same bar even if the current
    /// one has changed. Null if there was none.
    /// </summary>
    private Bar? _topBar;

    public ShopOpenReason ShopOpenReason { get; private set; } = new(IsOpenedByPlayer: false);

    /// <summary>The shop always has its own theme, even when it is opened from an event.</summary>
    public bool UsesEventTheme => false;

    /// <summary>The reported reason for purchases in the shop, and in offers that open from it.</summary>
    public string PurchaseReasonForAnalytics { get; private set; } = "";

    public override string GetNameForAnalytics() => "new_shop";

    public override bool ClosesAfterPurchase() => true;

    public override bool FillsScreen => true;

    /// <summary>
    /// While a shop is active the call does nothing, and the new reason is dropped.
    /// </summary>
    public static void Open(ShopOpenReason openReason)
    {
        if (!PopupManager.IsPopupActive<ShopPopup>())
            PopupManager.Open<ShopPopup>(popup => popup.Initialize(openReason), isAutomatic: !openReason.IsOpenedByPlayer);
    }

    /// <summary>Opens the shop because the player has too few gems for a price.</summary>
    public static void OpenForMissingGems(int requiredGems, bool isForInventorySlot = false) =>
        Open(new(IsOpenedByPlayer: false, RequiredGems: Math.Max(0, requiredGems), IsOpenedFromInventory: isForInventorySlot));

    public override void PlayOpeningSound() => SoundEffects.PlayShopOpeningSound();

    /// <summary>
    /// Meant to run once per popup, since each call adds further scroll and opening handlers. The
    /// reasons are stored first, because the steps after them read them.
    /// </summary>
    public void Initialize(ShopOpenReason openReason)
    {
        ShopOpenReason = openReason;
        PopupDetailForAnalytics = PurchaseReasonForAnalytics = openReason.ShouldScrollToHotSales
            ? HotSalesHandler.ItemTreeGemPurchaseReasonForAnalytics
            : ShopHelper.GetShopOpenLocationForAnalytics(openReason.IsReopened);
        Node.AddComponent<BubbleCountdownPause>();
        Tutorials.NotifyOfStepActionDone(TutorialStepId.ShopButton);
        ShowTopBarAndTitle(openReason.IsBecauseOfMissingGems);
        LogManager.Log("PagesController Initialized");
        PagesController.RebuildSections();
        // Position Y is 1 at the top and 0 at the bottom, so 0.25 is reported as 75 percent. The
        // handlers sit on the pages themselves and outlast a rebuild, which replaces just the
        // content.
        foreach (var page in PagesController.Pages)
            page.Scrolled += position => UpdateFurthestScrollPercent(1 - position.Y);
        OpeningFinished += OnOpened;
    }

    private void ShowTopBarAndTitle(bool hasMissingGems)
    {
        _topBar = Bar.CurrentTopBar;
        // One above the popup's own sorting order, so that the counters stay visible over it.
        _topBar?.RaiseElementsAbovePopup(GetBaseSortingOrder() + 1, TopBarElementKeysAbovePopup);
        ShopTitle.SetActive(!hasMissingGems);
        NotEnoughGemsTitle.SetActive(hasMissingGems);
    }

    /// <summary>
    /// The suffix is added after the base call, because it extends the reason that GetOpenReason
    /// returns by then. A reason "x" becomes "x_shop_icon" for an icon click or a reopened shop,
    /// and "x_gem_hud" otherwise.
    /// </summary>
    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown)
    {
        base.SetOpenReason(isOpenedByPlayer, isBoardShown);
        if (isBoardShown && CurrentGame.Balance.ShopPackagesConfig.NewShopActive)
            SetOpenReason(GetOpenReason() + (ShopOpenReason.CountsAsShopIconClick ? "_shop_icon" : "_gem_hud"));
    }

    public override void OnCloseClicked()
    {
        // The click is ignored during this step, so that the player cannot leave the shop in the
        // middle of it.
        if (Tutorials.ActiveStepId == TutorialStepId.FreeSupply)
            return;
        Close();
        OpenOfferAfterClosingShop();
    }

    /// <summary>
    /// Tries the offers in order and stops at the first that opens. A queued energy popup holds
    /// back the board week offer alone; the inventory slot and missing gems offers are still tried,
    /// provided that payments can be taken.
    /// </summary>
    private void OpenOfferAfterClosingShop()
    {
        bool isEnergyPopupNext = PopupManager.IsQueued<EnergyPopup>();
        if (!isEnergyPopupNext && BoardWeekOfferPopup.TryOpen(isOpenedByPlayer: false, PurchaseReasonForAnalytics))
            return;
        if (!IAPController.CanTakePayments)
            return;
        bool isSlotOfferOpened = TryOpenInventorySlotOffer();
        if (!isSlotOfferOpened)
            OpenOfferForMissingGems();
    }

    public override void OnPopupClosed()
    {
        // The bar may be null or already destroyed by now.
        if (_topBar.IsAlive())
            _topBar.LowerElementsBehindPopup(TopBarElementKeysAbovePopup);
        _topBar = null;
    }

    /// <summary>
    /// Keeps the two reasons equal: this popup's property and the open reason that BuyPackage reads
    /// through GetOpenReason.
    /// </summary>
    public void SetPurchaseReasonForAnalytics(string reason)
    {
        PurchaseReasonForAnalytics = reason;
        SetOpenReason(reason);
    }

    private void UpdateFurthestScrollPercent(float scrolledFraction)
    {
        int scrolledPercent = (int)MathF.Round(100 * scrolledFraction);
        // The old value is the lower bound, so the figure never falls: after 40, a scroll to 25
        // leaves 40 and one to 60 gives 60. Overscrolling to 110 is cut to 100, which also keeps
        // the lower bound from passing the upper one.
        FurthestScrollPercent = Math.Clamp(scrolledPercent, FurthestScrollPercent, 100);
    }

    /// <summary>
    /// An icon click, a reopened shop and a running tutorial leave the pages where they are. If hot
    /// sales were asked for but have no section, the gem packs are the target instead.
    /// </summary>
    private void OnOpened()
    {
        PagesController.OnShopOpened();
        if (ShopOpenReason.CountsAsShopIconClick || Tutorials.IsTutorialActive)
            return;
        if (ShopOpenReason.ShouldScrollToHotSales && PagesController.FindSection<ShopHotSalesSection>() is { } sales)
            PagesController.ScrollToSection(sales);
        else
            PagesController.ScrollToGemPacks();
    }

    /// <summary>
    /// Skipped on an event board. Once the offer is open, the queued inventory popup is removed, so
    /// that it does not follow as well.
    /// </summary>
    private bool TryOpenInventorySlotOffer()
    {
        if (!ShopOpenReason.IsOpenedFromInventory || CurrentGame.IsEventBoardScreenSelected)
            return false;
        bool isOpened = PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: true);
        if (isOpened)
            PopupManager.RemoveFromQueue<InventoryPopup>();
        return isOpened;
    }

    /// <summary>Opens an offer when the player came to the shop because of missing gems and closes it without buying any.</summary>
    private void OpenOfferForMissingGems()
    {
        if (!ShopOpenReason.IsBecauseOfMissingGems)
            return;
        bool isOfferedByFeature = TryOpenFeatureOfferForMissingGems();
        if (isOfferedByFeature)
            return;
        // The starter pack goes before the bundle without ads. Either is offered only if it would
        // bring the player up to the required gems, so a pack that still leaves too few is passed
        // over.
        var catalogue = IAPController.GetPackagesConfig();
        if (IAPController.Instance!.ShopOfferManager.IsStarterPackActive() && DoesPackageCoverMissingGems(catalogue.FindStarterPack()))
        {
            PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());
            return;
        }
        var noAdsBundle = NoAdsHomeIcon.CanBuyNoAds ? NoAdsHomeIcon.FindNoAdsBundleForPlayer() : null;
        if (noAdsBundle != null && DoesPackageCoverMissingGems(noAdsBundle))
            PopupManager.Open<PackageOfferPopup>(popup => popup.Initialize(noAdsBundle, keepsBubbleCountdownsPaused: true));
    }

    private bool TryOpenFeatureOfferForMissingGems()
    {
        // Later features are not asked once one has opened its offer.
        foreach (var feature in CurrentGame.Features?.GetHandlers<IMissingGemsOfferHandler>() ?? [])
        {
            bool isOffered = feature.TryOpenMissingGemsOffer(ShopOpenReason.RequiredGems);
            if (isOffered)
                return true;
        }
        return false;
    }

    /// <summary>
    /// A player with 30 gems who needs 100 is covered by a package of 70, but not by one of 69. A
    /// null package makes the sum null, and a comparison with null is false, so it covers nothing.
    /// </summary>
    private bool DoesPackageCoverMissingGems(ShopPackage? package) =>
        CurrentGame.Player!.User.Gem + package?.Contents.Gems >= ShopOpenReason.RequiredGems;
}
