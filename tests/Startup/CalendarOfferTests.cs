/*
 * Checks which special offers stay available after SpecialOfferScheduler has applied a calendar
 * and the player's event variants. One group of tests schedules ordinary offers and asks which
 * still have an active time window. The other removes offers of other event variants and looks at
 * what is left, in which order, whether it is active and whether its weekly schedule was replaced.
 * The scheduler alters the configuration it is given, so the helpers build new offers for each
 * call and read the result from the same object.
 */
namespace Tests.StartupTests;

public sealed class CalendarOfferTests : IDisposable
{
    /// <summary>Variants 2 and 3 of the date night event include the card collection.</summary>
    private const int DateNightVariantWithoutCards = 0,
        DateNightVariantWithCards = 2;

    /// <summary>
    /// Variant 0, the default in FindRemainingEventOffers, leaves the offers of both variants in
    /// the list.
    /// </summary>
    private const int MiniBoardVariantWithBird = 1,
        MiniBoardVariantWithGame = 2;

    /// <summary>
    /// The label of the calendar's date night tells whether that event comes with cards.
    /// </summary>
    private const string ThemeWithCards = "night_cc",
        ThemeWithoutCards = "night";

    /// <summary>
    /// The last id contains both "bird" and "game" but belongs to another event. It must remain in
    /// each test, which shows that the words alone do not get an offer removed.
    /// </summary>
    private const string DateNightOfferId = "date night",
        DateNightCardOfferId = "date night with cards",
        MiniBoardGameOfferId = "game",
        MiniBoardBirdOfferId = "bird",
        OtherEventOfferId = "another event with a bird game";

    /// <summary>
    /// xUnit creates an instance of the class for each test case, so each one gets its own started
    /// game.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The id is also the content label. The weekly flag is set on creation, and
    /// IsScheduledByCalendar relies on that to notice a replaced schedule.
    /// </summary>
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
                        // From 0 to 168 hours, 7 * 24, the window spans the whole week, so the
                        // results do not depend on the day of the run.
                        TimeStart = "0:00:00",
                        TimeEnd = "168:00:00",
                        UseWeeklySchedule = true,
                    },
                ],
            },
        };

    /// <summary>
    /// Both arguments are pasted into the JSON as they are, so an offer must bring its own quotes:
    /// "\"roses\"" gives ["roses"], and an empty string gives an empty list. The rotation and the
    /// offers have a single week, and its one part lasts all 7 days.
    /// </summary>
    private static FeatureCalendarConfig CreateCalendar(string offer, string dateNight = "") =>
        JsonUtils.Deserialize<FeatureCalendarConfig>(
            $$"""
            { "WeeklyRotation": { "CycleWeeks": 1, "Weeks": [{ "WeekIndex": 0, "FullWeekEvents": [{{dateNight}}] }] }, "OfferCalendar": { "Weeks": [
                { "WeekIndex": 0, "Parts": [{ "StartDay": 0, "DurationDays": 7, "DefaultOfferIDs": [{{offer}}] }] }] } }
            """
        )!;

    /// <summary>
    /// The tulips start with the same week-long window, so their absence shows that the scheduler
    /// took it away.
    /// </summary>
    [Fact]
    public void OnlyTheOfferInTheCalendarIsActive() => Assert.Equal(["roses"], FindActiveOffers(offerInCalendar: "\"roses\""));

    [Fact]
    public void ACalendarWithoutAnOfferLeavesAllOffersActive() => Assert.Equal(["roses", "tulips"], FindActiveOffers(offerInCalendar: ""));

    private static IEnumerable<string> FindActiveOffers(string offerInCalendar)
    {
        var offers = new SpecialOffersConfig { SpecialOffers = [CreateOffer("roses"), CreateOffer("tulips")] };
        SpecialOfferScheduler.ScheduleCalendarOffer(offers, CreateCalendar(offerInCalendar), savedOffers: null);
        // The time window decides, not membership of the list, since an offer that is not active
        // may still be listed.
        return offers
            .SpecialOffers.Where(offer =>
                offer.OfferSchedule!.FindActiveTimeWindow(alwaysUsesFirstWindow: false, useServerTime: false) != null
            )
            .Select(offer => offer.OfferID);
    }

    [Theory]
    [InlineData(MiniBoardVariantWithBird, MiniBoardBirdOfferId)]
    [InlineData(MiniBoardVariantWithGame, MiniBoardGameOfferId)]
    public void OnlyTheMiniBoardOfferOfThePlayersVariantRemains(int miniBoardVariant, string remainingOffer)
    {
        // Without cards the plain date night offer stays in front, so only the two mini board
        // offers are in question.
        var offers = FindRemainingEventOffers(DateNightVariantWithoutCards, miniBoardVariant);
        Assert.Equal([DateNightOfferId, remainingOffer, OtherEventOfferId], offers.Select(offer => offer.OfferID));
    }

    [Fact]
    public void TheDateNightOfferFollowsTheEventScheduleWithoutTheCardAlbum()
    {
        var offers = FindRemainingEventOffers(DateNightVariantWithoutCards);
        Assert.Equal(
            [DateNightOfferId, MiniBoardGameOfferId, MiniBoardBirdOfferId, OtherEventOfferId],
            offers.Select(offer => offer.OfferID)
        );
        // One predicate excludes both: no offer was activated, and none lost its weekly schedule.
        Assert.DoesNotContain(offers, offer => offer.Active || IsScheduledByCalendar(offer));
    }

    [Theory]
    [InlineData(DateNightVariantWithCards)]
    [InlineData(DateNightVariantWithCards + 1)]
    public void TheDateNightOfferHasItsOwnScheduleWithTheCardAlbum(int dateNightVariant)
    {
        var offers = FindRemainingEventOffers(dateNightVariant);
        Assert.Equal(
            [DateNightCardOfferId, MiniBoardGameOfferId, MiniBoardBirdOfferId, OtherEventOfferId],
            offers.Select(offer => offer.OfferID)
        );
        // Assert.Single returns the only match, so this checks that exactly one offer is active
        // and also which one.
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, offer => offer.Active).OfferID);
        Assert.DoesNotContain(offers, IsScheduledByCalendar);
    }

    [Fact]
    public void TheDateNightOfferFollowsTheCalendarIfItContainsTheEventWithCards()
    {
        var offers = FindRemainingEventOffers(DateNightVariantWithCards, themeInCalendar: ThemeWithCards);
        Assert.Equal(
            [DateNightCardOfferId, MiniBoardGameOfferId, MiniBoardBirdOfferId, OtherEventOfferId],
            offers.Select(offer => offer.OfferID)
        );
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, offer => offer.Active).OfferID);
        // Unlike the test without a calendar event, the card offer now has a schedule that is no
        // longer weekly.
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, IsScheduledByCalendar).OfferID);
    }

    /// <summary>
    /// The player's variant has cards but the calendar's theme has none, so neither of the two date
    /// night offers may remain.
    /// </summary>
    [Fact]
    public void DateNightHasNoOfferIfTheCalendarContainsTheEventWithoutCards()
    {
        var offers = FindRemainingEventOffers(DateNightVariantWithCards, themeInCalendar: ThemeWithoutCards);
        Assert.Equal([MiniBoardGameOfferId, MiniBoardBirdOfferId, OtherEventOfferId], offers.Select(offer => offer.OfferID));
        Assert.DoesNotContain(offers, offer => offer.Active || IsScheduledByCalendar(offer));
    }

    /// <summary>
    /// CreateOffer sets the flag to true, so false means that the scheduler has put another
    /// schedule in its place.
    /// </summary>
    private static bool IsScheduledByCalendar(SpecialOfferConfig offer) => !offer.OfferSchedule!.ActiveDates[0].UseWeeklySchedule;

    /// <param name="themeInCalendar">The theme of date night in the calendar; null if the calendar does not contain the event.</param>
    private static List<SpecialOfferConfig> FindRemainingEventOffers(
        int dateNightVariant,
        int miniBoardVariant = 0,
        string? themeInCalendar = null
    )
    {
        const string DateNightId = "2",
            MiniBoardId = "10",
            AnotherEventId = "9";
        // The scheduler gets no variant as an argument, so the attributes must be set before it is
        // called. Both are set each time, so no value from an earlier call remains.
        UserAttributes.SetAttribute(CustomUserAttributes.DateNightVariant, dateNightVariant);
        UserAttributes.SetAttribute(CustomUserAttributes.MiniBoardVariant, miniBoardVariant);
        // The expected lists in the tests keep this order. Of the two date night offers only the
        // plain one uses the time of its feature.
        var offers = new SpecialOffersConfig
        {
            FeatureOffers =
            [
                CreateOffer(DateNightCardOfferId, DateNightId),
                CreateOffer(DateNightOfferId, DateNightId, useFeatureTime: true),
                CreateOffer(MiniBoardGameOfferId, MiniBoardId),
                CreateOffer(MiniBoardBirdOfferId, MiniBoardId),
                CreateOffer(OtherEventOfferId, AnotherEventId),
            ],
        };
        // Null leaves the list of full-week events empty; a theme adds one date night event with
        // that label.
        var dateNight =
            themeInCalendar == null ? "" : $$"""{ "EventID": {{FeatureIDs.DateNight}}, "AddressableLabel": "{{themeInCalendar}}" }""";
        SpecialOfferScheduler.RemoveOffersOfOtherEventVariants(offers, CreateCalendar("", dateNight));
        return offers.FeatureOffers;
    }
}
