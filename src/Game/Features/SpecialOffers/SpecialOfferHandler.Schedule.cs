namespace RibbonRoom;

// Offers begin, take over a changed plan, and end.
public sealed partial class SpecialOfferHandler
{
    private const long PlacingMs = 60_000;

    private long _placedAt;

    /// <summary>Begins an offer anew, in place of all others.</summary>
    internal void Restart(SpecialOfferConfig offer)
    {
        _placedAt = SpecialOfferConfig.ServerTime;
        Record.Offers.Clear();
        ArrangeEntityForOffer(offer);
    }

    private void ArrangeSpecialOffers()
    {
        Place();
        bool hasChanged = RemoveOldOffers();
        foreach (var offer in Offers)
            hasChanged |= ArrangeEntityForOffer(offer);
        if (!hasChanged)
            return;
        LogManager.Log("Special Offer entity board saved.");
        SaveBoard();
    }

    /// <summary>The offers' days begin and end at other times than the parts of the week.</summary>
    private void Place()
    {
        long now = SpecialOfferConfig.ServerTime;
        if (Math.Abs(now - _placedAt) < PlacingMs)
            return;
        _placedAt = now;
        MasterController.Instance.ReResolveCalendarOffers();
    }

    /// <summary>The record of a past offer stays until its days are over, so that it does not begin anew.</summary>
    private static bool RemoveOldOffers()
    {
        var old = Record.Offers.FindAll(IsOld);
        old.ForEach(SetEnded);
        return Record.Offers.RemoveAll(old.Contains) > 0;
    }

    private static bool IsOld(SpecialOfferEntity record) =>
        FindConfig(record.OfferID) is not { } offer
        || (
            record.UseFeatureTime ? offer.FindEvent() is null or { IsInitialized: true, IsActive: false }
            : record.UsesNonWeeklySchedule ? record.GetCorrectCurrentTime() >= record.TimeEndNonWeekly
            : record.GetCurrentWeek() != record.WeekOfYear
        );

    private bool ArrangeEntityForOffer(SpecialOfferConfig offer)
    {
        var (window, record) = (offer.GetActiveScheduleItem(), Record.Offers.Find(each => each.OfferID == offer.OfferID));
        if (record is { Ended: true } || (offer.UseFeatureTime && offer.FindEvent() is not { IsActive: true }))
            return false;
        if (record != null && record.Type != offer.Type)
        {
            // What she has bought of another kind is settled.
            if (record.PackageClaimed.Contains(true) || record.OfferClaimCount > 0)
                SetEnded(record);
            else
                record.TakeKind(offer);
            return true;
        }

        // One that she has not seen leaves no trace: planned again, it begins anew.
        if (window is null && record is { FirstSeenTime: 0 } && record.GetRemainingTime() > 0)
            return Record.Offers.Remove(record);
        // What she has been shown stays for as long as it said, whatever the plan says by now.
        if (record != null && (record.GetRemainingTime() < 1 || (window is null && !(record.FirstSeenTime > 0 && record.IsRunning()))))
        {
            SetEnded(record);
            return true;
        }

        if (
            window is null
            || (record != null && (record.TimeStart, record.TimeEnd, record.Cap) == (window.TimeStart, window.TimeEnd, window.Cap))
        )
            return false;
        if (record != null)
        {
            record.TakeWindow(window);
            return true;
        }

        long end = offer.GetEndTime(window);
        if (end <= SpecialOfferConfig.GetCorrectCurrentTime(offer.UseFeatureTime) || IsResting(offer) || !MakeRoom(offer))
            return false;
        Record.Offers.Add(new(offer, window, end));
        _seen.Remove(offer.OfferID);
        LogManager.Log($"Special Offer Activated and Added to Auto Popups: Offer ID {offer.OfferID}");
        return true;
    }

    private static long RestMs => (MasterController.Instance.SpecialOffersConfig?.FeatureOfferIntervalSeconds ?? 0) * 1000L;

    /// <summary>No rest is longer than a whole one, should the clock have been put back since it began.</summary>
    private static bool IsResting(SpecialOfferConfig offer)
    {
        if (Record.SpecialOfferIntervals.Find(each => each.FeatureID == offer.FeatureID) is not { } interval)
            return false;
        long now = DateUtils.CurrentMillisecond();
        interval.RefreshTime = Math.Min(interval.RefreshTime, now + RestMs);
        return now < interval.RefreshTime;
    }

    /// <summary>An offer that can still be taken keeps its place. One that comes by itself gives way only to its own kind.</summary>
    private static bool MakeRoom(SpecialOfferConfig offer)
    {
        var rivals = Record.Offers.FindAll(record => record.FeatureID == offer.FeatureID && !record.Ended);
        if (rivals.Exists(record => record.IsRunning() && record.HasAnythingLeft() && (record.IsSpecialOffer || !offer.IsSpecial)))
            return false;
        rivals.RemoveAll(record => record.IsSpecialOffer != offer.IsSpecial);
        rivals.ForEach(HandOverGifts);
        Record.Offers.RemoveAll(rivals.Contains);
        return true;
    }

    private static void SetEnded(SpecialOfferEntity record)
    {
        if (record.Ended)
            return;
        record.Ended = true;
        HandOverGifts(record);
        LogManager.Log($"Special Offer entity ended -> Offer ID {record.OfferID}");
        EventBus<MetaEvent.SpecialOfferEnded>.Raise(new());
        if (FindConfig(record.OfferID) is null)
            return;

        long now = DateUtils.CurrentMillisecond();
        if (Record.SpecialOfferIntervals.Find(each => each.FeatureID == record.FeatureID) is not { } interval)
            Record.SpecialOfferIntervals.Add(new() { FeatureID = record.FeatureID, RefreshTime = now + RestMs });
        else if (now >= interval.RefreshTime)
            interval.RefreshTime = now + RestMs;
    }
}
