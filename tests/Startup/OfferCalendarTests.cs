/*
 * Checks which offers SpecialOfferSchedule leaves to a player, by the offers named in the calendar
 * and by the player's event variants. CreateOffer and CreateCalendar build the configs.
 * FindActiveOfferIds plans the ordinary offers, while GetOffersForEventVariantsOfPlayer sets the
 * variants, adjusts the feature offers and keeps the schedule in a field. HasDatesFromCalendar
 * reads that field, so it can be used only afterwards.
 */
namespace Tests.StartupTests;

public sealed class OfferCalendarTests : IDisposable
{
    /// <summary>
    /// These values go into the player's DateNightVariant attribute. The tests expect 0 to lead to
    /// the offer without cards, 2 and 3 to the one with cards.
    /// </summary>
    private const int IdOfDateNightVariantWithoutCards = 0,
        IdOfFirstDateNightVariantWithCards = 2,
        IdOfSecondDateNightVariantWithCards = 3;

    /// <summary>
    /// With 0, the default in GetOffersForEventVariantsOfPlayer, both mini board offers remain.
    /// </summary>
    private const int IdOfFirstMiniBoardVariant = 1,
        IdOfSecondMiniBoardVariant = 2;

    /// <summary>
    /// The label of the event in the calendar is the sole difference between a date night with
    /// cards and one without in these tests.
    /// </summary>
    private const string ThemeWithCards = "night_cc",
        ThemeWithoutCards = "night";

    /// <summary>
    /// The id of the other event contains both "bird" and "game". It must remain in each result, so
    /// a filter that looks at the words without the event would fail.
    /// </summary>
    private const string DateNightOfferId = "date night",
        DateNightCardOfferId = "date night with cards",
        OfferIdOfSecondMiniBoardVariant = "game",
        OfferIdOfFirstMiniBoardVariant = "bird",
        OfferIdOfOtherEvent = "another event with a bird game";

    /// <summary>
    /// xUnit creates a new instance for each test case, so each case has a started game of its own.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();
    /// <summary>
    /// Null until GetOffersForEventVariantsOfPlayer has run.
    /// </summary>
    private SpecialOfferSchedule? _schedule;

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
                        // 168 hours are 7 × 24, so the window spans the whole week and the result
                        // does not depend on the day on which the tests run.
                        TimeStart = "0:00:00",
                        TimeEnd = "168:00:00",
                        UseWeeklySchedule = true,
                    },
                ],
            },
        };

    /// <summary>
    /// Both arguments are inserted as raw JSON, so an id needs its own quotes, as in "\"roses\"",
    /// and an empty string leaves an empty array. Because of the two dollar signs, only double
    /// braces are placeholders. The cycle has one week and its part lasts 7 days, so the same entry
    /// applies in every week.
    /// </summary>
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
        var schedule = new SpecialOfferSchedule(offers);
        schedule.PlanOfferOfCalendar(CreateCalendar(offerInCalendar), savedOffers: null);
        // An offer counts as active if the schedule finds a time window for it. The calendar has
        // to be planned before this is asked.
        return offers.SpecialOffers.Where(offer => schedule.FindActiveTimeWindow(offer) != null).Select(offer => offer.OfferID);
    }

    [Theory]
    [InlineData(IdOfFirstMiniBoardVariant, OfferIdOfFirstMiniBoardVariant)]
    [InlineData(IdOfSecondMiniBoardVariant, OfferIdOfSecondMiniBoardVariant)]
    public void OnlyTheMiniBoardOfferOfThePlayersVariantRemains(int miniBoardVariant, string remainingOffer)
    {
        // Of the five offers three remain: the date night offer without cards, the mini board
        // offer of the variant and the offer of the other event.
        var offers = GetOffersForEventVariantsOfPlayer(IdOfDateNightVariantWithoutCards, miniBoardVariant);
        Assert.Equal([DateNightOfferId, remainingOffer, OfferIdOfOtherEvent], offers.Select(offer => offer.OfferID));
    }

    [Fact]
    public void PlayersOfTheDateNightVariantWithoutCardsGetTheDateNightOfferWithoutCards()
    {
        var offers = GetOffersForEventVariantsOfPlayer(IdOfDateNightVariantWithoutCards);
        Assert.Equal(
            [DateNightOfferId, OfferIdOfSecondMiniBoardVariant, OfferIdOfFirstMiniBoardVariant, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        // No offer is active, and those that remain keep the weekly times from CreateOffer.
        Assert.DoesNotContain(offers, offer => offer.Active || HasDatesFromCalendar(offer));
    }

    [Theory]
    [InlineData(IdOfFirstDateNightVariantWithCards)]
    [InlineData(IdOfSecondDateNightVariantWithCards)]
    public void PlayersOfADateNightVariantWithCardsGetAWeeklyOfferIfDateNightIsNotInTheCalendar(int dateNightVariant)
    {
        var offers = GetOffersForEventVariantsOfPlayer(dateNightVariant, themeInCalendar: null);
        Assert.Equal(
            [DateNightCardOfferId, OfferIdOfSecondMiniBoardVariant, OfferIdOfFirstMiniBoardVariant, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        // The game activates this offer, although the config has not done so.
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, offer => offer.Active).OfferID);
        // The active offer runs by its own weekly schedule, since the calendar has no event that
        // could give it dates.
        Assert.DoesNotContain(offers, HasDatesFromCalendar);
    }

    [Fact]
    public void PlayersOfAVariantWithCardsGetADateNightOfferWithTheDatesInTheCalendar()
    {
        var offers = GetOffersForEventVariantsOfPlayer(IdOfFirstDateNightVariantWithCards, themeInCalendar: ThemeWithCards);
        Assert.Equal(
            [DateNightCardOfferId, OfferIdOfSecondMiniBoardVariant, OfferIdOfFirstMiniBoardVariant, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        // The game activates this offer, although the config has not done so.
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, offer => offer.Active).OfferID);
        // Single also makes sure that the dates of date night do not reach the offers of other
        // events.
        Assert.Equal(DateNightCardOfferId, Assert.Single(offers, HasDatesFromCalendar).OfferID);
    }

    [Fact]
    public void PlayersOfAVariantWithCardsGetNoDateNightOfferIfTheEventInTheCalendarHasNoCards()
    {
        // Both date night offers must go: the one with cards does not suit the event, the one
        // without cards does not suit the variant.
        var offers = GetOffersForEventVariantsOfPlayer(IdOfFirstDateNightVariantWithCards, themeInCalendar: ThemeWithoutCards);
        Assert.Equal(
            [OfferIdOfSecondMiniBoardVariant, OfferIdOfFirstMiniBoardVariant, OfferIdOfOtherEvent],
            offers.Select(offer => offer.OfferID)
        );
        Assert.DoesNotContain(offers, offer => offer.Active || HasDatesFromCalendar(offer));
    }

    /// <summary>
    /// Planned times are null while an offer follows its own weekly schedule. Each offer asked
    /// about must have a time window, or the test ends with a NullReferenceException.
    /// </summary>
    private bool HasDatesFromCalendar(SpecialOfferConfig offer) => _schedule!.FindActiveTimeWindow(offer)!.PlannedTimes != null;

    /// <param name="themeInCalendar">The theme of date night in the calendar; null if the calendar does not contain the event.</param>
    private List<SpecialOfferConfig> GetOffersForEventVariantsOfPlayer(
        int dateNightVariant,
        int miniBoardVariant = 0,
        string? themeInCalendar = null
    )
    {
        // The offers name their event by these strings, while the event in the calendar takes its
        // id from FeatureIDs.DateNight. Both have to mean the same event.
        const string DateNightId = "2",
            MiniBoardId = "10",
            AnotherEventId = "9";
        // The schedule is not told the variants directly, so the attributes must be set before it
        // adjusts the offers.
        UserAttributes.Current.SetAttribute(CustomUserAttributeNames.DateNightVariant, dateNightVariant);
        UserAttributes.Current.SetAttribute(CustomUserAttributeNames.MiniBoardVariant, miniBoardVariant);
        var offers = new SpecialOffersConfig
        {
            FeatureOffers =
            [
                CreateOffer(DateNightCardOfferId, DateNightId),
                CreateOffer(DateNightOfferId, DateNightId, useFeatureTime: true),
                CreateOffer(OfferIdOfSecondMiniBoardVariant, MiniBoardId),
                CreateOffer(OfferIdOfFirstMiniBoardVariant, MiniBoardId),
                CreateOffer(OfferIdOfOtherEvent, AnotherEventId),
            ],
        };
        // Without a theme the list of events in the calendar stays empty.
        var dateNight =
            themeInCalendar == null ? "" : $$"""{ "EventID": {{FeatureIDs.DateNight}}, "AddressableLabel": "{{themeInCalendar}}" }""";
        _schedule = new(offers);
        // The outcome is read from the same config afterwards, in the order in which the offers
        // were listed above; the tests compare this order too.
        _schedule.AdjustOffersToPlayersEventVariants(CreateCalendar("", dateNight));
        return offers.FeatureOffers;
    }
}
