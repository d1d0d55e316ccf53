/*
 * Checks which planned events and offers EventForecast.FindMissingEvents reports and which file it
 * blames. Apart from the test of the local profiles, the tests write changed configs for the
 * profile "tried" into a ContentFolderCopy, run the forecast for that profile and examine the
 * returned lines. The using declaration keeps the copy alive to the end of the method, so it still
 * exists when the assertion reads those lines.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>The forecast lists planned events and offers that players will not get.</summary>
public sealed class EventForecastTests
{
    /// <summary>
    /// The cycle has one week, so the same plan applies to whichever week is forecast. Events 1, 2,
    /// 8 and 4 run for seven days from day 0, while the part with event 5 has no DurationDays and
    /// therefore shows up in the forecast.
    /// </summary>
    private const string CalendarWithoutDurationOfEvent5 = """
        {
          WeeklyRotation: {
            CycleWeeks: 1, StartHourUTC: 8,
            Weeks: [{
              Parts: [
                { StartDay: 0, DurationDays: 7, Events: [{ EventID: 1 }, { EventID: 2 }, { EventID: 8 }, { EventID: 4 }] },
                { StartDay: 1, Events: [{ EventID: 5 }] }
              ]
            }]
          },
          OfferCalendar: { Weeks: [{ Parts: [{ StartDay: 0, DurationDays: 7, DefaultOfferIDs: ['triple_treat'] }] }] }
        }
        """;

    private static readonly DateTime ForecastStart = new(2026, 11, 9);

    [Fact]
    public void AllEventsInTheGamesOwnCalendarsTakePlace() =>
        Assert.Empty(EventForecast.FindMissingEvents(ForecastStart, LocalConfigProfile.ProfileNames));

    [Fact]
    public void TheForecastListsEventsAndOffersThatAreMissingByMistake()
    {
        using var content = new ContentFolderCopy();
        WriteConfigRules(content, "qr_feature_calendar", $"{{ Force: {CalendarWithoutDurationOfEvent5} }}");
        // Most players get an event with a wrong ID.
        WriteConfigRules(
            content,
            "qr_orlans_date_night_config",
            $"{{ {ConditionMetByFewPlayers}, Force: {{ $base: 'qr_orlans_date_night_config' }} }}, {{ Force: {{ $base: 'qr_orlans_date_night_config', ID: 3 }} }}"
        );
        // In the removal below, ToList collects the lazy SelectTokens matches before the tree
        // changes. The parent of a value is its JProperty, so removing the parent deletes the
        // whole Active member.
        var offers = JObject.Parse(Assets.ReadText("service/default/qr_offers.json"));
        // All offers are inactive, but the calendar contains only triple_treat.
        offers.SelectTokens("$..SpecialOffers[*].Active").ToList().ForEach(active => active.Parent!.Remove());
        content.WriteFile("service/tried/qr_offers.json", $"{offers}");

        Assert.Equal(
            [
                "event 2: \"ID\" must be 2 in content/service/tried/qr_orlans_date_night_config.json",
                MessageAboutMissingDurationOfEvent5,
                "offer triple_treat: Active must be set in content/service/tried/qr_offers.json",
            ],
            DescribeMissingEvents()
        );
    }

    [Fact]
    public void TheForecastDoesNotListEventsThatAreSwitchedOffOnPurpose()
    {
        using var content = new ContentFolderCopy();
        WriteConfigRules(content, "qr_feature_calendar", $"{{ Force: {CalendarWithoutDurationOfEvent5} }}");
        WriteConfigRules(content, "qr_orlans_pinata_party_config", "{ Force: { $base: 'qr_orlans_pinata_party_config', Disable: true } }");
        // Most players get no config of this event.
        WriteConfigRules(
            content,
            "qr_guess_who_config",
            $"{{ {ConditionMetByFewPlayers}, Force: {{ $base: 'qr_guess_who_config' }} }}, {{ Force: 0 }}"
        );
        const int TooHighLevel = EventForecast.SimulatedPlayerLevel + 5;
        WriteConfigRules(
            content,
            "qr_orlans_rush_config",
            $"{{ Force: {{ $base: 'qr_orlans_rush_config', MinimumLevel: {TooHighLevel}, MinimumLevelForTeaserShow: {TooHighLevel} }} }}"
        );

        // Event 5 stays in the result as a control: an empty list could also mean that the
        // forecast had not read the changed calendar.
        Assert.Equal([MessageAboutMissingDurationOfEvent5], DescribeMissingEvents());
    }

    /// <summary>
    /// A rule with this condition stands before an unconditional one. The forecast follows the
    /// second rule, as the message about the wrong ID 3 in the first test shows.
    /// </summary>
    private const string ConditionMetByFewPlayers = "Condition: { level: { $gte: 99 } }";

    private const string MessageAboutMissingDurationOfEvent5 =
        "event 5: DurationDays of its part of the week must be at least 1 in content/service/tried/qr_feature_calendar.json";

    private static void WriteConfigRules(ContentFolderCopy content, string key, string rules) =>
        content.WriteFile($"service/tried/{key}.json", $"{{ Rules: [{rules}] }}");

    /// <summary>
    /// Keeps the text after the last double space of a line, so a message must not contain two
    /// spaces in a row. Sorting makes the expected lists independent of the forecast's own order.
    /// </summary>
    private static IEnumerable<string> DescribeMissingEvents() =>
        EventForecast.FindMissingEvents(ForecastStart, "tried").Select(line => line.Split("  ")[^1]).Order();

    [Fact]
    public void TheForecastNamesTheOffersFileThatCausesAMissingOffer()
    {
        var (calendar, offers) = CreateCalendarWithWeekendTrioOffer();
        offers.SelectToken("SpecialOffers[?(@.OfferID == 'weekend_trio')]")!["AddressableLabel"] = "";

        AssertForecastReportsMissingWeekendTrioOffer(
            calendar,
            offers,
            "AddressableLabel must be set in content/service/tried/qr_offers.json"
        );
    }

    [Fact]
    public void TheForecastNamesTheCalendarFileThatCausesAMissingOffer()
    {
        var (calendar, offers) = CreateCalendarWithWeekendTrioOffer();
        // The number makes the calendar unreadable as a whole, so the reason names the calendar
        // file although the offer itself is intact.
        const int NumberInsteadOfList = 10100;
        calendar["DefaultBoardEventIndexes"] = NumberInsteadOfList;

        AssertForecastReportsMissingWeekendTrioOffer(
            calendar,
            offers,
            "the game cannot read content/service/tried/qr_feature_calendar.json"
        );
    }

    /// <summary>
    /// Replacing the offer ID makes the calendar plan weekend_trio. The clone keeps a test's edits
    /// away from the token that FindFeatureOverride returned.
    /// </summary>
    private static (JToken Calendar, JToken Offers) CreateCalendarWithWeekendTrioOffer() =>
        (
            JObject.Parse(CalendarWithoutDurationOfEvent5.Replace("triple_treat", "weekend_trio")),
            LocalConfigProfile.FindFeatureOverride("qr_offers")!.DeepClone()
        );

    /// <summary>
    /// Looks for one line with this ending and tolerates others, because the calendar still
    /// contains event 5 without a duration.
    /// </summary>
    private static void AssertForecastReportsMissingWeekendTrioOffer(JToken calendar, JToken offers, string reason)
    {
        using var content = new ContentFolderCopy();
        WriteConfigRules(content, "qr_feature_calendar", $"{{ Force: {calendar} }}");
        WriteConfigRules(content, "qr_offers", $"{{ Force: {offers} }}");

        Assert.Contains(EventForecast.FindMissingEvents(ForecastStart, "tried"), line =>
            line.EndsWith($"offer weekend_trio: {reason}", StringComparison.Ordinal)
        );
    }
}
