using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>Loads the remote config without the rest of the game.</summary>
public sealed class RemoteConfigTestEnvironment : IDisposable
{
    private readonly ContentFolderCopy _content = new();
    private DateTime _lastPublishTime = DateTime.UtcNow;

    public HeadlessGame Engine { get; } = new();

    public void PublishConfigValue(string key, object value) =>
        PublishConfigRules(key, new JObject { ["Force"] = JToken.FromObject(value) }.ToString());

    public void PublishConfigRules(string key, string rules, string profile = LocalConfigProfile.DefaultProfileName)
    {
        var file = $"service/{profile}/{key}.json";
        _content.WriteFile(file, $$"""{ "Rules": [{{rules}}] }""");
        File.SetLastWriteTimeUtc(Assets.GetPath(file), _lastPublishTime = _lastPublishTime.AddMinutes(1));
    }

    /// <summary>Loads the config as at the start of the game, and returns the seconds taken.</summary>
    /// <param name="getConfigServiceResponse">
    /// Replaces the local config service. It may return null for a server that never responds.
    /// </param>
    public double RestartAndMeasureConfigLoadSeconds(
        Func<HttpRequest, HttpResponse?>? getConfigServiceResponse = null,
        Action? beforeConfigActivation = null
    )
    {
        KeyValueStore.Flush();
        Engine.SimulateProcessRestart();
        if (getConfigServiceResponse is not null)
            Http.AddLocalServer(LocalConfigService.ServiceUrl, getConfigServiceResponse);
        new Node("Splash").AddComponent<ConfigClientStarter>();
        var answers = 0;
        ConfigClient.FetchChangedConfigDefinitions(_ => answers++);
        Engine.RunUntil(() => answers > 0 && RemoteConfigEngine.GetInstance()!.IsConfigCacheLoaded());
        beforeConfigActivation?.Invoke();
        RemoteConfigActivation.ActivateFeatures(logFeaturesForTesters: false);
        RemoteConfigActivation.UpdateBalanceConfigAndPlayerProgress().FireAndForget();
        Engine.RunUntil(() => CurrentGame.IsRemoteConfigActivated);
        Engine.RunFrames(3);
        Assert.Equal(1, answers);
        return Time.RealSeconds;
    }

    public void Dispose()
    {
        Engine.Dispose();
        _content.Dispose();
    }
}
