namespace RibbonRoom;

/// <summary>Starts the remote configuration from the splash scene. The engine outlives that scene, and so this component.</summary>
public class ConfigStarter : Component
{
    protected override void OnCreate()
    {
        ProcessDeeplink();
        var isAppRestart = MasterController.Instance?.SceneData is { IsAppRestart: true };
        if (ConfigEngine.GetInstance() is not null && !isAppRestart)
            return;
        ConfigClient.Reset();
        ConfigClient.InitializeAnalyticsEntity(isAppRestart);
        ConfigClient.InitializeConfig();
        LogManager.LogAll("InitializeVesk  called");
    }

    /// <summary>A tester's link may choose an environment; the choice lasts until another replaces it.</summary>
    private static void ProcessDeeplink()
    {
        if (DeeplinkController.IsInitialized)
            return;
        var link = new DeeplinkController();
        link.Initialize();
        var clientKey = link.EnvironmentName switch
        {
            DeeplinkController.DevEnv => ConfigClient.ClientKeyDev,
            DeeplinkController.ProdEnv => ConfigClient.ClientKeyProd,
            DeeplinkController.QAEnv => ConfigClient.ClientKeyQA,
            _ => null,
        };
        if (clientKey is not null)
        {
            DataSaveWrapper.SaveString(ConfigClient.PrefsKeyClientKey, clientKey);
            DataSaveWrapper.SaveString(ConfigClient.PrefsKeyApiUrl, ConfigClient.DomainRaw);
        }
        if (link.TesterMediaSource != "")
            DataSaveWrapper.SaveString(ConfigClient.PrefsConfigMediaSource, link.TesterMediaSource);
    }
}
