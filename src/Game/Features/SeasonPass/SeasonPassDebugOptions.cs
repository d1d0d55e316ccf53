// The season's rows in the groups of what the player owns.
public sealed partial class DebugOptions
{
    [Option("03-Reset")]
    public void ResetSeasonPoints() => SeasonPassCheats.ResetSeasonPass();
}
