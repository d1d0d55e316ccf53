using Bar = RibbonRoom.BaseCollectableController;

namespace RibbonRoom;

/// <summary>Why the shop is opened.</summary>
/// <param name="GemAmountRequired">The gems that the player was short of; -1 when there was no lack.</param>
/// <param name="IsReturn">She was here a moment ago, and did not ask for it again.</param>
public sealed record ShopOpenReason(
    bool IsUserClick,
    bool IsShopIconClick = false,
    int GemAmountRequired = -1,
    bool IsInventory = false,
    bool ScrollToHotSales = false,
    bool IsReturn = false
)
{
    public bool IsGemInsufficient => GemAmountRequired >= 0;
}

/// <summary>The shop, which fills the screen below the counters.</summary>
public sealed class ShopPopup : BasePopup, IEventDressed
{
    private static readonly string[] LiftedCounters =
    [
        Bar.AVATAR_BUTTON_KEY,
        Bar.ENERGY_BACKGROUND_KEY,
        Bar.GEM_BACKGROUND_KEY,
        Bar.COIN_BACKGROUND_KEY,
    ];

    public ShopUIController ShopUIController = null!;
    public Node Sign = null!,
        LackSign = null!;

    private ShopOpenReason _visit = new(IsUserClick: false);
    private Bar? _liftedBar;

    /// <summary>The shop is a place of its own, wherever one comes from.</summary>
    public bool WearsEventDress => false;

    /// <summary>What led here, for the reports of whatever is bought in the offers that open from the shop.</summary>
    public string Origin { get; private set; } = "";

    public override string GetName() => "new_shop";

    public override bool ShouldDismissPopupWhenPurchaseSuccess() => true;

    public override bool FillsScreen => true;

    public static void Open(ShopOpenReason visit)
    {
        if (!PopupManager.IsPopupActive<ShopPopup>())
            PopupManager.Open<ShopPopup>(popup => popup.Initialize(visit), byItself: !visit.IsUserClick);
    }

    public override void PlayOpeningSound() => SoundRaiser.RaiseShopOpen();

    public void Initialize(ShopOpenReason visit)
    {
        _visit = visit;
        Detail = Origin = visit.ScrollToHotSales ? HotSalesHandler.ItemTreeTrigger : ShopHandler.GetTrigger(!visit.IsReturn);
        Node.Add<BubblePause>();
        if (ActiveIndex == TutorialIndex.ShopButton)
            Lessons.Finish(TutorialIndex.ShopButton);
        _liftedBar = Bar.OnScreen;
        _liftedBar?.SetSortingLayerForSpecificElements(GetBaseSortingOrder() + 1, LiftedCounters);
        Sign.SetActive(!visit.IsGemInsufficient);
        LackSign.SetActive(visit.IsGemInsufficient);
        LogManager.Log("ShopUIController Initialized");
        ShopUIController.RefreshUI();
        foreach (var page in ShopUIController.Pages)
            page.Changed += position => ScrollRate = Math.Clamp((int)MathF.Round(100 * (1 - position.Y)), ScrollRate, 100);
        OnOpeningAnimationComplete += OnArrived;
    }

    public override void SetTrigger(bool isUserClick, bool isGameplay)
    {
        base.SetTrigger(isUserClick, isGameplay);
        if (isGameplay && CurrentGame.Balance.BalanceShopConfig.NewShopActive)
            SetTrigger(GetTrigger() + (_visit.IsShopIconClick ? "_shop_icon" : "_gem_hud"));
    }

    public override void ClosePopupClick()
    {
        if (ActiveIndex == TutorialIndex.FreeSupply)
            return;
        Close();
        if (!PopupManager.IsWaiting<EnergyPopup>() && BoardWeekOfferPopup.TryOpen(isUserClick: false, Origin))
            return;
        if (IAPController.TakesPayments && !TryOfferInventorySlots())
            OfferMissingGems();
    }

    public override void OnPopupClosed()
    {
        if (_liftedBar.IsAlive())
            _liftedBar.SetDefaultSortingLayerForSpecificElements(LiftedCounters);
        _liftedBar = null;
    }

    /// <summary>What is bought next is bought for this reason.</summary>
    public void SetOrigin(string trigger)
    {
        Origin = trigger;
        SetTrigger(trigger);
    }

    /// <summary>The free supply stays in view while a lesson speaks of it, also one that is then given up.</summary>
    public override void OnEvent(CanvasEvent.TutorialScreenStatusChange e)
    {
        if (e.TutorialStepConfig?.Index == TutorialIndex.FreeSupply)
            ShopUIController.SetScrolling(!e.IsTutorialActive);
    }

    private void OnArrived()
    {
        ShopUIController.OnShopOpened();
        if (_visit.IsShopIconClick || IsTutorialActive())
            return;
        if (_visit.ScrollToHotSales && ShopUIController.GetShopPart<ShopHotSalesView>() is { } sales)
            ShopUIController.ScrollTo(sales);
        else
            ShopUIController.ScrollToGemCandidates();
    }

    private bool TryOfferInventorySlots()
    {
        if (!_visit.IsInventory || CurrentGame.IsEventScreen || !SpecialOfferBundlePopup.TryOfferSlots(followsShop: true))
            return false;
        PopupManager.Forget<InventoryPopup>();
        return true;
    }

    /// <summary>A player who leaves without the gems is shown an offer that would cover them.</summary>
    private void OfferMissingGems()
    {
        if (!_visit.IsGemInsufficient)
            return;
        if (CurrentGame.Features?.GetHandlers<IMissingGemsHandler>().Exists(feature => feature.TryOfferGems(_visit.GemAmountRequired)) == true)
            return;
        var catalogue = IAPController.GetIAPConfig();
        if (IAPController.Instance!.IAPPackageManager.StarterPackActive() && Covers(catalogue.GetStarterPackPackage()))
            PopupManager.Open<StarterPackPopup>(popup => popup.Initialize());
        else if (NoAdsButtonController.IsOffered && catalogue.GetNoAdsBundlePackage() is { } bundle && Covers(bundle))
            PopupManager.Open<SpecialOfferBundlePopup>(popup => popup.Initialize(bundle, followsShop: true));

        bool Covers(ShopBasePackage? package) => CurrentGame.Player!.User.Gem + package?.Contents.Gems >= _visit.GemAmountRequired;
    }
}
