using System.Text;

namespace Workbench;

/// <summary>What one level took.</summary>
public sealed class LevelDiary(int level)
{
    public int Level { get; } = level;
    public double Minutes { get; set; }
    public double WaitedSeconds { get; set; }
    public int Taps { get; set; }
    public int Drags { get; set; }
    public int Energy { get; set; }
    public int Sold { get; set; }
    public int FewestLiveNodes { get; set; } = int.MaxValue;
    public List<BoardTaskItem> Tasks { get; } = [];

    /// <summary>The minutes of the sittings that ended in this level, each from a full store of energy to an empty one.</summary>
    public List<double> Sittings { get; } = [];
}

/// <summary>The record of a simulated player, a page for each level. Only minutes at the screen count.</summary>
public sealed class LevelLog : IEventReceiver<EntityUpdateEvent.EnergyConsume>, IEventReceiver<ReportEvent.ItemTaskDone>
{
    private readonly HeadlessGame _game;
    private double _written,
        _sittingStart;

    public LevelLog(HeadlessGame game)
    {
        _game = game;
        _written = _sittingStart = game.PlayedSeconds;
        Levels = [new(game.User.Level)];
        Listen();
    }

    public List<LevelDiary> Levels { get; }

    public LevelDiary Page => IsInBoardWeek ? BoardWeek : Levels[^1];

    /// <summary>What is played in a board week counts for no level.</summary>
    public LevelDiary BoardWeek { get; } = new(0);

    public bool IsInBoardWeek
    {
        get;
        set
        {
            TurnPage();
            field = value;
        }
    }

    public int TaskCount => Levels.Sum(level => level.Tasks.Count);

    public static string Describe(BoardTaskItem task) =>
        string.Join(
            "+",
            task.GetGoals().Select(goal => $"{ItemChainManager.GetDefaultSetIDFromArchivedID(goal.ItemSet)}_{goal.ItemLevel}")
        );

    public void OnEvent(EntityUpdateEvent.EnergyConsume e) => Page.Energy += Math.Abs(e.Amount);

    public void OnEvent(ReportEvent.ItemTaskDone e) => Page.Tasks.Add(e.BoardTaskItem);

    /// <summary>Brings the page up to date, and begins a new one for a new level.</summary>
    public void TurnPage()
    {
        Page.Minutes += (_game.PlayedSeconds - _written) / 60;
        Page.FewestLiveNodes = Math.Min(Page.FewestLiveNodes, Node.LiveCount);
        _written = _game.PlayedSeconds;
        if (!IsInBoardWeek && _game.User.Level != Page.Level)
            Levels.Add(new(_game.User.Level));
    }

    /// <summary>Goes on in a game that was started anew, with clock and bus of its own.</summary>
    public void Reopen()
    {
        _written = _sittingStart = _game.PlayedSeconds;
        Listen();
    }

    public void EndSitting()
    {
        Page.Sittings.Add((_game.PlayedSeconds - _sittingStart) / 60);
        _sittingStart = _game.PlayedSeconds;
    }

    private void Listen()
    {
        EventBus<EntityUpdateEvent.EnergyConsume>.Register(this);
        EventBus<ReportEvent.ItemTaskDone>.Register(this);
    }

    public string Report(bool listTasks)
    {
        var text = new StringBuilder(
            "level minutes  taps drags energy tasks items min/task energy/task coins waited sold nodes  sittings\n"
        );
        foreach (var page in Levels.Where(page => page.Tasks.Count > 0))
        {
            int tasks = page.Tasks.Count;
            text.Append($"{page.Level, 5} {page.Minutes, 7:F1} {page.Taps, 5} {page.Drags, 5} {page.Energy, 6} {tasks, 5} ")
                .Append(
                    $"{page.Tasks.Sum(task => task.GetGoals().Count), 5} {page.Minutes / tasks, 8:F2} {page.Energy / (float)tasks, 11:F1} "
                )
                .Append(
                    $"{page.Tasks.Sum(task => task.CoinReward), 5} {page.WaitedSeconds / 60, 6:F1} {page.Sold, 4} {page.FewestLiveNodes, 5}  "
                )
                .AppendJoin(' ', page.Sittings.Select(minutes => $"{minutes:F0}"))
                .Append('\n');
            if (listTasks)
                text.Append("      ").AppendJoin(' ', page.Tasks.Select(Describe)).Append('\n');
        }
        if (BoardWeek.Minutes > 0)
            text.Append($"and {BoardWeek.Minutes:F0} minutes at parties\n");
        return text.ToString();
    }
}
