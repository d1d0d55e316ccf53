// The engine and the game are one to a process, so tests take turns; "dotnet test" shares them out among several processes.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

static class UsualGame
{
    /// <summary>A test of another feature names it with <see cref="HeadlessEngine.EnableFeatures"/>, so that no feature's popups break another's tests.</summary>
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Set() =>
        (HeadlessEngine.DefaultFeatures, Assets.CachesJson, Font.AllowsSystemFonts) = (
            "ItemCollection PrizeWheel DailySupplies HotSales TaskSupportChest",
            true,
            false
        );
}
