namespace RibbonRoom;

/// <summary>Selects the special offers that the feature calendar schedules.</summary>
public sealed class SpecialOfferSchedule
{
    public SpecialOffersConfig? Offers { get; private set; }

    private static FeatureCalendarConfig FeatureCalendarConfig => RemoteFeatures.FeatureCalendar.Value;

    /// <summary>
    /// Schedules the offer for the current part of the week. The feature calendar divides each week into parts, and an offer ends together
    /// with its part.
    /// </summary>
    public void ScheduleNextOffer()
    {
        try
        {
            SpecialOfferCalendarApplier.ScheduleOfferFromFeatureCalendar(
                Offers,
                FeatureCalendarConfig,
                CurrentGame.Player?.PopupOffersEntity
            );
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("ReResolveCalendarOffers exception", e);
        }
    }

    public void ScheduleOffers()
    {
        var offers = InMemorySaveCopier.CreateCopy(SpecialOffersFeature.RemoteConfig.Value);
        var calendar = FeatureCalendarConfig;
        SpecialOfferCalendarApplier.ScheduleOfferFromFeatureCalendar(offers, calendar, CurrentGame.Player?.PopupOffersEntity);
        SpecialOfferCalendarApplier.AdjustOffersToPlayersEventVariants(offers, calendar);
        Offers = offers;
    }
}
