public sealed partial class DebugOptions
{
    private const string SafeGroup = "14-AddPiggyBankGemAmount";

    [Option(SafeGroup)]
    public int GemAmount { get; set; }

    [Option(SafeGroup)]
    public void AddPiggyBankGemAmount() => SafeCheats.FillSafe(GemAmount);

    [Option("03-Reset")]
    public void ResetOrlensSafe() => SafeCheats.EmptySafe();
}
