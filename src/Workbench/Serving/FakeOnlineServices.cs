/*
 * Simulates the backend, configuration, analytics and attribution services inside the process, so
 * that tests can choose how each responds and see what the game sent. ConnectToGame redirects the
 * service addresses to local handlers. Their requests pass through Respond, which records them and
 * then applies the current state of the service. Attribution has no HTTP handler here:
 * FakeAttributionService takes its place and passes reports on to the service that was registered
 * before. Published features, received batch IDs and the backend's server belong to this object,
 * so they outlast a new call of ConnectToGame.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>How a simulated online service responds.</summary>
public enum FakeOnlineServiceState
{
    /// <summary>
    /// The initial state of all four services, because it is the first member and the state
    /// properties have no initializer.
    /// </summary>
    Well,

    /// <summary>Each response takes <see cref="FakeOnlineServices.SlowResponseSeconds"/>.</summary>
    Slow,
    /// <summary>
    /// HTTP requests are recorded but get no response, and connecting to the attribution service
    /// never completes.
    /// </summary>
    Silent,
    /// <summary>
    /// HTTP requests get status 500 without being processed, and connecting to the attribution
    /// service returns false.
    /// </summary>
    Failing,
}

public sealed class FakeOnlineServices
{
    private const string BackendUrl = "https://backend.example",
        AnalyticsServiceUrl = "https://events.example";

    private readonly Dictionary<string, (JToken Record, long ChangedAt)> _publishedRemoteFeaturesByKey = [];
    private readonly HashSet<string> _receivedReportBatchIds = [];
    private readonly LocalServer _localServer = new InMemoryServerFiles().CreateServer();

    internal FakeOnlineServices() => ConnectToGame();

    /// <summary>The backend stores the players' saves, names and mail.</summary>
    public FakeOnlineServiceState BackendState { get; set; }
    public FakeOnlineServiceState ConfigurationServiceState { get; set; }
    public FakeOnlineServiceState AnalyticsServiceState { get; set; }

    /// <summary>The attribution service knows the advertisement that brought a player to the game.</summary>
    public FakeOnlineServiceState AttributionServiceState { get; set; }

    public float SlowResponseSeconds { get; set; } = 5;

    /// <summary>Lets tests change the responses of the backend.</summary>
    public Func<HttpRequest, HttpResponse, HttpResponse> BackendResponseTransformer { get; set; } = (_, answer) => answer;

    /// <summary>Features that the configuration service lists, but does not deliver.</summary>
    public HashSet<string> WithheldRemoteFeatureKeys { get; } = [];

    /// <summary>All requests of the game, even without a response.</summary>
    public List<HttpRequest> ReceivedRequests { get; } = [];

    /// <summary>The reports that the analytics service has received.</summary>
    public List<CollectedAnalyticsEvent> ReceivedReports { get; } = [];

    /// <summary>
    /// A copy, so that a test can change entries without changing the shared organic data.
    /// </summary>
    public Dictionary<string, string> AttributionData { get; } = new(AdAttributionController.OrganicAttributionData);

    public void SetAllServiceStates(FakeOnlineServiceState state) =>
        BackendState = ConfigurationServiceState = AnalyticsServiceState = AttributionServiceState = state;

    /// <summary>Changes the configuration of a feature for all players.</summary>
    public void PublishRemoteFeature(string featureKey, JToken value)
    {
        // A single rule without a condition, which forces the value.
        var record = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = value }) };
        // The count is added so that a second feature published in the same millisecond gets a
        // later time: the first call stores T + 0, the next T + 1.
        _publishedRemoteFeaturesByKey[featureKey] = (
            record,
            DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() + _publishedRemoteFeaturesByKey.Count
        );
    }

    /// <summary>Must be called for each new process of the game.</summary>
    internal void ConnectToGame()
    {
        // Both backend settings get the same address, so it does not matter which of them the game
        // reads.
        AppSettings.SettingOverridesByName["BackendAddress"] = BackendUrl;
        AppSettings.SettingOverridesByName["BackendAddressDev"] = BackendUrl;
        AppSettings.SettingOverridesByName[ConfigSdkAnalyticsService.ServiceUrlSettingName] = AnalyticsServiceUrl;
        // The handlers read the state for each request, so a changed state applies from the next
        // request on.
        Http.AddLocalServer(BackendUrl, request => Respond(request, BackendState, RespondAsBackend));
        Http.AddLocalServer(AnalyticsServiceUrl, request => Respond(request, AnalyticsServiceState, RespondAsAnalyticsService));
        Http.AddLocalServer(LocalConfigService.ServiceUrl, request =>
            Respond(request, ConfigurationServiceState, RespondAsConfigurationService)
        );
        // The factory is read now but invoked only when the game creates the service. A journal
        // must therefore be connected before this call: connected later, it would replace the fake
        // service instead of being wrapped by it.
        var createReplacedService = PlatformServices.Current.AttributionServiceFactory;
        PlatformServices.Current.AttributionServiceFactory = () => new FakeAttributionService(this, createReplacedService?.Invoke());
    }

    /// <summary>
    /// Returns null for no response. A silent or failing service does not run createResponse, so a
    /// batch of reports sent to it is not marked as received and is accepted when it is sent again.
    /// </summary>
    private HttpResponse? Respond(HttpRequest request, FakeOnlineServiceState state, Func<HttpRequest, HttpResponse> createResponse)
    {
        ReceivedRequests.Add(request);
        return state switch
        {
            FakeOnlineServiceState.Silent => null,
            FakeOnlineServiceState.Failing => new(500),
            FakeOnlineServiceState.Slow => createResponse(request) with { SimulatedDelaySeconds = SlowResponseSeconds },
            _ => createResponse(request),
        };
    }

    /// <summary>
    /// The local server expects a URL without the host, so the backend address is cut off, which
    /// leaves for example "/save". The transformer runs last and can replace the finished response.
    /// </summary>
    private HttpResponse RespondAsBackend(HttpRequest request) =>
        BackendResponseTransformer(request, _localServer.RespondToRequest(request with { Url = request.Url[BackendUrl.Length..] }));

    private HttpResponse RespondAsAnalyticsService(HttpRequest request)
    {
        if (request.Method == "GET")
            return new(200, $$"""{ "ts": {{ConfigUtils.GetDeviceTimeMs()}} }""");
        // The game sends a batch of reports again if the response was lost. The second copy is rejected.
        var batch = JsonConvert.DeserializeObject<AnalyticsEventBatch>(request.Body!)!;
        // Add returns false for a known batch ID, so the events of a repeated batch are not listed
        // twice.
        if (!_receivedReportBatchIds.Add(batch.batch_id))
            return new(409, """{ "status": 409 }""");
        ReceivedReports.AddRange(batch.event_list);
        return new(202, """{ "status": 202 }""");
    }

    private HttpResponse RespondAsConfigurationService(HttpRequest request)
    {
        // GetResponse takes only the request, so published features reach it through the
        // dictionary of the profile. They are written again for each request, before the branch
        // below, so that update checks list them too.
        var features = LocalConfigService.Profile.ConfigDefinitionsByKey;
        foreach (var (feature, record) in _publishedRemoteFeaturesByKey)
            features[feature] = record;
        var asksOnlyForUpdateTimes = request.Url.Contains("/check/");
        return asksOnlyForUpdateTimes ? LocalConfigService.GetResponse(request) : GetResponseWithAllowedFeatures(request, features);
    }

    private HttpResponse GetResponseWithAllowedFeatures(HttpRequest request, Dictionary<string, (JToken Record, long ChangedAt)> features)
    {
        // The list must be complete before the removal starts, because it also keeps the values
        // that are put back afterwards. Restoring them lets the next update check list these
        // features again.
        var withheldFeatures = features.Where(feature => WithheldRemoteFeatureKeys.Contains(feature.Key)).ToList();
        withheldFeatures.ForEach(feature => features.Remove(feature.Key));
        var response = LocalConfigService.GetResponse(request);
        withheldFeatures.ForEach(feature => features[feature.Key] = feature.Value);
        return response;
    }

    private sealed class FakeAttributionService(FakeOnlineServices services, IAdAttributionService? journal) : IAdAttributionService
    {
        public async Task<bool> ConnectToService()
        {
            // This task is never completed, so the caller waits until its own timeout, if it has
            // one.
            if (services.AttributionServiceState == FakeOnlineServiceState.Silent)
                await new TaskCompletionSource().Task;
            if (services.AttributionServiceState == FakeOnlineServiceState.Slow)
                await Async.DelayInRealTime(services.SlowResponseSeconds);
            // The state is read again after the delay, so a change during a slow connection
            // decides the result.
            return services.AttributionServiceState != FakeOnlineServiceState.Failing;
        }

        /// <summary>
        /// Returns the live dictionary, so later changes by a test are visible to the game. The
        /// type argument is needed because Task is invariant.
        /// </summary>
        public Task<IReadOnlyDictionary<string, string>> GetAttributionData() =>
            Task.FromResult<IReadOnlyDictionary<string, string>>(services.AttributionData);

        public void SetPlayerId(string id) => journal?.SetPlayerId(id);

        public void SetUserProperty(string name, string value) => journal?.SetUserProperty(name, value);

        /// <summary>
        /// Forwarded whatever the state of the service is, and dropped if no service was registered
        /// before.
        /// </summary>
        public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values) => journal?.Send(reportName, values);
    }
}
