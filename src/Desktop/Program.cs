using VevazAzovaz.Startup;

// Options: --developer (tester rights, debug logs, views that follow their files), --data DIR (where the save lies).
var dataFolder = args.SkipWhile(word => word != "--data").Skip(1).FirstOrDefault() ?? Path.Combine(
    Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "RibbonRoom", "player");

try
{
    using var window = new GameWindow(GameBoot.Title, GameBoot.Icon);
    App.Start(new AppOptions(dataFolder, Developer: args.Contains("--developer")));
    GameBoot.Start();
    Sprite.WarmUp("ui", "items");
    window.Run();
    App.Close();
    return 0;
}
catch (PlatformNotSupportedException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}
