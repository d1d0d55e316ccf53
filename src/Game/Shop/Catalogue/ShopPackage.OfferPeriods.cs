namespace RibbonRoom;

// Determines when a package is on offer. An offer can be limited to a period, which may repeat after an interval.
public abstract partial class ShopPackage
{
    public string BadgeTextLine1 = "";

    [ContentReference(ContentReferenceKind.Text)]
    public string BadgeTextLine2 = "";
    public long OfferStart;
    public long OfferDuration;
    public long OfferInterval;
    public int LevelCondition;
    public bool IsPurchaserPackage;
    public bool ExcludeFromPurchaserLogic;

    /// <summary>Returns the current offer period or the next one. An offer that does not repeat always returns its only period.</summary>
    public (long Start, long End) GetOfferPeriod(long nowMs)
    {
        long end = OfferStart + OfferDuration;
        long cycle = OfferDuration + OfferInterval;
        bool isOver = end <= nowMs;
        if (isOver && cycle > 0)
        {
            long cyclesToSkip = (nowMs - end) / cycle + 1;
            end += cyclesToSkip * cycle;
        }
        return (end - OfferDuration, end);
    }

    public bool IsOfferActiveNow() => IsOfferActiveAt(DateUtils.GetCurrentUnixMilliseconds());

    public bool IsOfferActiveAt(long nowMs)
    {
        var (start, end) = GetOfferPeriod(nowMs);
        return start <= nowMs && nowMs < end;
    }
}
