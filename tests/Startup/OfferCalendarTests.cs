namespace Tests.StartupTests;

public sealed class OfferCalendarTests : IDisposable
{
    /// <summary>Variants 2 and 3 of the date night event include the card collection.</summary>
    private const int DateNightVariantWithoutCards = 0,
        DateNightVariantWithCards = 2;

    private const int MiniBoardVariantLabelledBird = 1,
        MiniBoardVariantLabelledGame = 2;

    private const string ThemeWithCards = "night_cc",
        ThemeWithoutCards = "night";

    private const string DateNightOfferId = "date night",
        DateNightCardOfferId = "date night with cards",
        OfferIdOfMiniBoardLabelledGame = "game",
        OfferIdOfMiniBoardLabelledBird = "bird",
        OfferIdOfOtherEvent = "another event with a bird game";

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

    private static FeatureCalendarConfig CreateCalendar(string offerIdsJson, string dateNightEventJson = "") =>
        JsonUtils.Deserialize<FeatureCalendarConfig>(
            $$"""
            { "WeeklyRotation": { "CycleWeeks": 1, "Weeks": [{ "WeekIndex": 0, "FullWeekEvents": [{{dateNightEventJson}}] }] }, "OfferCalendar": { "Weeks": [
                { "WeekIndex": 0, "Parts": [{ "StartDay": 0, "DurationDays": 7, "DefaultOfferIDs": [{{offerIdsJson}}] }] }] } }
            """
        )!;

    [Fact]
    public void OnlyTheOfferInTheCalendarIsActive() => Assert.Equal(["roses"], FindActiveOfferIds(offerInCalendar: "\"roses\""));

    [Fact]
    public void ACalendarWithoutAnOfferLeavesAllOffersActive() =>
        Assert.Equal(["roses", "tulips"], FindActiveOfferIds(offerInCalendar: ""));

    private static IEnumerable<string> FindActiveOfferIds(string offerInCalendar)
    {
        var offers = new SpecialOffersConfig { SpecialOffers = [CreateOffer("roses"), CreateOffer("tulips")] };
        SpecialOfferScheduler.ScheduleOfferFromFeatureCalendar(offers, CreateCalendar(offerInCalendar), savedOffers: null);
        return offers
            .SpecialOffers.Where(offer =>
                offer.OfferSchedule!.FindActiveTimeWindow(alwaysUsesFirstWindow: false, useServerTime: false) != null
            )
            .Select(offer => offer.OfferID);
    }

    [Theory]
    [InlineData(MiniBoardVariantLabelledBird, OfferIdOfMiniBoardLabelledBird)]
    [InlineData(MiniBoardVariantLabelledGame, OfferIdOfMiniBoardLabelledGame)]
    public void OnlyTheMiniBoardOfferOfThePlayersVariantRemains(int miniBoardVariant, string remainingOffer)
    {
        var offers = GetEventOffersForPlayerVariants(DateNightVariantWithoutCards, miniBoardVariant);
        Assert.Equal([DateNightOfferId, remainingOffer, OfferIdOfOtherEvent], offers.Select(offer => offer.OfferID));
    }

    [Fact]
    public void TheDateNightOfferFollowsTheEventScheduleWithoutTheCardAlbum()
    {
        var offers = GetEventOffersForPlayerVariants(DateNightVariantWithoutCards);
        Assert.Equal(
            [DateNightOfferId, OfferIdOfMiniBoardLabelledGame, OfferIdOfMiniBoardLabelledBird, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        Assert.DoesNotContain(offers, offer => offer.Active || IsScheduledByCalendar(offer));
    }

    [Theory]
    [InlineData(DateNightVariantWithCards)]
    [InlineData(DateNightVariantWithCards + 1)]
    public void TheDateNightOfferHasItsOwnScheduleWithTheCardAlbum(int dateNightVariant)
    {
        var offers = GetEventOffersForPlayerVariants(dateNightVariant);
        Assert.Equal(
            [DateNightCardOfferId, OfferIdOfMiniBoardLabelledGame, OfferIdOfMiniBoardLabelledBird, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, offer => offer.Active).OfferID);
        Assert.DoesNotContain(offers, IsScheduledByCalendar);
    }

    [Fact]
    public void TheDateNightOfferFollowsTheCalendarIfItContainsTheEventWithCards()
    {
        var offers = GetEventOffersForPlayerVariants(DateNightVariantWithCards, themeInCalendar: ThemeWithCards);
        Assert.Equal(
            [DateNightCardOfferId, OfferIdOfMiniBoardLabelledGame, OfferIdOfMiniBoardLabelledBird, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, offer => offer.Active).OfferID);
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, IsScheduledByCalendar).OfferID);
    }

    [Fact]
    public void DateNightHasNoOfferIfTheCalendarContainsTheEventWithoutCards()
    {
        var offers = GetEventOffersForPlayerVariants(DateNightVariantWithCards, themeInCalendar: ThemeWithoutCards);
        Assert.Equal(
            [OfferIdOfMiniBoardLabelledGame, OfferIdOfMiniBoardLabelledBird, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        Assert.DoesNotContain(offers, offer => offer.Active || IsScheduledByCalendar(offer));
    }

    private static bool IsScheduledByCalendar(SpecialOfferConfig offer) => !offer.OfferSchedule!.ActiveDates[0].UseWeeklySchedule;

    /// <param name="themeInCalendar">The theme of date night in the calendar; null if the calendar does not contain the event.</param>
    private static List<SpecialOfferConfig> GetEventOffersForPlayerVariants(
        int dateNightVariant,
        int miniBoardVariant = 0,
        string? themeInCalendar = null
    )
    {
        const string DateNightId = "2",
            MiniBoardId = "10",
            AnotherEventId = "9";
        UserAttributes.SetAttribute(CustomUserAttributeNames.DateNightVariant, dateNightVariant);
        UserAttributes.SetAttribute(CustomUserAttributeNames.MiniBoardVariant, miniBoardVariant);
        var offers = new SpecialOffersConfig
        {
            FeatureOffers =
            [
                CreateOffer(DateNightCardOfferId, DateNightId),
                CreateOffer(DateNightOfferId, DateNightId, useFeatureTime: true),
                CreateOffer(OfferIdOfMiniBoardLabelledGame, MiniBoardId),
                CreateOffer(OfferIdOfMiniBoardLabelledBird, MiniBoardId),
                CreateOffer(OfferIdOfOtherEvent, AnotherEventId),
            ],
        };
        var dateNight =
            themeInCalendar == null ? "" : $$"""{ "EventID": {{FeatureIDs.DateNight}}, "AddressableLabel": "{{themeInCalendar}}" }""";
        SpecialOfferScheduler.AdjustOffersToPlayersEventVariants(offers, CreateCalendar("", dateNight));
        return offers.FeatureOffers;
    }
}
