public sealed partial class DebugOptions
{
    /// <summary>
    /// Resets passes and claimed phases too, not only the points.
    /// </summary>
    [Option("03-Reset")]
    public void ResetSeasonPoints() => SeasonPassCheats.ResetSeasonPass();
}
