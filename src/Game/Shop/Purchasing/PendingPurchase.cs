using Prefix = RibbonRoom.AnalyticsEvents.ReportReasonPrefix;

namespace RibbonRoom;

/// <summary>
/// A snapshot of what was offered when the player clicked a price. It is saved before the store is asked, and the paid order grants exactly
/// these contents, even if the screen, day or configuration has changed.
/// </summary>
public sealed class PendingPurchase
{
    /// <summary>The value of <see cref="Turn"/> for a purchase that was started in another save.</summary>
    public const int EventRunOfOtherSave = -1;

    /// <summary>The number that links this purchase to its order. Empty for purchases from versions without numbers.</summary>
    public string Number = "";

    public string ProductID = "";

    /// <summary>The package id stays valid if the balance changes the product id before the order is paid.</summary>
    public int PackageID;

    public int PriceCent;
    public long Time;
    public PackageContents Contents = new();

    /// <summary>Free gifts that the player can claim after this purchase.</summary>
    public List<PackageContents> Gifts = [];

    /// <summary>True if the store reported that the purchase failed. It is kept, in case the order is paid after all.</summary>
    public bool IsRefused;

    public bool IsInsideShopPopup;
    public bool IsMeta;
    public bool IsEndless;

    /// <summary>Where the package was bought and from which offer, for reports.</summary>
    public string Trigger = "";
    public string OfferTrigger = "";
    public OfferReportValues? Offer;

    /// <summary>
    /// The board week on whose board the package was bought, and the start of that event run. The contents go to the energy and inventory
    /// of this event.
    /// </summary>
    public int EventIndex;
    public long EventStart;

    /// <summary>
    /// Which offer was clicked: the id of the special offer, a value that identifies the run of the offer, and the index of the package.
    /// The endless treasure and the safe have no offer id.
    /// </summary>
    public string OfferID = "";
    public long Turn;
    public int Step;

    /// <summary>
    /// True if the purchase was already granted again to a save from another device, and the player has seen it there. It is not shown
    /// another time.
    /// </summary>
    public bool CameAlong;

    /// <summary>The contents including all gifts.</summary>
    [JsonIgnore]
    public PackageContents ContentsIncludingGifts => Gifts.Aggregate(Contents, (all, gift) => all.CombineWith(gift));

    /// <summary>
    /// Creates a pending purchase from the current state of the game. Also used for paid orders that have no pending purchase.
    /// </summary>
    public static PendingPurchase CreatePendingPurchase(ShopBasePackage package, PurchaseClick click)
    {
        var eventRun = CurrentGame.ShownBoard?.EventEntity;
        var pendingPurchase = new PendingPurchase
        {
            Number = $"{Rng.CreateId():N}",
            ProductID = click.ProductId,
            PackageID = package.ID,
            PriceCent = package.GetPriceInCents(),
            Time = DateUtils.GetCurrentUnixMilliseconds(),
            IsInsideShopPopup = click.IsInsideShopPopup,
            IsMeta = click.IsOnHomeScreen,
            IsEndless = click.IsFromEndlessOffer,
            EventIndex = eventRun?.Index ?? 0,
            EventStart = eventRun?.EventStartUnix ?? 0,
            Trigger = GetPurchaseReason(package, click),
        };
        package.AddOfferDetailsToPurchase(pendingPurchase, click);
        return pendingPurchase;
    }

    /// <summary>Returns why the player buys, as a short word for reports.</summary>
    public static string GetPurchaseLocation(PurchaseClick click) =>
        click.PurchaseReason != "" ? click.PurchaseReason
        : click.IsInsideShopPopup ? Prefix.Shop.Value
        : click.IsOnHomeScreen ? Prefix.Meta.Value
        : Prefix.Board.Value;

    /// <summary>Returns the board week that the package was bought for, or null if that event run is over.</summary>
    public ActiveBoardWeek? FindBoardWeek(BoardEntity player)
    {
        if (EventIndex <= 0)
            return null;
        var eventRun = player.FindBoardWeekEntity(EventIndex);
        if (eventRun is null || eventRun.IsEventFinished)
            return null;
        bool isRunOfPurchase = eventRun.EventStartUnix == EventStart;
        if (!isRunOfPurchase || !eventRun.IsInProgress())
            return null;
        var board = CurrentGame.Features?.BoardWeekHandler.LoadBoardData(EventIndex);
        return board is null ? null : new(eventRun, board);
    }

    private static string GetPurchaseReason(ShopBasePackage package, PurchaseClick click)
    {
        string? eventTag = CurrentGame.ShownBoard is { IsEventBoard: true } board ? board.BoardData.EventData?.EventTag : null;
        if (eventTag == null)
            return package.GetPurchaseReason(click, "");
        if (click.IsInsideShopPopup)
            return package.GetPurchaseReason(click, $"{eventTag}_");
        bool isBoardEventOffer = package is ShopTieredPackage { Tag: IAPPackagesConfig.BoardEventOfferPopupTag };
        return isBoardEventOffer && click.PurchaseReason != "" ? click.PurchaseReason : $"{eventTag}_offer";
    }
}
