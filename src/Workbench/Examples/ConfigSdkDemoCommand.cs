/*
 * Runs the game in a window on a temporary folder and under the demo service profile, then deletes
 * the folder, whether the window was closed or startup threw.
 */
namespace Workbench;

internal static class ConfigSdkDemoCommand
{
    public const string ProfileName = "demo";

    [Command("demo", "Opens a window in which you can try each operation of the configuration SDK.")]
    internal static int Run(CommandArguments arguments)
    {
        var folder = Directory.CreateTempSubdirectory("ribbonroom-demo").FullName;
        try
        {
            // Set before App.Start, so that settings read during startup already see the demo
            // profile.
            AppSettings.SettingOverridesByName["ServiceProfile"] = ProfileName;
            App.Start(new AppStartOptions(folder, IsDeveloperMode: true));
            using var window = new GameWindow("Configuration demo", GameBoot.WindowIconName);
            ViewFactory.Create("ConfigSdkDemo");
            window.RunUntilClosed();
            // Must precede the finally block, which deletes the folder the app was started with.
            App.Close();
            return 0;
        }
        catch (PlatformNotSupportedException missing)
        {
            Console.Error.WriteLine(missing.Message);
            return 1;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
