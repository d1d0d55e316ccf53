/*
 * Sums up time, moves, energy and tasks in one entry per player level, with a separate entry for
 * board weeks. Events from the bus go straight into the current entry, while played time is added
 * only when UpdateCurrentEntry is called. That method also starts the next level's entry, so
 * whatever happens before the call still counts for the previous level. After a restart,
 * ContinueAfterRestart must run before anything else is recorded.
 */
using System.Text;

namespace Workbench;

/// <summary>The time and resources that the player needed for one level.</summary>
public sealed class PlayerLevelLogEntry(int level)
{
    public int PlayerLevel { get; } = level;
    public double PlayedMinutes { get; set; }
    public double SecondsWithoutMove { get; set; }
    public int TapCount { get; set; }
    public int DragCount { get; set; }
    public int SpentEnergy { get; set; }
    public int SoldItemCount { get; set; }
    /// <summary>
    /// Starts at the largest value so that the first Math.Min takes over the real count.
    /// </summary>
    public int MinSceneNodeCount { get; set; } = int.MaxValue;
    public List<CustomerTask> CompletedTasks { get; } = [];

    /// <summary>The length of each play session that ended in this level. A session lasts until the energy is used up.</summary>
    public List<double> PlaySessionMinutes { get; } = [];
}

/// <summary>Records what a simulated player does in each player level. Only the time in which the game is open counts.</summary>
public sealed class PlayerLevelLog : IEventReceiver<PlayerDataEvents.CurrencyChanged>, IEventReceiver<AnalyticsEvents.TaskCompleted>
{
    private readonly HeadlessGame _game;
    /// <summary>
    /// Both times are readings of game.PlayedSeconds. The first moves on with each update, the
    /// second only when a session ends or the game restarts.
    /// </summary>
    private double _lastUpdateTime,
        _playSessionStartTime;

    public PlayerLevelLog(HeadlessGame game)
    {
        _game = game;
        _lastUpdateTime = _playSessionStartTime = game.PlayedSeconds;
        PlayerLevelEntries = [new(game.User.Level)];
        RegisterForEvents();
    }

    public List<PlayerLevelLogEntry> PlayerLevelEntries { get; }

    public PlayerLevelLogEntry CurrentEntry => IsPlayerInBoardWeek ? BoardWeekEntry : PlayerLevelEntries[^1];

    /// <summary>The entry for the time in board weeks, which counts towards no level.</summary>
    public PlayerLevelLogEntry BoardWeekEntry { get; } = new(0);

    public bool IsPlayerInBoardWeek
    {
        get;
        set
        {
            // Has to run before the field changes, so that the time up to now goes to the entry
            // that was current until now.
            UpdateCurrentEntry();
            field = value;
        }
    }

    /// <summary>
    /// Tasks completed during a board week are in BoardWeekEntry and therefore not included.
    /// </summary>
    public int CompletedTaskCount => PlayerLevelEntries.Sum(level => level.CompletedTasks.Count);

    public static string DescribeGoals(CustomerTask task) =>
        string.Join(
            "+",
            task.SplitIntoSingleItemGoals().Select(goal => $"{ItemChainManager.GetSetIdInFirstChainVersion(goal.ItemSet)}_{goal.ItemLevel}")
        );

    public void OnEvent(PlayerDataEvents.CurrencyChanged e) => CurrentEntry.SpentEnergy += e.SpentEnergy;

    public void OnEvent(AnalyticsEvents.TaskCompleted e) => CurrentEntry.CompletedTasks.Add(e.CustomerTask);

    /// <summary>Updates the current entry, and adds one if the player has reached a new level.</summary>
    public void UpdateCurrentEntry()
    {
        // Only the time since the last update is added: readings of 300 s and then 480 s add 3
        // minutes.
        CurrentEntry.PlayedMinutes += (_game.PlayedSeconds - _lastUpdateTime) / 60;
        CurrentEntry.MinSceneNodeCount = Math.Min(CurrentEntry.MinSceneNodeCount, Node.AliveNodeCount);
        _lastUpdateTime = _game.PlayedSeconds;
        // The last entry is compared with the user's level. During a board week no entry is added;
        // a level reached then gets its entry at the first update afterwards.
        if (!IsPlayerInBoardWeek && _game.User.Level != CurrentEntry.PlayerLevel)
            PlayerLevelEntries.Add(new(_game.User.Level));
    }

    /// <summary>Continues after a restart, which resets the game's time and its event bus.</summary>
    public void ContinueAfterRestart()
    {
        // The old readings belong to the previous clock and would give wrong differences. Time
        // that was not yet added by UpdateCurrentEntry is dropped here, so update before the
        // restart.
        _lastUpdateTime = _playSessionStartTime = _game.PlayedSeconds;
        RegisterForEvents();
    }

    public void OnPlaySessionEnded()
    {
        // The whole session is credited to the entry in which it ends, even if it began in an
        // earlier level.
        CurrentEntry.PlaySessionMinutes.Add((_game.PlayedSeconds - _playSessionStartTime) / 60);
        _playSessionStartTime = _game.PlayedSeconds;
    }

    private void RegisterForEvents()
    {
        EventBus<PlayerDataEvents.CurrencyChanged>.Register(this);
        EventBus<AnalyticsEvents.TaskCompleted>.Register(this);
    }

    public string CreateReport(bool includesTasks)
    {
        var text = new StringBuilder(
            "level minutes  taps drags energy tasks items min/task energy/task coins waited sold nodes  sittings\n"
        );
        // Entries without a completed task are left out, which also keeps the averages per task
        // from dividing by zero.
        foreach (var entry in PlayerLevelEntries.Where(entry => entry.CompletedTasks.Count > 0))
        {
            AppendTableRow(text, entry);
            if (includesTasks)
                text.Append("      ").AppendJoin(' ', entry.CompletedTasks.Select(DescribeGoals)).Append('\n');
        }
        if (BoardWeekEntry.PlayedMinutes > 0)
            text.Append($"and {BoardWeekEntry.PlayedMinutes:F0} minutes at parties\n");
        return text.ToString();
    }

    private static void AppendTableRow(StringBuilder text, PlayerLevelLogEntry entry)
    {
        int taskCount = entry.CompletedTasks.Count;
        int itemCount = entry.CompletedTasks.Sum(task => task.SplitIntoSingleItemGoals().Count);
        var coins = entry.CompletedTasks.Sum(task => task.CoinReward);
        text.Append($"{entry.PlayerLevel, 5} {entry.PlayedMinutes, 7:F1} {entry.TapCount, 5} {entry.DragCount, 5} {entry.SpentEnergy, 6} ")
            .Append($"{taskCount, 5} {itemCount, 5} {entry.PlayedMinutes / taskCount, 8:F2} {entry.SpentEnergy / (float)taskCount, 11:F1} ")
            .Append($"{coins, 5} {entry.SecondsWithoutMove / 60, 6:F1} {entry.SoldItemCount, 4} {entry.MinSceneNodeCount, 5}  ")
            .AppendJoin(' ', entry.PlaySessionMinutes.Select(minutes => $"{minutes:F0}"))
            .Append('\n');
    }
}
