namespace VevazAzovaz.TimedFeatures;

/// <summary>Short cuts through the safe.</summary>
internal static class SafeCheats
{
    private static OrlansSafeHandler Safe =>
        OrlansSafeHandler.Current is { IsActive: true } safe ? safe : throw new CheatRefusedException("The safe is not there yet");

    [Cheat("Puts gems into the safe, as so many finished tasks would")]
    public static void FillSafe(int gems = 10)
    {
        OrlansSafeHandler.Record.ArrangePiggyPoints(OrlansSafeHandler.Data, gems, Safe.HasCountdown);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Ends the offer of a full safe as if its day were over")]
    public static void EndSafeOffer() => Safe.ResetOrlensSafe();

    [Cheat("Empties the safe and gives it its first size")]
    public static void EmptySafe()
    {
        OrlansSafeHandler.Record.Reset();
        OrlansSafeHandler.Record.PiggyBankMainLevel = 0;
        EventBusRaiser.SaveBoard();
    }
}
