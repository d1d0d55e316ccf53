// The engine and the game use static fields, so a process runs one test at a time.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

static class DefaultTestSettings
{
    /// <summary>
    /// Enables only a few features, so that popups of the others don't disturb tests. Tests of other features use
    /// <see cref="HeadlessEngine.EnableFeatures"/>.
    /// </summary>
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Apply()
    {
        HeadlessEngine.DefaultEnabledFeatureNames = "ItemCollection PrizeWheel DailySupplies HotSales TaskSupportChest";
        Assets.CachesParsedJson = true;
        Font.AllowsSystemFonts = false;
    }
}
