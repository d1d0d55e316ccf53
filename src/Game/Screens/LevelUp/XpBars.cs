/*
 * Finds the avatar buttons that are active in the scene and sets or animates the XP fill on them.
 * Nothing is cached, so bars that appear or vanish with a change of screen are picked up at the
 * next call.
 */
namespace RibbonRoom;

/// <summary>Updates all visible experience bars.</summary>
internal static class XpBars
{
    /// <summary>
    /// OfType drops avatars whose fill is null, so callers need no check of their own.
    /// </summary>
    public static IEnumerable<ClippedProgressBar> VisibleBars =>
        Node
            .Root.GetComponentsInChildren<AvatarButtonController>(activeOnly: true)
            .Select(avatar => avatar.XPBarFill)
            .OfType<ClippedProgressBar>();

    public static void ShowXP(LevelTableRow level, UserEntity user)
    {
        foreach (var bar in VisibleBars)
            bar.Initialize(level.TotalXP, user.LevelXP);
    }

    public static void ShowXP(UserEntity user)
    {
        if (GetCurrentLevelRow(user) is { } level)
            ShowXP(level, user);
    }

    public static void PlayXPChangeAnimation(AvatarButtonController avatar, CurrencyCounterEvents.UpdateXpBar e)
    {
        if (!avatar.Node.IsActiveInTree || avatar.XPBarFill is not { } bar)
            return;
        var options = new ClippedProgressBar.Options { PlaysParticles = false };
        // A pending level-up fills the bar to its end, whatever CurrentXp says.
        if (e.IsLevelUpPending)
            bar.AnimateToMax(options);
        else
            bar.AnimateToValue(e.CurrentXp, options);
    }

    public static LevelTableRow? GetCurrentLevelRow(UserEntity user) =>
        CurrentGame.Balance.LevelRewardsConfig?.LevelData?.GetCurrentLevelRow(user);
}
