namespace RibbonRoom;

/// <summary>Moves whichever experience bars are on screen.</summary>
internal static class XpBars
{
    public static void Reset(LevelItem level, UserEntity user) =>
        XpProgressRegistry.ForEachActive(bar => bar.OnXpInitialize(level.TotalXP, user.LevelXP));

    public static void Reset(UserEntity user)
    {
        if (CurrentLevel(user) is { } level)
            Reset(level, user);
    }

    public static void Show(IXPProgressHandler bar, EntityUpdateEvent.XPUpdateUI e)
    {
        if (!bar.IsActive)
            return;
        var options = new ProgressBarFill.Options { PlayParticleAnimation = false };
        if (e.IsGoingLevelUp)
            bar.OnLevelUp(options);
        else
            bar.OnXpUpdated(e.CurrentAmount, options);
    }

    public static LevelItem? CurrentLevel(UserEntity user) =>
        Live.Balance.BalanceLevelRewardConfig?.LevelData?.GetCurrentLevelData(user, skipRewardOverrides: false);
}
