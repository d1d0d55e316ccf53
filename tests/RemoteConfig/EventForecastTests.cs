using Newtonsoft.Json.Linq;
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

/// <summary>The forecast lists events and offers that the calendar plans but players will not get, with the reason.</summary>
public sealed class EventForecastTests
{
    private const string OneWeekCalendarJson = """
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
        Assert.Empty(EventForecast.FindMissedEvents(ForecastStart, ConfigProfile.ProfileNames));

    [Fact]
    public void TheForecastListsEventsThatAreMissingByMistakeButNotThoseSwitchedOffOnPurpose()
    {
        using var content = new ContentCopy();
        void WriteRules(string key, string rule) => content.Write($"service/tried/{key}.json", $"{{ Rules: [{rule}] }}");
        WriteRules("qr_feature_calendar", $"{{ Force: {OneWeekCalendarJson} }}");
        WriteRules("qr_orlans_pinata_party_config", "{ Force: { $base: 'qr_orlans_pinata_party_config', Disable: true } }");
        const string ForFew = "Condition: { level: { $gte: 99 } }";
        WriteRules(
            "qr_orlans_date_night_config",
            $"{{ {ForFew}, Force: {{ $base: 'qr_orlans_date_night_config' }} }}, {{ Force: {{ $base: 'qr_orlans_date_night_config', ID: 3 }} }}"
        );
        WriteRules("qr_guess_who_config", $"{{ {ForFew}, Force: {{ $base: 'qr_guess_who_config' }} }}, {{ Force: 0 }}");
        // The forecast is made for a player below this level.
        WriteRules(
            "qr_orlans_rush_config",
            "{ Force: { $base: 'qr_orlans_rush_config', MinimumLevel: 65, MinimumLevelForTeaserShow: 65 } }"
        );
        var offers = JObject.Parse(Assets.ReadText("service/default/qr_offers.json"));
        offers.SelectTokens("$..SpecialOffers[*].Active").ToList().ForEach(active => active.Parent!.Remove());
        content.Write("service/tried/qr_offers.json", $"{offers}");

        var missed = EventForecast.FindMissedEvents(ForecastStart, "tried");

        string[] expected =
        [
            "event 2: \"ID\" must be 2 in content/service/tried/qr_orlans_date_night_config.json",
            "event 5: DurationDays of its part of the week must be at least 1 in content/service/tried/qr_feature_calendar.json",
            "offer triple_treat: Active must be set in content/service/tried/qr_offers.json",
        ];
        Assert.Equal(expected, missed.Select(line => line.Split("  ")[^1]).Order());
    }

    [Theory]
    [InlineData("qr_offers", "AddressableLabel", "''", "AddressableLabel must be set in")]
    [InlineData("qr_feature_calendar", "DefaultBoardEventIndexes", "10100", "the game cannot read")]
    public void TheForecastNamesTheFileBecauseOfWhichAnOfferIsMissing(string key, string member, string wrongValue, string reason)
    {
        using var content = new ContentCopy();
        var calendar = JObject.Parse(OneWeekCalendarJson.Replace("triple_treat", "weekend_trio"));
        var offers = ConfigProfile.FindForcedValue("qr_offers")!.DeepClone();
        var trio = offers.SelectToken("SpecialOffers[?(@.OfferID == 'weekend_trio')]")!;
        (key == "qr_offers" ? trio : calendar)[member] = JToken.Parse(wrongValue);
        content.Write("service/tried/qr_feature_calendar.json", $"{{ Rules: [{{ Force: {calendar} }}] }}");
        content.Write("service/tried/qr_offers.json", $"{{ Rules: [{{ Force: {offers} }}] }}");

        var missed = EventForecast.FindMissedEvents(ForecastStart, "tried");

        Assert.Contains(missed, line =>
            line.EndsWith($"offer weekend_trio: {reason} content/service/tried/{key}.json", StringComparison.Ordinal)
        );
    }
}
