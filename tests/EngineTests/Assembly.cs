// The engine uses static fields.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

static class DefaultTestSettings
{
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Apply() => Font.AllowsSystemFonts = false;
}
