/*
 * Starts the remote configuration when the component is created. It first saves what the launch
 * link selects, then loads the installation save, then initializes the config engine. The
 * installation save has to be loaded before InitializeConfig, which sets the tester status and
 * does nothing for it without that data.
 */
namespace RibbonRoom;

public class ConfigClientStarter : Component
{
    protected override void OnCreate()
    {
        SaveEnvironmentFromDeeplink();
        ConfigClient.LoadInstallationSave();
        ConfigClient.InitializeConfig();
        LogManager.LogAlways("InitializeVesk  called");
    }

    /// <summary>Saves the environment that a tester's link selects.</summary>
    private static void SaveEnvironmentFromDeeplink()
    {
        if (RestartTransition.Current.IsLaunchLinkRead)
            return;
        // Marked before reading, so a later start that shares this RestartTransition doesn't apply
        // the link again.
        RestartTransition.Current.IsLaunchLinkRead = true;
        var link = new DeeplinkController();
        link.Initialize();
        var clientKey = link.ConfigEnvironmentName switch
        {
            DeeplinkController.DevelopmentEnvironment => ConfigClient.DevClientKey,
            DeeplinkController.ProductionEnvironment => ConfigClient.ProdClientKey,
            DeeplinkController.QAEnvironment => ConfigClient.QAClientKey,
            _ => null,
        };
        // With no known environment in the link, the stored key and URL stay in force. They are
        // written together so that they match.
        if (clientKey is not null)
        {
            KeyValueStoreWriter.SaveString(ConfigClient.ClientKeyStoreKey, clientKey);
            KeyValueStoreWriter.SaveString(ConfigClient.ServiceUrlStoreKey, ConfigClient.ServiceUrlBypassingCache);
        }
        if (link.MediaSourceOverride != "")
            KeyValueStoreWriter.SaveString(ConfigClient.MediaSourceOverrideStoreKey, link.MediaSourceOverride);
    }
}
