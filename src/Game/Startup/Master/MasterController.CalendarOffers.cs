namespace RibbonRoom;

// Selects the special offers that the feature calendar schedules.
public sealed partial class MasterController
{
    public SpecialOffersConfig? SpecialOffersConfig { get; private set; }

    private static FeatureCalendarConfig Calendar => RemoteFeatures.FeatureCalendar.Value;

    /// <summary>The feature calendar divides each week into parts, and an offer ends together with its part.</summary>
    public void ScheduleNextCalendarOffer()
    {
        try
        {
            SpecialOfferScheduler.ScheduleCalendarOffer(SpecialOffersConfig, Calendar, _playerSave?.PopupOffersEntity);
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("ReResolveCalendarOffers exception", e);
        }
    }

    private void ScheduleSpecialOffers()
    {
        var offers = SaveCopier.CreateCopy(SpecialOffersFeature.Config.Value);
        var calendar = Calendar;
        SpecialOfferScheduler.ScheduleCalendarOffer(offers, calendar, _playerSave?.PopupOffersEntity);
        SpecialOfferScheduler.RemoveOffersOfOtherEventVariants(offers, calendar);
        SpecialOffersConfig = offers;
    }
}
