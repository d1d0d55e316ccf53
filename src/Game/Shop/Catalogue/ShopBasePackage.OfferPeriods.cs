namespace RibbonRoom;

// A package may be on offer only at times: for a duration, then not for an interval, over and over.
public abstract partial class ShopBasePackage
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

    /// <summary>The running window or the next one. An offer that cannot repeat has only its first.</summary>
    public (long Start, long End) GetOfferPeriod(long now)
    {
        long end = OfferStart + OfferDuration;
        long cycle = OfferDuration + OfferInterval;
        bool isOver = end <= now;
        if (isOver && cycle > 0)
        {
            long cyclesToSkip = (now - end) / cycle + 1;
            end += cyclesToSkip * cycle;
        }
        return (end - OfferDuration, end);
    }

    public bool IsOfferActiveNow() => IsOfferActiveAt(DateUtils.GetCurrentMilliseconds());

    public bool IsOfferActiveAt(long now)
    {
        var (start, end) = GetOfferPeriod(now);
        return start <= now && now < end;
    }
}
