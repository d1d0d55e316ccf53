/*
 * Overwrites the countdown in the player's save; 0 is refused because the handler reads it as no
 * countdown begun.
 */
namespace RibbonRoom;

internal static class LuckyTapsCheats
{
    [Cheat("Sets the number of taps on spawners until the next gem")]
    public static void SetLuckyTaps(int tapsUntilGem)
    {
        if (tapsUntilGem < 1)
            throw new CheatRefusedException("TapsUntilGem must be at least 1");
        CurrentGame.Player!.User.LuckyTapsUntilGem = tapsUntilGem;
        EventRaiser.RequestPlayerDataSave();
    }
}
