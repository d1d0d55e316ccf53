/*
 * Plays the game day by day on a virtual clock and collects logs of what the player met and owned.
 * SimulateNextDay adds a day entry, then for each session restarts the game at the planned hour
 * and lets one SimulatedPlayer, kept for the whole simulation, play all features. During a session
 * a frame handler watches popups; after it, the remaining content and event states are logged. The
 * end-of-day balances are read while the last session's game is still open, because closing or
 * crashing happens only at the next restart.
 */
namespace Workbench;

/// <summary>Simulates a player who uses every feature in two or three play sessions a day.</summary>
public sealed class DailyPlaySimulation(
    HeadlessGame game,
    bool playsOnceADay = false,
    bool buysPackages = false,
    bool isHasty = false,
    bool closesTutorials = false
)
{
    /// <summary>
    /// UTC hours of the sessions, one row per day in turn; 20.5 means 20:30. Days with two and
    /// three sessions alternate.
    /// </summary>
    private static readonly double[][] SessionStartHoursIfPlayingOften =
    [
        [10, 20.5],
        [8, 13, 21],
    ];

    private static readonly double[][] SessionStartHoursIfPlayingOnceADay =
    [
        [18],
    ];

    /// <summary>
    /// Midnight of the virtual day on which this object is created. All session times are counted
    /// from it, so set the virtual clock before the construction.
    /// </summary>
    private readonly DateTime _simulationStartDate = Device.VirtualUtcNow.Date;

    /// <summary>
    /// Replaces the normal closing of the game on days with an even number.
    /// </summary>
    private readonly SaveAudit _saveAudit = new(game);
    private SimulatedPlayer? _player;

    /// <summary>
    /// The number of entries determines which day comes next, so only SimulateNextDay may add one.
    /// </summary>
    public SimulatedDayLog SimulatedDayLog { get; } = new();

    public EventRunLog EventRunLog { get; } = new();

    public SeasonAndEventProgressLog SeasonAndEventProgressLog { get; } = new();

    /// <summary>Describes the event tracks, the levels, the balances of each week, and the days without new content.</summary>
    public string CreateReport() =>
        $"{SeasonAndEventProgressLog.CreateReport()}\n{_player?.PlayerLevelLog.CreateReport(includesTasks: false)}\n{SimulatedDayLog.CreateSummary()}";

    /// <summary>
    /// Limits the whole session, including the home screen and the board week, not just the main
    /// board.
    /// </summary>
    private double MaxPlaySessionMinutes => playsOnceADay ? 9 : 25;

    private double MaxBoardWeekMinutesPerSession => playsOnceADay ? 1.5 : 10;

    /// <exception cref="HeadlessGameException">The game logged an error, or the player can't go on.</exception>
    public void SimulateNextDay()
    {
        var dayIndex = SimulatedDayLog.Entries.Count;
        var dayNumber = dayIndex + 1;
        var midnight = _simulationStartDate.AddDays(dayIndex);
        SimulatedDayLog.Entries.Add(new(dayNumber, midnight));
        EventRunLog.SetCurrentDay(dayNumber);
        var hoursByDay = playsOnceADay ? SessionStartHoursIfPlayingOnceADay : SessionStartHoursIfPlayingOften;
        // The restart ends the previous session, so the first crash of day 2 hits the last session
        // of day 1.
        var crashesInsteadOfClosing = dayNumber % 2 == 0;
        foreach (var hour in hoursByDay[dayIndex % hoursByDay.Length])
        {
            RestartGame(midnight.AddHours(hour), crashesInsteadOfClosing);
            _player ??= CreatePlayer();
            _player.StartPlaySession();
            SimulatePlaySession(_player);
        }
        LogEndOfDay(SimulatedDayLog.Entries[^1]);
    }

    private void RestartGame(DateTime time, bool crashesInsteadOfClosing)
    {
        // Without a player no session has been played yet, so there is no progress whose save
        // could be checked.
        if (_player != null && crashesInsteadOfClosing)
            _saveAudit.CrashGameAndCheckSave();
        else
            game.Close();
        // The clock moves while the game is down, so the game starts with the new time and the
        // player's absence lies between two runs.
        Device.VirtualUtcNow = time;
        game.Start();
        SimulatedDayLog.RegisterForEvents();
    }

    private SimulatedPlayer CreatePlayer() =>
        new(game, isHasty, closesTutorials)
        {
            StopsWhenOutOfEnergy = true,
            SpendsGems = true,
            BuysPackages = buysPackages,
        };

    private void SimulatePlaySession(SimulatedPlayer player)
    {
        // The handler is attached only while the player plays, so popups during the restart are
        // not logged.
        game.FrameCompleted += OnFrame;
        PlayAllFeatures(player, SimulatedDayLog.Entries[^1]);
        LogContentSeenOutsidePopups();
        EventRunLog.OnPlaySessionEnded();
        SeasonAndEventProgressLog.LogProgressOfAllEvents(SimulatedDayLog.Entries[^1].DayNumber);
        game.FrameCompleted -= OnFrame;
    }

    private void PlayAllFeatures(SimulatedPlayer player, SimulatedDayLogEntry entry)
    {
        var startTime = game.PlayedSeconds;
        // Measures game time since the start of the session. The minutes spent in the board week
        // therefore shorten the play on the main board.
        double GetPlayedMinutes() => (game.PlayedSeconds - startTime) / 60;
        // A new player is still in the first tutorials, and does not visit the home screen.
        if (game.User.Level > 2)
            player.VisitHomeScreen(
                name => SimulatedDayLog.LogSeenContent(name),
                entry.HomeScreenPopupsOfEachSession,
                EventRunLog.LogMissingHomeIcons
            );
        player.PlayBoardWeek(MaxBoardWeekMinutesPerSession);
        player.PlayUntil(() => player.HasStoppedForToday || GetPlayedMinutes() > MaxPlaySessionMinutes);
        player.ClaimDailyChallengeRewards();
        // Logged after the rewards are claimed, so the value can exceed the session limit.
        entry.PlaySessionMinutes.Add(GetPlayedMinutes());
    }

    private void OnFrame()
    {
        var popup = game.PopupName;
        if (popup != "none")
            SimulatedDayLog.LogSeenContent(popup);
        EventRunLog.OnFrame();
    }

    private void LogContentSeenOutsidePopups()
    {
        if (game.GameRoot.PlayerSave.BoardTask.TimeLimitedTaskEntity is { TaskStartTime: > 0 })
            SimulatedDayLog.LogSeenContent("a customer in a hurry");
        if (EndlessTreasureHandler.Current is { IsActive: true, IsFashionTrail: true })
            SimulatedDayLog.LogSeenContent("the Hatbox Trail");
        SimulatedDayLog.LogSeenMajorContent($"friend {game.GameRoot.PlayerSave.Meta.MetaLevel}");
        // Passes all chain versions unlocked so far, not just new ones. The log has to recognise
        // names it has already seen.
        foreach (
            var version in CurrentGame
                .ItemChains.GetChainVersionsSortedByUnlockLevel()
                .Where(version => version.UnlockedAtPlayerLevel <= game.User.Level)
        )
            SimulatedDayLog.LogSeenMajorContent($"things from {Localizer.GetText($"key_itemsetid{version.SpawnerSetId}")}");
        foreach (var icon in Node.Root.GetComponentsInChildren<TaskStripEntry>(activeOnly: true))
            SimulatedDayLog.LogSeenMajorContent(SimulatedPlayer.GetContentNameForLog(icon));
    }

    private void LogEndOfDay(SimulatedDayLogEntry entry)
    {
        var user = game.User;
        entry.PlayerLevel = user.Level;
        entry.EndOfDayBalances["coins"] = user.Coin;
        entry.EndOfDayBalances["gems"] = user.Gem;
        entry.EndOfDayBalances["energy"] = user.Energy;
        entry.EndOfDayBalances["boosters"] = user.Boosters.Sum(booster => booster.BoosterCount);
        var saveFile = new FileInfo(Path.Combine(game.DataFolder, KeyValueStore.FileName));
        // Whole kilobytes, rounded down: 2047 bytes give 1.
        entry.EndOfDayBalances["kB saved"] = (int)(saveFile.Length / 1024);
    }
}
