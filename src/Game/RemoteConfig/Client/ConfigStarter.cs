/*
 * Runs the startup steps of the remote configuration in a fixed order: saving the link's
 * environment, resetting the client, loading the analytics entity and creating the engine. The
 * reset comes before InitializeAnalyticsEntity, which assigns the entity and the namespace
 * reporter anew.
 */
namespace RibbonRoom;

public class ConfigStarter : Component
{
    protected override void OnCreate()
    {
        SaveEnvironmentFromLink();
        ConfigClient.ResetClientState();
        ConfigClient.InitializeAnalyticsEntity();
        ConfigClient.InitializeConfig();
        LogManager.LogAlways("InitializeVesk  called");
    }

    /// <summary>Saves the environment that a tester's link selects. It stays selected until another link replaces it.</summary>
    private static void SaveEnvironmentFromLink()
    {
        // Once a link has been handled, later starts skip it and keep the stored values.
        if (DeeplinkController.IsInitialized)
            return;
        var link = new DeeplinkController();
        link.Initialize();
        var clientKey = link.EnvironmentName switch
        {
            DeeplinkController.DevelopmentEnvironment => ConfigClient.ClientKeyDev,
            DeeplinkController.ProductionEnvironment => ConfigClient.ClientKeyProd,
            DeeplinkController.QAEnvironment => ConfigClient.ClientKeyQA,
            _ => null,
        };
        // An unknown or missing environment gives null and leaves the earlier choice in place.
        if (clientKey is not null)
        {
            DataSaveWrapper.SaveString(ConfigClient.ClientKeyStoreKey, clientKey);
            DataSaveWrapper.SaveString(ConfigClient.ServiceUrlStoreKey, ConfigClient.DirectServiceUrl);
        }
        // An empty source means that the link names none, so the stored one isn't overwritten.
        if (link.TesterMediaSource != "")
            DataSaveWrapper.SaveString(ConfigClient.MediaSourceStoreKey, link.TesterMediaSource);
    }
}
