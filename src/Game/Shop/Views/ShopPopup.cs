using Bar = RibbonRoom.TopBarController;

namespace RibbonRoom;

/// <summary>Why the shop is opened.</summary>
/// <param name="MissingGemAmount">The gems that the player was short of; -1 when there was no lack.</param>
/// <param name="IsReopened">She was here a moment ago, and did not ask for it again.</param>
public sealed record ShopOpenReason(
    bool IsOpenedByPlayer,
    bool IsShopIconClick = false,
    int MissingGemAmount = -1,
    bool IsOpenedFromInventory = false,
    bool ShouldScrollToHotSales = false,
    bool IsReopened = false
)
{
    public bool HasMissingGems => MissingGemAmount >= 0;
}

/// <summary>The shop, which fills the screen below the counters.</summary>
public sealed class ShopPopup : BasePopup, IEventThemed
{
    private static readonly string[] CounterKeysAboveShop =
    [
        Bar.AVATAR_BUTTON_KEY,
        Bar.ENERGY_BACKGROUND_KEY,
        Bar.GEM_BACKGROUND_KEY,
        Bar.COIN_BACKGROUND_KEY,
    ];

    public ShopUIController ShopUIController = null!;
    public Node ShopTitle = null!,
        NotEnoughGemsTitle = null!;

    private ShopOpenReason _openReason = new(IsOpenedByPlayer: false);
    private Bar? _counterBar;

    /// <summary>The shop is a place of its own, wherever one comes from.</summary>
    public bool UsesEventTheme => false;

    /// <summary>What led here, for the reports of whatever is bought in the offers that open from the shop.</summary>
    public string PurchaseReason { get; private set; } = "";

    public override string GetReportedName() => "new_shop";

    public override bool ClosesAfterPurchase() => true;

    public override bool FillsScreen => true;

    public static void Open(ShopOpenReason openReason)
    {
        if (!PopupManager.IsPopupActive<ShopPopup>())
            PopupManager.Open<ShopPopup>(popup => popup.Initialize(openReason), isAutomatic: !openReason.IsOpenedByPlayer);
    }

    public override void PlayOpeningSound() => SoundEffects.PlayShopOpen();

    public void Initialize(ShopOpenReason openReason)
    {
        _openReason = openReason;
        ReportDetail = PurchaseReason = openReason.ShouldScrollToHotSales
            ? HotSalesHandler.ItemTreeReason
            : ShopHelper.GetShopOpenLocation(!openReason.IsReopened);
        Node.AddComponent<BubblePause>();
        if (ActiveTutorialStepId == TutorialStepId.ShopButton)
            Lessons.NotifyStepDone(TutorialStepId.ShopButton);
        _counterBar = Bar.CurrentTopBar;
        _counterBar?.RaiseElementsAbovePopup(GetBaseSortingOrder() + 1, CounterKeysAboveShop);
        ShopTitle.SetActive(!openReason.HasMissingGems);
        NotEnoughGemsTitle.SetActive(openReason.HasMissingGems);
        LogManager.Log("ShopUIController Initialized");
        ShopUIController.RebuildSections();
        foreach (var page in ShopUIController.Pages)
            page.Scrolled += position => MaxScrollPercent = Math.Clamp((int)MathF.Round(100 * (1 - position.Y)), MaxScrollPercent, 100);
        OpeningFinished += OnOpened;
    }

    public override void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown)
    {
        base.SetOpenReason(isOpenedByPlayer, isBoardShown);
        if (isBoardShown && CurrentGame.Balance.BalanceShopConfig.NewShopActive)
            SetOpenReason(GetOpenReason() + (_openReason.IsShopIconClick ? "_shop_icon" : "_gem_hud"));
    }

    public override void OnCloseClicked()
    {
        if (ActiveTutorialStepId == TutorialStepId.FreeSupply)
            return;
        Close();
        bool isOfferOpened = !PopupManager.IsQueued<EnergyPopup>() && BoardWeekOfferPopup.TryOpen(isUserClick: false, PurchaseReason);
        if (isOfferOpened || !IAPController.CanTakePayments)
            return;
        isOfferOpened = TryOpenInventorySlotOffer();
        if (!isOfferOpened)
            OpenOfferForMissingGems();
    }

    public override void OnPopupClosed()
    {
        if (_counterBar.IsAlive())
            _counterBar.LowerElements(CounterKeysAboveShop);
        _counterBar = null;
    }

    /// <summary>What is bought next is bought for this reason.</summary>
    public void SetPurchaseReason(string reason)
    {
        PurchaseReason = reason;
        SetOpenReason(reason);
    }

    /// <summary>The free supply stays in view while a lesson speaks of it, also one that is then given up.</summary>
    public override void OnEvent(CanvasEvents.TutorialScreenChanged e)
    {
        if (e.TutorialStepConfig?.Index == TutorialStepId.FreeSupply)
            ShopUIController.SetScrollingEnabled(!e.IsTutorialActive);
    }

    private void OnOpened()
    {
        ShopUIController.OnShopOpened();
        if (_openReason.IsShopIconClick || IsTutorialActive())
            return;
        if (_openReason.ShouldScrollToHotSales && ShopUIController.FindSection<ShopHotSalesView>() is { } sales)
            ShopUIController.ScrollToSection(sales);
        else
            ShopUIController.ScrollToGemPacks();
    }

    private bool TryOpenInventorySlotOffer()
    {
        if (!_openReason.IsOpenedFromInventory || CurrentGame.IsEventBoardScreenSelected)
            return false;
        bool isOpened = PackageOfferPopup.TryOpenInventorySlotOffer(isAfterShop: true);
        if (isOpened)
            PopupManager.RemoveFromQueue<InventoryPopup>();
        return isOpened;
    }

    /// <summary>A player who leaves without the gems is shown an offer that would cover them.</summary>
    private void OpenOfferForMissingGems()
    {
        if (!_openReason.HasMissingGems)
            return;
        foreach (var feature in CurrentGame.Features?.GetHandlers<IMissingGemsHandler>() ?? [])
        {
            bool isOffered = feature.TryOfferGems(_openReason.MissingGemAmount);
            if (isOffered)
                return;
        }
        var catalogue = IAPController.GetPackagesConfig();
        if (IAPController.Instance!.ShopOfferManager.IsStarterPackActive() && CoversMissingGems(catalogue.FindStarterPack()))
        {
            PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());
            return;
        }
        var noAdsBundle = NoAdsHomeIcon.CanBuyNoAds ? catalogue.GetNoAdsBundlePackage() : null;
        if (noAdsBundle != null && CoversMissingGems(noAdsBundle))
            PopupManager.Open<PackageOfferPopup>(popup => popup.Initialize(noAdsBundle, isAfterShop: true));
    }

    private bool CoversMissingGems(ShopBasePackage? package) =>
        CurrentGame.Player!.User.Gem + package?.Contents.Gems >= _openReason.MissingGemAmount;
}
