namespace RibbonRoom;

/// <summary>One report in a <see cref="ReportTable"/>: its name, and its values in order.</summary>
public abstract class Report(string name)
{
    /// <summary>The name and kind of a value. IsPlayerValue is true if it describes the player and not the event.</summary>
    protected sealed record Column(string Name, string Kind, bool IsPlayerValue);

    public string Name => name;

    protected List<Column> Columns { get; } = [];

    /// <summary>True if the value describes the player and not the event.</summary>
    public bool IsPlayerValue(string value) => Columns.Find(column => column.Name == value) is { IsPlayerValue: true };

    public override string ToString() => $"{name}  {string.Join(' ', Columns.Select(column => $"{column.Name}:{column.Kind}"))}";

    internal abstract void StartListening();

    internal abstract void StopListening();
}

/// <summary>A report that is sent for one type of event.</summary>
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

    /// <summary>Adds a text, or the number 0 if the text is null.</summary>
    public Report<T> AddTextOrZero(string name, Func<T, string?> value) =>
        AddValue(name, "text|0", (e, _) => value(e) is { } text ? new(name, text) : new(name, 0));

    /// <summary>Adds the number 1 for true or 0 for false.</summary>
    public Report<T> AddFlag(string name, Func<T, bool> value) => AddWholeNumber(name, e => value(e) ? 1 : 0);

    /// <summary>Adds several values whose names depend on the event.</summary>
    public Report<T> AddValueList(string kind, Func<T, IEnumerable<ReportController.EventParam>> values)
    {
        Columns.Add(new("…", kind, IsPlayerValue: false));
        _values.Add((e, _, list) => list.AddRange(values(e)));
        return this;
    }

    /// <summary>Adds values about the player. The names are those in <see cref="PlayerReportValues"/>, separated by spaces.</summary>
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

    /// <summary>Adds the points and the id of the season pass.</summary>
    public Report<T> AddSeasonValues() => AddPlayerValues(PlayerReportValues.SeasonValueNames);

    /// <summary>Takes the player from the event instead of using the player of the current game.</summary>
    public Report<T> SetPlayer(Func<T, BoardEntity?> player)
    {
        _getPlayer = player;
        return this;
    }

    /// <summary>Sends the report even if there is no player yet.</summary>
    public Report<T> AllowMissingPlayer()
    {
        _allowsMissingPlayer = true;
        return this;
    }

    /// <summary>Sends the report without a timestamp. For reports that the service itself defines.</summary>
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

    /// <summary>Delays the report until the service is ready. Without this option, events before that time are not reported.</summary>
    public Report<T> WaitForService()
    {
        _waitMode = WaitMode.ForService;
        return this;
    }

    /// <summary>Like <see cref="WaitForService"/>, but also waits until a new player has a save.</summary>
    public Report<T> WaitForPlayer()
    {
        _waitMode = WaitMode.ForPlayer;
        return this;
    }

    /// <summary>
    /// Like <see cref="WaitForService"/>, but the report contains the values from the time of the event, not from the time of sending.
    /// </summary>
    public Report<T> BuildNowAndWaitForService()
    {
        _waitMode = WaitMode.AfterBuilding;
        return this;
    }

    /// <summary>Sends the report only once per save. The key is used to save that it was sent.</summary>
    public Report<T> SendOncePerSave(string key)
    {
        _sentOnceKey = key;
        return SendOnlyIf(_ => Store.GetInt(key) < 1);
    }

    /// <summary>Calls an action after each time the report was sent.</summary>
    public Report<T> CallAfterSending(Action<T> sent)
    {
        _sentCallback = sent;
        return this;
    }

    /// <summary>Waits some seconds, so that the report contains the values after that time.</summary>
    public Report<T> DelayBySeconds(float seconds)
    {
        _delaySeconds = seconds;
        return this;
    }

    public void OnEvent(T e)
    {
        if (SDKController.Instance?.ReportController is not { } controller)
            return;
        if (_waitMode == WaitMode.None && !controller.IsReportingReady())
            return;
        bool usesCurrentValues = _waitMode switch
        {
            WaitMode.None => _delaySeconds == 0,
            WaitMode.AfterBuilding => true,
            _ => false,
        };
        if (usesCurrentValues)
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
