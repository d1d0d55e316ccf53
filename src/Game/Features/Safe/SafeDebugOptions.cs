public sealed partial class DebugOptions
{
    private const string GemSafeMenuGroup = "14-AddPiggyBankGemAmount";

    [Option(GemSafeMenuGroup)]
    public int GemAmount { get; set; }

    [Option(GemSafeMenuGroup)]
    public void AddPiggyBankGemAmount() => SafeCheats.FillSafe(GemAmount);

    [Option("03-Reset")]
    public void ResetOrlensSafe() => SafeCheats.EmptySafe();
}
