// The engine and the game use static fields.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

static class DefaultTestSettings
{
    /// <summary>
    /// Disables most features, so that their popups don't disturb tests. <see cref="HeadlessGame.EnableGameFeatures"/> enables them.
    /// </summary>
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Apply()
    {
        HeadlessGame.DefaultEnabledFeatureNames = "ItemCollection PrizeWheel DailySupplies HotSales TaskSupportChest";
        Assets.CachesParsedJson = true;
        Font.AllowsSystemFonts = false;
    }
}
