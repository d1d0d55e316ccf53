using Prefix = RibbonRoom.ReportEvents.ReasonPrefix;

namespace RibbonRoom;

/// <summary>
/// What stood beside a price as the player pressed it. It is saved before the store is asked, and the order brings exactly that,
/// whatever screen, day or configuration it meets.
/// </summary>
public sealed class PendingPurchase
{
    /// <summary>Of a price that was pressed in another game.</summary>
    public const int NoEventRun = -1;

    /// <summary>The order bears it, too. Empty on a slip from before slips had numbers.</summary>
    public string Number = "";

    public string ProductID = "";

    /// <summary>The balance may rename the product while the order is on its way; the package keeps its number.</summary>
    public int PackageID;

    public int PriceCent;
    public long Time;
    public PackageContents Contents = new();

    /// <summary>What the player may take once she has bought this.</summary>
    public List<PackageContents> Gifts = [];

    /// <summary>The store has said that it won't be paid. Should the money come all the same, this is still what was promised.</summary>
    public bool IsRefused;

    public bool IsInsideShopPopup;
    public bool IsMeta;
    public bool IsEndless;

    /// <summary>Where it was bought, and out of which offer, as reports name it.</summary>
    public string Trigger = "";
    public string OfferTrigger = "";
    public ReportedOffer? Offer;

    /// <summary>The board week on whose board it was bought, and when its turn began. It fills that energy and that bag.</summary>
    public int EventIndex;
    public long EventStart;

    /// <summary>What sold it: the special offer, its turn and its package; or the turn of the trail and its step.</summary>
    public string OfferID = "";
    public long Turn;
    public int Step;

    /// <summary>Of a purchase that she was thanked for once more, as another device's game took it over.</summary>
    public bool CameAlong;

    /// <summary>All that she paid for.</summary>
    [JsonIgnore]
    public PackageContents AllContents => Gifts.Aggregate(Contents, (all, gift) => all.CombineWith(gift));

    /// <summary>For an order that nobody noted down, the present moment is all there is.</summary>
    public static PendingPurchase CreatePendingPurchase(ShopBasePackage package, PurchaseClick click)
    {
        var eventRun = CurrentGame.ShownBoard?.EventEntity;
        var pendingPurchase = new PendingPurchase
        {
            Number = $"{Rng.CreateId():N}",
            ProductID = click.ProductId,
            PackageID = package.ID,
            PriceCent = package.GetPriceCent(),
            Time = DateUtils.GetCurrentMilliseconds(),
            IsInsideShopPopup = click.IsInsideShopPopup,
            IsMeta = click.IsOnHomeScreen,
            IsEndless = click.IsFromEndlessOffer,
            EventIndex = eventRun?.Index ?? 0,
            EventStart = eventRun?.EventStartUnix ?? 0,
            Trigger = GetPurchaseReason(package, click),
        };
        package.FillPendingPurchase(pendingPurchase, click);
        return pendingPurchase;
    }

    /// <summary>Why the player buys, in a word.</summary>
    public static string GetPurchaseLocation(PurchaseClick click) =>
        click.PurchaseReason != "" ? click.PurchaseReason
        : click.IsInsideShopPopup ? Prefix.Shop.Value
        : click.IsOnHomeScreen ? Prefix.Meta.Value
        : Prefix.Board.Value;

    /// <summary>The board week that it was bought for; none when that turn is over.</summary>
    public ActiveBoardWeek? FindBoardWeek(BoardEntity player)
    {
        if (EventIndex <= 0)
            return null;
        var eventRun = player.GetEventEntity(EventIndex);
        if (eventRun is not { IsEventFinished: false } || eventRun.EventStartUnix != EventStart || !eventRun.IsInProgress())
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
