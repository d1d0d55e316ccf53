namespace RibbonRoom;

// Offers begin, take over a changed plan, and end.
public sealed partial class SpecialOfferHandler
{
    private const long CalendarRefreshIntervalMs = 60_000;

    private long _lastCalendarRefreshTime;

    /// <summary>Begins an offer anew, in place of all others.</summary>
    internal void ReplaceAllOffersWith(SpecialOfferConfig offer)
    {
        _lastCalendarRefreshTime = SpecialOfferConfig.ServerTime;
        SavedOffers.Offers.Clear();
        UpdateSavedOffer(offer);
    }

    private void UpdateOffers()
    {
        RefreshCalendarOffers();
        bool hasChanged = RemoveExpiredOffers();
        foreach (var offer in ConfiguredOffers)
            hasChanged |= UpdateSavedOffer(offer);
        if (!hasChanged)
            return;
        LogManager.Log("Special Offer entity board saved.");
        SaveBoard();
    }

    /// <summary>The offers' days begin and end at other times than the parts of the week.</summary>
    private void RefreshCalendarOffers()
    {
        long now = SpecialOfferConfig.ServerTime;
        if (Math.Abs(now - _lastCalendarRefreshTime) < CalendarRefreshIntervalMs)
            return;
        _lastCalendarRefreshTime = now;
        MasterController.Instance.RescheduleCalendarOffer();
    }

    /// <summary>The record of a past offer stays until its days are over, so that it does not begin anew.</summary>
    private static bool RemoveExpiredOffers()
    {
        var old = SavedOffers.Offers.FindAll(IsExpired);
        old.ForEach(EndOffer);
        return SavedOffers.Offers.RemoveAll(old.Contains) > 0;
    }

    private static bool IsExpired(SpecialOfferEntity savedOffer) =>
        FindOfferConfig(savedOffer.OfferID) is not { } offer
        || (
            savedOffer.UseFeatureTime ? offer.FindEvent() is null or { IsInitialized: true, IsActive: false }
            : savedOffer.UsesNonWeeklySchedule ? savedOffer.GetOfferClockTime() >= savedOffer.TimeEndNonWeekly
            : savedOffer.GetCurrentWeek() != savedOffer.WeekOfYear
        );

    private bool UpdateSavedOffer(SpecialOfferConfig offer)
    {
        var (window, record) = (offer.FindActiveWindow(), SavedOffers.Offers.Find(each => each.OfferID == offer.OfferID));
        if (record is { Ended: true } || (offer.UseFeatureTime && offer.FindEvent() is not { IsActive: true }))
            return false;
        if (record != null && record.Type != offer.Type)
        {
            // What she has bought of another kind is settled.
            if (record.PackageClaimed.Contains(true) || record.OfferClaimCount > 0)
                EndOffer(record);
            else
                record.SetOfferType(offer);
            return true;
        }

        // One that she has not seen leaves no trace: planned again, it begins anew.
        if (window is null && record is { FirstSeenTime: 0 } && record.GetRemainingMs() > 0)
            return SavedOffers.Offers.Remove(record);
        // What she has been shown stays for as long as it said, whatever the plan says by now.
        if (record != null && (record.GetRemainingMs() < 1 || (window is null && !(record.FirstSeenTime > 0 && record.IsRunning()))))
        {
            EndOffer(record);
            return true;
        }

        if (
            window is null
            || (record != null && (record.TimeStart, record.TimeEnd, record.Cap) == (window.TimeStart, window.TimeEnd, window.Cap))
        )
            return false;
        if (record != null)
        {
            record.SetTimeWindow(window);
            return true;
        }

        long end = offer.GetEndTime(window);
        if (
            end <= SpecialOfferConfig.GetOfferClockTime(offer.UseFeatureTime)
            || IsPausedAfterLastOffer(offer)
            || !TryRemoveCompetingOffers(offer)
        )
            return false;
        SavedOffers.Offers.Add(new(offer, window, end));
        _shownOfferIds.Remove(offer.OfferID);
        LogManager.Log($"Special Offer Activated and Added to Auto Popups: Offer ID {offer.OfferID}");
        return true;
    }

    private static long PauseBetweenOffersMs => (MasterController.Instance.SpecialOffersConfig?.FeatureOfferIntervalSeconds ?? 0) * 1000L;

    /// <summary>No rest is longer than a whole one, should the clock have been put back since it began.</summary>
    private static bool IsPausedAfterLastOffer(SpecialOfferConfig offer)
    {
        if (SavedOffers.SpecialOfferIntervals.Find(each => each.FeatureID == offer.FeatureID) is not { } interval)
            return false;
        long now = DateUtils.GetCurrentMilliseconds();
        interval.RefreshTime = Math.Min(interval.RefreshTime, now + PauseBetweenOffersMs);
        return now < interval.RefreshTime;
    }

    /// <summary>An offer that can still be taken keeps its place. One that comes by itself gives way only to its own kind.</summary>
    private static bool TryRemoveCompetingOffers(SpecialOfferConfig offer)
    {
        var rivals = SavedOffers.Offers.FindAll(record => record.FeatureID == offer.FeatureID && !record.Ended);
        if (rivals.Exists(record => record.IsRunning() && record.HasClaimablePackage() && (record.IsSpecialOffer || !offer.IsSpecial)))
            return false;
        rivals.RemoveAll(record => record.IsSpecialOffer != offer.IsSpecial);
        rivals.ForEach(GrantRemainingGifts);
        SavedOffers.Offers.RemoveAll(rivals.Contains);
        return true;
    }

    private static void EndOffer(SpecialOfferEntity savedOffer)
    {
        if (savedOffer.Ended)
            return;
        savedOffer.Ended = true;
        GrantRemainingGifts(savedOffer);
        LogManager.Log($"Special Offer entity ended -> Offer ID {savedOffer.OfferID}");
        EventBus<MetaEvents.SpecialOfferEnded>.Raise(new());
        if (FindOfferConfig(savedOffer.OfferID) is null)
            return;

        long now = DateUtils.GetCurrentMilliseconds();
        if (SavedOffers.SpecialOfferIntervals.Find(each => each.FeatureID == savedOffer.FeatureID) is not { } interval)
            SavedOffers.SpecialOfferIntervals.Add(new() { FeatureID = savedOffer.FeatureID, RefreshTime = now + PauseBetweenOffersMs });
        else if (now >= interval.RefreshTime)
            interval.RefreshTime = now + PauseBetweenOffersMs;
    }
}
