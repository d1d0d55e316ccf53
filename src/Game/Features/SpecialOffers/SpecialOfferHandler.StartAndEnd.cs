namespace RibbonRoom;

// Starts and ends offers, and updates them when the configuration changes.
public sealed partial class SpecialOfferHandler
{
    private const long ScheduledOfferCheckIntervalMs = 60_000;

    private long _lastScheduledOfferCheckTimeMs;

    /// <summary>Makes the next update plan the offer for the new part of the week. Otherwise, this could take up to a minute.</summary>
    public override void OnCalendarWeekPartEnded() => _lastScheduledOfferCheckTimeMs = 0;

    /// <summary>Starts an offer for the given time and removes all others.</summary>
    internal void ReplaceAllOffersWith(SpecialOfferConfig offer, long startMs, long endMs)
    {
        Schedule.PlanOffer(offer, startMs, endMs);
        _lastScheduledOfferCheckTimeMs = Installation.LastKnownServerTimeMs;
        SavedOffers.Offers.Clear();
        TryStartOrUpdateOffer(offer);
    }

    private void StartAndEndOffers()
    {
        UpdateScheduledOfferOncePerMinute();
        bool hasChanged = RemoveExpiredOffers();
        foreach (var offer in ConfiguredOffers)
            hasChanged |= TryStartOrUpdateOffer(offer);
        if (!hasChanged)
            return;
        LogManager.Log("Special Offer entity board saved.");
        SavePlayerData();
    }

    /// <summary>Checks once a minute which offer the calendar has planned.</summary>
    private void UpdateScheduledOfferOncePerMinute()
    {
        long now = Installation.LastKnownServerTimeMs;
        if (Math.Abs(now - _lastScheduledOfferCheckTimeMs) < ScheduledOfferCheckIntervalMs)
            return;
        _lastScheduledOfferCheckTimeMs = now;
        try
        {
            Schedule.PlanOfferOfCalendar(RemoteFeatures.FeatureCalendar.Value, CurrentGame.Player?.PopupOffersEntity);
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("ReResolveCalendarOffers exception", e);
        }
    }

    /// <summary>
    /// Removes offers whose time window has passed. Offers that ended earlier stay in the save until then, so that they can't start again.
    /// </summary>
    private bool RemoveExpiredOffers()
    {
        var expiredOffers = SavedOffers.Offers.FindAll(IsOfferExpired);
        expiredOffers.ForEach(EndOffer);
        var removedCount = SavedOffers.Offers.RemoveAll(expiredOffers.Contains);
        return removedCount > 0;
    }

    private bool IsOfferExpired(SpecialOfferEntity savedOffer)
    {
        if (FindOfferConfig(savedOffer.OfferID) is not { } offer)
            return true;
        if (savedOffer.UseFeatureTime)
            return offer.FindEventHandler() is null or { IsAvailable: true, IsActive: false };
        if (savedOffer.UsesNonWeeklySchedule)
            return savedOffer.GetCurrentTimeMsForOffer() >= savedOffer.TimeEndNonWeekly;
        return savedOffer.GetCurrentWeekOfYear() != savedOffer.WeekOfYear;
    }

    /// <returns>True if the save has changed.</returns>
    private bool TryStartOrUpdateOffer(SpecialOfferConfig offer)
    {
        var savedOffer = FindSavedOffer(offer.OfferID);
        if (savedOffer is { Ended: true })
            return false;
        if (offer.UseFeatureTime && offer.FindEventHandler() is not { IsActive: true })
            return false;
        var window = Schedule.FindActiveTimeWindow(offer);
        if (savedOffer != null)
            return TryUpdateStartedOffer(savedOffer, offer, window);
        return window != null && TryStartOffer(offer, window);
    }

    private bool TryUpdateStartedOffer(SpecialOfferEntity savedOffer, SpecialOfferConfig offer, OfferTimeWindow? window)
    {
        if (savedOffer.Type != offer.Type)
        {
            EndOfferOrUpdateItsType(savedOffer, offer);
            return true;
        }

        if (savedOffer.GetRemainingMs() < 1)
        {
            EndOffer(savedOffer);
            return true;
        }

        if (window == null)
            return TryEndOfferOutsideTimeWindow(savedOffer);

        var isWindowUnchanged = (savedOffer.TimeStart, savedOffer.TimeEnd) == window.SavedTimes && savedOffer.Cap == window.Config.Cap;
        if (isWindowUnchanged)
            return false;
        savedOffer.SetTimeWindow(window);
        return true;
    }

    private void EndOfferOrUpdateItsType(SpecialOfferEntity savedOffer, SpecialOfferConfig offer)
    {
        // If something was already bought, the offer ends instead of changing its type.
        var wasAnythingClaimed = savedOffer.PackageClaimed.Contains(true) || savedOffer.OfferClaimCount > 0;
        if (wasAnythingClaimed)
            EndOffer(savedOffer);
        else
            savedOffer.SetOfferTypeAndResetClaimedPackages(offer);
    }

    private bool TryEndOfferOutsideTimeWindow(SpecialOfferEntity savedOffer)
    {
        var wasSeenByPlayer = savedOffer.FirstSeenTime != 0;
        if (!wasSeenByPlayer)
        {
            // An offer that is removed, and not marked as ended, can start again later.
            SavedOffers.Offers.Remove(savedOffer);
            return true;
        }
        // An offer that the player has seen keeps its end time.
        if (savedOffer.IsRunning())
            return false;
        EndOffer(savedOffer);
        return true;
    }

    private bool TryStartOffer(SpecialOfferConfig offer, OfferTimeWindow window)
    {
        long end = offer.GetOfferEndTimeMs(window);
        if (end <= SpecialOfferEntity.GetCurrentTimeMsForOffer(offer.UseFeatureTime))
            return false;
        bool isPaused = MustOfferWaitAfterPreviousOne(offer);
        if (isPaused)
            return false;
        bool hasRoom = TryRemoveOlderOffersOfFeature(offer);
        if (!hasRoom)
            return false;
        SavedOffers.Offers.Add(offer.CreateSavedOffer(window, end));
        _offerIdsShownThisSession.Remove(offer.OfferID);
        LogManager.Log($"Special Offer Activated and Added to Auto Popups: Offer ID {offer.OfferID}");
        return true;
    }

    private long PauseBetweenOffersMs => Schedule.Offers.FeatureOfferIntervalSeconds * 1000L;

    /// <summary>
    /// Returns true if the feature's previous offer has ended so recently that no new one may start yet. A pause that is too long because
    /// the system clock was set back is shortened.
    /// </summary>
    private bool MustOfferWaitAfterPreviousOne(SpecialOfferConfig offer)
    {
        var interval = SavedOffers.SpecialOfferIntervals.Find(interval => interval.FeatureID == offer.FeatureID);
        if (interval == null)
            return false;
        long now = DateUtils.GetCurrentUnixMilliseconds();
        interval.RefreshTime = Math.Min(interval.RefreshTime, now + PauseBetweenOffersMs);
        return now < interval.RefreshTime;
    }

    /// <summary>
    /// Removes the feature's older offers of the same kind. Returns false if the player can still buy something in an older offer, which
    /// then blocks the new one. An offer that opens automatically is only blocked by others that open automatically.
    /// </summary>
    private bool TryRemoveOlderOffersOfFeature(SpecialOfferConfig newOffer)
    {
        var competingOffers = SavedOffers.Offers.FindAll(other => other.FeatureID == newOffer.FeatureID && !other.Ended);
        if (competingOffers.Exists(BlocksNewOffer))
            return false;
        var olderOffersOfSameKind = competingOffers.FindAll(other => other.IsSpecialOffer == newOffer.IsSpecial);
        olderOffersOfSameKind.ForEach(GrantRemainingGifts);
        SavedOffers.Offers.RemoveAll(olderOffersOfSameKind.Contains);
        return true;

        bool BlocksNewOffer(SpecialOfferEntity other)
        {
            var canRunBesideNewOffer = newOffer.IsSpecial && !other.IsSpecialOffer;
            return !canRunBesideNewOffer && other.IsRunning() && other.HasClaimablePackage();
        }
    }

    private void EndOffer(SpecialOfferEntity savedOffer)
    {
        if (savedOffer.Ended)
            return;
        savedOffer.Ended = true;
        GrantRemainingGifts(savedOffer);
        LogManager.Log($"Special Offer entity ended -> Offer ID {savedOffer.OfferID}");
        EventBus<HomeScreenEvents.SpecialOfferEnded>.Raise(new());
        if (FindOfferConfig(savedOffer.OfferID) != null)
            StartPauseAfterOffer(savedOffer.FeatureID);
    }

    private void StartPauseAfterOffer(string? featureId)
    {
        long now = DateUtils.GetCurrentUnixMilliseconds();
        var interval = SavedOffers.SpecialOfferIntervals.Find(interval => interval.FeatureID == featureId);
        if (interval == null)
            SavedOffers.SpecialOfferIntervals.Add(new() { FeatureID = featureId, RefreshTime = now + PauseBetweenOffersMs });
        else if (now >= interval.RefreshTime)
            interval.RefreshTime = now + PauseBetweenOffersMs;
    }
}
