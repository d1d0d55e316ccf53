/*
 * Forecasts events by running the real game headlessly with its clock set to chosen days. The
 * constructor starts it once to read the calendar and to record a player save;
 * RunGameAndFindEventRuns then restores that save for each day, and merges the runs that the
 * player sees with planned ones that are missing. PrintForecast does this for consecutive days,
 * while FindMissingEvents covers a year for several profiles and first picks a small set of days
 * to simulate. StartGame changes static settings, so forecasts must run one after the other. Each
 * instance owns a temporary folder, which Dispose deletes.
 */
using System.Globalization;

namespace Workbench;

/// <summary>
/// Lists the events and offers that players will get. Starts the game on each future day, and compares its events with the calendar.
/// </summary>
internal sealed class EventForecast : IDisposable
{
    public const string ConfigProfileSettingName = "ServiceProfile";

    public const int SimulatedPlayerLevel = 60;

    private const int DaysSearchedForMissingEvents = 365;

    /// <summary>The game checks for new offers twice a second.</summary>
    private const float SecondsUntilOffersAppear = 0.6f;

    private static readonly TimeSpan TimeFromEventStartToCheck = TimeSpan.FromMinutes(5);

    private readonly string _gameDataFolder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
    private readonly string _configProfileName;
    /// <summary>
    /// Written back before each simulated day, so that no day depends on what the game saved on
    /// another.
    /// </summary>
    private readonly byte[] _playerSave;
    private readonly FeatureCalendarConfig _featureCalendar;

    /// <summary>The time of the first check, a few minutes after the events start.</summary>
    private readonly DateTime _firstCheckTime;

    /// <summary>Seasons and albums that start more than a year ahead.</summary>
    private readonly List<string> _seasonsOverAYearAhead;

    /// <summary>Errors that the game logged, with the first day of each.</summary>
    private readonly Dictionary<string, DateTime> _firstDaysByLoggedError = [];

    private EventForecast(string profile, DateTime from)
    {
        // Must be set before StartGame, which passes the name to the game's settings.
        _configProfileName = profile;
        using var game = StartGame(from.Date);
        _featureCalendar = RemoteFeatures.FeatureCalendar.Value;
        _seasonsOverAYearAhead = [.. SeasonChecks.FindSeasonsStartingInOverAYear(from)];
        var start = _featureCalendar.WeeklyRotation ?? new();
        // Drops the time of day from the given date. If the rotation starts at 08:00, the check is
        // at 08:05 on that day, when the events are already running.
        _firstCheckTime = from.Date + new TimeSpan(start.StartHourUTC, start.StartMinuteUTC, 0) + TimeFromEventStartToCheck;
        // In this save no event has started yet, like in that of a player who returns after a long time.
        PlayerCheats.Equip(SimulatedPlayerLevel, boosters: 0);
        // The save file is read on the next line, so the game must be closed here; the using
        // declaration would dispose it only at the end of the constructor.
        game.Close();
        _playerSave = File.ReadAllBytes(Path.Combine(_gameDataFolder, KeyValueStore.FileName));
    }

    private List<string> LoggedErrorsWithDateOfFirstOccurrence =>
        [.. _firstDaysByLoggedError.Select(error => $"On {error.Value:ddd yyyy-MM-dd} the game logs an error: {error.Key}")];

    [Command(
        "weeks [PROFILE] [--from DATE] [--weeks N] [--missed] [--folder DIR]",
        "Prints which events, seasons and offers players will get, and when. Starts the game on each of the coming days.",
        "PROFILE  A folder in content/service; otherwise the default profile",
        "--from DATE  The first day, such as 2026-11-09; otherwise today",
        "--weeks N  The number of weeks; otherwise 4",
        "--missed  Prints only what is scheduled within a year but will not appear, in any profile",
        "--folder DIR  Uses this copy of the folder \"content\" instead"
    )]
    public static int Run(CommandArguments arguments)
    {
        var from = GetFirstForecastDay(arguments);
        // Must precede the steps below, which read profiles and files from the content folder.
        Assets.ContentFolder = arguments.FindOptionValue("--folder") ?? Assets.ContentFolder;
        // This branch looks at all profiles, so it comes before the PROFILE argument is read.
        if (arguments.HasOption("--missed"))
        {
            FindMissingEvents(from, LocalConfigProfile.ProfileNames).ForEach(Console.WriteLine);
            return 0;
        }
        var profile = GetConfigProfileName(arguments);
        // The game would ignore a file that it cannot read.
        var fileErrors = ContentCheckRunner.FindFileErrors();
        if (fileErrors.Count > 0)
            throw new HeadlessGameException(string.Join('\n', fileErrors));
        using var forecast = new EventForecast(profile, from);
        forecast.PrintForecast(7 * arguments.GetOptionNumber("--weeks", 4));
        return 0;
    }

    private static DateTime GetFirstForecastDay(CommandArguments arguments)
    {
        var text = arguments.FindOptionValue("--from");
        if (text == null)
            return DateTime.UtcNow;
        return DateTime.TryParse(text, CultureInfo.InvariantCulture, out var date)
            ? date
            : throw new HeadlessGameException($"--from needs a date such as 2026-11-09, not '{text}'");
    }

    private static string GetConfigProfileName(CommandArguments arguments)
    {
        var profile = arguments.PositionalArguments.FirstOrDefault()
            ?? AppSettings.Get(ConfigProfileSettingName, LocalConfigProfile.DefaultProfileName);
        return LocalConfigProfile.ProfileNames.Contains(profile)
            ? profile
            : throw new HeadlessGameException($"There is no profile '{profile}' in content/service");
    }

    /// <summary>
    /// A fraction of a day counts as a whole one: half a week is 3.5, which gives the days 0 to 3.
    /// </summary>
    private void PrintForecast(float dayCount)
    {
        Console.WriteLine($"{"from (UTC)", -22}{"until", -22}{"what players see", -22}type and ID in the config");
        // An event that runs for several days is found again on each of them. Kind, ID and start
        // identify a run, so it is printed once, but its next run gets a line of its own.
        var printedRuns = new HashSet<(string, string, long)>();
        for (var day = 0; day < dayCount; day++)
            foreach (var eventRun in RunGameAndFindEventRuns(_firstCheckTime.AddDays(day)).OrderBy(eventRun => eventRun.StartMs))
                if (printedRuns.Add((eventRun.Kind, eventRun.ID, eventRun.StartMs)))
                    Console.WriteLine(eventRun);
        // Must follow the loop, because the errors are collected while the days are simulated.
        LoggedErrorsWithDateOfFirstOccurrence.ForEach(Console.WriteLine);
    }

    /// <summary>Returns the events that players miss within a year. Each line starts with the name of the profile.</summary>
    public static List<string> FindMissingEvents(DateTime from, params IEnumerable<string> profiles)
    {
        List<string> missedEvents = [];
        // The keys are boxed tuples, which compare by value, so equal entries from different
        // forecasts match.
        HashSet<object> checkedEntries = [];
        HashSet<string> reportedSeasons = [];
        foreach (var profile in profiles.Where(DoesProfileConfigureEvents))
        {
            using var forecast = new EventForecast(profile, from);
            // Skips calendar entries that were already checked in an earlier profile with the same configuration files.
            var daysOfNewEntries = forecast
                .FindDaysOfFirstRunByCalendarEntry()
                .Where(entry => checkedEntries.Add(entry.Key))
                .Select(entry => entry.Days)
                .ToList();
            // ToList simulates the chosen days here, so that the logged errors are complete when
            // they are read below.
            var missedRuns = ChooseDaysCoveringAllEventRuns(daysOfNewEntries)
                .SelectMany(forecast.RunGameAndFindEventRuns)
                .Where(eventRun => eventRun.IsNeverShownOrShownTooBriefly)
                .Select(eventRun => $"{eventRun}")
                .Distinct()
                .ToList();
            // Add is false for a season that an earlier profile already reported, so it appears
            // only under the first one.
            var newSeasons = forecast._seasonsOverAYearAhead.Where(reportedSeasons.Add).ToList();
            string[] lines = [.. missedRuns, .. newSeasons, .. forecast.LoggedErrorsWithDateOfFirstOccurrence];
            missedEvents.AddRange(lines.Select(line => $"{profile}: {line}"));
        }
        return missedEvents;
    }

    public void Dispose() => Directory.Delete(_gameDataFolder, recursive: true);

    /// <summary>
    /// Simulating a profile is slow, so FindMissingEvents skips those without a file of their own
    /// for any feature, the calendar or the board weeks.
    /// </summary>
    private static bool DoesProfileConfigureEvents(string profile) =>
        FeatureList
            .AllFeatures.SelectMany(feature => feature.RemoteConfigs)
            .Concat([RemoteFeatures.FeatureCalendar, RemoteFeatures.BoardWeeks])
            .Any(record => Assets.Exists($"service/{profile}/{record.Key}.json"));

    private HeadlessGame StartGame(DateTime time)
    {
        const string AnyError = "";
        Assets.CachesParsedJson = true;
        var game = new HeadlessGame(_gameDataFolder)
        {
            ExpectedErrorText = AnyError,
            LocalContentPackFolders = ContentPackWriter.PackFolders,
        };
        // These settings are static and outlive a game, so each start sets them again, and they
        // must be in place before game.Start.
        HeadlessGame.SetPaymentStoreEnabled(true);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        AppSettings.SettingOverridesByName[nameof(BuildConfig.AddressableCdnHost)] = "";
        AppSettings.SettingOverridesByName[ConfigProfileSettingName] = _configProfileName;
        // SpecifyKind only labels the time as UTC and does not shift it, so a date from --from
        // keeps its hour in any time zone.
        Device.VirtualUtcNow = DateTime.SpecifyKind(time, DateTimeKind.Utc);
        try
        {
            return game.Start();
        }
        catch (Exception failure)
        {
            // Adds the day and the profile to the failure, in an exception type that the command
            // line prints without a stack trace.
            throw new HeadlessGameException(
                $"On {time:ddd yyyy-MM-dd} the game does not start with the profile {_configProfileName}: {failure.Message}"
            );
        }
    }

    private List<UpcomingEventRun> RunGameAndFindEventRuns(DateTime time)
    {
        File.WriteAllBytes(Path.Combine(_gameDataFolder, KeyValueStore.FileName), _playerSave);
        using var game = StartGame(time);
        game.RunFor(SecondsUntilOffersAppear);
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var shownRuns = PlayerVisibleEventRunFinder.FindEventRunsVisibleToPlayer().ToList();
        var plannedRuns = new PlannedEventRuns(RemoteFeatures.FeatureCalendar.Value);
        // Uses only the first line as the key, so the same message with different details below it
        // counts once. TryAdd keeps the earliest day because both callers simulate days in
        // ascending order.
        foreach (var error in game.LoggedExpectedErrors)
            _firstDaysByLoggedError.TryAdd(error.Split('\n')[0], time);
        var missingRuns = plannedRuns
            .GetEventRunsAt(now)
            .Where(planned => !shownRuns.Exists(planned.IsSameEvent))
            .Select(ExplainMissingRun)
            .OfType<UpcomingEventRun>();
        // Building the list here runs the lazy queries above while the game is still open; they
        // read its log messages, and it is disposed on return.
        return [.. shownRuns.Concat(missingRuns).Select(eventRun => eventRun.WithLocalizedName())];

        // Planned runs for which this returns null are dropped by OfType above.
        UpcomingEventRun? ExplainMissingRun(UpcomingEventRun planned) =>
            MissingEventExplainer.AddExplanationToEventRun(
                planned,
                plannedRuns.DoesCalendarSetDurationOfRun(planned, now),
                game.LogMessages
            );
    }

    /// <summary>Returns for each entry of the calendar the days of its first event run.</summary>
    private IEnumerable<(object Key, List<DateTime> Days)> FindDaysOfFirstRunByCalendarEntry()
    {
        // Works from the calendar alone, so searching a whole year does not start a game for each
        // day.
        var plannedRuns = new PlannedEventRuns(_featureCalendar);
        var runsByEntry =
            from day in Enumerable.Range(0, DaysSearchedForMissingEvents).Select(index => _firstCheckTime.AddDays(index))
            from eventRun in plannedRuns.GetEventRunsAt(new DateTimeOffset(day, TimeSpan.Zero).ToUnixTimeMilliseconds())
            group (eventRun.StartMs, Day: day) by GetCalendarEntryKey(eventRun);
        return runsByEntry.Select(runs => (runs.Key, GetDaysOfFirstRun(runs)));

        // Grouping keeps the ascending order of the days. If a run is active from Monday to
        // Wednesday and the next starts a week later, TakeWhile stops there and returns three
        // days. A group has at least one element, so the list is not empty, which
        // ChooseDaysCoveringAllEventRuns relies on.
        static List<DateTime> GetDaysOfFirstRun(IEnumerable<(long StartMs, DateTime Day)> runsSortedByDay)
        {
            var firstStart = runsSortedByDay.First().StartMs;
            return [.. runsSortedByDay.TakeWhile(eventRun => eventRun.StartMs == firstStart).Select(eventRun => eventRun.Day)];
        }
    }

    /// <summary>Returns as few days as possible that together contain a day of each event run.</summary>
    private static List<DateTime> ChooseDaysCoveringAllEventRuns(List<List<DateTime>> daysOfEventRuns)
    {
        List<DateTime> chosenDays = [];
        // Going by the last day and choosing it only for uncovered runs keeps the number of days
        // minimal, as the days of a run are consecutive. For runs on days 1-3, 2-5 and 4-6 it
        // chooses day 3, which also covers the second run, and then day 6.
        foreach (var daysOfRun in daysOfEventRuns.OrderBy(days => days[^1]))
        {
            var isCovered = daysOfRun.Exists(chosenDays.Contains);
            if (!isCovered)
                chosenDays.Add(daysOfRun[^1]);
        }
        return chosenDays;
    }

    private object GetCalendarEntryKey(UpcomingEventRun eventRun)
    {
        // The calendar can contain the same event in several parts, so the key includes the start and the length of the part.
        var hasSeveralParts = eventRun.Kind is UpcomingEventRun.KindForRecurringEvents or UpcomingEventRun.KindForOffers;
        // Without a rotation the cycle is one week. With two weeks, runs that start 14 days apart
        // have the same remainder and so belong to one entry, but runs 7 days apart do not.
        var cycleMs = (_featureCalendar.WeeklyRotation?.CycleWeeks ?? 1) * FeatureCalendar.MsPerWeek;
        var part = hasSeveralParts ? (eventRun.StartMs % cycleMs, eventRun.EndMs - eventRun.StartMs) : default;
        // The config path keeps events with the same ID apart when profiles take them from
        // different files; with the same path, FindMissingEvents checks them only once.
        return (eventRun.Kind, eventRun.ID, part, MissingEventExplainer.GetConfigPath(eventRun));
    }
}
