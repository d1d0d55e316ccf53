public sealed partial class DebugOptions
{
    private const string PiggyBank = "14-AddPiggyBankGemAmount";

    [Option(PiggyBank)]
    public int GemAmount { get; set; }

    /// <summary>
    /// GemAmount is passed even if it is still 0, so FillSafe's default of 10 isn't used here.
    /// </summary>
    [Option(PiggyBank)]
    public void AddPiggyBankGemAmount() => SafeCheats.FillSafe(GemAmount);

    [Option("03-Reset")]
    public void ResetOrlensSafe() => SafeCheats.EmptySafe();
}
