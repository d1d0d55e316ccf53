/*
 * Offers test commands that fill, expire or empty the gem safe through the same saved data and
 * methods as the game.
 */
namespace RibbonRoom;

internal static class GemSafeCheats
{
    private static GemSafeHandler ActiveGemSafeHandler
    {
        get
        {
            ShopCheats.ThrowIfPaymentsAreDisabled();
            return GemSafeHandler.Current is { IsActive: true } safe
                ? safe
                : throw new CheatRefusedException("The safe is not unlocked yet");
        }
    }

    [Cheat("Adds gems to the safe, as if they came from completed tasks")]
    public static void FillSafe(int gems = 10)
    {
        // The handler is looked up while the arguments are evaluated, so a refusal throws before
        // gems are added.
        GemSafeHandler.SavedGemSafe.AddGems(GemSafeHandler.GemSafeRules, gems, ActiveGemSafeHandler.DoesFullSafeExpire);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Ends the offer of a full safe, as if its time was over")]
    public static void EndSafeOffer() => ActiveGemSafeHandler.StartNewSafe();

    [Cheat("Empties the safe and resets its size")]
    public static void EmptySafe()
    {
        GemSafeHandler.SavedGemSafe.ResetToEmpty();
        // The level selects the package in CurrentPackage, so 0 leads back to the first one.
        GemSafeHandler.SavedGemSafe.PiggyBankMainLevel = 0;
        EventRaiser.RequestPlayerDataSave();
    }
}
