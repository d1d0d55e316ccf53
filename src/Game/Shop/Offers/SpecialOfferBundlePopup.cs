namespace RibbonRoom;

/// <summary>Presents one special offer: more room in the bag, the end of ads, or a timed bundle.</summary>
public sealed class SpecialOfferBundlePopup : OfferPopup
{
    public Node BadgeParent = null!;
    public Label BadgeText = null!;

    private ShopBasePackage? _offer;
    private string _trigger = "";

    protected override long? RemainingTime
    {
        get
        {
            long now = DateUtils.CurrentMillisecond();
            return _offer is ShopInventorySlotPackage && IsBagLeaving ? -1
                : _offer is not { OfferStart: > 0 } ? null
                : now < _offer.OfferStart ? -1
                : _offer.GetStartEndTime(now).End - now;
        }
    }

    /// <summary>An event has a bag of its own, which goes with it.</summary>
    private static bool IsBagLeaving => CurrentGame.ShownBoard?.EventEntity?.IsTimeUp() == true;

    protected override string PurchaseTrigger => _trigger;

    public override string GetName() =>
        CurrentGame.ShownBoard is { IsEventBoard: true } board ? $"BoardEvent{board.EventIndex}_offer" : IAPPackagesConfig.SpecialOfferTag;

    /// <summary>Offers more slots, once a run for each kind of board, while the bag can take them.</summary>
    public static bool TryOfferSlots(bool followsShop)
    {
        var master = MasterController.Instance;
        if (
            !IAPController.TakesPayments
            || CurrentGame.ShownBoard is not { } board
            || IsBagLeaving
            || master.IsInventoryOfferShown(board.IsEventBoard)
            || IAPController.GetIAPConfig().GetInventorySlotPackage() is not { } package
            || board.GetInventoryEntity().InventorySize + package.Contents.Slots > board.BoardData.InventoryCellCount
        )
            return false;

        master.SetInventoryOfferShown(board.IsEventBoard);
        string trigger = followsShop ? "" : ReportEvent.TriggerPrefix.Inventory.Value;
        PopupManager.Open<SpecialOfferBundlePopup>(popup => popup.Initialize(package, followsShop, trigger), byItself: true);
        return true;
    }

    /// <param name="followsShop">The bubbles stay held, and the popup that led to the shop may come back afterwards.</param>
    /// <param name="trigger">What led to it, as reports name it.</param>
    public void Initialize(ShopBasePackage package, bool followsShop = false, string trigger = "")
    {
        _trigger = trigger;
        var meta = CurrentGame.Player!.Meta;
        _offer = package.PurchaserPackage != null && meta.IsPayer() ? package.GetPurchaserPackage(meta) : package;
        if (_offer is null)
        {
            LogManager.LogWarningToAll("SpecialOfferBundlePopup Bug");
            Close();
            return;
        }

        if (followsShop)
            Node.Add<BubblePause>();
        SDKController.Instance?.AnalyticsEntity?.AddToPackageDetails(_offer);
        LogManager.Log("Offer Special Bundle Popup: " + _offer.GetPlatformBasedPackageID());
        BundleView.Board = CurrentGame.ShownBoardData;
        Show(_offer);
        if (_offer is ShopInventorySlotPackage && CurrentGame.IsEventScreen)
            Description.Text = Localizer.Text("key_inventorybundle_event_description");
        BadgeParent.SetActive(_offer is { BadgeTextLine1: not "", BadgeTextLine2: not "" });
        if (BadgeParent.Active)
            BadgeText.Text = $"{_offer.BadgeTextLine1}<br>{Localizer.Text(_offer.BadgeTextLine2)}";
    }
}
