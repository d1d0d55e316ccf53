namespace RibbonRoom;

public abstract class AnalyticsReport(string name)
{
    /// <summary>IsAboutPlayer is true if the value describes the player and not the event.</summary>
    protected sealed record ReportColumn(string Name, string TypeName, bool IsAboutPlayer);

    public string Name => name;

    protected List<ReportColumn> Columns { get; } = [];

    /// <summary>True if the value describes the player and not the event.</summary>
    public bool IsValueAboutPlayer(string valueName) => Columns.Find(column => column.Name == valueName) is { IsAboutPlayer: true };

    public override string ToString() => $"{name}  {string.Join(' ', Columns.Select(column => $"{column.Name}:{column.TypeName}"))}";

    internal abstract void SubscribeToReportedEvent();

    internal abstract void UnsubscribeFromReportedEvent();
}

/// <summary>A report that is sent whenever an event of type <typeparamref name="T"/> is raised.</summary>
public sealed class AnalyticsReport<T>(string name) : AnalyticsReport(name), IEventReceiver<T>
    where T : struct, IBusEvent
{
    private enum SendMode
    {
        OnlyIfServiceIsReady,
        WhenServiceIsReady,
        WhenPlayerExists,
        CapturedValuesWhenServiceIsReady,
    }

    private readonly List<Action<T, PlayerSave?, List<AnalyticsController.ReportValue>>> _valueAdders = [];
    private Func<T, PlayerSave?> _getPlayer = e => e is IPlayerEvent playerEvent ? playerEvent.PlayerSave : CurrentGame.Player;
    private Func<T, bool> _sendCondition = _ => true;
    private Action<T>? _sentCallback;
    private string? _storeKeyOfSentFlag;
    private SendMode _sendMode;
    private float _sendDelaySeconds;
    private bool _canSendWithoutPlayer,
        _omitsTimestamp;

    /// <summary>True, because later steps of the same change of the save can replace the values that the report reads from it.</summary>
    public bool ReceivesEventsDuringSaveChanges => true;

    public AnalyticsReport<T> AddText(string name, Func<T, string?> getValue) =>
        AddValue(name, "text", (e, _) => new(name, getValue(e) ?? ""));

    public AnalyticsReport<T> AddWholeNumber(string name, Func<T, long> getValue) =>
        AddValue(name, "int", (e, _) => new(name, getValue(e)));

    public AnalyticsReport<T> AddRealNumber(string name, Func<T, double> getValue) =>
        AddValue(name, "real", (e, _) => new(name, getValue(e)));

    /// <summary>Adds a text value. If the text is null, the number 0 is sent instead.</summary>
    public AnalyticsReport<T> AddTextOrZero(string name, Func<T, string?> getValue) =>
        AddValue(name, "text|0", (e, _) => getValue(e) is { } text ? new(name, text) : new(name, 0));

    public AnalyticsReport<T> AddBoolAsZeroOrOne(string name, Func<T, bool> getValue) => AddWholeNumber(name, e => getValue(e) ? 1 : 0);

    public AnalyticsReport<T> AddNamedValuesFromEvent(string typeName, Func<T, IEnumerable<AnalyticsController.ReportValue>> getValues)
    {
        Columns.Add(new("…", typeName, IsAboutPlayer: false));
        _valueAdders.Add((e, _, list) => list.AddRange(getValues(e)));
        return this;
    }

    /// <summary>
    /// Adds values about the player. Their names are defined in <see cref="PlayerReportValues"/> and separated by spaces.
    /// </summary>
    public AnalyticsReport<T> AddPlayerValues(string valueNames)
    {
        foreach (string name in valueNames.Split(' '))
        {
            var value = PlayerReportValues.GetPlayerValue(name);
            AddValue(name, value.TypeName, (_, player) => value.ReadFromPlayerSave(player!), isAboutPlayer: true);
        }
        return this;
    }

    public AnalyticsReport<T> AddPlayerLevelsAndCurrencies() => AddPlayerValues(PlayerReportValues.LevelAndCurrencyValueNames);

    /// <summary>Adds the points and the id of the season pass.</summary>
    public AnalyticsReport<T> AddSeasonPassValues() => AddPlayerValues(PlayerReportValues.SeasonPassValueNames);

    public AnalyticsReport<T> TakePlayerFromEvent(Func<T, PlayerSave?> getPlayer)
    {
        _getPlayer = getPlayer;
        return this;
    }

    /// <summary>Sends the report even if there is no player yet.</summary>
    public AnalyticsReport<T> SendEvenWithoutPlayer()
    {
        _canSendWithoutPlayer = true;
        return this;
    }

    /// <summary>Sends the report without a timestamp. Used for reports whose values are defined by the analytics service.</summary>
    public AnalyticsReport<T> OmitTimestamp()
    {
        _omitsTimestamp = true;
        return this;
    }

    public AnalyticsReport<T> SendOnlyIf(Func<T, bool> condition)
    {
        var others = _sendCondition;
        _sendCondition = e => others(e) && condition(e);
        return this;
    }

    /// <summary>
    /// Delays the report until the analytics service is ready. Without this option, events before that time are not reported.
    /// </summary>
    public AnalyticsReport<T> SendWhenServiceIsReady()
    {
        _sendMode = SendMode.WhenServiceIsReady;
        return this;
    }

    /// <summary>Like <see cref="SendWhenServiceIsReady"/>, but also waits until a new player has a save.</summary>
    public AnalyticsReport<T> SendWhenPlayerExists()
    {
        _sendMode = SendMode.WhenPlayerExists;
        return this;
    }

    /// <summary>Like <see cref="SendWhenServiceIsReady"/>, but with the values from the time of the event.</summary>
    public AnalyticsReport<T> SendCapturedValuesWhenServiceIsReady()
    {
        _sendMode = SendMode.CapturedValuesWhenServiceIsReady;
        return this;
    }

    /// <summary>Sends the report only once per save.</summary>
    public AnalyticsReport<T> SendOncePerPlayer(string storeKey)
    {
        _storeKeyOfSentFlag = storeKey;
        return this;
    }

    public AnalyticsReport<T> CallAfterSending(Action<T> callback)
    {
        _sentCallback = callback;
        return this;
    }

    /// <summary>Sends the report some seconds after the event, with the values from that later time.</summary>
    public AnalyticsReport<T> DelayBySeconds(float seconds)
    {
        _sendDelaySeconds = seconds;
        return this;
    }

    public void OnEvent(T e)
    {
        if (AdsAndAnalyticsController.Instance?.AnalyticsController is not { } controller)
            return;
        if (_sendMode == SendMode.OnlyIfServiceIsReady && !controller.IsReadyToReport())
            return;
        bool mustWaitBeforeReadingValues = _sendMode is SendMode.WhenServiceIsReady or SendMode.WhenPlayerExists || _sendDelaySeconds != 0;
        if (mustWaitBeforeReadingValues)
            SendAfterWaiting(e, controller).FireAndForget();
        else
            Log.RunAndLogErrors(() => Send(e, controller));
    }

    internal override void SubscribeToReportedEvent() => EventBus.GetReceivers(typeof(T)).Add(this);

    internal override void UnsubscribeFromReportedEvent() => EventBus.GetReceivers(typeof(T)).Remove(this);

    private AnalyticsReport<T> AddValue(
        string name,
        string typeName,
        Func<T, PlayerSave?, AnalyticsController.ReportValue> getValue,
        bool isAboutPlayer = false
    )
    {
        Columns.Add(new(name, typeName, isAboutPlayer));
        _valueAdders.Add((e, player, list) => list.Add(getValue(e, player)));
        return this;
    }

    private async Task SendAfterWaiting(T e, AnalyticsController controller)
    {
        if (_sendDelaySeconds > 0)
            await Async.Delay(_sendDelaySeconds, controller.DestroyToken);
        bool isReady =
            _sendMode == SendMode.WhenPlayerExists
                ? await controller.WaitForServiceAndPlayerSave()
                : await controller.WaitUntilServiceResponds();
        if (isReady)
            Send(e, controller);
    }

    private void Send(T e, AnalyticsController controller)
    {
        var player = _getPlayer(e);
        if (player is null && !_canSendWithoutPlayer)
            return;
        bool wasAlreadySent = _storeKeyOfSentFlag != null && KeyValueStore.GetInt(_storeKeyOfSentFlag) >= 1;
        if (wasAlreadySent || !_sendCondition(e))
            return;
        var values = new List<AnalyticsController.ReportValue>();
        _valueAdders.ForEach(add => add(e, player, values));
        if (_storeKeyOfSentFlag != null)
            KeyValueStore.SetInt(_storeKeyOfSentFlag, 1);
        if (_omitsTimestamp)
            SaveChanges.RunWhenComplete(() => controller.AnalyticsService?.TryCallPlugin(service => service.Send(Name, values)));
        else
            controller.SendReport(Name, values);
        _sentCallback?.Invoke(e);
    }
}
