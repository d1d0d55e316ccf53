using System.Reflection;

namespace RibbonRoom;

/// <summary>What the racers remember, the latest on top.</summary>
public sealed class PoolRaceMemoryPage : MemoryPageView
{
    private const int Everybody = Race.BotCount + 1;

    public Label RacerDropdown = null!;

    private int _racer;

    protected override IEnumerable<TesterLogEntry> Items
    {
        get
        {
            var memories = RaceTesterLog.Instance.Memories.Where(memory => _racer == Everybody || memory.RacerId == _racer).Reverse();
            return memories.Select(
                (memory, index) =>
                    new TesterLogEntry(
                        $"{index + 1})Memory: {(memory.RacerId == 0 ? "User" : $"Bot [ID:{memory.RacerId}]")}[{memory.DateTime}]",
                        memory.Log
                    )
            );
        }
    }

    public void ShowNextRacer()
    {
        _racer = (_racer + 1) % (Everybody + 1);
        RacerDropdown.Text =
            _racer == 0 ? "User"
            : _racer == Everybody ? "All"
            : $"Bot{_racer}";
        Look();
    }
}

/// <summary>Where everybody stands.</summary>
public sealed class RaceProfilePage : TesterPage
{
    protected override IEnumerable<TesterLogEntry> Items
    {
        get
        {
            if (CurrentGame.Features?.GetHandlers<RaceHandler>().Find(handler => handler.Race != null)?.Race is not { } race)
                return [];
            var user = new TesterLogEntry(
                "ID 0",
                $"Progress {race.User.Progress}  LastSeen {race.User.LastSeenProgress}  History {string.Join(", ", race.User.Record.HistoryRank)}"
            );
            return race.Bots.Select(bot => Describe(bot.Record)).Prepend(user);
        }
    }

    private static TesterLogEntry Describe(RaceBotEntityItem bot) =>
        new(
            $"ID {bot.ID}  Rank {bot.Rank}",
            $"Progress {bot.Progress}  LastSeen {bot.LastSeenProgress}  History {string.Join(", ", bot.HistoryRank)}\n"
                + $"Randomizer [{bot.Randomizer[0]}][{bot.Randomizer[1]}]  Limit {bot.SavedBotLimitPercentageForSprint:F2}"
        );
}

/// <summary>The coins that the rivals keep pace with.</summary>
public sealed class RaceCoinLogPage : TesterPage
{
    protected override IEnumerable<TesterLogEntry> Items =>
        (CurrentGame.Player?.FeatureEntity.PoolRaceExtraEntity?.RaceEntity.RaceUserEntity.CoinLogs ?? [])
            .OrderBy(log => log.LogTime)
            .Select(log => new TesterLogEntry($"{DateUtils.UnixTimeStampMsToDateTime(log.LogTime)}", $"CountAmount: {log.CountAmount}"));
}

/// <summary>The saved record of an event, field by field.</summary>
public sealed class RecurringEventInfoPage : TesterPage
{
    public int ID;

    protected override IEnumerable<TesterLogEntry> Items =>
        CurrentGame.Player?.FeatureEntity.TryFindRecurringEventEntity(ID, out var record) == true
            ? record
                .GetType()
                .GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .Where(member => member.Name != nameof(RecurringEventEntity.SavedActiveRewards))
                .Select(member => new TesterLogEntry(member.Name, Describe(member.GetValue(record))))
            : [];

    // All long numbers of the record are times.
    private static string Describe(object? value) => value is long time ? $"{DateUtils.UnixTimeStampMsToDateTime(time)}" : $"{value}";
}

/// <summary>The only page that changes the race.</summary>
public sealed class RaceUtilsPage : Component
{
    public Label SetLogText = null!;

    private static Race? Race => CurrentGame.Features?.GetHandler<PoolRaceHandler>()?.Race;

    public void ResetBots()
    {
        Race?.BeforeSprint();
        EventBusRaiser.SaveBoard();
    }

    public void ResetBot1() => ResetBot(1);

    public void ResetBot2() => ResetBot(2);

    public void ResetBot3() => ResetBot(3);

    public void ResetBot4() => ResetBot(4);

    public void SetLog()
    {
        RaceTesterLog.Instance.IsLogEnable = !RaceTesterLog.Instance.IsLogEnable;
        SetLogText.Text = $"Log {(RaceTesterLog.Instance.IsLogEnable ? "on" : "off")}";
        LogManager.Log($"Pool Race: Log Enable{RaceTesterLog.Instance.IsLogEnable}");
    }

    private static void ResetBot(int id) => Race?.Bots[id - 1].ResetParameters();
}
