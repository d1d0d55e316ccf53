/*
 * Works out why a planned run does not reach the player and puts the explanation into the run's
 * remark. Explain tests the causes in a fixed order and stops at the first that holds: an unknown
 * event, unreadable configuration, a switch, missing days, rules, levels, then faults in content
 * or IDs. The helpers look up the feature behind the run, the JSON objects that concern it and the
 * file to name in the remark. Nothing is kept between calls, but the answers depend on the loaded
 * features, the configuration engine, the assets and the selected profile.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Why players don't have what the calendar plans, in words that lead to the place.</summary>
internal static class MissingEventReason
{
    /// <returns>None where somebody has switched it off.</returns>
    /// <param name="log">Of the game in which it is missing.</param>
    public static UpcomingEventRun? Explain(UpcomingEventRun turn, bool hasDays, IEnumerable<string> log)
    {
        if (FindRecord(turn) is not { } record)
            return Miss(turn, "the game has no such event");
        // Offers wait for the calendar, too.
        var keys = new[] { record.Key, RemoteFeatures.FeatureCalendar.Key };
        // The record's own key stands first, so it is the one named when the log reports both as
        // malformed.
        if (keys.FirstOrDefault(key => log.Any(line => line.Contains($"{key} is malformed: "))) is { } unread)
            return Miss(turn, $"the game cannot read {PlaceOf(unread)}");
        var (place, entries) = (PlaceOf(record.Key), FindEntries(turn, FindDelivered(record.Key)));
        // For an event, season or album, the entries include nested objects, so a switch deep
        // inside the record counts too.
        if (entries.Exists(IsOff))
            return null;
        if (!hasDays)
            return Miss(turn, $"its part of the week needs DurationDays in {PlaceOf(RemoteFeatures.FeatureCalendar.Key)}");
        // The player was given no entry, yet the raw file has one under its rules, so the rules
        // chose against this player. The run is not marked as missed here, only explained.
        if (entries.Count == 0 && FileOf(record.Key) is { } file && FindEntries(turn, ConfigPack.Read(file).Record["Rules"]).Count > 0)
            return turn with { Remark = $"only for some players, as {place} says" };
        // Max skips entries without a level and gives null when there are none, which fails the
        // pattern. With levels 5 and 12 the remark names 12.
        if (entries.Max(FirstLevel) is { } level and > EventForecast.Level)
            return turn with { Remark = $"only from level {level} on, as {place} says" };
        // The order matters: entries[0] is only reached once the case above has ruled out an offer
        // without entries. The last case merely points to the file.
        var reason =
            turn.Kind == UpcomingEventRun.Offer && entries.Count == 0 ? $"it is not among the offers of its profile: {place}"
            : turn.Kind == UpcomingEventRun.Offer && FindGaps(entries[0]) is { Count: > 0 } gaps
                ? $"it needs {string.Join(", ", gaps)} in {place}"
            : LookOf(turn) is { } look && !Assets.Exists(look) ? $"there is no content/{look}, nor does a pack bring it"
            : FindEvent(turn) is { } known && known.MainConfig?.ID != known.EventID ? $"it needs \"ID\": {turn.ID} in {place}"
            : FindOtherOfItsID(turn) is { } other ? $"its ID {turn.ID} also stands in {PlaceOf(other.Configuration.First().Key)}"
            : log.FirstOrDefault(line => line.Contains($"{record.Key} is not played: ")) is { } line ? $"{line.Split(": ")[^1]}: {place}"
            : $"see {place}";
        return Miss(turn, reason);
    }

    /// <summary>The file that speaks for the profile that is played.</summary>
    public static string PlaceOf(UpcomingEventRun turn) => PlaceOf(FindRecord(turn)?.Key ?? RemoteFeatures.FeatureCalendar.Key);

    private static string PlaceOf(string key) =>
        FileOf(key) is { } file ? $"content/{file}"
        : key == RemoteFeatures.FeatureCalendar.Key ? "content/defaults/default_feature_calendar_config.json"
        : $"{key}, which no file in content/service delivers";

    /// <summary>
    /// The selected profile goes before the default one, so a file in both is reported from the
    /// selected profile. The path is relative to the content folder, which PlaceOf puts in front.
    /// </summary>
    private static string? FileOf(string key) =>
        new[] { Settings.Get(EventForecast.ProfileSetting), ConfigPack.DefaultProfile }
            .Select(profile => $"service/{profile}/{key}.json")
            .FirstOrDefault(Assets.Exists);

    /// <summary>
    /// Returns a changed copy with its end set to 0. Remarks about rules or levels bypass this
    /// method and so keep the run's end.
    /// </summary>
    private static UpcomingEventRun Miss(UpcomingEventRun turn, string reason) => turn with { End = 0, IsMissed = true, Remark = reason };

    private static RemoteFeature? FindRecord(UpcomingEventRun turn) =>
        turn.Kind switch
        {
            UpcomingEventRun.Event => FindEvent(turn)?.Configuration.First(),
            UpcomingEventRun.BoardWeek => RemoteFeatures.EventBoards,
            UpcomingEventRun.Season => SeasonPassFeature.Config,
            UpcomingEventRun.Album => CardAlbumFeature.Config,
            _ => SpecialOffersFeature.Config,
        };

    /// <summary>
    /// Events and offers yield null, which skips the check for a content file in Explain.
    /// </summary>
    private static string? LookOf(UpcomingEventRun turn) =>
        turn.Kind switch
        {
            UpcomingEventRun.BoardWeek => $"events/{turn.ID}/event.json",
            UpcomingEventRun.Season => $"seasons/{turn.ID}.json",
            UpcomingEventRun.Album => $"albums/{turn.ID}.json",
            _ => null,
        };

    private static IEnumerable<RecurringEventFeature> Events => FeatureList.All.OfType<RecurringEventFeature>();

    /// <summary>
    /// The ID of a run is text, so the event's ID is formatted before comparing. Other kinds give
    /// null.
    /// </summary>
    private static RecurringEventFeature? FindEvent(UpcomingEventRun turn) =>
        turn.Kind == UpcomingEventRun.Event ? Events.FirstOrDefault(known => $"{known.EventID}" == turn.ID) : null;

    /// <summary>Of two events with the same number only one is played.</summary>
    private static RecurringEventFeature? FindOtherOfItsID(UpcomingEventRun turn) =>
        turn.Kind == UpcomingEventRun.Event
            ? Events.FirstOrDefault(other => $"{other.EventID}" != turn.ID && $"{other.MainConfig?.ID}" == turn.ID)
            : null;

    /// <summary>What the rules give the player who looks.</summary>
    private static JToken? FindDelivered(string key) =>
        ConfigEngine.GetInstance()!.EvalFeature(key, writeDisc: false).Result is { Source: not ConfigUtils.FeatureSourceDefaultValue } given
            ? given.Value
            : null;

    /// <summary>
    /// A missing record or a plain value gives an empty list. Offers and board weeks are matched by
    /// their ID at whatever depth they stand; other kinds take in the root and all objects below
    /// it.
    /// </summary>
    private static List<JObject> FindEntries(UpcomingEventRun turn, JToken? record) =>
        [
            .. ((record as JContainer)?.DescendantsAndSelf() ?? [])
                .OfType<JObject>()
                .Where(entry =>
                    turn.Kind switch
                    {
                        UpcomingEventRun.Offer => (string?)entry["OfferID"] == turn.ID,
                        UpcomingEventRun.BoardWeek => (string?)entry["Index"] == turn.ID,
                        _ => true,
                    }
                ),
        ];

    /// <summary>
    /// Only JSON booleans match: the text "true" does not switch anything off, and neither does an
    /// absent member.
    /// </summary>
    private static bool IsOff(JObject entry) =>
        entry
            .Properties()
            .Any(member =>
                member
                    is { Name: "Disable" or "Disabled" or "DisableCollection", Value: JValue { Value: true } }
                        or { Name: "Active" or "Enabled", Value: JValue { Value: false } }
            );

    /// <summary>
    /// The highest of the four counts, since absent members are null and Max ignores them:
    /// UnlockLevel 5 with EventLevel 12 gives 12. Without any of them the result is null.
    /// </summary>
    private static int? FirstLevel(JObject entry) =>
        ((string[])["UnlockLevel", "MinimumLevel", "EventLevel", "TeaserShowLevel"]).Max(member => (int?)entry[member]);

    /// <summary>What it lacks of all that each offer in the usual profile has.</summary>
    private static List<string> FindGaps(JObject offer) =>
        [
            .. ConfigPack.FindForced(SpecialOffersFeature.Config.Key)!["SpecialOffers"]!
                .OfType<JObject>()
                .Where(other => $"{other["OfferID"]}" != $"{offer["OfferID"]}")
                .Select(FilledMembers)
                .Aggregate((common, members) => common.Intersect(members))
                .Except(FilledMembers(offer))
                .Select(member => member.Split('.')[0] is var outer && offer[outer] == null ? outer : member)
                .Distinct(),
        ];

    /// <summary>
    /// Paths are cut to start at the entry, so that offers at different positions can be compared:
    /// "SpecialOffers[2].Price.Amount" becomes "Price.Amount" for the entry "SpecialOffers[2]".
    /// FindGaps intersects these paths, then shortens one to its outer member if the offer lacks
    /// that altogether.
    /// </summary>
    private static IEnumerable<string> FilledMembers(JObject entry) =>
        entry
            .Descendants()
            .OfType<JValue>()
            // How many packages there are, and which are free, depends on the kind of offer.
            .Where(value => value.Value is not (null or false or 0L or "") && !value.Path.Contains("Packages["))
            .Select(value => value.Path[entry.Path.Length..].TrimStart('.'));
}
