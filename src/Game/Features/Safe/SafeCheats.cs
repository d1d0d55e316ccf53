/*
 * Changes the saved safe for testing. Cheats that read the Safe property are refused while
 * payments are disabled or the safe isn't active; EmptySafe skips that check.
 */
namespace RibbonRoom;

internal static class SafeCheats
{
    private static SafeHandler Safe
    {
        get
        {
            ShopCheats.ThrowIfPaymentsAreDisabled();
            return SafeHandler.Current is { IsActive: true } safe ? safe : throw new CheatRefusedException("The safe is not unlocked yet");
        }
    }

    [Cheat("Adds gems to the safe, as if they came from completed tasks")]
    public static void FillSafe(int gems = 10)
    {
        // Safe is read before AddGemsToSafe is called, so a refused cheat adds no gems.
        SafeHandler.SavedSafe.AddGemsToSafe(SafeHandler.SafeRules, gems, Safe.DoesFullSafeExpire);
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>
    /// StartNewSafe saves by itself and carries overflow gems into the new safe.
    /// </summary>
    [Cheat("Ends the offer of a full safe, as if its time was over")]
    public static void EndSafeOffer() => Safe.StartNewSafe();

    [Cheat("Empties the safe and resets its size")]
    public static void EmptySafe()
    {
        SafeHandler.SavedSafe.EmptySafe();
        SafeHandler.SavedSafe.PiggyBankMainLevel = 0;
        EventBusRaiser.SavePlayerData();
    }
}
