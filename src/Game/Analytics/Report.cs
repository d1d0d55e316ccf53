namespace RibbonRoom;

/// <summary>A row of a <see cref="ReportTable"/>: the name of a report, and its values in their order.</summary>
public abstract class Report(string name)
{
    /// <summary>A value's name, its kind, and whether it describes the player rather than what happened.</summary>
    protected sealed record Column(string Name, string Kind, bool IsCommon);

    public string Name => name;

    protected List<Column> Columns { get; } = [];

    /// <summary>Whether the value goes with many reports, and tells only how the player stands.</summary>
    public bool IsCommon(string value) => Columns.Find(column => column.Name == value) is { IsCommon: true };

    public override string ToString() => $"{name}  {string.Join(' ', Columns.Select(column => $"{column.Name}:{column.Kind}"))}";

    internal abstract void Listen();

    internal abstract void StopListening();
}

/// <summary>A report of one kind of record.</summary>
public sealed class Report<T>(string name) : Report(name), IEventReceiver<T>
    where T : struct, IEvent
{
    private enum Wait
    {
        None,
        ForService,
        ForPlayer,
        AfterBuilding,
    }

    private readonly List<Action<T, BoardEntity?, List<ReportController.EventParam>>> _values = [];
    private Func<T, BoardEntity?> _player = _ => CurrentGame.Player;
    private Func<T, bool> _condition = _ => true;
    private Action<T>? _sent;
    private string? _onceKey;
    private Wait _wait;
    private float _delay;
    private bool _needsNoPlayer,
        _isBare;

    public Report<T> Text(string name, Func<T, string?> value) => Add(name, "text", (e, _) => new(name, value(e) ?? ""));

    public Report<T> Whole(string name, Func<T, long> value) => Add(name, "int", (e, _) => new(name, value(e)));

    public Report<T> Real(string name, Func<T, double> value) => Add(name, "real", (e, _) => new(name, value(e)));

    /// <summary>The whole number 0 where there is no text.</summary>
    public Report<T> TextOrZero(string name, Func<T, string?> value) =>
        Add(name, "text|0", (e, _) => value(e) is { } text ? new(name, text) : new(name, 0));

    /// <summary>1 or 0.</summary>
    public Report<T> Flag(string name, Func<T, bool> value) => Whole(name, e => value(e) ? 1 : 0);

    /// <summary>Values whose names only the record knows.</summary>
    public Report<T> Each(string kind, Func<T, IEnumerable<ReportController.EventParam>> values)
    {
        Columns.Add(new("…", kind, IsCommon: false));
        _values.Add((e, _, list) => list.AddRange(values(e)));
        return this;
    }

    /// <summary>How the player stands: some of the names in <see cref="PlayerReportValues"/>, with blanks between them.</summary>
    public Report<T> Player(string names)
    {
        foreach (string name in names.Split(' '))
        {
            var value = PlayerReportValues.Find(name);
            Add(name, value.Kind, (_, player) => value.Read(player!), isCommon: true);
        }
        return this;
    }

    public Report<T> Common() => Player(PlayerReportValues.Common);

    /// <summary>The points and the number of the season pass.</summary>
    public Report<T> Season() => Player(PlayerReportValues.Season);

    /// <summary>Whose values these are, where the record itself names the player.</summary>
    public Report<T> Of(Func<T, BoardEntity?> player)
    {
        _player = player;
        return this;
    }

    /// <summary>It is sent also before there is a player.</summary>
    public Report<T> OfNobody()
    {
        _needsNoPlayer = true;
        return this;
    }

    /// <summary>One that the service itself knows: nothing is added to its values.</summary>
    public Report<T> Bare()
    {
        _isBare = true;
        return this;
    }

    public Report<T> If(Func<T, bool> condition)
    {
        var others = _condition;
        _condition = e => others(e) && condition(e);
        return this;
    }

    /// <summary>A record from before the service has answered is kept until then. Otherwise it is lost.</summary>
    public Report<T> Waits()
    {
        _wait = Wait.ForService;
        return this;
    }

    /// <summary>As <see cref="Waits"/>, and also for a new player's first board.</summary>
    public Report<T> WaitsForPlayer()
    {
        _wait = Wait.ForPlayer;
        return this;
    }

    /// <summary>As <see cref="Waits"/>, but with the values of its own moment.</summary>
    public Report<T> WaitsAsBuilt()
    {
        _wait = Wait.AfterBuilding;
        return this;
    }

    /// <summary>It is sent once in the life of the player's record; the key says where that is noted.</summary>
    public Report<T> Once(string key)
    {
        _onceKey = key;
        return If(_ => Store.GetInt(key) < 1);
    }

    /// <summary>What follows once it is sent, and only then.</summary>
    public Report<T> Then(Action<T> sent)
    {
        _sent = sent;
        return this;
    }

    /// <summary>It shows the values of so many seconds later.</summary>
    public Report<T> After(float seconds)
    {
        _delay = seconds;
        return this;
    }

    public void OnEvent(T e)
    {
        if (SDKController.Instance?.ReportController is not { } controller)
            return;
        if (_wait == Wait.AfterBuilding || (_wait == Wait.None && _delay == 0 && controller.IsReportingReady()))
            Log.Guard(() => Send(e, controller));
        else if (_wait != Wait.None || controller.IsReportingReady())
            SendLater(e, controller).Forget();
    }

    internal override void Listen() => EventBus.ReceiversOf(typeof(T)).Add(this);

    internal override void StopListening() => EventBus.ReceiversOf(typeof(T)).Remove(this);

    private Report<T> Add(string name, string kind, Func<T, BoardEntity?, ReportController.EventParam> value, bool isCommon = false)
    {
        Columns.Add(new(name, kind, isCommon));
        _values.Add((e, player, list) => list.Add(value(e, player)));
        return this;
    }

    private async Task SendLater(T e, ReportController controller)
    {
        if (_delay > 0)
            await Async.Delay(_delay, controller.Life);
        if (await (_wait == Wait.ForPlayer ? controller.WaitEntity() : controller.WaitInitialize()))
            Send(e, controller);
    }

    private void Send(T e, ReportController controller)
    {
        var player = _player(e);
        if ((player is null && !_needsNoPlayer) || !_condition(e))
            return;
        var values = new List<ReportController.EventParam>();
        _values.ForEach(add => add(e, player, values));
        if (_onceKey != null)
            Store.SetInt(_onceKey, 1);
        if (_isBare)
            controller.Reports?.Tell(service => service.Send(Name, values));
        else
            controller.SendReport(Name, values);
        _sent?.Invoke(e);
    }
}
