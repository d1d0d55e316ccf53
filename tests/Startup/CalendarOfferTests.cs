namespace Tests.StartupTests;

/// <summary>Which special offers the feature calendar activates.</summary>
public sealed class CalendarOfferTests : IDisposable
{
    /// <summary>The player's variants of date night. The card collection belongs to variants 2 and 3.</summary>
    private const int DateNightWithoutCards = 0,
        DateNightWithCards = 2;

    private const string DateNightOffer = "date night",
        DateNightCardOffer = "date night with cards",
        MiniBoardGame = "game",
        MiniBoardBird = "bird",
        OfferOfAnotherEvent = "another event with a bird game";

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

    [Fact]
    public void OnlyTheOfferInTheCalendarIsActive() => Assert.Equal(["roses"], FindActiveOffers(offerInCalendar: "\"roses\""));

    [Fact]
    public void ACalendarWithoutAnOfferLeavesAllOffersActive() => Assert.Equal(["roses", "tulips"], FindActiveOffers(offerInCalendar: ""));

    private static IEnumerable<string> FindActiveOffers(string offerInCalendar)
    {
        var offers = new SpecialOffersConfig { SpecialOffers = [CreateOffer("roses"), CreateOffer("tulips")] };
        CalendarOfferScheduler.ScheduleSpecialOffer(offers, CreateCalendar(offerInCalendar), savedOffers: null);
        return offers
            .SpecialOffers.Where(offer =>
                offer.OfferSchedule!.FindActiveTimeWindow(alwaysUsesFirstWindow: false, useServerTime: false) != null
            )
            .Select(offer => offer.OfferID);
    }

    [Theory]
    [InlineData(1, MiniBoardBird)]
    [InlineData(2, MiniBoardGame)]
    public void OnlyTheMiniBoardOfferOfThePlayersVariantRemains(int variant, string remainingOffer)
    {
        var offers = FindRemainingEventOffers(DateNightWithoutCards, variant);
        Assert.Equal([DateNightOffer, remainingOffer, OfferOfAnotherEvent], offers.Select(offer => offer.OfferID));
    }

    [Fact]
    public void WithoutTheCardCollectionDateNightHasTheOfferThatFollowsTheEventsTimes()
    {
        var offers = FindRemainingEventOffers(DateNightWithoutCards);
        Assert.Equal([DateNightOffer, MiniBoardGame, MiniBoardBird, OfferOfAnotherEvent], offers.Select(offer => offer.OfferID));
        Assert.DoesNotContain(offers, offer => offer.Active || FollowsCalendar(offer));
    }

    [Theory]
    [InlineData(DateNightWithCards)]
    [InlineData(DateNightWithCards + 1)]
    public void WithTheCardCollectionDateNightHasAnActiveOfferWithItsOwnSchedule(int dateNightVariant)
    {
        var offers = FindRemainingEventOffers(dateNightVariant);
        Assert.Equal([DateNightCardOffer, MiniBoardGame, MiniBoardBird, OfferOfAnotherEvent], offers.Select(offer => offer.OfferID));
        Assert.Equal(DateNightCardOffer, Assert.Single(offers, offer => offer.Active).OfferID);
        Assert.DoesNotContain(offers, FollowsCalendar);
    }

    [Fact]
    public void TheDateNightOfferFollowsTheCalendarIfItContainsTheEventWithCards()
    {
        var offers = FindRemainingEventOffers(DateNightWithCards, themeInCalendar: "night_cc");
        Assert.Equal([DateNightCardOffer, MiniBoardGame, MiniBoardBird, OfferOfAnotherEvent], offers.Select(offer => offer.OfferID));
        Assert.Equal(DateNightCardOffer, Assert.Single(offers, offer => offer.Active).OfferID);
        Assert.Equal(DateNightCardOffer, Assert.Single(offers, FollowsCalendar).OfferID);
    }

    [Fact]
    public void DateNightHasNoOfferIfTheCalendarContainsTheEventWithoutCards()
    {
        var offers = FindRemainingEventOffers(DateNightWithCards, themeInCalendar: "night");
        Assert.Equal([MiniBoardGame, MiniBoardBird, OfferOfAnotherEvent], offers.Select(offer => offer.OfferID));
        Assert.DoesNotContain(offers, offer => offer.Active || FollowsCalendar(offer));
    }

    private static bool FollowsCalendar(SpecialOfferConfig offer) => !offer.OfferSchedule!.ActiveDates[0].UseWeeklySchedule;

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
        UserAttributes.SetAttribute(CustomAttributes.DateNightVariant, dateNightVariant);
        UserAttributes.SetAttribute(CustomAttributes.MiniBoardVariant, miniBoardVariant);
        var offers = new SpecialOffersConfig
        {
            FeatureOffers =
            [
                CreateOffer(DateNightCardOffer, DateNightId),
                CreateOffer(DateNightOffer, DateNightId, useFeatureTime: true),
                CreateOffer(MiniBoardGame, MiniBoardId),
                CreateOffer(MiniBoardBird, MiniBoardId),
                CreateOffer(OfferOfAnotherEvent, AnotherEventId),
            ],
        };
        var dateNight =
            themeInCalendar == null ? "" : $$"""{ "EventID": {{FeatureIDs.DateNight}}, "AddressableLabel": "{{themeInCalendar}}" }""";
        CalendarOfferScheduler.RemoveOffersOfOtherVariants(offers, CreateCalendar("", dateNight));
        return offers.FeatureOffers;
    }
}
