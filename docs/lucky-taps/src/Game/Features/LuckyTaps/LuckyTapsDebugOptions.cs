public sealed partial class DebugOptions
{
    private const string LuckyTapsGroup = "66-LuckyTaps";

    [Option(LuckyTapsGroup, Min = 1, Max = 100)]
    public int MissingLuckyTaps { get; set; } = 1;

    [Option(LuckyTapsGroup)]
    public void ChangeMissingLuckyTaps() => LuckyTapsCheats.SetLuckyTaps(MissingLuckyTaps);
}
