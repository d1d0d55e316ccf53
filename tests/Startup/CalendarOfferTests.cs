namespace Tests.StartupTests;

/// <summary>Which special offers the feature calendar activates.</summary>
public sealed class CalendarOfferTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    private static SpecialOfferConfig CreateOffer(string id, string feature = "", bool useFeatureTime = false) =>
        new()
        {
            OfferID = id,
            ContentLabel = id,
            FeatureID = feature,
            UseFeatureTime = useFeatureTime,
            OfferSchedule = new()
            {
                ActiveDates =
                [
                    new()
                    {
                        TimeStart = "0:00:00",
                        TimeEnd = "168:00:00",
                        UseWeeklySchedule = true,
                    },
                ],
            },
        };

    private static FeatureCalendarConfig CreateCalendar(string offer, string dateNight = "") =>
        JsonUtils.Deserialize<FeatureCalendarConfig>(
            $$"""
            { "WeeklyRotation": { "CycleWeeks": 1, "Weeks": [{ "WeekIndex": 0, "FullWeekEvents": [{{dateNight}}] }] }, "OfferCalendar": { "Weeks": [
                { "WeekIndex": 0, "Parts": [{ "StartDay": 0, "DurationDays": 7, "DefaultOfferIDs": [{{offer}}] }] }] } }
            """
        )!;

    [Theory]
    [InlineData("\"roses\"", "roses")]
    // A calendar without an offer leaves all of them active.
    [InlineData("", "roses tulips")]
    public void OnlyTheOfferInTheCalendarIsActive(string planned, string open)
    {
        var offers = new SpecialOffersConfig { SpecialOffers = [CreateOffer("roses"), CreateOffer("tulips")] };
        CalendarOfferScheduler.ScheduleSpecialOffer(offers, CreateCalendar(planned), savedOffers: null);

        var running = offers.SpecialOffers.Where(offer =>
            offer.OfferSchedule!.FindActiveTimeWindow(alwaysUsesFirstWindow: false, useServerTime: false) != null
        );
        Assert.Equal(open, string.Join(' ', running.Select(offer => offer.OfferID)));
    }

    /// <summary>The player's variants of the two events decide which of their offers remain.</summary>
    /// <param name="eventTheme">The theme of date night in the calendar; null if the calendar does not contain the event.</param>
    /// <param name="remainingOffers">"!" marks an active offer, "@" one that follows the days of its event.</param>
    [Theory]
    [InlineData(0, 0, null, "timed game bird birdgame")]
    [InlineData(3, 1, null, "own! bird birdgame")]
    [InlineData(2, 2, null, "own! game birdgame")]
    [InlineData(2, 0, "night_cc", "own!@ game bird birdgame")]
    [InlineData(2, 0, "night", "game bird birdgame")]
    public void EventOffersDependOnThePlayersVariantsAndTheEventCalendar(
        int dateNight,
        int miniBoard,
        string? eventTheme,
        string remainingOffers
    )
    {
        UserAttributes.SetAttribute(CustomAttributes.DateNightVariant, dateNight);
        UserAttributes.SetAttribute(CustomAttributes.MiniBoardVariant, miniBoard);
        var offers = new SpecialOffersConfig
        {
            FeatureOffers =
            [
                CreateOffer("own", "2"),
                CreateOffer("timed", "2", useFeatureTime: true),
                CreateOffer("game", "10"),
                CreateOffer("bird", "10"),
                CreateOffer("birdgame", "9"),
            ],
        };
        var night = eventTheme == null ? "" : $$"""{ "EventID": {{FeatureIDs.DateNight}}, "AddressableLabel": "{{eventTheme}}" }""";
        CalendarOfferScheduler.RemoveOffersOfOtherVariants(offers, CreateCalendar("", night));

        Assert.Equal(
            remainingOffers,
            string.Join(
                ' ',
                offers.FeatureOffers.Select(offer => $"{offer.OfferID}{(offer.Active ? "!" : "")}{(HasDays(offer) ? "@" : "")}")
            )
        );

        static bool HasDays(SpecialOfferConfig offer) => !offer.OfferSchedule!.ActiveDates[0].UseWeeklySchedule;
    }
}
