/*
 * Runs the special offers by the server's clock. About every half second, Process has the
 * calendar's offers resolved again if that is due, ends old records, lets Arrange begin or update
 * a record for each offer, saves if something changed, and queues the active offer's popup. The
 * saved records carry the state: ActiveOffer takes the first offer whose record is valid, and the
 * icon, the popup and Claim work on such records. End closes a record and notes a rest time, which
 * Arrange respects before it begins another offer of that feature.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>Begins and ends the offers, and shows the running one at home.</summary>
public sealed class AddressableSpecialOfferHandler : FeatureHandlerBase, IFeatureIconHandler
{
    private const float LookSeconds = 0.5f;
    private const long PlacingMs = 60_000,
        MinuteMs = 60_000;

    /// <summary>
    /// Starts full, and isn't reset while the server's time is unknown, so the first look comes as
    /// soon as there is a time.
    /// </summary>
    private float _secondsSinceLook = LookSeconds;
    private long _placedAt;

    public AddressableSpecialOfferHandler() => ID = FeatureIDs.SpecialOffers;

    public static AddressableSpecialOfferHandler? Current => Live.Features?.GetHandler<AddressableSpecialOfferHandler>();

    /// <summary>The windows are the server's; 0 until it has told the time.</summary>
    public static long Now => SDKController.Instance?.GetLastServerTime() ?? 0;

    public override bool IsActive => ActiveOffer != null;

    /// <summary>At most one at a time.</summary>
    public (AddressableOfferItemConfig Config, AddressableOfferItemEntity Record)? ActiveOffer
    {
        get
        {
            // The player is checked first because Find reads the records through Live.Player.
            if (!IAPController.TakesPayments || Live.Player is not { } player)
                return null;
            foreach (var offer in Offers)
            {
                // The level counts here and not in Arrange, so a record can begin, and its window
                // run, before the player may see the offer.
                if (
                    player.User.Level >= offer.UnlockLevel
                    && Find(offer.OfferID) is { } record
                    && record.CheckValidityForTime()
                    && record.CheckClaimableOfferValidity()
                )
                {
                    return (offer, record);
                }
            }

            return null;
        }
    }

    /// <summary>An offer tied to an event waits for that event's own road.</summary>
    private static IEnumerable<AddressableOfferItemConfig> Offers =>
        MasterController.Instance?.OfferPopupVeskConfig?.SpecialOffers.Where(offer => offer.Active && !int.TryParse(offer.FeatureID, out _))
        ?? [];

    private static PopupOffersEntity Record => Live.Player!.PopupOffersEntity ??= new();

    /// <summary>By the store's product, so that an order from before a restart finds its goods, too.</summary>
    public static (AddressableOfferItemConfig Offer, int Index)? FindPackage(string product)
    {
        foreach (var offer in Offers)
            if (offer.Packages.FindIndex(package => package.SerializedPackageID == product) is >= 0 and var index)
                return (offer, index);
        return null;
    }

    public override void Initialize()
    {
        IsInitialized = true;
        ActivateProcessing();
    }

    public override void Process()
    {
        if ((_secondsSinceLook += Time.Delta) < LookSeconds || Now == 0)
            return;
        _secondsSinceLook = 0;
        Place();
        // Old records go before the offers are arranged: one that is still there and ended would
        // make Arrange turn its offer away.
        bool hasChanged = EndOldOffers();
        // The |= operator calls Arrange even when hasChanged is already true, so no offer is
        // skipped.
        foreach (var offer in Offers)
            hasChanged |= Arrange(offer);
        if (hasChanged)
            SaveBoard();
        // The cap limits only the popup that comes by itself; an offer that has used it up stays
        // active and keeps its icon.
        if (
            ActiveOffer is { Record: var record }
            && record.CheckValidityForCap()
            && !PopupManager.IsSeen(PopupType.SpecialAddressableOffer)
        )
            PopupManager.EnqueueSpecialAddressableOfferPopup();
    }

    public string? GetIconView(IconPlace place) =>
        place == IconPlace.HomeRight && ActiveOffer is { Record.FirstSeenTime: > 0, Config: var offer }
            ? offer.AddressableLabel + "Icon"
            : null;

    /// <summary>
    /// The window's duration is in minutes: 90 becomes 5,400,000 ms. With no open window it is 0.
    /// </summary>
    public void OnShown(AddressableOfferItemConfig offer, AddressableOfferItemEntity record) =>
        record.PopupSeen(
            (offer.OfferSchedule?.GetActiveScheduleItem(offer.UseFeatureTime, !offer.UseFeatureTime)?.Duration ?? 0) * MinuteMs
        );

    /// <summary>After a purchase or a gift. While something is left to take, the offer opens again.</summary>
    public void Claim(AddressableOfferItemConfig offer, int package)
    {
        if (Find(offer.OfferID) is not { Ended: false } record)
            return;
        if (record.Claim(package, offer.ClaimLimit))
            End(record);
        else if (record.CheckClaimableOfferValidity())
            PopupManager.EnqueueSpecialAddressableOfferPopupTriggered();
        SaveBoard();
    }

    private static AddressableOfferItemEntity? Find(string? offerID) => Record.Offers.Find(record => record.OfferID == offerID);

    /// <summary>The offers' days begin and end at other times than the parts of the week.</summary>
    private void Place()
    {
        // The absolute difference also makes a server time that has jumped back by a minute or
        // more count as due.
        if (Math.Abs(Now - _placedAt) < PlacingMs)
            return;
        _placedAt = Now;
        MasterController.Instance.ReResolveCalendarOffers();
    }

    /// <summary>The record of a past offer stays until its days are over, so that it does not begin anew.</summary>
    private static bool EndOldOffers()
    {
        int week = DateUtils.GetWeekOfYear(DateUtils.UnixTimeStampMsToDateTime(Now));
        // A record is old when its offer has left the config, when its end has come, or, if it is
        // weekly, when the week number differs: one from week 12 goes once week 13 begins.
        var old = Record.Offers.FindAll(record =>
            !Offers.Any(offer => offer.OfferID == record.OfferID)
            || (record.UsesNonWeeklySchedule ? Now >= record.TimeEndNonWeekly : record.WeekOfYear != week)
        );
        old.ForEach(End);
        return Record.Offers.RemoveAll(old.Contains) > 0;
    }

    private static bool Arrange(AddressableOfferItemConfig offer)
    {
        var (window, record) = (
            offer.OfferSchedule?.GetActiveScheduleItem(offer.UseFeatureTime, !offer.UseFeatureTime),
            Find(offer.OfferID)
        );
        if (record is { Ended: true })
            return false;
        if (record != null && (window is null || !record.CheckValidityForTime()))
        {
            End(record);
            return true;
        }

        // A record that still matches its window is left alone. A start, end or cap changed in the
        // config gets past this check and is taken over below.
        if (
            window is null
            || (record != null && (record.TimeStart, record.TimeEnd, record.Cap) == (window.TimeStart, window.TimeEnd, window.Cap))
        )
            return false;
        long end = window.GetEndTime(useServerTime: true);
        // Only a new offer has to end in the future and be past its feature's rest; a running
        // record takes the changed window in any case.
        if (record != null)
            record.TakeWindow(window, end);
        else if (end > Now && !IsResting(offer))
            Record.Offers.Add(new(offer, window, end));
        else
            return false;
        return true;
    }

    /// <summary>
    /// Offers with the same feature ID share one rest. It is set and read by
    /// DateUtils.CurrentMillisecond rather than Now, and both sides must keep to the same clock.
    /// </summary>
    private static bool IsResting(AddressableOfferItemConfig offer) =>
        Record.SpecialOfferIntervals.Exists(rest => rest.FeatureID == offer.FeatureID && DateUtils.CurrentMillisecond() < rest.RefreshTime);

    private static void End(AddressableOfferItemEntity record)
    {
        // Without this, dropping a record that had already ended would raise the event again and
        // could start another rest.
        if (record.Ended)
            return;
        record.Ended = true;
        PopupManager.RemoveRequest(PopupType.SpecialAddressableOffer);
        EventBus<MetaEvent.SpecialOfferEnded>.Raise(new(record.OfferID ?? "", record.FeatureID ?? ""));

        // Seconds become milliseconds, so 3600 gives 3,600,000. Without a config the rest is 0 and
        // ends at once.
        long rest = (MasterController.Instance.OfferPopupVeskConfig?.FeatureOfferIntervalSeconds ?? 0) * 1000L,
            now = DateUtils.CurrentMillisecond();
        // A rest that is still running keeps its end; one that is over starts again from now.
        if (Record.SpecialOfferIntervals.Find(each => each.FeatureID == record.FeatureID) is not { } interval)
            Record.SpecialOfferIntervals.Add(new() { FeatureID = record.FeatureID, RefreshTime = now + rest });
        else if (now >= interval.RefreshTime)
            interval.RefreshTime = now + rest;
    }
}
