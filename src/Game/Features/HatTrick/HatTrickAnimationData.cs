namespace RibbonRoom;

/// <summary>The timing of the show: seconds, screen units and scales.</summary>
public class HatTrickAnimationData
{
    /// <summary>The hats of a level arrive within so long.</summary>
    public float HatBornTimeMaxRange = 0.7f;

    public float StickTimeScale = 1;

    /// <summary>From a hat's middle to the cane's. It stands to the right, and its crook reaches the hat.</summary>
    public float StickHatPosXOffset = 130,
        StickHatPosYOffset = 0;

    public float LevelBarFillTime = 0.6f;
    public Ease LevelBarFillEase = Ease.OutCubic;

    /// <summary>From the touch to what a hat held.</summary>
    public float EmptyRewardAnimationStartDelay = 0.35f,
        SideRewardAnimationStartDelay = 0.3f;

    /// <summary>The prizes jump out of their hat into a row above it.</summary>
    public float SideItemAnchorXGap = 190,
        SideItemRise = 210,
        SideRewardingScreenWaitTime = 0.45f,
        SideRewardingEachItemMoveDelay = 0.1f;

    /// <summary>How large a prize arrives at the bag, and at the sticks.</summary>
    public float SideItemRewardTargetScale = 0.45f,
        BigRewardPanelStickRewardTargetScale = 0.5f;

    public float BigRewardPanelEachItemMoveDelay = 0.1f;

    /// <summary>The hats of a won level vanish within so long.</summary>
    public float LevelProceedHatDisappearMaxDuration = 0.8f,
        LevelProceedHatDisappearAfterDelay = 0.45f;
}
