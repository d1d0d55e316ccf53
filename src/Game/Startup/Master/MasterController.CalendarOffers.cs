namespace RibbonRoom;

// Selects the remote offers that the feature calendar allows.
public sealed partial class MasterController
{
    /// <summary>The remote offers, scheduled by the feature calendar.</summary>
    public SpecialOffersConfig? SpecialOffersConfig { get; private set; }

    private static FeatureCalendarConfig Calendar => RemoteFeatures.FeatureCalendar.Value;

    /// <summary>Schedules the next offer when a part of the calendar's week has ended. The offer of that part has then ended too.</summary>
    public void ScheduleNextCalendarOffer()
    {
        try
        {
            CalendarOfferScheduler.ScheduleCalendarOffer(SpecialOffersConfig, Calendar, _boardEntity?.PopupOffersEntity);
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("ReResolveCalendarOffers exception", e);
        }
    }

    private void ScheduleSpecialOffers()
    {
        var offers = SaveSnapshot.CreateSnapshot(SpecialOffersFeature.Config.Value);
        var calendar = Calendar;
        CalendarOfferScheduler.ScheduleCalendarOffer(offers, calendar, _boardEntity?.PopupOffersEntity);
        CalendarOfferScheduler.RemoveOffersOfOtherVariants(offers, calendar);
        SpecialOffersConfig = offers;
    }
}
