/*
 * Finds the XP bars of the active avatar buttons and sets or animates them. Reset jumps every
 * shown bar to a level's total and the user's XP, while Show animates the bar of one avatar.
 */
namespace RibbonRoom;

/// <summary>Moves whichever experience bars are on screen.</summary>
internal static class XpBars
{
    /// <summary>
    /// Searched anew at each access, so bars that appeared since are found. OfType drops avatars
    /// whose fill image is null.
    /// </summary>
    public static IEnumerable<ProgressBarFill> Shown =>
        Node
            .Root.GetAllInChildren<AvatarButtonController>(activeOnly: true)
            .Select(avatar => avatar.LevelProgressFillImage)
            .OfType<ProgressBarFill>();

    public static void Reset(LevelItem level, UserEntity user)
    {
        foreach (var bar in Shown)
            bar.Initialize(level.TotalXP, user.LevelXP);
    }

    public static void Reset(UserEntity user)
    {
        // Without level data the bars stay as they are.
        if (CurrentLevel(user) is { } level)
            Reset(level, user);
    }

    public static void Show(AvatarButtonController avatar, EntityUpdateEvent.XPUpdateUI e)
    {
        if (!avatar.Node.IsActiveInTree || avatar.LevelProgressFillImage is not { } bar)
            return;
        var options = new ProgressBarFill.Options { PlayParticleAnimation = false };
        // On a level-up the bar runs to its end and CurrentAmount is ignored.
        if (e.IsGoingLevelUp)
            bar.IncreaseToMax(options);
        else
            bar.SetFillAmount(e.CurrentAmount, options);
    }

    public static LevelItem? CurrentLevel(UserEntity user) =>
        CurrentGame.Balance.BalanceLevelRewardConfig?.LevelData?.GetCurrentLevelData(user, skipRewardOverrides: false);
}
