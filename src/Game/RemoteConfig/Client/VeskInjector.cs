namespace VevazAzovaz.RemoteConfig;

/// <summary>Starts the remote configuration from the splash scene. The engine outlives that scene, and so this component.</summary>
public class VeskInjector : Component
{
    protected override void OnCreate()
    {
        ProcessDeeplink();
        var isAppRestart = MasterController.Instance?.SceneData is { IsAppRestart: true };
        if (Vesk.GetInstance() is not null && !isAppRestart)
            return;
        VeskClient.Reset();
        VeskClient.InitializeAnalyticsEntity(isAppRestart);
        VeskClient.InitializeVesk();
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
            DeeplinkController.DevEnv => VeskClient.ClientKeyDev,
            DeeplinkController.ProdEnv => VeskClient.ClientKeyProd,
            DeeplinkController.QAEnv => VeskClient.ClientKeyQA,
            _ => null,
        };
        if (clientKey is not null)
        {
            DataSaveWrapper.SaveString(VeskClient.PrefsKeyClientKey, clientKey);
            DataSaveWrapper.SaveString(VeskClient.PrefsKeyApiUrl, VeskClient.DomainRaw);
        }
        if (link.TesterMediaSource != "")
            DataSaveWrapper.SaveString(VeskClient.PrefsVeskMediaSource, link.TesterMediaSource);
    }
}
