public sealed partial class DebugOptions
{
    private const string SafeMenuGroup = "14-AddPiggyBankGemAmount";

    [Option(SafeMenuGroup)]
    public int GemAmount { get; set; }

    [Option(SafeMenuGroup)]
    public void AddPiggyBankGemAmount() => SafeCheats.FillSafe(GemAmount);

    [Option("03-Reset")]
    public void ResetOrlensSafe() => SafeCheats.EmptySafe();
}
