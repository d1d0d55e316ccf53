// The season's option in the reset group.
public sealed partial class DebugOptions
{
    [Option("03-Reset")]
    public void ResetSeasonPoints() => SeasonPassCheats.ResetSeasonPass();
}
