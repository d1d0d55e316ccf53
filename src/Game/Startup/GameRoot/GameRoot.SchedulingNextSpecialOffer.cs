namespace RibbonRoom;

// Selects the special offers that the feature calendar schedules.
public sealed partial class GameRoot
{
    public SpecialOffersConfig? SpecialOffersConfig { get; private set; }

    private static FeatureCalendarConfig FeatureCalendarConfig => RemoteFeatures.FeatureCalendar.Value;

    /// <summary>
    /// Schedules the offer for the current part of the week. The feature calendar divides each week into parts, and an offer ends together
    /// with its part.
    /// </summary>
    public void ScheduleNextSpecialOffer()
    {
        try
        {
            SpecialOfferCalendarApplier.ScheduleOfferFromFeatureCalendar(
                SpecialOffersConfig,
                FeatureCalendarConfig,
                SaveStore.PlayerSave?.PopupOffersEntity
            );
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("ReResolveCalendarOffers exception", e);
        }
    }

    private void ScheduleSpecialOffers()
    {
        var offers = InMemorySaveCopier.CreateCopy(SpecialOffersFeature.RemoteConfig.Value);
        var calendar = FeatureCalendarConfig;
        SpecialOfferCalendarApplier.ScheduleOfferFromFeatureCalendar(offers, calendar, SaveStore.PlayerSave?.PopupOffersEntity);
        SpecialOfferCalendarApplier.AdjustOffersToPlayersEventVariants(offers, calendar);
        SpecialOffersConfig = offers;
    }
}
