namespace RibbonRoom;

/// <summary>Presents one special offer: more inventory slots, the removal of ads, or a timed bundle.</summary>
public sealed class PackageOfferPopup : OfferPopupBase
{
    public Node BadgeParent = null!;
    public Label BadgeText = null!;

    private ShopPackage _offeredPackage = null!;
    private string _purchaseReasonForAnalytics = "";

    protected override long? MsUntilOfferEnd
    {
        get
        {
            if (_offeredPackage is ShopInventorySlotPackage && HasBoardWeekEnded)
                return -1;
            if (_offeredPackage is not { OfferStart: > 0 })
                return null;
            long now = DateUtils.GetCurrentUnixMilliseconds();
            return now < _offeredPackage.OfferStart ? -1 : _offeredPackage.GetOfferPeriod(now).End - now;
        }
    }

    /// <summary>
    /// True if the event whose board is shown is over. More inventory slots are not offered then, because the event board and its inventory
    /// are no longer used.
    /// </summary>
    private static bool HasBoardWeekEnded => CurrentGame.ShownEventRun?.HasEndTimePassed() == true;

    protected override string PurchaseReasonForAnalytics => _purchaseReasonForAnalytics;

    public override string GetNameForAnalytics() =>
        CurrentGame.ShownEventRun is { Index: var boardWeekId } ? $"BoardEvent{boardWeekId}_offer" : IAPPackagesConfig.SpecialOfferTag;

    /// <summary>
    /// Offers more inventory slots if the inventory can still grow. Opens once per session for the main board and once for event boards.
    /// </summary>
    public static bool TryOpenInventorySlotOffer(bool wasShopJustClosed)
    {
        var board = CurrentGame.ShownBoard;
        if (!IAPController.CanTakePayments || board is null || HasBoardWeekEnded)
            return false;
        var gameRoot = GameRoot.Instance;
        if (
            gameRoot.IAPController.ShopOfferManager.WasInventoryOfferShown(board.IsEventBoard)
            || FindInventorySlotPackageIfInventoryCanGrow(board) is not { } package
        )
            return false;
        gameRoot.IAPController.ShopOfferManager.MarkInventoryOfferAsShown(board.IsEventBoard);
        string reason = wasShopJustClosed ? "" : AnalyticsEvents.AnalyticsReasonPrefix.Inventory.Text;
        PopupManager.Open<PackageOfferPopup>(
            popup => popup.Initialize(package, keepsBubbleCountdownsPaused: wasShopJustClosed, reason),
            isAutomatic: true
        );
        return true;
    }

    private static ShopPackage? FindInventorySlotPackageIfInventoryCanGrow(BoardController board)
    {
        var package = CurrentGame.Player!.Meta.FindOfferForPlayer(IAPController.GetPackagesConfig().GetInventorySlotPackage());
        if (package is null)
            return null;
        int sizeAfterPurchase = board.SavedBoard.Inventory.InventorySize + package.Contents.Slots;
        return sizeAfterPurchase <= board.BoardData.InventoryCellCount ? package : null;
    }

    /// <param name="package">The variant of the offer for this player: see <see cref="OffersByPurchaseHistory"/>.</param>
    /// <param name="keepsBubbleCountdownsPaused">True if the shop was just closed, in which the countdowns of bubbles are paused.</param>
    /// <param name="purchaseReasonForAnalytics">The reported reason for opening the offer.</param>
    public void Initialize(ShopPackage package, bool keepsBubbleCountdownsPaused = false, string purchaseReasonForAnalytics = "")
    {
        _purchaseReasonForAnalytics = purchaseReasonForAnalytics;
        _offeredPackage = package;
        if (keepsBubbleCountdownsPaused)
            Node.AddComponent<BubbleCountdownPause>();
        Installation.SavedData?.MarkPackagePopupAsOpened(package);
        LogManager.Log("Offer Special Bundle Popup: " + package.GetProductId());
        OfferedPackageView.BoardReceivingContents = CurrentGame.ShownBoardData;
        ShowPackage(package);
        if (package is ShopInventorySlotPackage && CurrentGame.IsEventBoardScreenSelected)
            DescriptionText.Text = Localizer.GetText("key_inventorybundle_event_description");
        ShowBadge(package);
    }

    private void ShowBadge(ShopPackage package)
    {
        bool hasBadge = package is { BadgeTextLine1: not "", BadgeTextLine2: not "" };
        BadgeParent.SetActive(hasBadge);
        if (hasBadge)
            BadgeText.Text = $"{package.BadgeTextLine1}<br>{Localizer.GetText(package.BadgeTextLine2)}";
    }
}
