namespace RibbonRoom;

/// <summary>
/// A record of what was offered when the player clicked a price. When the order is paid, exactly these contents are granted, even if the
/// offer has changed or ended since the click.
/// </summary>
public sealed class PendingPurchase
{
    /// <summary>
    /// The value of <see cref="OfferRunId"/> for a purchase that was started in another save. It matches no offer of this save.
    /// </summary>
    public const int OfferRunIdForPurchaseFromOtherSave = -1;

    /// <summary>
    /// The number that identifies this purchase in the store's orders. Empty for purchases from old versions of the game.
    /// </summary>
    public string Number = "";

    public string ProductID = "";

    /// <summary>
    /// The id of the package in the catalogue. It is saved because the remote balance values may change the product id before the order is
    /// paid.
    /// </summary>
    public int PackageID;

    public int PriceCent;

    [SavedTime(SavedTimeKind.Date)]
    public long Time;
    public PackageContents Contents = new();

    /// <summary>Free gifts that the player can claim from the same offer after paying for this package.</summary>
    public List<PackageContents> Gifts = [];

    /// <summary>True if the purchase failed. The record is kept, because the order may still be paid.</summary>
    public bool IsRefused;

    public bool IsInsideShopPopup;
    public bool IsMeta;
    public bool IsEndless;

    /// <summary>Where the package was bought and from which offer, for reports.</summary>
    public string Trigger = "";
    public string OfferTrigger = "";
    public OfferReportValues? Offer;

    /// <summary>
    /// Identifies the board week (a timed event with its own board) on whose board the package was bought, by its index and start time.
    /// Energy and items from the package go to that event.
    /// </summary>
    public int EventIndex;

    [SavedTime(SavedTimeKind.Date)]
    public long EventStart;

    /// <summary>The id of the special offer. Empty for the treasure trail and the safe.</summary>
    public string OfferID = "";

    /// <summary>
    /// Changes whenever the offer starts again: the start time of a special offer, the end time of a treasure trail, or how often the safe
    /// was emptied.
    /// </summary>
    [JsonProperty("Turn")]
    public long OfferRunId;

    /// <summary>The index of the package in the offer.</summary>
    public int Step;

    /// <summary>
    /// True if the purchase was made in an earlier save, was granted again to the save that replaced it, and was then shown to the player.
    /// </summary>
    [JsonProperty("CameAlong")]
    public bool WasGrantedAgain;

    [JsonIgnore]
    public PackageContents ContentsAndFreeGifts => Gifts.Aggregate(Contents, (all, gift) => all.CombineWith(gift));

    /// <summary>
    /// Returns the board week (a timed event with its own board) on whose board the package was bought, or null if there was none or it is
    /// over.
    /// </summary>
    public ActiveBoardWeek? FindBoardWeek(PlayerSave player)
    {
        if (EventIndex <= 0)
            return null;
        var eventRun = player.FindBoardWeekEntity(EventIndex);
        if (eventRun is null || eventRun.IsEventFinished)
            return null;
        bool isRunOfPurchase = eventRun.EventStartUnix == EventStart;
        if (!isRunOfPurchase || !eventRun.IsInProgress())
            return null;
        var board = CurrentGame.RunningFeatures?.BoardWeeks.LoadBoardData(EventIndex);
        return board is null ? null : new(eventRun, board);
    }
}

public sealed class PostponedEventPurchase
{
    public PackageContents Contents = new();
    public string Trigger = "";
}
