/*
 * Finds the first cause that explains why a planned run is absent from the game and writes it into
 * the run's remark. FindReason asks first whether the event exists and its configuration can be
 * read, then whether it is disabled, has a duration, or is limited to some players or levels; one
 * chained conditional covers the remaining content errors. The entries come from what ConfigEngine
 * evaluates for the player, while the files in content/service supply the paths to name and the
 * rules to compare with. The outcome is null, a run with only a new remark, or a run marked as
 * missed.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Why players don't have what the calendar plans, in words that lead to the place.</summary>
internal static class MissingEventReason
{
    /// <returns>None where somebody has switched it off.</returns>
    /// <param name="log">Of the game in which it is missing.</param>
    public static UpcomingEventRun? FindReason(UpcomingEventRun eventRun, bool hasDuration, IEnumerable<string> log)
    {
        // The pattern both rejects null and binds record, which the rest of the method uses.
        if (FindConfig(eventRun) is not { } record)
            return MarkAsMissed(eventRun, "the game has no such event");
        // Offers wait for the calendar, too.
        var keys = new[] { record.Key, RemoteFeatures.FeatureCalendar.Key };
        // The event's own key precedes the calendar's, so its file is named if both are malformed.
        // The log is enumerated once or more here and perhaps again below, so it must allow
        // repeated enumeration.
        if (keys.FirstOrDefault(key => log.Any(line => line.Contains($"{key} is malformed: "))) is { } unread)
            return MarkAsMissed(eventRun, $"the game cannot read {GetConfigPath(unread)}");
        var (place, entries) = (GetConfigPath(record.Key), FindEntries(eventRun, FindRemoteConfig(record.Key)));
        // Has to precede the duration check: an event switched off on purpose should give null
        // even if its DurationDays is missing.
        if (entries.Exists(IsDisabled))
            return null;
        if (!hasDuration)
            return MarkAsMissed(
                eventRun,
                $"its part of the week needs DurationDays in {GetConfigPath(RemoteFeatures.FeatureCalendar.Key)}"
            );
        // The player gets nothing, yet the rules in the file do contain the event, so it is
        // limited to others. This is no mistake, and the run keeps its end and is not marked as
        // missed.
        if (
            entries.Count == 0
            && FindConfigFile(record.Key) is { } file
            && FindEntries(eventRun, ConfigProfile.ReadFeature(file).Record["Rules"]).Count > 0
        )
            return eventRun with { Remark = $"only for some players, as {place} says" };
        // Max ignores entries without a level. If none has one, or there are no entries, the
        // result is null and the pattern fails. A level equal to PlayerLevel fails as well, since
        // only a higher one keeps the event from the player.
        if (entries.Max(FindUnlockLevel) is { } level and > EventForecast.PlayerLevel)
            return eventRun with { Remark = $"only from level {level} on, as {place} says" };
        // The first matching branch wins, so the order matters. The first branch handles an offer
        // without entries, which is what makes entries[0] valid in the second. GetThemeFile gives
        // null for kinds without such a file, and the chain moves on. The game's log is consulted
        // only after the checks that can name a concrete mistake, and the plain path is the last
        // resort.
        var reason =
            eventRun.Kind == UpcomingEventRun.OfferKind && entries.Count == 0 ? $"it is not among the offers of its profile: {place}"
            : eventRun.Kind == UpcomingEventRun.OfferKind && FindMissingMembers(entries[0]) is { Count: > 0 } gaps
                ? $"it needs {string.Join(", ", gaps)} in {place}"
            : GetThemeFile(eventRun) is { } look && !Assets.Exists(look) ? $"there is no content/{look}, nor does a pack bring it"
            : FindEvent(eventRun) is { } known && known.MainConfig?.ID != known.EventID ? $"it needs \"ID\": {eventRun.ID} in {place}"
            : FindOtherEventWithSameId(eventRun) is { } other
                ? $"its ID {eventRun.ID} also stands in {GetConfigPath(other.RemoteConfigs.First().Key)}"
            : log.FirstOrDefault(line => line.Contains($"{record.Key} is not played: ")) is { } line ? $"{line.Split(": ")[^1]}: {place}"
            : $"see {place}";
        return MarkAsMissed(eventRun, reason);
    }

    /// <summary>The file that speaks for the profile that is played.</summary>
    public static string GetConfigPath(UpcomingEventRun eventRun) =>
        GetConfigPath(FindConfig(eventRun)?.Key ?? RemoteFeatures.FeatureCalendar.Key);

    /// <summary>
    /// Adds the content/ prefix that FindConfigFile leaves out. The calendar falls back to its
    /// default file, while another key without a file is named as it is.
    /// </summary>
    private static string GetConfigPath(string key) =>
        FindConfigFile(key) is { } file ? $"content/{file}"
        : key == RemoteFeatures.FeatureCalendar.Key ? "content/defaults/default_feature_calendar_config.json"
        : $"{key}, which no file in content/service delivers";

    /// <summary>
    /// The order of the array is the precedence: the profile from the settings wins over the
    /// default profile. Select is lazy, so the second path is tested only if the first does not
    /// exist.
    /// </summary>
    private static string? FindConfigFile(string key) =>
        new[] { Settings.Get(EventForecast.ProfileSetting), ConfigProfile.DefaultProfile }
            .Select(profile => $"service/{profile}/{key}.json")
            .FirstOrDefault(Assets.Exists);

    /// <summary>
    /// Works on a copy, so the run passed in keeps its planned end. The copy's end is 0 because no
    /// end was observed in the game.
    /// </summary>
    private static UpcomingEventRun MarkAsMissed(UpcomingEventRun eventRun, string reason) =>
        eventRun with
        {
            End = 0,
            IsMissed = true,
            Remark = reason,
        };

    /// <summary>
    /// Gives null for a recurring event whose ID no feature has. The last case takes in offers and
    /// any kind not listed.
    /// </summary>
    private static RemoteFeature? FindConfig(UpcomingEventRun eventRun) =>
        eventRun.Kind switch
        {
            UpcomingEventRun.EventKind => FindEvent(eventRun)?.RemoteConfigs.First(),
            UpcomingEventRun.BoardWeekKind => RemoteFeatures.EventBoards,
            UpcomingEventRun.SeasonKind => SeasonPassFeature.Config,
            UpcomingEventRun.AlbumKind => CardAlbumFeature.Config,
            _ => SpecialOffersFeature.Config,
        };

    /// <summary>
    /// Paths are relative to content/, as Assets.Exists expects them; the caller adds the prefix
    /// for the message.
    /// </summary>
    private static string? GetThemeFile(UpcomingEventRun eventRun) =>
        eventRun.Kind switch
        {
            UpcomingEventRun.BoardWeekKind => $"events/{eventRun.ID}/event.json",
            UpcomingEventRun.SeasonKind => $"seasons/{eventRun.ID}.json",
            UpcomingEventRun.AlbumKind => $"albums/{eventRun.ID}.json",
            _ => null,
        };

    private static IEnumerable<RecurringEventFeature> RecurringEvents => FeatureList.AllFeatures.OfType<RecurringEventFeature>();

    /// <summary>
    /// Compares as text because the run's ID is a string. Other kinds give null at once, so the
    /// event checks in FindReason pass them by.
    /// </summary>
    private static RecurringEventFeature? FindEvent(UpcomingEventRun eventRun) =>
        eventRun.Kind == UpcomingEventRun.EventKind ? RecurringEvents.FirstOrDefault(known => $"{known.EventID}" == eventRun.ID) : null;

    /// <summary>Of two events with the same number only one is played.</summary>
    private static RecurringEventFeature? FindOtherEventWithSameId(UpcomingEventRun eventRun) =>
        eventRun.Kind == UpcomingEventRun.EventKind
            ? RecurringEvents.FirstOrDefault(other => $"{other.EventID}" != eventRun.ID && $"{other.MainConfig?.ID}" == eventRun.ID)
            : null;

    /// <summary>What the rules give the player who looks.</summary>
    private static JToken? FindRemoteConfig(string key) =>
        ConfigEngine.GetInstance()!.EvaluateFeature(key, saveToDisk: false).Result
            is { Source: not ConfigUtils.FeatureSourceDefaultValue } given
            ? given.Value
            : null;

    /// <summary>
    /// A null or scalar record gives an empty list. Otherwise objects at any depth are examined:
    /// offers must match by OfferID and board weeks by Index, where a numeric 3 equals "3" after
    /// the cast, and other kinds keep all objects including the root.
    /// </summary>
    private static List<JObject> FindEntries(UpcomingEventRun eventRun, JToken? record) =>
        [
            .. ((record as JContainer)?.DescendantsAndSelf() ?? [])
                .OfType<JObject>()
                .Where(entry =>
                    eventRun.Kind switch
                    {
                        UpcomingEventRun.OfferKind => (string?)entry["OfferID"] == eventRun.ID,
                        UpcomingEventRun.BoardWeekKind => (string?)entry["Index"] == eventRun.ID,
                        _ => true,
                    }
                ),
        ];

    /// <summary>
    /// The constant patterns match booleans only, so "Disabled": true counts, but "Disabled":
    /// "true" does not.
    /// </summary>
    private static bool IsDisabled(JObject entry) =>
        entry
            .Properties()
            .Any(member =>
                member
                    is { Name: "Disable" or "Disabled" or "DisableCollection", Value: JValue { Value: true } }
                        or { Name: "Active" or "Enabled", Value: JValue { Value: false } }
            );

    /// <summary>
    /// The strictest member counts: MinimumLevel 6 and EventLevel 9 give 9. Without any of them the
    /// result is null, not 0.
    /// </summary>
    private static int? FindUnlockLevel(JObject entry) =>
        ((string[])["UnlockLevel", "MinimumLevel", "EventLevel", "TeaserShowLevel"]).Max(member => (int?)entry[member]);

    /// <summary>What it lacks of all that each offer in the usual profile has.</summary>
    private static List<string> FindMissingMembers(JObject offer) =>
        [
            .. ConfigProfile.FindForcedValue(SpecialOffersFeature.Config.Key)!["SpecialOffers"]!
                .OfType<JObject>()
                .Where(other => $"{other["OfferID"]}" != $"{offer["OfferID"]}")
                .Select(GetFilledMembers)
                .Aggregate((common, members) => common.Intersect(members))
                .Except(GetFilledMembers(offer))
                .Select(member => member.Split('.')[0] is var outer && offer[outer] == null ? outer : member)
                .Distinct(),
        ];

    /// <summary>
    /// Cutting off the entry's own path makes members comparable between offers:
    /// "SpecialOffers[0].Price" and "SpecialOffers[4].Price" both become "Price". Members set to
    /// null, false, 0 or empty text are treated as lacking.
    /// </summary>
    private static IEnumerable<string> GetFilledMembers(JObject entry) =>
        entry
            .Descendants()
            .OfType<JValue>()
            // How many packages there are, and which are free, depends on the kind of offer.
            .Where(value => value.Value is not (null or false or 0L or "") && !value.Path.Contains("Packages["))
            .Select(value => value.Path[entry.Path.Length..].TrimStart('.'));
}
