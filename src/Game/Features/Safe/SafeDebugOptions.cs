public sealed partial class DebugOptions
{
    private const string GemSafeMenuGroup = "14-AddPiggyBankGemAmount";

    [Option(GemSafeMenuGroup)]
    public int GemAmount { get; set; }

    /// <summary>
    /// Passes on whatever GemAmount holds, which is 0 until a tester sets it.
    /// </summary>
    [Option(GemSafeMenuGroup)]
    public void AddPiggyBankGemAmount() => GemSafeCheats.FillSafe(GemAmount);

    [Option("03-Reset")]
    public void ResetOrlensSafe() => GemSafeCheats.EmptySafe();
}
