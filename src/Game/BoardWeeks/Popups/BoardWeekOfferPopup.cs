namespace RibbonRoom;

/// <summary>Offers a package with a limited number of purchases during a board week.</summary>
public sealed class BoardWeekOfferPopup : OfferPopup
{
    private const int MaxShownPackCount = 4;

    public Node RemainingPacksBackground = null!;
    public Label RemainingPacksText = null!;

    private long _eventEndMs;
    private int _remainingPackCount;
    private string _purchaseReason = "";

    protected override long? RemainingMs => _eventEndMs - DateUtils.GetCurrentUnixMilliseconds();

    protected override string PurchaseReason => _purchaseReason;

    public override string GetReportedName() => $"board_event_offer_popup_packsleft_{_remainingPackCount}";

    /// <summary>Opens the popup if the player is on the event's board and the offer is available.</summary>
    /// <param name="purchaseReason">The reason that is reported with a purchase; empty if the popup was opened from its own button.</param>
    public static bool TryOpen(bool isOpenedByPlayer, string purchaseReason = "")
    {
        var eventRun = CurrentGame.ShownBoard?.EventEntity;
        if (eventRun == null)
            return false;
        var weekHandler = CurrentGame.Features!.BoardWeekHandler;
        var package = weekHandler.FindAvailableEventOffer();
        if (package == null)
            return false;
        PopupManager.Open<BoardWeekOfferPopup>(
            popup => popup.Initialize(package, weekHandler.ShownOrRunningWeekConfig!, eventRun, purchaseReason),
            isAutomatic: !isOpenedByPlayer
        );
        return true;
    }

    public void Initialize(ShopTieredPackage package, BoardWeekConfig weekConfig, BoardWeekEntity eventEntity, string purchaseReason)
    {
        LogManager.Log("BoardEventOfferPopup initialized");
        _purchaseReason = purchaseReason;
        _eventEndMs = weekConfig.GetEventEndUnixMs();
        ShowRemainingPackCount(weekConfig, eventEntity);
        BundleView.ReceivingBoard = CurrentGame.ShownBoardData;
        ShowPackage(package);
        TitleText!.Text = BundleView.ReceivingBoard.EventData!.GetText("key_board_event_offer_popup");
        if (BundleView.ReceivingBoard.BoardConfigurableUIData?.OfferPopupMainImage is { } picture)
            BundleView.Image?.Sprite = picture;
    }

    private void ShowRemainingPackCount(BoardWeekConfig weekConfig, BoardWeekEntity eventEntity)
    {
        var isPackCountShown = weekConfig.OfferMaxPurchase <= MaxShownPackCount;
        if (isPackCountShown)
            _remainingPackCount = weekConfig.OfferMaxPurchase - eventEntity.GetPurchasedPackageCount();
        RemainingPacksBackground.SetActive(_remainingPackCount > 0);
        RemainingPacksText.Text = Localizer.Instance.GetLocalizedStringFromTable(
            Localizer.GetBoardEventTableName(weekConfig.Index),
            "key_packs_left_smart",
            _remainingPackCount
        );
    }
}
