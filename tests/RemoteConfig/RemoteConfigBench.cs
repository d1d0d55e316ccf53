using Newtonsoft.Json.Linq;
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

/// <summary>The remote config without the rest of the game. It uses a copy of the content, so that tests can publish features.</summary>
public sealed class RemoteConfigBench : IDisposable
{
    private readonly ContentCopy _content = new();
    private DateTime _published = DateTime.UtcNow;

    public HeadlessEngine Bench { get; } = new();

    public void Publish(string key, object value) => PublishRules(key, new JObject { ["Force"] = JToken.FromObject(value) }.ToString());

    public void PublishRules(string key, string rules, string profile = ConfigProfile.DefaultProfile)
    {
        var file = $"service/{profile}/{key}.json";
        _content.Write(file, $$"""{ "Rules": [{{rules}}] }""");
        File.SetLastWriteTimeUtc(Assets.GetPath(file), _published = _published.AddMinutes(1));
    }

    /// <summary>Restarts the process and loads the config as at the start of the game. Returns the seconds that this took.</summary>
    /// <param name="service">Replaces the local config service. It may return null for a server that never responds.</param>
    public double Start(Func<HttpRequest, HttpResponse?>? service = null, Action? beforeActivation = null)
    {
        Store.Flush();
        Bench.RestartProcess();
        if (service is not null)
            Http.AddLocalServer(LocalConfigService.Url, service);
        new Node("Splash").AddComponent<ConfigStarter>();
        var answers = 0;
        ConfigClient.FetchChangedFeatures(_ => answers++);
        Bench.RunUntil(() => answers > 0 && ConfigEngine.GetInstance()!.IsCacheLoaded());
        beforeActivation?.Invoke();
        RemoteFeatures.ActivateFeatures(print: false);
        RemoteFeatures.UpdateBalanceAndPlayerProgress().FireAndForget();
        Bench.RunUntil(() => ConfigClient.AreFeaturesActivated);
        Bench.RunFrames(3);
        Assert.Equal(1, answers);
        return Time.RealSeconds;
    }

    public void Dispose()
    {
        Bench.Dispose();
        _content.Dispose();
    }
}
