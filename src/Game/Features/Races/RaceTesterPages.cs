/*
 * Fills the testers' pages about races and event saves. The list pages override LogEntries, which
 * reads the current log or save whenever it is asked for rows, and give an empty list when the
 * player or race is missing. RaceToolsTesterPage has no rows; its methods act directly on the
 * running pool race and on the settings of RaceTesterLog.
 */
using System.Reflection;

namespace RibbonRoom;

/// <summary>The log entries of the racers, newest first.</summary>
public sealed class RaceLogTesterPage : TesterLogPage
{
    /// <summary>
    /// One above the highest rival id. With four rivals, 0 selects the player, 1 to 4 a rival and 5
    /// all racers.
    /// </summary>
    private const int AllRacersFilterId = Race.BotCount + 1;

    public Label RacerFilterText = null!;

    /// <summary>
    /// Starts at 0, so the page first lists only the player's entries.
    /// </summary>
    private int _racerIdFilter;

    protected override IEnumerable<TesterLogEntry> LogEntries
    {
        get
        {
            // The log is stored oldest first, so it is reversed after filtering. The numbers in
            // the titles therefore count within the filter, and 1 is the newest match.
            var entries = RaceTesterLog
                .Instance.LogEntries.Where(entry => _racerIdFilter == AllRacersFilterId || entry.RacerId == _racerIdFilter)
                .Reverse();
            return entries.Select(
                (entry, index) =>
                    new TesterLogEntry(
                        $"{index + 1})Memory: {(entry.RacerId == 0 ? "User" : $"Bot [ID:{entry.RacerId}]")}[{entry.LoggedAt}]",
                        entry.Text
                    )
            );
        }
    }

    public void ShowLogOfNextRacer()
    {
        // Steps through the filters and wraps around: with four rivals, 5 becomes (5 + 1) % 6 = 0,
        // the player again.
        _racerIdFilter = (_racerIdFilter + 1) % (AllRacersFilterId + 1);
        RacerFilterText.Text =
            _racerIdFilter == 0 ? "User"
            : _racerIdFilter == AllRacersFilterId ? "All"
            : $"Bot{_racerIdFilter}";
        UpdateRows();
    }
}

/// <summary>The current state of all racers.</summary>
public sealed class RacersTesterPage : TesterPage
{
    protected override IEnumerable<TesterLogEntry> LogEntries
    {
        get
        {
            // Takes the first race handler that has a race, whatever its type. Further races are
            // not listed.
            var race = CurrentGame.Features?.GetHandlers<RaceHandler>().Find(handler => handler.Race != null)?.Race;
            if (race == null)
                return [];
            var user = new TesterLogEntry(
                "ID 0",
                $"Progress {race.Player.Points}  LastSeen {race.Player.LastSeenPoints}  History {string.Join(", ", race.Player.SavedRacer.HistoryRank)}"
            );
            return race.Bots.Select(bot => CreateBotEntry(bot.SavedRacer)).Prepend(user);
        }
    }

    /// <summary>
    /// Reads the rival's saved data, and needs at least two values in Randomizer.
    /// </summary>
    private static TesterLogEntry CreateBotEntry(RaceBotEntity bot) =>
        new(
            $"ID {bot.ID}  Rank {bot.Rank}",
            $"Progress {bot.Progress}  LastSeen {bot.LastSeenProgress}  History {string.Join(", ", bot.HistoryRank)}\n"
                + $"Randomizer [{bot.Randomizer[0]}][{bot.Randomizer[1]}]  Limit {bot.SavedBotLimitPercentageForSprint:F2}"
        );
}

/// <summary>
/// The coins saved for the player in the pool race, oldest first. LogTime is in Unix milliseconds.
/// </summary>
public sealed class RaceCoinLogTesterPage : TesterPage
{
    protected override IEnumerable<TesterLogEntry> LogEntries =>
        (CurrentGame.Player?.FeatureEntity.PoolRaceExtraEntity?.RaceEntity.RaceUserEntity.CoinLogs ?? [])
            .OrderBy(log => log.LogTime)
            .Select(log => new TesterLogEntry($"{DateUtils.FromUnixMilliseconds(log.LogTime)}", $"CountAmount: {log.CountAmount}"));
}

/// <summary>All saved fields of an event.</summary>
public sealed class RecurringEventSaveTesterPage : TesterPage
{
    /// <summary>
    /// Selects the event whose save is listed. The page is empty if no save is found for it.
    /// </summary>
    public int ID;

    /// <summary>
    /// Reflection on the runtime type also lists the fields of the specific event's class, so a new
    /// field appears without a change here. Private fields declared in a base class are not
    /// returned by GetFields.
    /// </summary>
    protected override IEnumerable<TesterLogEntry> LogEntries =>
        CurrentGame.Player?.FeatureEntity.TryFindRecurringEventEntity(ID, out var savedEvent) == true
            ? savedEvent
                .GetType()
                .GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .Where(member => member.Name != nameof(RecurringEventEntity.SavedActiveRewards))
                .Select(member => new TesterLogEntry(member.Name, FormatValue(member.GetValue(savedEvent))))
            : [];

    // In the save of an event, all fields of type long are timestamps.
    private static string FormatValue(object? value) => value is long time ? $"{DateUtils.FromUnixMilliseconds(time)}" : $"{value}";
}

/// <summary>Tools that change the race.</summary>
public sealed class RaceToolsTesterPage : Component
{
    public Label MainLogToggleText = null!;

    /// <summary>
    /// Null without a running pool race; the tools that use it then leave the rivals unchanged.
    /// </summary>
    private static Race? Race => CurrentGame.Features?.GetHandler<PoolRaceHandler>()?.Race;

    public void PrepareBotsForSprint()
    {
        Race?.PrepareBotsForSprint();
        EventRaiser.RequestPlayerDataSave();
    }

    public void ResetProgressOfBot1() => ResetProgressOfBot(1);

    public void ResetProgressOfBot2() => ResetProgressOfBot(2);

    public void ResetProgressOfBot3() => ResetProgressOfBot(3);

    public void ResetProgressOfBot4() => ResetProgressOfBot(4);

    /// <summary>
    /// The setting belongs to the current log instance. ClearLog replaces that instance when an
    /// event run closes, so copying is then off again.
    /// </summary>
    public void ToggleCopyToMainLog()
    {
        RaceTesterLog.Instance.IsCopiedToMainLog = !RaceTesterLog.Instance.IsCopiedToMainLog;
        MainLogToggleText.Text = $"Log {(RaceTesterLog.Instance.IsCopiedToMainLog ? "on" : "off")}";
        LogManager.Log($"Pool Race: Log Enable{RaceTesterLog.Instance.IsCopiedToMainLog}");
    }

    /// <summary>
    /// Ids of rivals start at 1 but the list at 0, so rival 1 is Bots[0]. The id must belong to an
    /// existing rival.
    /// </summary>
    private static void ResetProgressOfBot(int botId) => Race?.Bots[botId - 1].ResetProgress();
}
