namespace RibbonRoom;

// Which of the remote offers the feature calendar lets run.
public sealed partial class MasterController
{
    /// <summary>The remote offers, as the calendar has placed them.</summary>
    public SpecialOffersConfig? SpecialOffersConfig { get; private set; }

    private static FeatureCalendarConfig Calendar => RemoteFeatures.FeatureCalendar.Value;

    /// <summary>A part of the calendar's week has ended, and with it its offer.</summary>
    public void RescheduleCalendarOffer()
    {
        try
        {
            CalendarOffers.ScheduleSpecialOffer(SpecialOffersConfig, Calendar, _boardEntity?.PopupOffersEntity);
        }
        catch (Exception e)
        {
            LogManager.LogFailure("ReResolveCalendarOffers exception", e);
        }
    }

    private void ScheduleOffers()
    {
        var offers = SaveSnapshot.Create(SpecialOffersFeature.Config.Value);
        var calendar = Calendar;
        CalendarOffers.ScheduleSpecialOffer(offers, calendar, _boardEntity?.PopupOffersEntity);
        CalendarOffers.RemoveOffersOfOtherVariants(offers, calendar);
        SpecialOffersConfig = offers;
    }
}
