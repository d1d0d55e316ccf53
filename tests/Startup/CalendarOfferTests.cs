namespace Tests.StartupTests;

public sealed class CalendarOfferTests : IDisposable
{
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    private static SpecialOfferConfig Offer(string id, string feature = "", bool useFeatureTime = false) =>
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

    private static FeatureCalendarConfig Calendar(string offer, string dateNight = "") =>
        JsonUtils.Deserialize<FeatureCalendarConfig>(
            $$"""
            { "WeeklyRotation": { "CycleWeeks": 1, "Weeks": [{ "WeekIndex": 0, "FullWeekEvents": [{{dateNight}}] }] }, "OfferCalendar": { "Weeks": [
                { "WeekIndex": 0, "Parts": [{ "StartDay": 0, "DurationDays": 7, "DefaultOfferIDs": [{{offer}}] }] }] } }
            """
        )!;

    [Theory]
    [InlineData("\"roses\"", "roses")]
    [InlineData("", "roses tulips")]
    public void OnlyTheCalendarsOfferStaysOpen(string planned, string open)
    {
        var offers = new SpecialOffersConfig { SpecialOffers = [Offer("roses"), Offer("tulips")] };
        CalendarOffers.ScheduleSpecialOffer(offers, Calendar(planned), savedOffers: null);

        var running = offers.SpecialOffers.Where(offer =>
            offer.OfferSchedule!.FindActiveWindow(alwaysUsesFirstWindow: false, useServerTime: false) != null
        );
        Assert.Equal(open, string.Join(' ', running.Select(offer => offer.OfferID)));
    }

    [Theory]
    [InlineData(0, 0, null, "timed game bird birdgame")]
    [InlineData(3, 1, null, "own! bird birdgame")]
    [InlineData(2, 2, null, "own! game birdgame")]
    [InlineData(2, 0, "night_cc", "own!@ game bird birdgame")]
    [InlineData(2, 0, "night", "game bird birdgame")]
    public void EventOffersFollowThePlayersVariantsAndTheEventsDays(int dateNight, int miniBoard, string? turn, string kept)
    {
        UserAttributes.SetAttribute(CustomAttributes.DateNightVariant, dateNight);
        UserAttributes.SetAttribute(CustomAttributes.MiniBoardVariant, miniBoard);
        var offers = new SpecialOffersConfig
        {
            FeatureOffers =
            [
                Offer("own", "2"),
                Offer("timed", "2", useFeatureTime: true),
                Offer("game", "10"),
                Offer("bird", "10"),
                Offer("birdgame", "9"),
            ],
        };
        var night = turn == null ? "" : $$"""{ "EventID": {{FeatureIDs.DateNight}}, "AddressableLabel": "{{turn}}" }""";
        CalendarOffers.RemoveOffersOfOtherVariants(offers, Calendar("", night));

        Assert.Equal(
            kept,
            string.Join(
                ' ',
                offers.FeatureOffers.Select(offer => $"{offer.OfferID}{(offer.Active ? "!" : "")}{(HasDays(offer) ? "@" : "")}")
            )
        );

        static bool HasDays(SpecialOfferConfig offer) => !offer.OfferSchedule!.ActiveDates[0].UseWeeklySchedule;
    }
}
