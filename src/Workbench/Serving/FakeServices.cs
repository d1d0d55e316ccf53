using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>How one of the makers' services answers.</summary>
public enum ServiceMood
{
    Well,

    /// <summary>Each answer takes <see cref="FakeServices.SlowSeconds"/>.</summary>
    Slow,
    Silent,
    Failing,
}

/// <summary>
/// Stands in for the services of the game's makers. Each can fall silent, fail or come back between two starts, and the configuration can
/// change.
/// </summary>
public sealed class FakeServices
{
    private const string BackendAddress = "https://backend.example",
        EventAddress = "https://events.example";

    private readonly Dictionary<string, (JToken Record, long ChangedAt)> _published = [];
    private readonly HashSet<string> _batches = [];
    private readonly LocalServer _town = new InMemoryServerFiles().OpenTown();

    internal FakeServices() => Listen();

    /// <summary>Keeps the players' games, names and letters.</summary>
    public ServiceMood Backend { get; set; }
    public ServiceMood Configuration { get; set; }
    public ServiceMood Events { get; set; }

    /// <summary>Knows which advertisement brought a player.</summary>
    public ServiceMood Attribution { get; set; }

    public float SlowSeconds { get; set; } = 5;

    /// <summary>What a sound backend answers may be replaced here.</summary>
    public Func<HttpRequest, HttpResponse, HttpResponse> OnBackend { get; set; } = (_, answer) => answer;

    /// <summary>Records that the configuration lists, but does not deliver.</summary>
    public HashSet<string> Withheld { get; } = [];

    /// <summary>All that was asked for, answered or not.</summary>
    public List<HttpRequest> Requests { get; } = [];

    /// <summary>The reports that have come in.</summary>
    public List<CollectedEvent> Reports { get; } = [];

    /// <summary>Where players come from.</summary>
    public Dictionary<string, string> Source { get; } = new(AttributionController.OrganicAnswer);

    public void SetAll(ServiceMood mood) => Backend = Configuration = Events = Attribution = mood;

    /// <summary>From now on the configuration has another value for all players.</summary>
    public void Publish(string feature, JToken value)
    {
        var record = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = value }) };
        _published[feature] = (record, DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() + _published.Count);
    }

    /// <summary>Each new process of the game has to be led here.</summary>
    internal void Listen()
    {
        Settings.Overrides["BackendAddress"] = Settings.Overrides["BackendAddressDev"] = BackendAddress;
        Settings.Overrides[ReportCollector.AddressSetting] = EventAddress;
        Http.Serve(BackendAddress, request => Answer(request, Backend, AnswerBackend));
        Http.Serve(EventAddress, request => Answer(request, Events, AnswerEvents));
        Http.Serve(LocalConfigService.Address, request => Answer(request, Configuration, AnswerConfiguration));
        var journal = AttributionController.PlatformAttribution;
        AttributionController.PlatformAttribution = () => new Advertisements(this, journal?.Invoke());
    }

    private HttpResponse? Answer(HttpRequest request, ServiceMood mood, Func<HttpRequest, HttpResponse> answer)
    {
        Requests.Add(request);
        return mood switch
        {
            ServiceMood.Silent => null,
            ServiceMood.Failing => new(500),
            ServiceMood.Slow => answer(request) with { Seconds = SlowSeconds },
            _ => answer(request),
        };
    }

    private HttpResponse AnswerBackend(HttpRequest request) =>
        OnBackend(request, _town.Answer(request with { Url = request.Url[BackendAddress.Length..] }));

    private HttpResponse AnswerEvents(HttpRequest request)
    {
        if (request.Method == "GET")
            return new(200, $$"""{ "ts": {{ConfigUtils.CurrentMillisecond()}} }""");
        // One whose answer got lost comes again.
        var batch = JsonConvert.DeserializeObject<EventBatch>(request.Body!)!;
        if (!_batches.Add(batch.batch_id))
            return new(409, """{ "status": 409 }""");
        Reports.AddRange(batch.event_list);
        return new(202, """{ "status": 202 }""");
    }

    private HttpResponse AnswerConfiguration(HttpRequest request)
    {
        var features = LocalConfigService.Pack.Features;
        foreach (var (feature, record) in _published)
            features[feature] = record;
        if (request.Url.Contains("/check/"))
            return LocalConfigService.Answer(request);
        var withheld = features.Where(feature => Withheld.Contains(feature.Key)).ToList();
        withheld.ForEach(feature => features.Remove(feature.Key));
        var answer = LocalConfigService.Answer(request);
        withheld.ForEach(feature => features[feature.Key] = feature.Value);
        return answer;
    }

    private sealed class Advertisements(FakeServices services, IAttribution? journal) : IAttribution
    {
        public async Task<bool> Connect()
        {
            if (services.Attribution == ServiceMood.Silent)
                await new TaskCompletionSource().Task;
            if (services.Attribution == ServiceMood.Slow)
                await Async.RealDelay(services.SlowSeconds);
            return services.Attribution != ServiceMood.Failing;
        }

        public Task<IReadOnlyDictionary<string, string>> GetConversionData() =>
            Task.FromResult<IReadOnlyDictionary<string, string>>(services.Source);

        public void SetUserID(string id) => journal?.SetUserID(id);

        public void SetProperty(string name, string value) => journal?.SetProperty(name, value);

        public void Send(string report, IReadOnlyList<ReportController.EventParam> values) => journal?.Send(report, values);
    }
}
