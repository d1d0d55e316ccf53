namespace RibbonRoom;

internal static class LuckyTapsCheats
{
    [Cheat("Sets the number of taps on spawners until the next gem")]
    public static void SetLuckyTaps(int missingTaps)
    {
        if (missingTaps < 1)
            throw new CheatRefusedException("MissingTaps must be at least 1");
        CurrentGame.Player!.User.MissingLuckyTaps = missingTaps;
        EventRaiser.RequestPlayerDataSave();
    }
}
