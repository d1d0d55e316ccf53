namespace RibbonRoom;

/// <summary>A row of a <see cref="ReportTable"/>: the name of a report, and its values in their order.</summary>
public abstract class Report(string name)
{
    /// <summary>A value's name, its kind, and whether it describes the player rather than what happened.</summary>
    protected sealed record Column(string Name, string Kind, bool IsPlayerValue);

    public string Name => name;

    protected List<Column> Columns { get; } = [];

    /// <summary>Whether the value goes with many reports, and tells only how the player stands.</summary>
    public bool IsPlayerValue(string value) => Columns.Find(column => column.Name == value) is { IsPlayerValue: true };

    public override string ToString() => $"{name}  {string.Join(' ', Columns.Select(column => $"{column.Name}:{column.Kind}"))}";

    internal abstract void StartListening();

    internal abstract void StopListening();
}

/// <summary>A report of one kind of record.</summary>
public sealed class Report<T>(string name) : Report(name), IEventReceiver<T>
    where T : struct, IEvent
{
    private enum WaitMode
    {
        None,
        ForService,
        ForPlayer,
        AfterBuilding,
    }

    private readonly List<Action<T, BoardEntity?, List<ReportController.EventParam>>> _values = [];
    private Func<T, BoardEntity?> _getPlayer = _ => CurrentGame.Player;
    private Func<T, bool> _condition = _ => true;
    private Action<T>? _sentCallback;
    private string? _sentOnceKey;
    private WaitMode _waitMode;
    private float _delaySeconds;
    private bool _allowsMissingPlayer,
        _omitsTimestamp;

    public Report<T> AddText(string name, Func<T, string?> value) => AddValue(name, "text", (e, _) => new(name, value(e) ?? ""));

    public Report<T> AddWholeNumber(string name, Func<T, long> value) => AddValue(name, "int", (e, _) => new(name, value(e)));

    public Report<T> AddRealNumber(string name, Func<T, double> value) => AddValue(name, "real", (e, _) => new(name, value(e)));

    /// <summary>The whole number 0 where there is no text.</summary>
    public Report<T> AddTextOrZero(string name, Func<T, string?> value) =>
        AddValue(name, "text|0", (e, _) => value(e) is { } text ? new(name, text) : new(name, 0));

    /// <summary>1 or 0.</summary>
    public Report<T> AddFlag(string name, Func<T, bool> value) => AddWholeNumber(name, e => value(e) ? 1 : 0);

    /// <summary>Values whose names only the record knows.</summary>
    public Report<T> AddValueList(string kind, Func<T, IEnumerable<ReportController.EventParam>> values)
    {
        Columns.Add(new("…", kind, IsPlayerValue: false));
        _values.Add((e, _, list) => list.AddRange(values(e)));
        return this;
    }

    /// <summary>How the player stands: some of the names in <see cref="PlayerReportValues"/>, with blanks between them.</summary>
    public Report<T> AddPlayerValues(string names)
    {
        foreach (string name in names.Split(' '))
        {
            var value = PlayerReportValues.FindValue(name);
            AddValue(name, value.Kind, (_, player) => value.Read(player!), isCommon: true);
        }
        return this;
    }

    public Report<T> AddCommonPlayerValues() => AddPlayerValues(PlayerReportValues.CommonValueNames);

    /// <summary>The points and the number of the season pass.</summary>
    public Report<T> AddSeasonValues() => AddPlayerValues(PlayerReportValues.SeasonValueNames);

    /// <summary>Whose values these are, where the record itself names the player.</summary>
    public Report<T> SetPlayer(Func<T, BoardEntity?> player)
    {
        _getPlayer = player;
        return this;
    }

    /// <summary>It is sent also before there is a player.</summary>
    public Report<T> AllowMissingPlayer()
    {
        _allowsMissingPlayer = true;
        return this;
    }

    /// <summary>One that the service itself knows: nothing is added to its values.</summary>
    public Report<T> OmitTimestamp()
    {
        _omitsTimestamp = true;
        return this;
    }

    public Report<T> SendOnlyIf(Func<T, bool> condition)
    {
        var others = _condition;
        _condition = e => others(e) && condition(e);
        return this;
    }

    /// <summary>A record from before the service has answered is kept until then. Otherwise it is lost.</summary>
    public Report<T> WaitForService()
    {
        _waitMode = WaitMode.ForService;
        return this;
    }

    /// <summary>As <see cref="WaitForService"/>, and also for a new player's first board.</summary>
    public Report<T> WaitForPlayer()
    {
        _waitMode = WaitMode.ForPlayer;
        return this;
    }

    /// <summary>As <see cref="WaitForService"/>, but with the values of its own moment.</summary>
    public Report<T> WaitForServiceAfterBuilding()
    {
        _waitMode = WaitMode.AfterBuilding;
        return this;
    }

    /// <summary>It is sent once in the life of the player's record; the key says where that is noted.</summary>
    public Report<T> SendOnlyOnce(string key)
    {
        _sentOnceKey = key;
        return SendOnlyIf(_ => Store.GetInt(key) < 1);
    }

    /// <summary>What follows once it is sent, and only then.</summary>
    public Report<T> CallAfterSending(Action<T> sent)
    {
        _sentCallback = sent;
        return this;
    }

    /// <summary>It shows the values of so many seconds later.</summary>
    public Report<T> DelayBy(float seconds)
    {
        _delaySeconds = seconds;
        return this;
    }

    public void OnEvent(T e)
    {
        if (SDKController.Instance?.ReportController is not { } controller)
            return;
        bool isLost = _waitMode == WaitMode.None && !controller.IsReportingReady();
        if (isLost)
            return;
        bool canBuildNow = _waitMode == WaitMode.AfterBuilding || (_waitMode == WaitMode.None && _delaySeconds == 0);
        if (canBuildNow)
            Log.RunAndLogErrors(() => Send(e, controller));
        else
            SendLater(e, controller).FireAndForget();
    }

    internal override void StartListening() => EventBus.GetReceivers(typeof(T)).Add(this);

    internal override void StopListening() => EventBus.GetReceivers(typeof(T)).Remove(this);

    private Report<T> AddValue(string name, string kind, Func<T, BoardEntity?, ReportController.EventParam> value, bool isCommon = false)
    {
        Columns.Add(new(name, kind, isCommon));
        _values.Add((e, player, list) => list.Add(value(e, player)));
        return this;
    }

    private async Task SendLater(T e, ReportController controller)
    {
        if (_delaySeconds > 0)
            await Async.Delay(_delaySeconds, controller.DestroyToken);
        bool isReady = _waitMode == WaitMode.ForPlayer ? await controller.WaitForPlayer() : await controller.WaitUntilInitialized();
        if (isReady)
            Send(e, controller);
    }

    private void Send(T e, ReportController controller)
    {
        var player = _getPlayer(e);
        if (player is null && !_allowsMissingPlayer)
            return;
        if (!_condition(e))
            return;
        var values = new List<ReportController.EventParam>();
        _values.ForEach(add => add(e, player, values));
        if (_sentOnceKey != null)
            Store.SetInt(_sentOnceKey, 1);
        if (_omitsTimestamp)
            controller.ReportService?.TryCall(service => service.Send(Name, values));
        else
            controller.SendReport(Name, values);
        _sentCallback?.Invoke(e);
    }
}
