/*
 * Sells the event's available package while an event board is shown. TryOpen gathers the event
 * run, the week and the package, and refuses if one is missing; Initialize then stores what the
 * overridden properties report, works out the remaining count and fills the package view. The end
 * time and the count are taken once, at opening, while the time left is computed anew at each
 * read.
 */
namespace RibbonRoom;

/// <summary>Offers a package with a limited number of purchases during a board week.</summary>
public sealed class BoardWeekOfferPopup : OfferPopupBase
{
    /// <summary>
    /// Weeks that allow more purchases than this don't show how many packages remain.
    /// </summary>
    private const int MaxShownPackageCount = 4;

    public Node RemainingPackagesBackground = null!;
    public Label RemainingPackagesText = null!;

    private long _eventEndMs;
    private int _remainingPackageCount;
    private string _purchaseReasonForAnalytics = "";

    /// <summary>
    /// Drops below zero once the event has ended.
    /// </summary>
    protected override long? MsUntilOfferEnd => _eventEndMs - DateUtils.GetCurrentUnixMilliseconds();

    protected override string PurchaseReasonForAnalytics => _purchaseReasonForAnalytics;

    public override string GetNameForAnalytics() => $"board_event_offer_popup_packsleft_{_remainingPackageCount}";

    /// <summary>Opens the popup if the player is on the event's board and the offer is available.</summary>
    /// <param name="purchaseReasonForAnalytics">
    /// The reason that is reported with a purchase; empty if the popup was opened from its own button.
    /// </param>
    public static bool TryOpen(bool isOpenedByPlayer, string purchaseReasonForAnalytics = "")
    {
        var eventRun = CurrentGame.ShownEventRun;
        if (eventRun == null)
            return false;
        var weekHandler = CurrentGame.Features!.BoardWeekHandler;
        var weekConfig = weekHandler.ShownOrRunningWeekConfig;
        var package = weekHandler.FindAvailableEventOffer();
        if (weekConfig == null || package == null)
            return false;
        PopupManager.Open<BoardWeekOfferPopup>(
            popup => popup.Initialize(package, weekConfig, eventRun, purchaseReasonForAnalytics),
            isAutomatic: !isOpenedByPlayer
        );
        // True means that the popup was requested with all its data; the callers' checks above
        // guarantee Initialize non-null arguments.
        return true;
    }

    public void Initialize(
        ShopTieredPackage package,
        BoardWeekConfig weekConfig,
        BoardWeekEntity eventEntity,
        string purchaseReasonForAnalytics
    )
    {
        LogManager.Log("BoardEventOfferPopup initialized");
        _purchaseReasonForAnalytics = purchaseReasonForAnalytics;
        _eventEndMs = weekConfig.GetEventEndUnixMs();
        ShowRemainingPackageCount(weekConfig, eventEntity);
        // Must be set before ShowPackage, so that the view knows which board receives the
        // contents; the title and the main image below are read from the same board data.
        OfferedPackageView.BoardReceivingContents = CurrentGame.ShownBoardData;
        ShowPackage(package);
        TitleText!.Text = OfferedPackageView.BoardReceivingContents.EventData!.GetText("key_board_event_offer_popup");
        if (OfferedPackageView.BoardReceivingContents.BoardConfigurableUIData?.OfferPopupMainImage is { } picture)
            OfferedPackageView.Image?.Sprite = picture;
    }

    private void ShowRemainingPackageCount(BoardWeekConfig weekConfig, BoardWeekEntity eventEntity)
    {
        var isPackCountShown = weekConfig.OfferMaxPurchase <= MaxShownPackageCount;
        // With a maximum of 3 and 1 purchase, 2 remain and are shown. With a maximum of 10 the
        // count is 0, which hides the background and is also the number in the analytics name.
        _remainingPackageCount = isPackCountShown ? weekConfig.OfferMaxPurchase - eventEntity.GetPurchasedPackageCount() : 0;
        RemainingPackagesBackground.SetActive(_remainingPackageCount > 0);
        RemainingPackagesText.Text = Localizer.Instance.GetLocalizedStringFromTable(
            Localizer.GetBoardWeekTextTableName(weekConfig.Index),
            "key_packs_left_smart",
            _remainingPackageCount
        );
    }
}
