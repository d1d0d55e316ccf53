public sealed partial class DebugOptions
{
    /// <summary>
    /// Also removes the trail's packages from the player's purchase history.
    /// </summary>
    [Option("19-ResetEndlessTreasure")]
    public void ResetEndlessTreasure() => EndlessTreasureCheats.ResetTrail();
}
