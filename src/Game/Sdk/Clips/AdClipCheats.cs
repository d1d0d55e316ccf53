/*
 * Plays a chosen clip by overwriting the player's count of clips seen.
 */
namespace RibbonRoom;

internal static class AdClipCheats
{
    [Cheat("Plays one of the simulated ad clips, counted from 1, without a reward")]
    public static void PlayClip(int number = 1)
    {
        if (number < 1)
            throw new CheatRefusedException($"There is no ad clip {number}");
        // The count starts at 0: number 13 is stored as 12, scene 1 with its second text.
        CurrentGame.Player!.User.RewardedAdEntity.ClipsSeen = number - 1;
        AdClip.PlayClip(new(AdKind.Rewarded, "cheat"), () => { }, () => { });
    }
}
