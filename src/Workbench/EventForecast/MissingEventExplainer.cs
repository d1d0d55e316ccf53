/*
 * Turns a planned run that the game does not show into a remark telling designers what to correct.
 * AddExplanationToEventRun picks the feature configuration by the run's kind, reads the entries
 * that apply to the simulated player and stops at the first cause that fits, from an unknown event
 * down to errors in the content. It compares two views of a configuration: what RemoteConfigEngine
 * evaluates for that player, and the JSON files under content/service. No state is kept between
 * calls, but the engine instance must exist before entries are looked up.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Explains why the game does not show a planned event, and names the file to correct.</summary>
internal static class MissingEventExplainer
{
    /// <returns>Null if the event was disabled on purpose.</returns>
    /// <param name="logMessages">The log of the game in which the event is missing.</param>
    public static UpcomingEventRun? AddExplanationToEventRun(
        UpcomingEventRun eventRun,
        bool hasDurationInCalendar,
        IEnumerable<string> logMessages
    )
    {
        var config = FindRemoteFeature(eventRun);
        if (config == null)
            return MarkAsMissing(eventRun, "the game has no such event");
        // This runs before the entries are read, because the later checks draw conclusions from
        // them. The log is searched again further down, so logMessages must be a sequence that can
        // be enumerated repeatedly.
        var unreadableKey = FindKeyOfUnreadableConfig(config.Key, logMessages);
        if (unreadableKey != null)
            return MarkAsMissing(eventRun, $"the game cannot read {GetConfigPath(unreadableKey)}");
        var configPath = GetConfigPath(config.Key);
        var entries = FindConfigEntriesOfEvent(eventRun, FindConfigForSimulatedPlayer(config.Key));
        // One disabled entry is enough. This comes before the duration check, so an event that is
        // switched off and also lacks DurationDays gives null instead of an error.
        if (entries.Exists(IsDisabled))
            return null;
        if (!hasDurationInCalendar)
            return MarkAsMissing(
                eventRun,
                $"DurationDays of its part of the week must be at least 1 in {GetConfigPath(RemoteFeatures.FeatureCalendar.Key)}"
            );
        // If the simulated player gets no entry but the rules in the file contain one, the event
        // is meant for others. The run then only gets a remark; its end and its missing flag stay
        // as they are.
        if (entries.Count == 0 && IsOnlyForSomePlayers(eventRun, config.Key))
            return eventRun with { RemarkForDesigners = $"only for some players, as {configPath} says" };
        // The highest requirement decides: entries that need level 5, nothing and level 12 give
        // 12. Max skips nulls and returns null for an empty list, which counts here as level 0.
        var unlockLevel = entries.Max(FindRequiredPlayerLevel) ?? 0;
        if (unlockLevel > EventForecast.SimulatedPlayerLevel)
            return eventRun with { RemarkForDesigners = $"only from level {unlockLevel} on, as {configPath} says" };
        return MarkAsMissing(eventRun, DescribeContentError(eventRun, entries, config.Key, logMessages));
    }

    private static bool IsOnlyForSomePlayers(UpcomingEventRun eventRun, string configKey)
    {
        // Searches everything under "Rules" in the file, whichever player a rule is for. Without a
        // file, or without "Rules", the answer is false.
        var file = FindConfigFile(configKey);
        return file != null && FindConfigEntriesOfEvent(eventRun, LocalConfigProfile.ReadFeatureConfig(file).Record["Rules"]).Count > 0;
    }

    /// <summary>
    /// Tries the causes one after the other and returns the first that applies, so their order
    /// decides what designers read. If none applies, the remark just points to the configuration
    /// file.
    /// </summary>
    private static string DescribeContentError(
        UpcomingEventRun eventRun,
        List<JObject> entries,
        string configKey,
        IEnumerable<string> logMessages
    )
    {
        var configPath = GetConfigPath(configKey);
        // For an offer without any entry, null is passed on and reported as a missing offer.
        var offerError = eventRun.Kind == UpcomingEventRun.KindForOffers ? FindOfferConfigError(entries.FirstOrDefault()) : null;
        if (offerError != null)
            return $"{offerError} in {configPath}";
        var themeFile = GetThemeFilePath(eventRun);
        if (themeFile != null && !Assets.Exists(themeFile))
            return $"content/{themeFile} does not exist, also not in a pack";
        var recurringEvent = FindRecurringEvent(eventRun);
        // A missing MainConfig is reported here too, because null differs from the event's ID.
        if (recurringEvent != null && recurringEvent.MainConfig?.ID != recurringEvent.EventID)
            return $"\"ID\" must be {eventRun.ID} in {configPath}";
        var otherEvent = FindOtherEventWithSameId(eventRun);
        if (otherEvent != null)
            return $"its ID {eventRun.ID} is also used in {GetConfigPath(otherEvent.RemoteConfigs.First().Key)}";
        // The log gives the game's own reason, and the text after the last ": " is kept. A line
        // ending in "is not played: no rewards" gives "no rewards: " followed by the path.
        var logLine = logMessages.FirstOrDefault(line => line.Contains($"{configKey} is not played: "));
        return logLine == null ? $"see {configPath}" : $"{logLine.Split(": ")[^1]}: {configPath}";
    }

    /// <summary>Returns the path of the configuration file that applies to the current profile.</summary>
    public static string GetConfigPath(UpcomingEventRun eventRun) =>
        GetConfigPath(FindRemoteFeature(eventRun)?.Key ?? RemoteFeatures.FeatureCalendar.Key);

    private static string GetConfigPath(string configKey)
    {
        // FindConfigFile returns a path relative to content/, so the prefix is added here. Without
        // a file, only the calendar has a default to point to; for other keys the text says that
        // there is no file.
        var file = FindConfigFile(configKey);
        if (file != null)
            return $"content/{file}";
        return configKey == RemoteFeatures.FeatureCalendar.Key
            ? "content/defaults/default_feature_calendar_config.json"
            : $"{configKey}, which has no file in content/service";
    }

    /// <summary>
    /// The configured profile comes first and the default profile second, so a file in the
    /// configured one hides the file of the same key in the default one. Null means that neither
    /// has it.
    /// </summary>
    private static string? FindConfigFile(string configKey) =>
        new[] { AppSettings.Get(EventForecast.ConfigProfileSettingName), LocalConfigProfile.DefaultProfileName }
            .Select(profile => $"service/{profile}/{configKey}.json")
            .FirstOrDefault(Assets.Exists);

    /// <summary>
    /// Returns a changed copy and leaves the caller's run alone. An end of 0 stands for no end, so
    /// the planned end is not presented as real.
    /// </summary>
    private static UpcomingEventRun MarkAsMissing(UpcomingEventRun eventRun, string reason) =>
        eventRun with
        {
            EndMs = 0,
            IsNeverShownOrShownTooBriefly = true,
            RemarkForDesigners = reason,
        };

    /// <summary>
    /// Null comes from a recurring event whose ID matches no known feature. Kinds without a case of
    /// their own, offers among them, use the configuration of the special offers.
    /// </summary>
    private static RemoteFeature? FindRemoteFeature(UpcomingEventRun eventRun) =>
        eventRun.Kind switch
        {
            UpcomingEventRun.KindForRecurringEvents => FindRecurringEvent(eventRun)?.RemoteConfigs.First(),
            UpcomingEventRun.KindForBoardWeeks => RemoteFeatures.BoardWeeks,
            UpcomingEventRun.KindForSeasons => SeasonPassFeature.RemoteConfig,
            UpcomingEventRun.KindForAlbums => CardAlbumFeature.RemoteConfig,
            _ => SpecialOffersFeature.RemoteConfig,
        };

    /// <summary>
    /// Null means that this kind has no theme file to check, which holds for recurring events and
    /// offers.
    /// </summary>
    private static string? GetThemeFilePath(UpcomingEventRun eventRun) =>
        eventRun.Kind switch
        {
            UpcomingEventRun.KindForBoardWeeks => $"events/{eventRun.ID}/event.json",
            UpcomingEventRun.KindForSeasons => $"seasons/{eventRun.ID}.json",
            UpcomingEventRun.KindForAlbums => $"albums/{eventRun.ID}.json",
            _ => null,
        };

    private static IEnumerable<RecurringEventFeature> RecurringEvents => FeatureList.AllFeatures.OfType<RecurringEventFeature>();

    /// <summary>
    /// A run holds its ID as text, so the feature's ID is formatted before comparing: 12 matches
    /// "12".
    /// </summary>
    private static RecurringEventFeature? FindRecurringEvent(UpcomingEventRun eventRun) =>
        eventRun.Kind == UpcomingEventRun.KindForRecurringEvents
            ? RecurringEvents.FirstOrDefault(known => $"{known.EventID}" == eventRun.ID)
            : null;

    /// <summary>If two events have the same ID, the game plays only one of them.</summary>
    private static RecurringEventFeature? FindOtherEventWithSameId(UpcomingEventRun eventRun) =>
        eventRun.Kind == UpcomingEventRun.KindForRecurringEvents
            ? RecurringEvents.FirstOrDefault(other => $"{other.EventID}" != eventRun.ID && $"{other.MainConfig?.ID}" == eventRun.ID)
            : null;

    /// <summary>Returns the delivered configuration that applies to the simulated player, or null if there is none.</summary>
    private static JToken? FindConfigForSimulatedPlayer(string configKey)
    {
        // Blocks until the evaluation is complete. A value that comes from the built-in default
        // counts as not delivered and becomes null, so the entry list will be empty.
        var result = RemoteConfigEngine.GetInstance()!.EvaluateConfigDefinition(configKey).Result;
        return result is { Source: not ConfigUtils.DefaultValueSourceName } ? result.Value : null;
    }

    /// <summary>
    /// Collects objects at any depth. Offers and board weeks are narrowed down by ID; for other
    /// kinds every nested object is kept, so a switch or level deep inside the configuration counts
    /// as well.
    /// </summary>
    private static List<JObject> FindConfigEntriesOfEvent(UpcomingEventRun eventRun, JToken? config)
    {
        if (config is not JContainer container)
            return [];
        var entries = container.DescendantsAndSelf().OfType<JObject>();
        return eventRun.Kind switch
        {
            UpcomingEventRun.KindForOffers => [.. entries.Where(entry => (string?)entry["OfferID"] == eventRun.ID)],
            UpcomingEventRun.KindForBoardWeeks => [.. entries.Where(entry => (string?)entry["Index"] == eventRun.ID)],
            _ => [.. entries],
        };
    }

    /// <summary>
    /// Only real JSON booleans match: "Enabled": false disables, whereas the text "false", the
    /// number 0 or an absent member does not.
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
    /// Takes the highest of the levels that are set, so UnlockLevel 8 with TeaserShowLevel 5 gives
    /// 8. Absent members are null and are skipped; if none is set, the result is null.
    /// </summary>
    private static int? FindRequiredPlayerLevel(JObject entry) =>
        ((string[])["UnlockLevel", "MinimumLevel", "EventLevel", "TeaserShowLevel"]).Max(member => (int?)entry[member]);

    private static string? FindOfferConfigError(JObject? offer)
    {
        if (offer == null)
            return "the offer is missing";
        var missingMembers = FindMissingOfferSettings(offer);
        return missingMembers.Count > 0 ? $"{string.Join(", ", missingMembers)} must be set" : null;
    }

    private static string? FindKeyOfUnreadableConfig(string eventConfigKey, IEnumerable<string> logMessages)
    {
        // Offers also depend on the configuration of the calendar.
        string[] requiredKeys = [eventConfigKey, RemoteFeatures.FeatureCalendar.Key];
        // The event's own configuration is tested first, so it is the one named if both are
        // malformed.
        return requiredKeys.FirstOrDefault(key => logMessages.Any(line => line.Contains($"{key} is malformed: ")));
    }

    /// <summary>Returns the members that the offer lacks, although all other offers of the default profile have them.</summary>
    private static List<string> FindMissingOfferSettings(JObject offer)
    {
        var offers = LocalConfigProfile.FindFeatureOverride(SpecialOffersFeature.RemoteConfig.Key)!["SpecialOffers"]!.OfType<JObject>();
        var otherOffers = offers.Where(other => $"{other["OfferID"]}" != $"{offer["OfferID"]}");
        // Keeps the paths that the other offers share: {Price, Title} and {Price, Icon} leave
        // {Price}. Aggregate throws on an empty sequence, so DefaultIfEmpty supplies an empty set
        // when there is no other offer, and nothing is reported as missing.
        var pathsInAllOtherOffers = otherOffers
            .Select(GetPathsOfNonDefaultValues)
            .DefaultIfEmpty([])
            .Aggregate((common, paths) => common.Intersect(paths));
        var missingPaths = pathsInAllOtherOffers.Except(GetPathsOfNonDefaultValues(offer));
        return [.. missingPaths.Select(ShortenIfTopLevelMemberIsMissing).Distinct()];

        string ShortenIfTopLevelMemberIsMissing(string path)
        {
            // If the offer has no "Window" at all, "Window.Start" and "Window.Duration" both
            // become "Window", which Distinct then merges into one name.
            var topLevelMember = path.Split('.')[0];
            return offer[topLevelMember] == null ? topLevelMember : path;
        }
    }

    /// <summary>
    /// Paths are made relative to the entry so that offers at different positions can be compared:
    /// "SpecialOffers[2].Window.Duration" becomes "Window.Duration". Null, false, 0 and empty text
    /// count as not set.
    /// </summary>
    private static IEnumerable<string> GetPathsOfNonDefaultValues(JObject entry) =>
        entry
            .Descendants()
            .OfType<JValue>()
            // Packages are not compared, because they depend on the kind of offer.
            .Where(value => value.Value is not (null or false or 0L or "") && !value.Path.Contains("Packages["))
            .Select(value => value.Path[entry.Path.Length..].TrimStart('.'));
}
