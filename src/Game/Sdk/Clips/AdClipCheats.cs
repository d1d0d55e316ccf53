namespace RibbonRoom;

internal static class AdClipCheats
{
    [Cheat("Plays one of the salon's clips, counted from 1, for no prize")]
    public static void PlayClip(int number = 1)
    {
        if (number < 1)
            throw new CheatRefusedException($"There is no ad clip {number}");
        CurrentGame.Player!.User.RewardedAdEntity.ClipsSeen = number - 1;
        AdClip.PlayClip(new(AdKind.Rewarded, "cheat"), () => { }, () => { });
    }
}
