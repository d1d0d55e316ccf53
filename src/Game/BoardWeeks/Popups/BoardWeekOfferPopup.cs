namespace RibbonRoom;

/// <summary>Offers a package that can be bought a limited number of times during a board week.</summary>
public sealed class BoardWeekOfferPopup : OfferPopup
{
    private const int MaxShownPackCount = 4;

    public Node PacksLeftBackground = null!;
    public Label PacksLeftText = null!;

    private long _eventEndUnix;
    private int _packsLeft;
    private string _purchaseReason = "";

    protected override long? RemainingMs => _eventEndUnix - DateUtils.GetCurrentUnixMilliseconds();

    protected override string PurchaseReason => _purchaseReason;

    public override string GetReportedName() => $"board_event_offer_popup_packsleft_{_packsLeft}";

    /// <summary>Opens the popup if the player is on the event's board and the offer is available.</summary>
    /// <param name="isUserClick">True if the player has clicked the offer's button.</param>
    /// <param name="purchaseReason">The reason that is reported with a purchase; empty if the popup was opened from its own button.</param>
    public static bool TryOpen(bool isUserClick, string purchaseReason = "")
    {
        var eventRun = CurrentGame.ShownBoard?.EventEntity;
        if (eventRun == null)
            return false;
        var weekHandler = CurrentGame.Features!.BoardWeekHandler;
        var package = weekHandler.FindAvailableOffer();
        if (package == null)
            return false;
        PopupManager.Open<BoardWeekOfferPopup>(
            popup => popup.Initialize(package, weekHandler.ShownOrRunningWeek!, eventRun, purchaseReason),
            isAutomatic: !isUserClick
        );
        return true;
    }

    public void Initialize(ShopTieredPackage package, EventBoardConfigItem configItem, EventEntity eventEntity, string purchaseReason)
    {
        LogManager.Log("BoardEventOfferPopup initialized");
        _purchaseReason = purchaseReason;
        _eventEndUnix = configItem.GetEventEndUnixMs();
        if (configItem.OfferMaxPurchase <= MaxShownPackCount)
            _packsLeft = configItem.OfferMaxPurchase - eventEntity.GetPurchasedPackageCount();
        PacksLeftBackground.SetActive(_packsLeft > 0);
        PacksLeftText.Text = Localizer.Instance.GetLocalizedStringFromTable(
            Localizer.GetBoardEventTableName(configItem.Index),
            "key_packs_left_smart",
            _packsLeft
        );
        BundleView.Board = CurrentGame.ShownBoardData;
        ShowPackage(package);
        TitleText!.Text = BundleView.Board.EventData!.GetText("key_board_event_offer_popup");
        if (BundleView.Board.BoardConfigurableUIData?.OfferPopupMainImage is { } picture)
            BundleView.Image?.Sprite = picture;
    }
}
