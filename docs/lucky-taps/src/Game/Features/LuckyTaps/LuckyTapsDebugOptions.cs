public sealed partial class DebugOptions
{
    private const string LuckyTapsGroup = "66-LuckyTaps";

    [Option(LuckyTapsGroup, Min = 1, Max = 100)]
    public int LuckyTapsUntilGem { get; set; } = 1;

    /// <summary>
    /// Applies the number entered above; setting the property alone leaves the player's countdown
    /// as it is.
    /// </summary>
    [Option(LuckyTapsGroup)]
    public void ChangeLuckyTapsUntilGem() => LuckyTapsCheats.SetLuckyTaps(LuckyTapsUntilGem);
}
