public sealed partial class DPOptions
{
    /// <summary>
    /// Progress and purchases of the trail are cleared together, then saved.
    /// </summary>
    [Option("19-ResetEndlessTreasure")]
    public void ResetEndlessTreasure() => EndlessTreasureCheats.ResetTrail();
}
