using System.Globalization;

namespace Workbench;

/// <summary>
/// What players get, and when. The real game says so: it is started on the days to come, and what it shows is held against what the calendar
/// plans.
/// </summary>
internal sealed class EventForecast : IDisposable
{
    public const string ProfileSetting = "ServiceProfile";

    /// <summary>Of the player who looks.</summary>
    public const int PlayerLevel = 60;

    private const int DaysAhead = 365;

    /// <summary>Offers look around twice a second.</summary>
    private const float SecondsPerCheck = 0.6f;

    private static readonly TimeSpan CheckDelay = TimeSpan.FromMinutes(5);

    private readonly string _folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;
    private readonly string _profile;
    private readonly byte[] _playerSave;
    private readonly FeatureCalendarConfig _calendar;

    /// <summary>A little after the hour at which the calendar's parts begin.</summary>
    private readonly DateTime _firstCheckTime;

    /// <summary>Prizes that nobody wins within a year.</summary>
    private readonly List<string> _seasonsOverAYearAhead;

    /// <summary>What the game has logged as errors, each with the first day.</summary>
    private readonly Dictionary<string, DateTime> _firstDaysByError = [];

    private EventForecast(string profile, DateTime from)
    {
        _profile = profile;
        using var game = StartGame(from.Date);
        _calendar = RemoteFeatures.FeatureCalendar.Value;
        _seasonsOverAYearAhead = [.. SeasonChecks.FindSeasonsOverAYearAhead(from)];
        var start = _calendar.WeeklyRotation ?? new();
        _firstCheckTime = from.Date + new TimeSpan(start.StartHourUTC, start.StartMinuteUTC, 0) + CheckDelay;
        // Nothing has begun for her yet, so each look shows what is there for who comes back on that day.
        PlayerCheats.Equip(PlayerLevel, boosters: 0);
        game.Close();
        _playerSave = File.ReadAllBytes(Path.Combine(_folder, Store.FileName));
    }

    private List<string> ErrorMessages =>
        [.. _firstDaysByError.Select(error => $"On {error.Value:ddd yyyy-MM-dd} the game logs an error: {error.Key}")];

    [Command(
        "weeks [PROFILE] [--from DATE] [--weeks N] [--missed] [--folder DIR]",
        "Starts the game on each day to come and tells what players get. With --missed, only what they miss within a year, in any profile."
    )]
    public static int Run(CommandArguments arguments)
    {
        var from = DateTime.UtcNow;
        if (arguments.GetText("--from") is { } date && !DateTime.TryParse(date, CultureInfo.InvariantCulture, out from))
            throw new PlayException($"{date} is no date such as 2026-11-09");
        Assets.ContentFolder = arguments.GetText("--folder") ?? Assets.ContentFolder;
        if (arguments.HasOption("--missed"))
        {
            FindMissedEvents(from, ConfigProfile.ProfileNames).ForEach(Console.WriteLine);
            return 0;
        }
        var profile = arguments.PositionalWords.FirstOrDefault() ?? Settings.Get(ProfileSetting, ConfigProfile.DefaultProfile);
        if (!ConfigProfile.ProfileNames.Contains(profile))
            throw new PlayException($"There is no profile {profile} in content/service");
        // The game would go on without a file that it cannot read.
        if (ContentCheck.FindFileErrors() is { Count: > 0 } faults)
            throw new PlayException(string.Join('\n', faults));
        using var weeks = new EventForecast(profile, from);
        Console.WriteLine($"{"from (UTC)", -22}{"until", -22}{"what players see", -22}its name in the records");
        var told = new HashSet<(string, string, long)>();
        for (var day = 0; day < 7 * arguments.GetNumber("--weeks", 4); day++)
            foreach (var turn in weeks.FindEventRuns(weeks._firstCheckTime.AddDays(day)).OrderBy(turn => turn.Start))
                if (told.Add((turn.Kind, turn.ID, turn.Start)))
                    Console.WriteLine(turn);
        weeks.ErrorMessages.ForEach(Console.WriteLine);
        return 0;
    }

    /// <summary>What players miss within a year, after the name of the profile that plans it.</summary>
    public static List<string> FindMissedEvents(DateTime from, params IEnumerable<string> profiles)
    {
        var (missed, known) = (new List<string>(), new HashSet<object>());
        foreach (var profile in profiles.Where(HasEventConfig))
        {
            using var weeks = new EventForecast(profile, from);
            var turns = weeks
                .FindDaysToCheck(known)
                .SelectMany(weeks.FindEventRuns)
                .Where(turn => turn.IsMissed)
                .Select(turn => $"{turn}")
                .Distinct()
                .ToList();
            missed.AddRange(
                turns.Concat(weeks._seasonsOverAYearAhead.Where(known.Add)).Concat(weeks.ErrorMessages).Select(line => $"{profile}: {line}")
            );
        }
        return missed;
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private static bool HasEventConfig(string profile) =>
        FeatureList
            .AllFeatures.SelectMany(feature => feature.RemoteConfigs)
            .Concat([RemoteFeatures.FeatureCalendar, RemoteFeatures.EventBoards])
            .Any(record => Assets.Exists($"service/{profile}/{record.Key}.json"));

    private HeadlessGame StartGame(DateTime time)
    {
        Assets.CachesJson = true;
        var game = new HeadlessGame(_folder) { ExpectedErrorText = "", LocalPackFolders = ProjectPacks.Folders };
        HeadlessEngine.SetPaymentStoreOpen(true);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = Settings.Overrides[nameof(BuildConfig.AddressableCdnHost)] = "";
        Settings.Overrides[ProfileSetting] = _profile;
        Device.VirtualUtcNow = DateTime.SpecifyKind(time, DateTimeKind.Utc);
        try
        {
            return game.Start();
        }
        catch (Exception failure)
        {
            throw new PlayException($"On {time:ddd yyyy-MM-dd} the game of profile {_profile} does not start: {failure.Message}");
        }
    }

    private List<UpcomingEventRun> FindEventRuns(DateTime time)
    {
        File.WriteAllBytes(Path.Combine(_folder, Store.FileName), _playerSave);
        using var game = StartGame(time);
        game.RunFor(SecondsPerCheck);
        var (now, shown) = (DateUtils.GetCurrentMilliseconds(), ShownEventRuns.FindShownRuns().ToList());
        var planned = new PlannedEventRuns(RemoteFeatures.FeatureCalendar.Value);
        foreach (var error in game.ExpectedErrors)
            _firstDaysByError.TryAdd(error.Split('\n')[0], time);
        var absent = planned
            .GetRunsAt(now)
            .Where(turn => !shown.Exists(turn.IsSameEvent))
            .Select(turn => MissingEventReason.FindReason(turn, planned.HasDuration(turn, now), game.LogMessages))
            .OfType<UpcomingEventRun>();
        return [.. shown.Concat(absent).Select(turn => turn.WithLocalizedName())];
    }

    /// <summary>The fewest days of a year that show each part of the calendar once.</summary>
    /// <param name="checkedParts">What earlier profiles have shown, by the same records.</param>
    private List<DateTime> FindDaysToCheck(HashSet<object> checkedParts)
    {
        var planned = new PlannedEventRuns(_calendar);
        var cycle = (_calendar.WeeklyRotation?.CycleWeeks ?? 1) * FeatureCalendarResolver.MsPerWeek;
        var parts =
            from day in Enumerable.Range(0, DaysAhead).Select(day => _firstCheckTime.AddDays(day))
            from turn in planned.GetRunsAt(new DateTimeOffset(day, TimeSpan.Zero).ToUnixTimeMilliseconds())
            // An event has several parts of the calendar, of which each may be wrong.
            let part = turn.Kind is UpcomingEventRun.EventKind or UpcomingEventRun.OfferKind
                ? (turn.Start % cycle, turn.End - turn.Start)
                : default
            group (turn.Start, Day: day) by (turn.Kind, turn.ID, part, MissingEventReason.GetConfigPath(turn)) into turns
            where checkedParts.Add(turns.Key)
            select turns.TakeWhile(turn => turn.Start == turns.First().Start).Select(turn => turn.Day).ToList();
        List<DateTime> days = [];
        foreach (var part in parts.OrderBy(part => part[^1]))
            if (!part.Exists(days.Contains))
                days.Add(part[^1]);
        return days;
    }
}
