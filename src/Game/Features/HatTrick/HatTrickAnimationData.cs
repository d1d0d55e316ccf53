namespace RibbonRoom;

/// <summary>The durations, distances and scales of the event's animations. Durations are in seconds, distances in screen units.</summary>
public class HatTrickAnimationData
{
    /// <summary>The time within which all hats of a level appear.</summary>
    public float HatBornTimeMaxRange = 0.7f;

    public float StickTimeScale = 1;

    /// <summary>
    /// The offset from the center of a hat to the center of the stick that opens it. The stick stands to the right, and its crook reaches
    /// the hat.
    /// </summary>
    public float StickHatPosXOffset = 130,
        StickHatPosYOffset = 0;

    public float LevelBarFillTime = 0.6f;
    public Ease LevelBarFillEase = Ease.OutCubic;

    /// <summary>The time from the moment when the stick touches the hat until the contents of the hat appear.</summary>
    public float EmptyRewardAnimationStartDelay = 0.35f,
        SideRewardAnimationStartDelay = 0.3f;

    /// <summary>The distances and times for showing side rewards, which jump out of their hat into a row above it.</summary>
    public float SideItemAnchorXGap = 190,
        SideItemRise = 210,
        SideRewardingScreenWaitTime = 0.45f,
        SideRewardingEachItemMoveDelay = 0.1f;

    /// <summary>The scale of a reward when it arrives at the bag or at the counter of the sticks.</summary>
    public float SideItemRewardTargetScale = 0.45f,
        BigRewardPanelStickRewardTargetScale = 0.5f;

    public float BigRewardPanelEachItemMoveDelay = 0.1f;

    /// <summary>The time within which all hats disappear after a level was won.</summary>
    public float LevelProceedHatDisappearMaxDuration = 0.8f,
        LevelProceedHatDisappearAfterDelay = 0.45f;
}
