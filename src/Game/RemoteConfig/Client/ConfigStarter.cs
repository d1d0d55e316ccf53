namespace RibbonRoom;

/// <summary>Starts the remote configuration.</summary>
public class ConfigStarter : Component
{
    protected override void OnCreate()
    {
        SaveEnvironmentFromLink();
        ConfigClient.Reset();
        ConfigClient.InitializeAnalyticsEntity();
        ConfigClient.InitializeConfig();
        LogManager.LogAlways("InitializeVesk  called");
    }

    /// <summary>A tester's link may choose an environment; the choice lasts until another replaces it.</summary>
    private static void SaveEnvironmentFromLink()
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
            DataSaveWrapper.SaveString(ConfigClient.ClientKeyStoreKey, clientKey);
            DataSaveWrapper.SaveString(ConfigClient.ServiceUrlStoreKey, ConfigClient.DirectServiceUrl);
        }
        if (link.TesterMediaSource != "")
            DataSaveWrapper.SaveString(ConfigClient.MediaSourceStoreKey, link.TesterMediaSource);
    }
}
