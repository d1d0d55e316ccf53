using Newtonsoft.Json.Linq;
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

/// <summary>The remote configuration by itself, on a copy of the content so that a test can publish features.</summary>
public sealed class ConfigBench : IDisposable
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

    /// <summary>The start-up's steps as a new process; answers the seconds they took.</summary>
    /// <param name="service">Answers in the pack's place; null is a hanging server.</param>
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
