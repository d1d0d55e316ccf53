namespace RibbonRoom;

internal static class SafeCheats
{
    private static SafeHandler Safe
    {
        get
        {
            ShopCheats.RequirePaymentStore();
            return SafeHandler.Current is { IsActive: true } safe ? safe : throw new CheatRefusedException("The safe is not there yet");
        }
    }

    [Cheat("Puts gems into the safe, as so many finished tasks would")]
    public static void FillSafe(int gems = 10)
    {
        SafeHandler.PlayerSafe.AddGems(SafeHandler.SafeData, gems, Safe.DoesFullSafeExpire);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Ends the offer of a full safe as if its day were over")]
    public static void EndSafeOffer() => Safe.ResetSafe();

    [Cheat("Empties the safe and gives it its first size")]
    public static void EmptySafe()
    {
        SafeHandler.PlayerSafe.EmptySafe();
        SafeHandler.PlayerSafe.PiggyBankMainLevel = 0;
        EventBusRaiser.SaveBoard();
    }
}
